#include "content/checker/view_check.h"

#include <algorithm>
#include <cctype>

#include "content/checker/file_in_hand.h"
#include "content/checker/known_names.h"
#include "engine/records/color.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/ui/layout_group.h"
#include "engine/views/view_words.h"
#include "framework/core/enum_names.h"
#include "framework/popups/action_button.h"
#include "framework/ui/context_fields.h"
#include "framework/ui/localized_text.h"
#include "game/level/levels/level_data.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

/// Whether a complaint such as "…: expected a link, not a number" can be about the value, or what is in it.
bool CanBeAbout(std::string_view complaint, const Value& value) {
    const auto says = [complaint](const char* given) {
        return complaint.find(std::string(", not a ") + given) != std::string_view::npos;
    };
    if (value.As<std::string>()) return !says("number") && !says("list");
    if (value.As<int64_t>() || value.As<double>()) return !says("text") && !says("list");
    const auto* list = value.As<Value::List>();
    return !list || says("list") ||
           std::ranges::any_of(*list, [=](const Value& element) { return CanBeAbout(complaint, element); });
}

/// The lines in which a view's text gives the field that a complaint names: "…: Label._text: …", or
/// "…: Label._text is unset".
std::vector<int> LinesOfField(const LinedText& text, std::string_view complaint) {
    std::vector<int> lines;
    ForEachEntry(text.Content(), [&](const auto& component) {
        for (const auto& field : Entries(IsClassName(component.first) ? &component.second : nullptr)) {
            const std::string name = ": " + component.first + "." + field.first;
            const bool isNamed = complaint.find(name + ":") != std::string_view::npos ||
                                 complaint.find(name + " ") != std::string_view::npos;
            if (isNamed && CanBeAbout(complaint, field.second)) lines.push_back(text.LineOf(field));
        }
    });
    return lines;
}

/// What is wrong with a component's field although it can be read, empty when it is sound.
std::string FaultOfField(std::string_view component, const Value& fields,
                         const Value::Map::value_type& field) {
    const auto& [name, value] = field;
    if (component == "ScaleTransition" && name == "_animateTime" && !IsParameter(value) &&
        value.Number() <= 0)
        return "needs some time, or it jumps";
    constexpr std::string_view ofButtons[] = {"HoverScale", "HoverEase", "HoverEffectDuration", "PunchScale",
                                              "PunchEffectDuration"};
    if (std::ranges::find(ofButtons, name) != std::end(ofButtons) && !fields.Find("UseCustomSettings"))
        return "counts only beside \"UseCustomSettings\": true";
    const auto* list = value.As<Value::List>();
    if (name == "HoverScale" && list &&
        std::ranges::any_of(*list, [](const Value& number) { return number.Number() < 0; }))
        return "can't be less than nothing";
    return {};
}

/// Whether a text is the name of a colour, and neither its code nor a text like "#1".
bool IsNameOfColour(std::string_view text) {
    Color code;
    return text.size() > 1 && text[0] == '#' && std::isalpha(static_cast<unsigned char>(text[1])) &&
           !ColorFromText(code, text);
}

/// The name that a complaint does not know: "…: there is no Sprite "lantenr"".
std::string_view UnknownName(std::string_view complaint) {
    for (const std::string_view words :
         {"there is no Sprite \"", "there is no view \"", "there is no such member: \""}) {
        const size_t at = complaint.find(words);
        if (at == complaint.npos) continue;
        complaint.remove_prefix(at + words.size());
        return complaint.substr(0, complaint.find('"'));
    }
    return {};
}

/// A countdown knows four values: days, hours, minutes and seconds.
bool IsTemplateOfTime(std::string_view key) {
    return key == "PrimaryTextFormater" || key == "SecondaryTextFormater";
}

/// A field as the view's file has set it, whoever else may see it.
template <class T>
const T& FieldOf(const Component& component, std::string_view name) {
    const FieldInfo& field = *component.Class().fields->Find(name);
    return *static_cast<const T*>(field.In(static_cast<const void*>(&component)));
}

/// What a label says, or will say once it is switched on.
std::string TextOf(const Label& label) {
    return label.Text().empty() ? FieldOf<std::string>(label, "_localizationKey") : label.Text();
}

/// Whether a view above the object lets others fill its context fields.
bool IsInContext(const SceneObject& object) {
    const auto allows = [](const BaseView* view) { return view->EnableContext(); };
    const SceneObject* above = object.Parent();
    return above && (std::ranges::any_of(above->GetAll<BaseView>(), allows) || IsInContext(*above));
}

bool LiesIn(const SceneObject& object, const SceneObject& other) {
    return &object == &other || (object.Parent() && LiesIn(*object.Parent(), other));
}

/// Whether a button scales something that lies in something else that it scales, so that both add up.
bool ScalesTwice(const ExtendedButton& button) {
    const auto& scaling = FieldOf<GraphicScaleGovernor>(button, "_graphicScaleGovernor");
    const FieldInfo& field = *RecordOf<GraphicScaleGovernor>().Find("_targets");
    const auto& targets = *static_cast<const std::vector<Ref<SceneObject>>*>(field.In(&scaling));
    for (size_t i = 0; i < targets.size(); ++i) {
        for (size_t j = 0; j < targets.size(); ++j) {
            if (i != j && targets[i] && targets[j] && LiesIn(*targets[i], *targets[j])) return true;
        }
    }
    return false;
}

}  // namespace

std::string ViewCheck::View::PlaceOf(const Value::Map::value_type& entry) const {
    return file.string() + ":" + std::to_string(text->LineOf(entry));
}

ViewCheck::ViewCheck(const fs::path& content, const KnownNames& names, const Languages& languages,
                     Runtime& runtime)
    : _folder(content / "views"), _names(names), _languages(languages), _runtime(runtime) {
    for (const fs::path& file : FilesIn(_folder))
        _views[file.stem()] = {file, std::make_unique<LinedText>(ReadFile(file).value_or(""))};
}

void ViewCheck::Add(const std::string& place, const std::string& what) {
    if (_told.insert(place + what).second) _faults.push_back(place + ": " + what);
}

void ViewCheck::CheckWords() {
    for (const auto& [name, view] : _views) CheckWords(name, view);
    CheckTiles();
}

void ViewCheck::CheckWords(const std::string& name, const View& view) {
    const auto textOf = [this](std::string_view other) -> const Value* {
        const auto found = _views.find(other);
        return found == _views.end() ? nullptr : &found->second.text->Content();
    };
    const Value& text = view.text->Content();
    FindRepeated(text, [&](const auto& entry, const std::string& what) { Add(view.PlaceOf(entry), what); });
    if (text.IsNone()) return Add(view.file, "the view " + name + " is no JSON");
    for (const ViewSlip& slip : FindViewSlips(text, _runtime.components, textOf))
        Add(view.PlaceOf(*slip.entry), slip.what);
    ForEachEntry(text, [&](const auto& entry) {
        for (const std::string& missing : _names.Missing(entry)) Add(view.PlaceOf(entry), missing);
        for (const std::string_view colour : TextsIn(entry.second)) {
            if (IsNameOfColour(colour) && !_names.Has("colour", colour.substr(1)))
                Add(view.PlaceOf(entry),
                    "there is no colour called \"" + std::string(colour.substr(1)) + "\"");
        }
        if (IsClassName(entry.first)) CheckMotions(view, entry.second);
        if ((entry.first.ends_with("Duration") || entry.first.ends_with("Time")) && entry.second.Number() < 0)
            Add(view.PlaceOf(entry), "\"" + entry.first + "\" can't be less than nothing");
        if (entry.first.ends_with("Callouts")) {  // one of a list, chosen when the view is shown
            for (const std::string_view words : TextsIn(entry.second)) {
                if (!IsKnown(_languages, words))
                    Add(view.PlaceOf(entry), "no language has \"" + std::string(words) + "\"");
            }
        }
        for (const auto& field : Entries(IsClassName(entry.first) ? &entry.second : nullptr)) {
            const std::string fault = FaultOfField(entry.first, entry.second, field);
            if (!fault.empty()) Add(view.PlaceOf(field), "\"" + field.first + "\" " + fault);
        }
        for (const std::string& place :
             VariablesOf(IsTemplateOfTime(entry.first) ? std::string(entry.second.Text()) : std::string())) {
            if (place.size() != 1 || place[0] < '0' || place[0] > '3')
                Add(view.PlaceOf(entry), "{" + place +
                                             "} is none of {0} days, {1} hours, {2} minutes and {3} "
                                             "seconds");
        }
    });
}

/// A component that plays clips knows them by names of its own, or by those of the clips.
void ViewCheck::CheckMotions(const View& view, const Value& player) {
    const Value* clips = player.Find("_clips");
    const auto check = [&](const Value::Map::value_type& entry) {
        const std::string name(entry.second.Text());
        if (!IsParameter(entry.second) && !_names.Has("motion", name))
            Add(view.PlaceOf(entry), "there is no motion called \"" + name + "\"");
    };
    for (const auto& clip : Entries(clips)) check(clip);
    for (const auto& field : Entries(&player)) {
        if (field.first == "_startState" && !(clips && clips->Find(field.second.Text()))) check(field);
    }
}

/// Checks that there is a look for each kind of tile and effect that a level may have.
void ViewCheck::CheckTiles() {
    for (const TileKind& kind : TileKinds()) {
        if (!kind.IsOffered || MakeTile(kind.Type).SpecialTileType == SpecialTileType::Undefined) continue;
        const bool lies = kind.Effect != SpecialTileEffect::Undefined;
        const std::string view = std::string(EnumName(kind.Type)) + (lies ? "TileEffect" : "TileView");
        if (!_views.contains(view))
            Add(_folder, "there is no " + view + ".json, so such tiles can't be seen");
    }
}

void ViewCheck::CheckLinks() {
    for (const std::string& fault : _runtime.views.ValidateViews(_runtime.scene).faults) {
        // "the view Shop: Shop/title: Label._text: …", or "Shop/title: Label._text is unset"
        const size_t start = fault.starts_with("the view ") ? 9 : 0;
        const std::string built = fault.substr(start, fault.find_first_of("/:", start) - start);
        std::vector<std::string> own, used;
        for (const auto& [name, view] : _views) {
            for (const int line : LinesOfField(*view.text, fault))
                (name == built ? own : used).push_back(view.file.string() + ":" + std::to_string(line));
        }
        const std::vector<std::string>& places = own.empty() ? used : own;
        if (places.size() == 1) {
            if (_told.insert(places[0]).second) _faults.push_back(places[0] + ": " + fault);
        } else {
            Add(_views.contains(built) ? PlaceOfText(built, UnknownName(fault)) : _folder.string(), fault);
        }
    }
}

/// Shows each view first as the game finds it, then with its samples.
void ViewCheck::CheckLife() {
    std::vector<std::string> complaints;
    SetLogListener([&](const LogLine& line) {
        complaints.push_back(std::string(line.message) + (line.metaData.empty() ? "" : " ") +
                             std::string(line.metaData));
    });
    for (const bool hasSamples : {false, true}) {
        if (hasSamples) _runtime.views.ShowSamples();
        for (const auto& [name, view] : _views) {
            const FileInHand inHand(view.file);
            const Ref<SceneObject> object(_runtime.views.Create(_runtime.scene, name, nullptr));
            if (object) hasSamples ? CheckFields(name, *object) : CheckTexts(name, *object);
            for (int frame = 0; hasSamples && frame < 3; ++frame) _runtime.Step(1 / 60.0, 1 / 60.0);
            if (object && hasSamples) CheckRoom(name, *object);  // some views end by themselves
            _runtime.scene.Clear();
            for (const std::string& complaint : std::exchange(complaints, {})) Add(view.file, complaint);
        }
    }
    SetLogListener({});
}

void ViewCheck::CheckTexts(const std::string& name, const SceneObject& view) {
    if (name == "Effects" || name == "Pieces" || name == "LevelEditor") return;  // no player sees them
    for (const Label* label : view.GetAllBelow<ExtendedText>()) {
        const std::string text = TextOf(*label);
        if (!text.empty() && !IsKnown(_languages, text))
            Add(PlaceOfText(name, text), "no language has \"" + text + "\"");
    }
}

void ViewCheck::CheckFields(const std::string& name, const SceneObject& view) {
    for (const BaseView* part : view.GetAllBelow<BaseView>()) {
        if (part->EnableContext()) ValidateContextFields(*part);
    }
    const auto add = [&](const Component& part, const std::string& what) {
        Add(_views[name].file, part.Object().Name() + " " + what);
    };
    for (const ContextField* field : view.GetAllBelow<ContextField>()) {
        if (!IsInContext(field->Object())) add(*field, "waits for a context that no view above it allows");
    }
    for (const ExtendedButton* button : view.GetAllBelow<ExtendedButton>()) {
        if (ScalesTwice(*button))
            add(*button, "scales something twice, since one of its targets lies in another");
    }
    for (const ActionButton* button : view.GetAllBelow<ActionButton>()) {
        const std::string& action = FieldOf<std::string>(*button, "_actionType");
        if (!action.empty() && !FieldOf<std::vector<NamedListener>>(*button, "_onClick").empty())
            add(*button, "has both the action " + action + " and \"_onClick\": a click would do two things");
    }
}

/// The row that gives a word the width that it takes, so that the row's own width is the room. None for a
/// label with a width of its own.
static const LayoutGroup* RowOf(const Label& label) {
    const SceneObject* parent = label.Object().Parent();
    const LayoutGroup* row = parent ? parent->Get<LayoutGroup>() : nullptr;
    return row && row->Kind() == LayoutKind::Row && FieldOf<bool>(*row, "_controlWidth") ? row : nullptr;
}

/// Checks that each text fits its label in each language, at the smallest size that the label allows.
void ViewCheck::CheckRoom(const std::string& name, const SceneObject& view) {
    for (Label* label : view.GetAllBelow<ExtendedText>()) {
        if (!label->Object().Rect()) continue;
        const std::string text = TextOf(*label);
        std::set<std::string> translations;
        for (const auto& [language, texts] : _languages) {
            if (const auto known = texts.find(text); known != texts.end()) translations.insert(known->second);
        }
        if (translations.empty()) translations.insert(text);  // a number, or a sample
        Vec2 room = label->Object().Rect()->Size();
        const LayoutGroup* row = RowOf(*label);
        if (row) room.x = row->Object().Rect()->Size().x;
        if (const float smallest = FieldOf<float>(*label, "_minFontSize"); smallest > 0)
            label->SetFontSize(smallest);
        for (const std::string& translation : translations) {
            label->SetText(translation);
            Vec2 size = label->SizeWithin(room.x);
            if (row) size.x = row->PreferredSize().x;
            // A line may be a little higher than its place, since few letters take all of it.
            if (size.x > room.x + 2 || size.y > room.y * 1.2f)
                Add(PlaceOfText(name, text), "there is no room for \"" + translation + "\" in " + name +
                                                 ", " + label->Object().Name());
        }
    }
}

/// The file and line where a view has this text, which may be in a file that it uses.
std::string ViewCheck::PlaceOfText(const std::string& name, std::string_view text) const {
    std::string own, used;
    for (const auto& [other, view] : _views) {
        ForEachEntry(view.text->Content(), [&, &other = other, &view = view](const auto& entry) {
            std::string& place = other == name ? own : used;
            if (place.empty() && !text.empty() && entry.second.Text() == text) place = view.PlaceOf(entry);
        });
    }
    if (!own.empty()) return own;
    return used.empty() ? _views.find(name)->second.file.string() : used;
}

}  // namespace vantrel
