#pragma once

namespace vantrel {

class SceneObject;

/// A round button in the lobby behind which nothing is left to do stands back: it is pale, and below all
/// others of its column.
void StandBack(SceneObject& button, bool isDone);

}  // namespace vantrel
