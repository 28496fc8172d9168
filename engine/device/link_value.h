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

/// Whether it is a link that opens the game. Anybody can write one, so it must fit into one line, and be no
/// longer than links are.
bool IsGameLink(std::string_view address);

/// What a part of an address says, which has "%2F" and the like in place of some characters.
std::string Unescaped(std::string_view part);

/// All values of an address, which stand behind its "?", name by name, decoded.
std::vector<std::pair<std::string, std::string>> LinkValues(std::string_view address);
/// The value under one name. Several are joined by commas; empty without any.
std::string LinkValue(std::string_view address, std::string_view name);

}  // namespace vantrel
