/*
 * Collects the start arguments as key and value pairs in a map, from which the typed getters read
 * after logging the request. `Initialize` has to come first. A missing key gives false from
 * `TryGetStringValue` and `GetBoolValue`, while `GetIntNumber` throws.
 */
#include "framework/core/command_line_args_utils.h"

#include <algorithm>
#include <charconv>

#include "framework/core/debugger.h"

namespace vantrel {

Result CommandLineArgsUtils::Initialize(const std::vector<std::string>& arguments) {
    _args.clear();
    std::string all;
    for (const std::string& argument : arguments) all += argument + " ";
    Debugger::Log("Command line args: " + all);
    // Stops before the last argument, which has no value after it. Writing `i + 1` also keeps an
    // empty list from underflowing.
    for (size_t i = 0; i + 1 < arguments.size(); ++i) {
        const std::string &key = arguments[i], &value = arguments[i + 1];
        // A following text that begins with a dash is taken as the next key, so "-offset -5"
        // yields no pair.
        if (!key.starts_with('-') || value.empty() || value.starts_with('-')) continue;
        Debugger::Log("Add command line key / value pair: " + key.substr(1) + ": " + value);
        // `emplace` leaves the first value in place when the key exists. Pairs read before the
        // failure stay in the map.
        if (!_args.emplace(key.substr(1), value).second) {
            Debugger::LogError("Command line key given twice: " + key);
            return Result::Failure("Failed parsing command line args! See logs for more details...");
        }
        // Skips the value just used; together with the loop's own step this moves on by two.
        ++i;
    }
    return {};
}

bool CommandLineArgsUtils::AreAlike(std::string_view a, std::string_view b) {
    // Folds only the letters A to Z, independent of the locale; other characters have to match
    // exactly.
    const auto small = [](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; };
    return std::ranges::equal(a, b, [small](char x, char y) { return small(x) == small(y); });
}

void CommandLineArgsUtils::Note(const char* kind, const std::string& key) {
    Debugger::Log(std::string("Try get ") + kind + " value for key: " + key);
}

bool CommandLineArgsUtils::TryGetStringValue(const std::string& key, std::string& value) const {
    Note("string", key);
    const auto found = _args.find(key);
    if (found == _args.end()) return false;
    // Written only when the key exists, so a default that the caller put there survives a miss.
    value = found->second;
    return true;
}

bool CommandLineArgsUtils::GetBoolValue(const std::string& key) const {
    Note("bool", key);
    const auto found = _args.find(key);
    if (found == _args.end()) return false;
    const std::string& value = found->second;
    if (AreAlike(value, "true")) return true;
    if (AreAlike(value, "false")) return false;
    throw std::invalid_argument(key + " is neither true nor false");
}

int CommandLineArgsUtils::GetIntNumber(const std::string& key) const {
    Note("int", key);
    // `at` throws `std::out_of_range` for a missing key, unlike the `std::invalid_argument` for a
    // bad number below.
    const std::string& value = _args.at(key);
    int number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    // Refuses overflow as well as trailing text: "12a" stops at the "a" and is no number.
    if (error != std::errc() || end != value.data() + value.size())
        throw std::invalid_argument(key + " is no number");
    return number;
}

}  // namespace vantrel
