#pragma once

namespace vantrel {

class SceneObject;

/// Lets a round button in the lobby stand back behind which nothing is left to do: it is pale, and below all
/// others of its column.
void StandBack(SceneObject& button, bool isDone);

}  // namespace vantrel
