#pragma once

#include <string>

#include "engine/scene/component.h"
#include "engine/scene/links.h"

namespace vantrel {

struct Sprite;

/// How one kind of play looks and sounds. What lies below it is shown behind the board.
class PlayLook : public Component {
public:
    std::string _musicClip = "music_level";
    const Sprite* _rack = nullptr;
    const Sprite* _tileFace = nullptr;  ///< of plain tiles; none for the usual one
    float _boardTop = 8.6f;             ///< boards lie below it, and above the rack
    Vec2 _rackPlace{0, -6.65f};
    bool _cutsTiles = false;  ///< three alike are sliced, and the phone keeps still

    static constexpr FieldNote fieldNotes[] = {{"_tileFace", MayBeUnset}};

    BOOST_DESCRIBE_CLASS(PlayLook, (Component),
                         (_musicClip, _rack, _tileFace, _boardTop, _rackPlace, _cutsTiles), (), ())
};

/// The looks of all plays, each on an object below it that has the play's name. A play without one gets
/// "Default".
class PlayLooks : public Component {
public:
    /// Shows the look of a play instead of the one that is shown now, which fades into it.
    PlayLook& Show(const std::string& name);

    BOOST_DESCRIBE_CLASS(PlayLooks, (Component), (), (), ())
};

}  // namespace vantrel
