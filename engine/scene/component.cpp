#include "engine/scene/component.h"

#include "engine/scene/scene.h"

namespace vantrel {

Scene& Component::GetScene() const { return _object->GetScene(); }

const Engine& Component::Engine() const { return _object->GetScene().Engine(); }

void Component::SetEnabled(bool enabled) {
    if (_isEnabled == enabled) return;
    _isEnabled = enabled;
    if (!_object) return;
    GetScene().OrderChanged();
    if (enabled) {
        _object->Activate(*this);
    } else {
        _object->Deactivate(*this);
    }
}

}  // namespace vantrel
