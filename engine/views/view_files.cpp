#include "engine/views/view_files.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/bundles/asset_source.h"
#include "engine/records/json.h"
#include "engine/records/record_reader.h"
#include "engine/scene/links.h"
#include "engine/scene/scene.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_words.h"

namespace vantrel {

namespace {

constexpr int MaxDepth = 16;
constexpr size_t MaxValues = 200'000;
constexpr double PlainStep = 180;

/// Entries of `from` over those of `to`; maps are joined, everything else replaced.
void Merge(Value& to, const Value& from) {
    const auto* map = from.As<Value::Map>();
    if (!map || !to.As<Value::Map>()) {
        to = from;
        return;
    }
    for (const auto& [key, value] : *map) {
        if (key == "children" && to.Find(key) && to.Find(key)->As<Value::List>() && value.As<Value::List>()) {
            auto& children = *to[key].As<Value::List>();
            const auto& more = *value.As<Value::List>();
            children.insert(children.end(), more.begin(), more.end());
        } else {
            Merge(to[key], value);
        }
    }
}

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
    Vec2 point{0.5f, 0.5f};
    bool fillsX = false, fillsY = false;
    std::string_view at = node.Find("at") ? node.Find("at")->Text() : "";
    if (at.starts_with("fill")) {
        const std::string_view edge = at.substr(std::min<size_t>(5, at.size()));
        fillsX = edge != "left" && edge != "right";
        fillsY = edge != "top" && edge != "bottom";
    }
    const auto has = [at](std::string_view side) { return at.find(side) != std::string_view::npos; };
    if (has("left")) point.x = 0;
    if (has("right")) point.x = 1;
    if (has("bottom")) point.y = 0;
    if (has("top")) point.y = 1;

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
        if (fillsX) size.x = -marginMin.x - marginMax.x, shift.x += (marginMin.x - marginMax.x) / 2;
        if (fillsY) size.y = -marginMin.y - marginMax.y, shift.y += (marginMin.y - marginMax.y) / 2;
    }
    rect.SetSizeDelta(size);
    // From the parent's point to the same point of the rectangle, whatever its pivot is.
    const Vec2 own{fillsX ? 0.5f : point.x, fillsY ? 0.5f : point.y};
    const Vec2 toPivot{fillsX ? 0 : (rect.Pivot().x - own.x) * size.x,
                       fillsY ? 0 : (rect.Pivot().y - own.y) * size.y};
    rect.SetAnchoredPosition(shift + toPivot);
}

/// "Popup/frame/title", from the object below `above` on.
std::string PathOf(const SceneObject& object, const SceneObject* above) {
    const SceneObject* parent = object.Parent();
    return parent && parent != above ? PathOf(*parent, above) + "/" + object.Name() : object.Name();
}

/// Whether the way to the object, from below `above` on, ends with this path.
bool LiesAt(const SceneObject& object, std::string_view path, const SceneObject& above) {
    const size_t slash = path.rfind('/');
    if (object.Name() != path.substr(slash + 1)) return false;  // of a mere name that is all
    if (slash == std::string_view::npos) return true;
    const SceneObject* parent = object.Parent();
    return parent && parent != &above && LiesAt(*parent, path.substr(0, slash), above);
}

void FindAll(const SceneObject& in, std::string_view path, const SceneObject& above,
             std::vector<SceneObject*>& found) {
    for (const auto& child : in.Children()) {
        if (LiesAt(*child, path, above)) found.push_back(child.get());
        FindAll(*child, path, above, found);
    }
}

/// The one object below `above` whose name this is, however deep it lies, or the end of whose path.
SceneObject* FindPart(SceneObject& above, std::string_view path, std::string& fault) {
    std::vector<SceneObject*> found;
    FindAll(above, path, above, found);
    if (found.size() > 1) {
        fault = "\"" + std::string(path) + "\" is both " + PathOf(*found[0], &above) + " and " +
                PathOf(*found[1], &above);
    }
    return found.empty() ? nullptr : found[0];
}

/// Links are looked up from the object that has them, then from those above it.
class TreeLinks : public LinkSource {
public:
    TreeLinks(AssetSource& assets, SceneObject& from) : _assets(assets), _from(from) {}

    /// That a name belongs to two objects.
    const std::string& Fault() const { return _fault; }

    SceneObject* FindObject(std::string_view path) override {
        if (path == ".") return &_from;
        for (SceneObject* object = &_from; object; object = object->Parent()) {
            if (SceneObject* found = FindPart(*object, path, _fault)) return found;
        }
        return nullptr;
    }
    const Sprite* FindSprite(std::string_view name) override { return _assets.FindSprite(name); }
    const AudioClip* FindSound(std::string_view name) override { return _assets.FindSound(name); }

private:
    AssetSource& _assets;
    SceneObject& _from;
    std::string _fault;
};

size_t CountOf(const Value& value) {
    size_t count = 1;
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) count += CountOf(element);
    } else if (const auto* map = value.As<Value::Map>()) {
        for (const auto& [key, entry] : *map) count += CountOf(entry);
    }
    return count;
}

void FindUnset(const SceneObject& view, const std::set<const void*>& open, std::vector<std::string>& unset) {
    for (const Component* component : view.GetAllBelow<Component>()) {
        for (const FieldInfo& field : component->Class().fields->fields) {
            const TypeInfo& type = field.type();
            const void* link = field.In(static_cast<const void*>(component));
            if (type.kind != TypeKind::Link || field.Is(MayBeUnset) || open.contains(link)) continue;
            if (static_cast<const LinkInfo&>(type).isSet(link)) continue;
            unset.push_back(PathOf(component->Object(), view.Parent()) + ": " +
                            std::string(component->Class().name) + "." + std::string(field.name));
        }
    }
}

}  // namespace

void ViewFiles::Complain(const std::string& what) {
    const std::string fault = "the view " + _where + ": " + what;
    _trial ? _trial->faults.push_back(fault) : LogError(fault);
}

const Value* ViewFiles::Text(std::string_view name) {
    const auto known = _texts.find(name);
    if (known != _texts.end()) return &known->second;
    const std::string* text = _assets.FindData("views", name);
    if (!text) return nullptr;
    Replace(name, *text);
    return &_texts.find(name)->second;
}

void ViewFiles::Replace(std::string_view name, const std::string& text) {
    Value value;
    std::string error;
    if (!FromJson(text, value, &error)) {
        const std::string user = std::exchange(_where, std::string(name));
        Complain(error);
        _where = user;
    }
    if (_colours.IsNone()) {
        const std::string* colours = _assets.FindData("look", "colours");
        _colours = Value::Map();
        if (colours && !FromJson(*colours, _colours, &error)) LogError("the colours: " + error);
    }
    PutColours(value);
    _texts.insert_or_assign(std::string(name), std::move(value));
}

void ViewFiles::ReplaceByNewer(const std::string& name, const std::string& text, std::string own) {
    Replace(name, text);
    _own[name] = std::move(own);
    _tried.clear();
}

void ViewFiles::TryNewer(Scene& scene, std::string_view name) {
    if (_own.empty() || _trial || !_tried.insert(std::string(name)).second) return;
    const Value* text = Text(name);
    if (!text || text->IsNone()) return;
    Trial trial;
    _trial = &trial;
    SceneObject& asleep = scene.Create("asleep");
    asleep.SetActive(false);
    std::vector<std::string> unset;
    vantrel::FindUnset(Build(scene, *text, &asleep, name), trial.open, unset);
    asleep.Destroy();
    _trial = nullptr;
    if (unset.empty()) return;
    LogError("newer views lack what the game needs: " + unset.front());
    for (const auto& [newer, own] : std::exchange(_own, {})) Replace(newer, own);
}

/// Files that use each other can ask for more than there is memory.
bool ViewFiles::Claim(size_t values) {
    if (values < _room) {
        _room -= values;
        return true;
    }
    if (_room > 0) Complain("it is too large");
    _room = 0;
    return false;
}

void ViewFiles::PutColours(Value& node) const {
    if (auto* list = node.As<Value::List>()) {
        for (Value& element : *list) PutColours(element);
    } else if (auto* map = node.As<Value::Map>()) {
        for (auto& [key, value] : *map) PutColours(value);
    } else if (node.Text().starts_with('#')) {
        if (const Value* colour = _colours.Find(node.Text().substr(1))) node = *colour;
    }
}

/// The parameters that nobody gives.
Value ViewFiles::Defaults(const Value& text) const {
    Value defaults = Value::Map();
    if (const Value* own = text.Find("defaults")) defaults = *own;
    if (!_showsSamples || _trial) return defaults;  // a sample hides no mistake
    for (const auto& [key, value] : Entries(text.Find("sample"))) {
        if (key.starts_with('$')) defaults[key.substr(1)] = value;
    }
    return defaults;
}

/// Puts the parameters in and the used files in place, so that only plain objects are left.
Value ViewFiles::Expand(const Value& node, const Value& parameters, int depth) {
    if (depth > MaxDepth) {
        Complain("its files use each other in a circle, or too many lie within each other");
        return {};
    }
    if (!Claim(1)) return {};
    if (IsParameter(node)) {
        if (const Value* given = parameters.Find(node.Text().substr(1)))
            return Claim(CountOf(*given)) ? *given : Value();
        const bool isOpen = _trial && depth == 0;
        return isOpen ? node : Value();
    }
    if (const auto* list = node.As<Value::List>()) {
        Value::List expanded;
        for (const Value& element : *list) {
            Value value = Expand(element, parameters, depth);
            if (!value.IsNone()) expanded.push_back(std::move(value));
        }
        return expanded;
    }
    const auto* map = node.As<Value::Map>();
    if (!map) return node;

    if (const Value* condition = node.Find("if"); condition && !parameters.Find(condition->Text())) return {};
    Value expanded = Value::Map();
    for (const auto& [key, value] : *map) {
        if (key == "defaults" || key == "if" || (key == "sample" && !_showsSamples)) continue;
        Value entry = Expand(value, parameters, depth);
        if (!entry.IsNone()) expanded[key] = std::move(entry);
    }
    if (const Value* slot = expanded.Find("slot")) {
        const Value* content = parameters.Find(slot->Text());
        if (content && Claim(CountOf(*content))) {
            Value children = Value::Map();
            children["children"] = *content;
            Merge(expanded, children);
        }
    }
    const Value* used = expanded.Find("use");
    if (!used || IsParameter(*used)) return expanded;

    const std::string file(used->Text());
    const Value* text = Text(file);
    if (!text) {
        Complain("there is no view " + file + " to use");
        return expanded;
    }
    Value given = Defaults(*text);
    Value own = Value::Map();
    for (auto& [key, value] : *expanded.As<Value::Map>()) {
        if (key == "use") continue;
        (IsOwnKey(key) || IsClassName(key) ? own : given)[key] = std::move(value);
    }
    Value result = Expand(*text, given, depth + 1);
    Merge(result, own);
    return result;
}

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
            Complain("there is no component " + key + " for " + object.Name());
        }
    }
    if (const Value* children = node.Find("children"); children && children->As<Value::List>()) {
        for (const Value& child : *children->As<Value::List>()) BuildObject(scene, child, &object, rest);
    }
    if (const Value* changes = node.Find("set")) {
        for (const auto& [path, change] : Entries(changes)) {
            if (SceneObject* target = FindToChange(object, path)) Change(*target, change, rest);
        }
    }
    if (const Value* sample = node.Find("sample")) rest.samples.push_back({&object, *sample});
    return object;
}

SceneObject* ViewFiles::FindToChange(SceneObject& above, std::string_view path) {
    std::string fault;
    SceneObject* target = FindPart(above, path, fault);
    if (!target) fault = "there is nothing called " + std::string(path) + " to change";
    if (!fault.empty()) Complain(above.Name() + ": " + fault);
    return target;
}

void ViewFiles::Change(SceneObject& object, const Value& change, Unfinished& rest) {
    if (change.Find("at") || change.Find("position") || change.Find("size"))
        PlaceRect(object.AddRect(), change);
    if (const Value* scale = change.Find("scale")) object.SetLocalScale(ReadPair(*scale, {1, 1}));
    if (const Value* active = change.Find("active")) object.SetActive(active->IsTrue());
    for (const auto& [key, fields] : Entries(&change)) {
        const ComponentClass* type = IsClassName(key) ? _classes.Find(key) : nullptr;
        if (!type) continue;
        const auto& components = object.Components();
        const auto found =
            std::ranges::find_if(components, [&](const auto& c) { return typeid(*c) == *type->type; });
        rest.components.push_back({found == components.end() ? &object.Add(*type) : found->get(), fields});
    }
}

/// Fills the fields when all that they can link to is there, then puts the samples in.
void ViewFiles::Finish(const Unfinished& rest) {
    for (const auto& [component, fields] : rest.components) {
        const ComponentClass& type = component->Class();
        const auto place = [&, component = component](const std::string& field) {
            return PathOf(component->Object(), rest.cradle) + ": " + std::string(type.name) + "." + field +
                   ": ";
        };
        // One field after the other: a mistake in one costs no more than that one.
        for (const auto& [name, value] : Entries(&fields)) {
            const FieldInfo* field = type.fields->Find(name);
            if (!field) {
                Complain(place(name) + "there is no such field");
                continue;
            }
            void* target = field->In(static_cast<void*>(component));
            if (_trial && IsParameter(value)) {
                _trial->open.insert(target);
                continue;
            }
            TreeLinks links(_assets, component->Object());
            RecordReader reader(field->type(), target, &links);
            if (!reader.Replay(value)) Complain(place(name) + reader.Error());
            if (!links.Fault().empty()) Complain(place(name) + links.Fault());
        }
    }
    // From the inside out, so that a view has the last word on the pieces that it uses.
    for (const auto& [object, sample] : rest.samples) Show(*object, sample, rest.cradle);
}

void ViewFiles::Show(SceneObject& object, const Value& sample, const SceneObject* cradle) {
    if (const bool* isShown = sample.As<bool>()) {
        object.SetActive(*isShown);
    } else if (const auto* copies = sample.As<Value::List>()) {
        std::vector<SceneObject*> shown{&object};
        while (shown.size() < copies->size()) shown.push_back(&object.Copy(object.Parent()));
        object.SetActive(!copies->empty());
        for (size_t i = 0; i < copies->size(); ++i) Show(*shown[i], (*copies)[i], cradle);
    } else if (sample.As<Value::Map>()) {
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
    Complain(object.Name() + " has no place for its sample");
}

SceneObject& ViewFiles::Build(Scene& scene, const Value& text, SceneObject* parent, std::string_view where) {
    _where = where;
    _room = MaxValues;
    Value node = Expand(text, Defaults(text), 0);
    if (!node.Find("name")) node["name"] = where;
    // Under a switched-off object, so that nothing wakes before its fields are there.
    SceneObject& cradle = scene.Create("cradle");
    cradle.SetActive(false);
    Unfinished rest{&cradle, {}, {}};
    SceneObject& object = BuildObject(scene, node, &cradle, rest);
    Finish(rest);
    object.SetParent(parent, KeepPlace::Local);
    cradle.Destroy();
    return object;
}

const ComponentClass* ViewFiles::ClassOfView(std::string_view name) const {
    const ComponentClass* type = _classes.Find(name);
    return type ? type : _classes.Find(std::string(name) + "View");
}

SceneObject* ViewFiles::Create(Scene& scene, std::string_view name, SceneObject* parent) {
    TryNewer(scene, name);
    const Value* text = Text(name);
    if (text && !text->IsNone()) return &Build(scene, *text, parent, name);
    if (const ComponentClass* type = ClassOfView(name)) {
        LogWarning("the view " + std::string(name) + " is a plain one so far");
        return &CreatePlain(scene, *type, parent);
    }
    return text ? &Build(scene, *text, parent, name) : nullptr;
}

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
    for (Value& child : children) {
        child["position"] = Value::List{0, y};
        y -= PlainStep;
    }
    view["children"] = std::move(children);
    if (_classes.Find(type.name)) {
        view[type.name] = std::move(links);
        return Build(scene, view, parent, type.name);
    }
    SceneObject& object = Build(scene, view, parent, type.name);
    object.Add(type);
    return object;
}

std::vector<std::string> ViewFiles::FindUnset(const SceneObject& view) {
    std::vector<std::string> unset;
    vantrel::FindUnset(view, {}, unset);
    return unset;
}

ViewReport ViewFiles::ValidateViews(Scene& scene) {
    Trial trial;
    _trial = &trial;
    const bool showedSamples = std::exchange(_showsSamples, true);
    _texts.clear();  // a broken file says so only when it is read
    std::set<const ComponentClass*> used;
    SceneObject& asleep = scene.Create("asleep");
    asleep.SetActive(false);
    for (const std::string& name : _assets.Names("views")) {
        const Value* text = Text(name);
        if (text->IsNone()) continue;
        const SceneObject& view = Build(scene, *text, &asleep, name);
        for (const Component* component : view.GetAllBelow<Component>()) used.insert(&component->Class());
        vantrel::FindUnset(view, trial.open, trial.faults);
    }
    asleep.Destroy();
    _trial = nullptr;
    _showsSamples = showedSamples;

    ViewReport report{std::move(trial.faults), {}};
    for (const auto& [name, type] : _classes.All()) {
        if (name.ends_with("View") && !used.contains(type)) report.plain.emplace_back(name);
    }
    return report;
}

}  // namespace vantrel
