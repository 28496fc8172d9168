/*
 * Reads view files as JSON, keeps them by name and expands them into plain objects. Find loads a
 * text through Replace, which puts the colours in before storing it. The public Expand sets the
 * name for complaints and the room for values, then the private one recurses over the tree:
 * parameters, conditions and slots are settled first, then a used file is expanded with parameters
 * of its own, and the using object's words are merged over the result. Claim and the depth limit
 * stop files that would grow without end.
 */
#include "engine/views/view_texts.h"

#include "engine/base/log.h"
#include "engine/bundles/asset_source.h"
#include "engine/records/json.h"
#include "engine/views/view_words.h"

namespace vantrel {

namespace {

constexpr int MaxDepth = 16;
constexpr size_t MaxValues = 200'000;

/// Entries of `from` over those of `to`; maps are joined, everything else replaced.
void Merge(Value& to, const Value& from) {
    const auto* map = from.As<Value::Map>();
    if (!map || !to.As<Value::Map>()) {
        to = from;
        return;
    }
    for (const auto& [key, value] : *map) {
        // Children add up: [b] over [a] gives [a, b]. Any other list is replaced. A key that `to`
        // lacks is created empty by to[key] below and then takes a plain copy.
        if (key == "children" && to.Find(key) && to.Find(key)->As<Value::List>() && value.As<Value::List>()) {
            auto& children = *to[key].As<Value::List>();
            const auto& more = *value.As<Value::List>();
            children.insert(children.end(), more.begin(), more.end());
        } else {
            Merge(to[key], value);
        }
    }
}

size_t CountOf(const Value& value) {
    // Containers count too: {"a": [1, 2]} makes 4, for the map, the list and the two numbers.
    size_t count = 1;
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) count += CountOf(element);
    } else if (const auto* map = value.As<Value::Map>()) {
        for (const auto& [key, entry] : *map) count += CountOf(entry);
    }
    return count;
}

}  // namespace

const Value* ViewTexts::Find(std::string_view name) {
    const auto known = _texts.find(name);
    if (known != _texts.end()) return &known->second;
    const std::string* text = _assets.FindData("views", name);
    if (!text) return nullptr;
    Replace(name, *text);
    // Entries of a std::map don't move, so the pointer holds until _texts is cleared, even while
    // Expand loads further files.
    return &_texts.find(name)->second;
}

void ViewTexts::Replace(std::string_view name, const std::string& text) {
    Value value;
    std::string error;
    // A broken text is stored all the same, so that Find complains once and not at each use.
    if (!FromJson(text, value, &error)) _complain(name, error);
    // Has to come before the insert, because UseColours clears _texts. It leaves a map in _colours
    // even without a file, so this happens only once.
    if (_colours.IsNone()) {
        const std::string* colours = _assets.FindData("look", "colours");
        UseColours(colours ? std::vector{*colours} : std::vector<std::string>());
    }
    PutColours(value);
    _texts.insert_or_assign(std::string(name), std::move(value));
}

void ViewTexts::UseColours(const std::vector<std::string>& colours) {
    _colours = Value::Map();
    for (const std::string& text : colours) {
        Value some;
        std::string error;
        if (!FromJson(text, some, &error)) LogError("the colours: " + error);
        for (const auto& [name, colour] : Entries(&some)) _colours[name] = colour;
    }
    // Stored texts have the old colours worked in, so they must be read again.
    _texts.clear();
}

Value ViewTexts::Expand(const Value& text, std::string_view view) {
    _where = view;
    _room = MaxValues;
    return Expand(text, Defaults(text), 0);
}

/// Files that use each other can ask for more than there is memory.
bool ViewTexts::Claim(size_t values) {
    // Strictly less, so a granted claim leaves at least 1. A room of 0 thus means that the
    // complaint was made, and later claims fail without another.
    if (values < _room) {
        _room -= values;
        return true;
    }
    if (_room > 0) _complain(_where, "it is too large");
    _room = 0;
    return false;
}

void ViewTexts::PutColours(Value& node) const {
    if (auto* list = node.As<Value::List>()) {
        for (Value& element : *list) PutColours(element);
    } else if (auto* map = node.As<Value::Map>()) {
        for (auto& [key, value] : *map) PutColours(value);
    } else if (node.Text().starts_with('#')) {
        // Only a whole text is replaced: "#red" asks for "red". An unknown name stays as it is.
        if (const Value* colour = _colours.Find(node.Text().substr(1))) node = *colour;
    }
}

/// The values of parameters that are not given.
Value ViewTexts::Defaults(const Value& text) const {
    Value defaults = Value::Map();
    if (const Value* own = text.Find("defaults")) defaults = *own;
    if (!KeepsSamples || IsTrial) return defaults;  // a sample would hide that one is missing
    for (const auto& [key, value] : Entries(text.Find("sample"))) {
        if (key.starts_with('$')) defaults[key.substr(1)] = value;
    }
    return defaults;
}

/// Puts the parameters in and the used files in place, so that only plain objects are left.
Value ViewTexts::Expand(const Value& node, const Value& parameters, int depth) {
    if (depth > MaxDepth) {
        _complain(_where, "its files use each other in a circle, or too many lie within each other");
        return {};
    }
    if (!Claim(1)) return {};
    if (IsParameter(node)) {
        // Counted before it is copied, and put in as it stands, without a look for parameters
        // inside it.
        if (const Value* given = parameters.Find(node.Text().substr(1)))
            return Claim(CountOf(*given)) ? *given : Value();
        const bool isOpen = IsTrial && depth == 0;
        return isOpen ? node : Value();
    }
    if (const auto* list = node.As<Value::List>()) {
        Value::List expanded;
        for (const Value& element : *list) {
            Value value = Expand(element, parameters, depth);
            // What came out empty is left out, so a list gets shorter: ["$a", 1] without "a"
            // becomes [1].
            if (!value.IsNone()) expanded.push_back(std::move(value));
        }
        return expanded;
    }
    const auto* map = node.As<Value::Map>();
    if (!map) return node;

    // Asks only whether the parameter is there: one given as false still keeps the object.
    if (const Value* condition = node.Find("if"); condition && !parameters.Find(condition->Text())) return {};
    Value expanded = Value::Map();
    for (const auto& [key, value] : *map) {
        if (key == "defaults" || key == "if" || (key == "sample" && !KeepsSamples)) continue;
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
    const Value* text = Find(file);
    if (!text) {
        _complain(_where, "there is no view \"" + file + "\" to use");
        return expanded;
    }
    Value given = Defaults(*text);
    Value own = Value::Map();
    // In {"use": "button", "at": "top", "label": "Hi"}, "at" stays with this object, while "label"
    // goes in as a parameter, over the file's default. The values are already expanded, with the
    // parameters of the using file.
    for (auto& [key, value] : *expanded.As<Value::Map>()) {
        if (key == "use") continue;
        (IsOwnKey(key) || IsClassName(key) ? own : given)[key] = std::move(value);
    }
    Value result = Expand(*text, given, depth + 1);
    Merge(result, own);
    return result;
}

}  // namespace vantrel
