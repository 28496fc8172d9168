/*
 * Turns view texts into trees of scene objects in two passes. `BuildObject` makes the objects and
 * components first and queues field values and samples in an `Unfinished`; `Finish` then fills
 * them in, when the objects that links name exist. `Build` runs both passes under a switched-off
 * object and only then hands the result to its parent. Mistakes go through `Complain`, to the log
 * or, between two calls of `Try`, into a `Trial`, so checks run the same code as real builds.
 * `_where` and `_trial` are shared by all of this, so two builds must not overlap.
 */
#include "engine/views/view_files.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/bundles/asset_source.h"
#include "engine/records/record_reader.h"
#include "engine/scene/scene.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_links.h"
#include "engine/views/view_words.h"

namespace vantrel {

namespace {

constexpr double PlainStep = 180;

// A lone number counts for both axes, and a list of fewer than two entries gives `otherwise`. Only
// `otherwise.x` reaches the lone number, so both halves of a fallback have to be equal, as they
// are in the calls here.
Vec2 ReadPair(const Value& value, Vec2 otherwise) {
    const auto* list = value.As<Value::List>();
    if (!list) {
        const float both = static_cast<float>(value.Number(static_cast<double>(otherwise.x)));
        return {both, both};
    }
    return list->size() < 2
               ? otherwise
               : Vec2{static_cast<float>((*list)[0].Number()), static_cast<float>((*list)[1].Number())};
}

/// Hangs the rectangle on its parent.
void PlaceRect(RectTransform& rect, const Value& node) {
    // An axis that "at" does not mention stays in the middle: "top" gives {0.5, 1}, "top left"
    // gives {0, 1}.
    Vec2 point{0.5f, 0.5f};
    bool fillsX = false, fillsY = false;
    std::string_view at = node.Find("at") ? node.Find("at")->Text() : "";
    if (at.starts_with("fill")) {
        // Skips "fill" and the space after it; the `min` keeps `substr` from throwing on a bare
        // "fill", which leaves no edge and so fills both axes. "fill top" fills only x, and y
        // hangs on the top edge.
        const std::string_view edge = at.substr(std::min<size_t>(5, at.size()));
        fillsX = edge != "left" && edge != "right";
        fillsY = edge != "top" && edge != "bottom";
    }
    const auto has = [at](std::string_view side) { return at.find(side) != std::string_view::npos; };
    if (has("left")) point.x = 0;
    if (has("right")) point.x = 1;
    if (has("bottom")) point.y = 0;
    if (has("top")) point.y = 1;

    // The pivot has to be set first, because the way to it is worked out from `rect.Pivot()`
    // below.
    if (const Value* pivot = node.Find("pivot")) rect.SetPivot(ReadPair(*pivot, {0.5f, 0.5f}));
    rect.SetAnchors({fillsX ? 0 : point.x, fillsY ? 0 : point.y},
                    {fillsX ? 1 : point.x, fillsY ? 1 : point.y});
    Vec2 size = node.Find("size") ? ReadPair(*node.Find("size"), {100, 100}) : Vec2{100, 100};
    Vec2 shift = node.Find("position") ? ReadPair(*node.Find("position"), {}) : Vec2{};
    if (fillsX || fillsY) {
        Vec2 marginMin, marginMax;
        if (const Value* margin = node.Find("margin");
            margin && margin->As<Value::List>() && margin->As<Value::List>()->size() == 4) {
            const auto& m = *margin->As<Value::List>();
            marginMin = {static_cast<float>(m[0].Number()), static_cast<float>(m[1].Number())};
            marginMax = {static_cast<float>(m[2].Number()), static_cast<float>(m[3].Number())};
        }
        // On an axis that fills, the size is what is added to the parent's, and replaces a given
        // "size". Margins of 10 left and 30 right give -40, so a parent 600 wide leaves 560, and
        // the middle moves by (10 - 30) / 2 = -10.
        if (fillsX) size.x = -marginMin.x - marginMax.x, shift.x += (marginMin.x - marginMax.x) / 2;
        if (fillsY) size.y = -marginMin.y - marginMax.y, shift.y += (marginMin.y - marginMax.y) / 2;
    }
    rect.SetSizeDelta(size);
    // From the parent's point to the same point of the rectangle, whatever its pivot is.
    const Vec2 own{fillsX ? 0.5f : point.x, fillsY ? 0.5f : point.y};
    // Hung on "top" with height 80 and pivot 0.5, the pivot lies (0.5 - 1) * 80 = -40 from the top
    // edge. With a position of -20 the anchored y is -60.
    const Vec2 toPivot{fillsX ? 0 : (rect.Pivot().x - own.x) * size.x,
                       fillsY ? 0 : (rect.Pivot().y - own.y) * size.y};
    rect.SetAnchoredPosition(shift + toPivot);
}

}  // namespace

void ViewFiles::Complain(std::string_view view, const std::string& what) {
    const std::string fault = "the view " + std::string(view) + ": " + what;
    _trial ? _trial->faults.push_back(fault) : LogError(fault);
}

// Starts a trial, or ends it with null. The trial belongs to the caller, who must end it before it
// goes out of scope.
void ViewFiles::Try(Trial* trial) {
    _trial = trial;
    _texts.IsTrial = trial != nullptr;
}

void ViewFiles::ReplaceByNewer(const std::string& name, const std::string& text, std::string own) {
    Replace(name, text);
    _own[name] = std::move(own);
    // Views use each other, so one that has passed may now contain the new text and must be tried
    // again.
    _tried.clear();
}

/// Builds the view where nobody sees it, and notes what it lacks.
ViewFiles::Trial ViewFiles::TryOut(Scene& scene, std::string_view name) {
    Trial trial;
    const Value* text = _texts.Find(name);
    if (!text || text->IsNone()) return trial;
    Try(&trial);
    SceneObject& asleep = scene.Create("asleep");
    asleep.SetActive(false);
    // Has to come before `Destroy`: `open` holds the addresses of fields inside the components of
    // this tree.
    FindUnsetLinks(Build(scene, *text, &asleep, name), trial.open, trial.unset);
    asleep.Destroy();
    Try(nullptr);
    return trial;
}

// Only unset links count as obstacles. Without one the answer is empty, even if the trial noted
// other faults; with one, those faults come first in the list.
std::vector<std::string> ViewFiles::FindObstacles(Scene& scene, std::string_view name) {
    Trial trial = TryOut(scene, name);
    if (trial.unset.empty()) return {};
    trial.faults.insert(trial.faults.end(), trial.unset.begin(), trial.unset.end());
    return trial.faults;
}

void ViewFiles::TryNewer(Scene& scene, std::string_view name) {
    // Does nothing while no text is replaced or a trial runs. The insert marks the name before it
    // is tried, so a view is tried once until the next `ReplaceByNewer`.
    if (_own.empty() || _trial || !_tried.insert(std::string(name)).second) return;
    const std::vector<std::string> unset = TryOut(scene, name).unset;
    if (unset.empty()) return;
    LogError("newer views lack what the game needs: " + unset.front());
    // The exchange empties `_own`, so that later calls return at once.
    for (const auto& [newer, own] : std::exchange(_own, {})) Replace(newer, own);
}

// Fields are queued and not filled here, as a link may name an object that comes later in the
// text.
SceneObject& ViewFiles::BuildObject(Scene& scene, const Value& node, SceneObject* parent, Unfinished& rest) {
    SceneObject& object =
        scene.Create(std::string(node.Find("name") ? node.Find("name")->Text() : "object"), parent);
    if (const Value* place = node.Find("place")) {
        object.SetLocalPosition(ReadPair(*place, {}));
    } else {
        PlaceRect(object.AddRect(), node);
    }
    if (const Value* scale = node.Find("scale")) object.SetLocalScale(ReadPair(*scale, {1, 1}));
    if (const Value* rotation = node.Find("rotation"))
        object.SetLocalRotation(static_cast<float>(rotation->Number()));
    // Comes after the placing, which sets x and y; those are read back and kept.
    if (const Value* z = node.Find("z")) {
        const Vec3 at = object.LocalPosition();
        object.SetLocalPosition({at.x, at.y, static_cast<float>(z->Number())});
    }
    if (const Value* active = node.Find("active")) object.SetActive(active->IsTrue());

    for (const auto& [key, fields] : Entries(&node)) {
        if (!IsClassName(key)) continue;
        if (const ComponentClass* type = _classes.Find(key)) {
            rest.components.push_back({&object.Add(*type), fields});
        } else {
            Complain(_where, "there is no component " + key + " for " + object.Name());
        }
    }
    if (const Value* children = node.Find("children"); children && children->As<Value::List>()) {
        for (const Value& child : *children->As<Value::List>()) BuildObject(scene, child, &object, rest);
    }
    // Waits for the children, since the paths lead into them. The changes are queued behind the
    // children's own fields, so where both give a field, the one from "set" is written last and
    // stays.
    if (const Value* changes = node.Find("set")) {
        for (const auto& [path, change] : Entries(changes)) {
            if (SceneObject* target = FindToChange(object, path)) Change(*target, change, rest);
        }
    }
    if (const Value* sample = node.Find("sample")) rest.samples.push_back({&object, *sample});
    return object;
}

// If nothing is found, the message here replaces the one from `FindPart`. If a target comes with a
// fault, the fault is reported and the target is still used.
SceneObject* ViewFiles::FindToChange(SceneObject& above, std::string_view path) {
    std::string fault;
    SceneObject* target = FindPart(above, path, fault);
    if (!target) fault = "there is nothing called " + std::string(path) + " to change";
    if (!fault.empty()) Complain(_where, above.Name() + ": " + fault);
    return target;
}

// Places the rectangle only if one of the three keys is given. `PlaceRect` then starts from its
// defaults, so "size" alone also puts the object back in the middle of its parent.
void ViewFiles::Change(SceneObject& object, const Value& change, Unfinished& rest) {
    if (change.Find("at") || change.Find("position") || change.Find("size"))
        PlaceRect(object.AddRect(), change);
    if (const Value* scale = change.Find("scale")) object.SetLocalScale(ReadPair(*scale, {1, 1}));
    if (const Value* active = change.Find("active")) object.SetActive(active->IsTrue());
    for (const auto& [key, fields] : Entries(&change)) {
        const ComponentClass* type = IsClassName(key) ? _classes.Find(key) : nullptr;
        if (!type) continue;
        const auto& components = object.Components();
        // Compares the exact type, so an object of a derived class does not match. A component
        // that is found is filled again, and fields that the change leaves out keep their values.
        const auto found =
            std::ranges::find_if(components, [&](const auto& c) { return typeid(*c) == *type->type; });
        rest.components.push_back({found == components.end() ? &object.Add(*type) : found->get(), fields});
    }
}

/// Fills the fields when all that they can link to is there, then puts the samples in.
void ViewFiles::Finish(const Unfinished& rest) {
    for (const auto& [component, fields] : rest.components) {
        const ComponentClass& type = component->Class();
        // The path is told from the cradle down, so a complaint reads like "Shop: Panel._missing:
        // …".
        const auto place = [&, component = component](const std::string& field) {
            return PathOf(component->Object(), rest.cradle) + ": " + std::string(type.name) + "." + field +
                   ": ";
        };
        // One field after the other: a mistake in one costs no more than that one.
        for (const auto& [name, value] : Entries(&fields)) {
            const FieldInfo* field = type.fields->Find(name);
            if (!field) {
                Complain(_where, place(name) + "there is no such field");
                continue;
            }
            void* target = field->In(static_cast<void*>(component));
            // In a trial a value can still be a bare parameter such as "$title". It is not read;
            // the field's address is noted instead, so that the check for unset links does not
            // report it.
            if (_trial && IsParameter(value)) {
                _trial->open.insert(target);
                continue;
            }
            // Made anew for each field, so that a link's fault is told with the field it belongs
            // to.
            TreeLinks links(_assets, component->Object());
            RecordReader reader(field->type(), target, &links);
            if (!reader.Replay(value)) Complain(_where, place(name) + reader.Error());
            if (!links.Fault().empty()) Complain(_where, place(name) + links.Fault());
        }
    }
    // From the inside out, so that a view has the last word on the pieces that it uses.
    for (const auto& [object, sample] : rest.samples) Show(*object, sample, rest.cradle);
}

void ViewFiles::Show(SceneObject& object, const Value& sample, const SceneObject* cradle) {
    if (const bool* isShown = sample.As<bool>()) {
        object.SetActive(*isShown);
    } else if (const auto* copies = sample.As<Value::List>()) {
        // The object itself serves the first entry. The copies are made before any sample goes in,
        // so they start out alike: three entries make two copies. An empty list makes none and
        // hides the object.
        std::vector<SceneObject*> shown{&object};
        while (shown.size() < copies->size()) shown.push_back(&object.Copy(object.Parent()));
        object.SetActive(!copies->empty());
        for (size_t i = 0; i < copies->size(); ++i) Show(*shown[i], (*copies)[i], cradle);
    } else if (sample.As<Value::Map>()) {
        // This sample's own queue, apart from the one that `Finish` may be walking. It is finished
        // after the parts below have been shown, so components named here have the last word over
        // them.
        Unfinished rest{cradle, {}, {}};
        Change(object, sample, rest);
        for (const auto& [key, value] : Entries(&sample)) {
            if (key == "children" && value.As<Value::List>()) {
                for (const Value& child : *value.As<Value::List>())
                    BuildObject(object.GetScene(), child, &object, rest);
            } else if (!IsChange(key) && !key.starts_with('$')) {
                if (SceneObject* part = FindToChange(object, key)) Show(*part, value, cradle);
            }
        }
        Finish(rest);
    } else {
        ShowValue(object, sample);
    }
}

// Gives the value to the first component, on the object or below it, that has a fitting field, and
// stops there. The name of a sprite goes to `_sprite`, other text to `_localizationKey` or else
// `_text`, and 0.5 to `_fillAmount`.
void ViewFiles::ShowValue(SceneObject& object, const Value& value) {
    const bool isSprite = _assets.FindSprite(value.Text());
    for (Component* component : object.GetAllBelow<Component>()) {
        const RecordInfo& fields = *component->Class().fields;
        const FieldInfo* field = fields.Find(isSprite ? "_sprite" : "_fillAmount");
        if (value.As<std::string>() && !isSprite) {
            field = fields.Find("_localizationKey");
            if (!field) field = fields.Find("_text");
        }
        if (!field) continue;
        TreeLinks links(_assets, object);
        RecordReader(field->type(), field->In(static_cast<void*>(component)), &links).Replay(value);
        return;
    }
    Complain(_where, object.Name() + " has nothing that could show its sample");
}

SceneObject& ViewFiles::Build(Scene& scene, const Value& text, SceneObject* parent, std::string_view where) {
    _where = where;
    Value node = _texts.Expand(text, where);
    // A name in the text wins; otherwise the root is called after its file.
    if (!node.Find("name")) node["name"] = where;
    // Under a switched-off object, so that nothing wakes before its fields are there.
    SceneObject& cradle = scene.Create("cradle");
    cradle.SetActive(false);
    Unfinished rest{&cradle, {}, {}};
    SceneObject& object = BuildObject(scene, node, &cradle, rest);
    Finish(rest);
    // The object may wake here, so `Finish` has to be done. It must also have left the cradle
    // before that is destroyed, or it would go with it.
    object.SetParent(parent, KeepPlace::Local);
    cradle.Destroy();
    return object;
}

// The exact name goes first, then "Shop" finds "ShopView".
const ComponentClass* ViewFiles::ClassOfView(std::string_view name) const {
    const ComponentClass* type = _classes.Find(name);
    return type ? type : _classes.Find(std::string(name) + "View");
}

SceneObject* ViewFiles::Create(Scene& scene, std::string_view name, SceneObject* parent) {
    // Comes before the text is looked up, because it may put the game's own texts back.
    TryNewer(scene, name);
    const Value* text = _texts.Find(name);
    if (text && !text->IsNone()) return &Build(scene, *text, parent, name);
    if (const ComponentClass* type = ClassOfView(name)) {
        LogWarning("the view " + std::string(name) + " has no file yet, and looks plain");
        return &CreatePlain(scene, *type, parent);
    }
    // Reached when no class fits. A file that could not be read still gives an object; no file at
    // all gives null.
    return text ? &Build(scene, *text, parent, name) : nullptr;
}

// Writes the view as a text and sends it through `Build`, so plain views follow the same rules as
// files. Each child bears the name of the field that links to it.
SceneObject& ViewFiles::CreatePlain(Scene& scene, const ComponentClass& type, SceneObject* parent) {
    Value view = Value::Map();
    view["name"] = type.name;
    Value::List children;
    Value links = Value::Map();
    for (const FieldInfo& field : type.fields->fields) {
        const TypeInfo& kind = field.type();
        if (field.Is(MayBeUnset) || kind.kind != TypeKind::Link) continue;
        if (!static_cast<const LinkInfo&>(kind).redirect) continue;  // a sprite or a sound
        const std::string widget(static_cast<const LinkInfo&>(kind).targetType);
        Value child = Value::Map();
        child["name"] = field.name;
        // A registered widget brings its own file, and a known class is put on the child directly.
        // Otherwise the child stays a bare object.
        if (const auto plain = _plainWidgets.find(widget); plain != _plainWidgets.end()) {
            child["use"] = plain->second;
            child["label"] = field.name;
        } else if (_classes.Find(widget)) {
            child[widget] = Value::Map();
        }
        children.push_back(std::move(child));
        links[field.name] = field.name;
    }
    // One below the other, around the middle.
    double y = PlainStep * (static_cast<double>(children.size()) - 1) / 2;
    // Three children lie at 180, 0 and -180, and a single one at 0.
    for (Value& child : children) {
        child["position"] = Value::List{0, y};
        y -= PlainStep;
    }
    view["children"] = std::move(children);
    if (_classes.Find(type.name)) {
        view[type.name] = std::move(links);
        return Build(scene, view, parent, type.name);
    }
    // A text cannot name a class that the registry lacks, so the component is added after the
    // build.
    SceneObject& object = Build(scene, view, parent, type.name);
    object.Add(type);
    return object;
}

std::vector<std::string> ViewFiles::FindUnset(const SceneObject& view) {
    std::vector<std::string> unset;
    // With no open fields given, a link cannot be excused by a parameter.
    FindUnsetLinks(view, {}, unset);
    return unset;
}

ViewReport ViewFiles::ValidateViews(Scene& scene) {
    Trial trial;
    Try(&trial);
    // Samples are built too, so that mistakes in them are found. The old setting comes back at the
    // end.
    const bool showedSamples = std::exchange(_texts.KeepsSamples, true);
    _texts.Clear();  // a broken file says so only when it is read
    std::set<const ComponentClass*> used;
    SceneObject& asleep = scene.Create("asleep");
    asleep.SetActive(false);
    for (const std::string& name : _assets.Names("views")) {
        const Value* text = _texts.Find(name);
        if (text->IsNone()) continue;
        // The views stay until the last one is checked: `trial.open` holds addresses, and those of
        // a destroyed view could turn up again in the next.
        const SceneObject& view = Build(scene, *text, &asleep, name);
        for (const Component* component : view.GetAllBelow<Component>()) used.insert(&component->Class());
        FindUnsetLinks(view, trial.open, trial.faults);
        FindVainCalls(view, trial.faults);
    }
    asleep.Destroy();
    Try(nullptr);
    _texts.KeepsSamples = showedSamples;

    ViewReport report{std::move(trial.faults), {}};
    // A class counts as used wherever it lies in a view, not just at its root.
    for (const auto& [name, type] : _classes.All()) {
        if (name.ends_with("View") && !used.contains(type)) report.plain.emplace_back(name);
    }
    return report;
}

}  // namespace vantrel
