/*
 * Turns the first word of a tester's argument into a number, by one template for int and float,
 * and reports failure by exception.
 */
#include "game/ground/debug/tester_commands.h"

#include <charconv>
#include <stdexcept>

namespace vantrel {

template <class Number>
static Number FirstWordAs(const std::string& argument) {
    const std::string word = argument.substr(0, argument.find(' '));
    Number number{};
    const char* end = word.data() + word.size();
    const auto [rest, error] = std::from_chars(word.data(), end, number);
    // The whole word must be used up: "500 now" gives 500, but "5x" stops before the end and
    // throws, as does an empty argument.
    if (error != std::errc() || rest != end) throw std::invalid_argument("no number: " + word);
    return number;
}

int NumberIn(const std::string& argument) { return FirstWordAs<int>(argument); }
float DecimalIn(const std::string& argument) { return FirstWordAs<float>(argument); }

int KnownNumberIn(const std::string& argument) {
    try {
        return NumberIn(argument);
    } catch (const std::logic_error&) {
        // `std::invalid_argument` is a `std::logic_error`, so a bad number leaves here as the
        // error that stands for an unknown word.
        throw std::domain_error(argument);
    }
}

}  // namespace vantrel
