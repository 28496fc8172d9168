#include "framework/ui/dropdown.h"

#include "engine/scene/scene.h"

namespace vantrel {

void Dropdown::OnStart() {
    _clicks.push_back(_button->AddListener([this] { _list->SetActive(!_list->IsActive()); }));
    for (size_t i = 0; i < _options.size(); ++i) {
        SceneObject& row = _row->Object().Copy(_row->Object().Parent());
        row.GetBelow<ExtendedText>()->Translate(_options[i]);
        _clicks.push_back(row.Get<ExtendedButton>()->AddListener([this, i] { Choose(i); }));
    }
    _row->Object().SetActive(false);
    Choose(_value);
}

void Dropdown::Choose(size_t value) {
    _value = value;
    _caption->Translate(_options.at(value));
    _list->SetActive(false);
}

}  // namespace vantrel
