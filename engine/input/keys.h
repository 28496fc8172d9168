#pragma once

namespace vantrel {

/// The keys that write nothing, as `Input::EnteredText` has them: the way terminals send them.
namespace Keys {

constexpr char Back = '\b', Enter = '\n', Tab = '\t', Delete = '\x7f';
constexpr char Right = '\x1c', Left = '\x1d', Up = '\x1e', Down = '\x1f';
constexpr char Home = '\x02', End = '\x05';

/// A letter typed with the control key held: 'Z' for Ctrl+Z. B, E, H, I, J and M are taken by the keys above.
constexpr char Control(char letter) { return static_cast<char>(letter & 0x1f); }

}  // namespace Keys

}  // namespace vantrel
