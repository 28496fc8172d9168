#include "framework/ui/dropdown.h"

#include "engine/input/input.h"
#include "engine/render/drawable.h"
#include "engine/scene/scene.h"
#include "framework/core/running_services.h"

namespace vantrel {

void Dropdown::OnStart() {
    _clicks.push_back(_button->AddListener([this] { Open(!_list->IsActive()); }));
    for (size_t i = 0; i < _options.size(); ++i) {
        SceneObject& row = _row->Object().Copy(_row->Object().Parent());
        row.GetBelow<ExtendedText>()->Translate(_options[i]);
        _clicks.push_back(row.Get<ExtendedButton>()->AddListener([this, i] { Choose(i); }));
    }
    _row->Object().SetActive(false);
    Choose(_value);
}

void Dropdown::OnUpdate() {
    Input& input = *Engine().input;
    if (!_list->IsActive() || !input.HasAnyInputBegan()) return;
    const Drawable* element = input.ElementAt(Object().GetScene(), input.PointerPosition());
    const SceneObject* touched = element ? &element->Object() : nullptr;
    while (touched && touched != &Object()) touched = touched->Parent();
    if (!touched) Open(false);
}

void Dropdown::Choose(size_t value) {
    _value = value;
    _caption->Translate(_options.at(value));
    Open(false);
}

void Dropdown::Open(bool isOpen) {
    _list->SetActive(isOpen);
    auto* back = RunningServices::Find<BackHandleService>();
    if (!back) return;
    isOpen ? back->Register(*this, BackHandlePriority::Popup) : back->Unregister(*this);
}

BackHandleResult Dropdown::OnBackButtonPressed() {
    Open(false);
    return BackHandleResult::Handled;
}

void Dropdown::OnDestroy() {
    if (auto* back = RunningServices::Find<BackHandleService>()) back->Unregister(*this);
    BaseView::OnDestroy();
}

}  // namespace vantrel
