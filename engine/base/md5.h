#pragma once

#include <string>
#include <string_view>

namespace vantrel {

/// 32 hexadecimal digits, as others compute them too. No protection against forgery.
std::string Md5(std::string_view bytes);

}  // namespace vantrel
