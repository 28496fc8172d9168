#include "tools/editor/field_list.h"

#include <algorithm>
#include <charconv>

#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/views/view_files.h"
#include "framework/ui/typed_text.h"

namespace vantrel {

void FieldList::Show(std::vector<EditorField> fields) {
    const auto isSameRow = [](const std::unique_ptr<Row>& row, const EditorField& field) {
        return row->field.Name == field.Name && row->field.Kind == field.Kind && row->field.Max == field.Max;
    };
    _isShowing = true;
    if (!std::ranges::equal(_rows, fields, isSameRow)) {
        for (const auto& row : _rows) row->object->Destroy();
        _rows.clear();
        for (EditorField& field : fields) AddRow(std::move(field));
    } else {
        for (size_t i = 0; i < fields.size(); ++i) _rows[i]->field = std::move(fields[i]);
    }
    for (const auto& row : _rows) ShowValue(*row);
    _isShowing = false;
}

std::string FieldList::HelpAt(Vec2 world) const {
    for (const auto& row : _rows) {
        const SceneObject& object = *row->object;
        if (object.Rect()->LocalBox().Contains(object.ToLocal(world))) return row->field.Help;
    }
    return {};
}

void FieldList::AddRow(EditorField field) {
    const Engine& engine = _container->GetScene().Engine();
    SceneObject& object = *engine.views->Create(_container->GetScene(), "LevelEditorField", _container.Get());
    object.SetName(field.Name);
    object.Find("label")->Get<Label>()->SetText(field.Name);
    Row& row = *_rows.emplace_back(std::make_unique<Row>());
    row.object = object;

    const FieldKind kind = field.Kind;
    const bool hasSlider = kind == FieldKind::Number || kind == FieldKind::Choice;
    object.Find("slider")->SetActive(hasSlider);
    object.Find("choice")->SetActive(kind == FieldKind::Choice);
    object.Find("number")->SetActive(kind == FieldKind::Number);
    object.Find("switch")->SetActive(kind == FieldKind::Switch);
    object.Find("text")->SetActive(kind == FieldKind::Text);

    const auto set = [this, &row](int value) {
        if (_isShowing) return;
        value = std::clamp(value / row.field.Step * row.field.Step, row.field.Min, row.field.Max);
        if (std::exchange(row.field.Value, value) != value) row.field.Set(value);
        ShowValue(row);
    };
    auto& slider = *object.Find("slider")->Get<Slider>();
    slider.SetRange(static_cast<float>(field.Min), static_cast<float>(field.Max));
    row.subscriptions.push_back(
        slider.OnValueChanged.Add([set](float value) { set(static_cast<int>(value)); }));
    row.subscriptions.push_back(
        object.Find("switch")->Get<Toggle>()->OnValueChanged.Add([set](bool isOn) { set(isOn); }));
    auto& number = *object.Find("number")->Get<InputField>();
    number.Object().Find("text")->Add<TypedText>().StartsEmpty = true;
    row.subscriptions.push_back(number.OnEndEdit.Add([set, &row, &number](const std::string& text) {
        int value = text.empty() ? row.field.Value : row.field.Min;
        std::from_chars(text.data(), text.data() + text.size(), value);
        set(value);
    }));
    auto& text = *object.Find("text")->Get<InputField>();
    text.Object().Find("text")->Add<TypedText>().StartsEmpty = field.IsTypedAnew;
    row.subscriptions.push_back(text.OnEndEdit.Add([&row, &text](const std::string& typed) {
        if (typed != row.field.Text && row.field.SetText(typed)) row.field.Text = typed;
        text.SetText(row.field.Text);
    }));
    row.field = std::move(field);
}

void FieldList::ShowValue(Row& row) {
    SceneObject& object = *row.object;
    const EditorField& field = row.field;
    object.Find("slider")->Get<Slider>()->SetValue(static_cast<float>(field.Value));
    object.Find("switch")->Get<Toggle>()->SetOnSilently(field.Value != 0);
    auto& number = *object.Find("number")->Get<InputField>();
    if (!number.IsEditing()) number.SetText(std::to_string(field.Value));
    auto& text = *object.Find("text")->Get<InputField>();
    if (!text.IsEditing()) text.SetText(field.Text);
    if (field.Kind == FieldKind::Choice) {
        const int choice = std::clamp(field.Value - field.Min, 0, static_cast<int>(field.Choices.size()) - 1);
        object.Find("choice")->Get<Label>()->SetText(field.Choices[static_cast<size_t>(choice)]);
    }
}

}  // namespace vantrel
