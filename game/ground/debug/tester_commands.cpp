#include "game/ground/debug/tester_commands.h"

#include <stdexcept>

namespace vantrel {

int NumberIn(const std::string& argument) {
    const std::string word = argument.substr(0, argument.find(' '));
    size_t end = 0;
    const int number = std::stoi(word, &end);
    if (end != word.size()) throw std::invalid_argument("no number: " + word);
    return number;
}

int KnownNumberIn(const std::string& argument) {
    try {
        return NumberIn(argument);
    } catch (const std::logic_error&) {
        throw std::domain_error(argument);
    }
}

}  // namespace vantrel
