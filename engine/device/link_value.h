#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace vantrel {

/// The beginning of each link that opens the game.
constexpr std::string_view GameScheme = "vantrel://";
/// The name under which a link says what it brings.
constexpr char DeepLinkValue[] = "deep_link_value";

/// Whether it is a deep link, which opens the game. Anybody can write one, so it must fit into one line, and
/// be no longer than links are.
bool IsDeepLink(std::string_view address);

/// Decodes "%2F" and the like in a part of an address.
std::string PercentDecoded(std::string_view part);

/// All values in an address's query string, name by name, decoded.
std::vector<std::pair<std::string, std::string>> QueryValues(std::string_view address);
/// The value under one name. Several are joined by commas; empty without any.
std::string LinkValue(std::string_view address, std::string_view name);

}  // namespace vantrel
