#pragma once

#include <algorithm>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace vantrel {

/// How an asynchronous step ended: whether it worked, readable messages, and an error code where there is
/// one.
///
/// Steps never throw at their caller; they call back with a result. A result without messages that takes over
/// those of another shares the other's list: what is added to either later shows in both.
class Result {
public:
    Result() = default;
    Result(bool success, std::string message, int errorCode = 0);

    /// A failure with the exception's message. Where it comes from stands in the log of whoever caught it.
    explicit Result(const std::exception& exception)
        : Result(false, exception.what() + std::string(" stack: ")) {}

    static Result Successful() { return {}; }
    static Result Failure(std::string message, int errorCode = 0) {
        return {false, std::move(message), errorCode};
    }

    bool Success() const { return _success; }
    bool Failed() const { return !_success; }
    bool Canceled() const { return _canceled; }
    int ErrorCode() const { return _errorCode; }
    const std::vector<std::string>& Messages() const;

    void SetFailure(std::string message);
    void SetFailure(const std::vector<std::string>& messages);
    void SetCanceled(std::string message);
    void SetSuccess() { _success = true; }
    void SetSubTitle(std::string subTitle) { _subTitle = std::move(subTitle); }
    void AddMessage(std::string message);
    void AddMessage(const std::vector<std::string>& messages);
    /// Fails when the condition is false. The message is kept in either case.
    void Assert(bool condition, std::string message);
    /// Fails when the condition is false. The message is only kept then.
    void AssertError(bool condition, std::string message);

    /// Takes over another result: its failure spreads to this one, its success never repairs it. Its messages
    /// come along, its code does not.
    Result& AddResult(const Result& other);
    friend Result& operator+(Result& a, const Result& b) { return a.AddResult(b); }

    /// The whole result as a text: "Result successful: True", then the subtitle and the numbered messages, a
    /// line each.
    std::string ToString() const;

private:
    bool _success = true;
    bool _canceled = false;
    int _errorCode = 0;
    std::string _subTitle;
    std::shared_ptr<std::vector<std::string>> _messages;
};

/// Fails when the object is not there. `name` is the member's, for the message.
template <class T>
void ValidateObjectAssigned(Result& result, const std::string& name, const T& object) {
    result.AssertError(static_cast<bool>(object), name + ": object must be assigned");
}
template <class TList>
void ValidateCollectionAssigned(Result& result, const std::string& name, const TList& list, size_t minimum) {
    const auto missing = std::ranges::find_if(list, [](const auto& object) { return !object; });
    const size_t count = static_cast<size_t>(missing - list.begin()) + (missing == list.end() ? 0 : 1);
    result.AssertError(missing == list.end(), name + ": cannot contain null elements");
    result.AssertError(count >= minimum, name + ": must include minimum elements " + std::to_string(count) +
                                             "/" + std::to_string(minimum));
}
inline void ValidateExpression(Result& result, const std::string& text, bool condition) {
    result.AssertError(condition, "condition failed: " + text);
}

/// A result that hands something on.
template <class T>
class ResultOf : public Result {
public:
    ResultOf() = default;
    explicit ResultOf(T data) : Data(std::move(data)) {}
    ResultOf(const Result& result, T data = {}) : Result(result), Data(std::move(data)) {}

    static ResultOf Failure(std::string message, int errorCode = 0) {
        return Result::Failure(std::move(message), errorCode);
    }

    T Data{};
};

/// The callback that is told when a step has ended. An empty one is allowed everywhere.
using Done = std::function<void(const Result&)>;

inline void Report(const Done& done, const Result& result = {}) {
    if (done) done(result);
}

}  // namespace vantrel
