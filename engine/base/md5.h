#pragma once

#include <string>
#include <string_view>

namespace vantrel {

/// The MD5 sum as 32 hexadecimal digits, as others compute it too. No protection against forgery.
std::string Md5(std::string_view bytes);

}  // namespace vantrel
