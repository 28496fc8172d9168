#pragma once

#include <string>

#include "engine/base/random.h"

namespace vantrel {

class Runtime;

/// Somebody who can't wait, beside a script that plays as ever: while a popup comes, a finger taps about on
/// it wherever no button lies. None of that may change anything.
class ImpatientFinger {
public:
    explicit ImpatientFinger(Runtime& runtime) : _runtime(runtime) {}

    void AfterFrame();
    /// What must never be seen and was, empty when all is well.
    const std::string& Fault() const { return _fault; }

private:
    bool LiesOnButton(Vec2 place);

    Runtime& _runtime;
    Random _chance{1};  ///< its own, for the game to deal the same tiles
    int _newestPopup = 0, _framesOfPopup = 0;
    std::string _fault;
};

}  // namespace vantrel
