/*
 * Gathers success, cancellation and messages of a step. The message list is created with the first
 * message and held by a shared pointer, so a copied result with messages shares its list with the
 * original. Most setters end in the single-message AddMessage, where that list is made.
 */
#include "framework/core/result.h"

namespace vantrel {

Result::Result(bool success, std::string message, int errorCode) : _success(success), _errorCode(errorCode) {
    AddMessage(std::move(message));
}

const std::vector<std::string>& Result::Messages() const {
    // Static, so the returned reference stays valid although this result has no list.
    static const std::vector<std::string> none;
    return _messages ? *_messages : none;
}

void Result::AddMessage(std::string message) {
    if (!_messages) _messages = std::make_shared<std::vector<std::string>>();
    _messages->push_back(std::move(message));
}

void Result::SetFailure(std::string message) {
    _success = false;
    AddMessage(std::move(message));
}

void Result::SetFailure(const std::vector<std::string>& messages) {
    _success = false;
    AddMessage(messages);
}

void Result::AddMessage(const std::vector<std::string>& messages) {
    for (const std::string& message : messages) AddMessage(message);
}

void Result::SetCanceled(std::string message) {
    // A cancelled result also counts as failed; callers that treat the two differently must ask
    // Canceled first.
    _canceled = true;
    SetFailure(std::move(message));
}

void Result::Assert(bool condition, std::string message) {
    if (!condition) _success = false;
    AddMessage(std::move(message));
}

void Result::AssertError(bool condition, std::string message) {
    if (!condition) SetFailure(std::move(message));
}

Result& Result::AddResult(const Result& other) {
    if (other.Failed()) _success = false;
    if (!other._messages) return *this;
    if (!_messages) {
        _messages = other._messages;
    } else {
        // Inserting a vector's own range into itself is not allowed, hence the copy: a result with
        // two messages added to itself ends with four.
        const std::vector<std::string> added = *other._messages;  // may be the same list
        _messages->insert(_messages->end(), added.begin(), added.end());
    }
    return *this;
}

std::string Result::ToString() const {
    // A failure with the one message "x" and no subtitle gives "Result successful: False", then
    // "1: x".
    std::string text = _success ? "Result successful: True\n" : "Result successful: False\n";
    if (!_subTitle.empty()) text += _subTitle + "\n";
    int number = 0;
    for (const std::string& message : Messages()) text += std::to_string(++number) + ": " + message + "\n";
    return text;
}

}  // namespace vantrel
