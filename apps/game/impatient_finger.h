#pragma once

#include <string>

#include "engine/base/random.h"

namespace vantrel {

class Runtime;

/// A monkey test: a finger that taps about beside a script that plays as ever. While a popup comes, it
/// touches whatever is no button. None of that may change anything.
class ImpatientFinger {
public:
    explicit ImpatientFinger(Runtime& runtime) : _runtime(runtime) {}

    void AfterFrame();
    /// Describes what must never be seen and was; empty when all is well.
    const std::string& Fault() const { return _fault; }

private:
    bool LiesOnButton(Vec2 place);

    Runtime& _runtime;
    Random _chance{1};  ///< its own, so that the game deals the same tiles
    int _newestPopup = 0, _framesOfPopup = 0;
    std::string _fault;
};

}  // namespace vantrel
