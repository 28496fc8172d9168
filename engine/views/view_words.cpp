/*
 * Defines the words a view file may contain and finds entries that make no sense. SlipFinder goes
 * down from the whole file: ReadObject sends each entry on as a component, as one of the object's
 * own words or as a parameter for a used file, and those readers come back to it for nested
 * objects. Component fields are compared with their type descriptions, parameters with the text of
 * the file they go to. Findings gather in `slips`. The small word tests below are shared with the
 * expansion of views, so both agree on what a key is.
 */
#include "engine/views/view_words.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/views/component_registry.h"

namespace vantrel {

namespace {

bool IsOneOf(std::string_view key, std::initializer_list<std::string_view> keys) {
    return Contains(keys, key);
}

// A parameter passes for a number, because its value isn't known before the view is expanded.
bool IsNumber(const Value& value) { return value.As<int64_t>() || value.As<double>() || IsParameter(value); }

bool IsListOfNumbers(const Value& value, size_t count) {
    const auto* list = value.As<Value::List>();
    return list && list->size() == count && std::ranges::all_of(*list, IsNumber);
}

bool IsPlace(std::string_view at) {
    // Takes one word a round. In "top left", end is 3 and four characters go with the space; then
    // find gives npos, end is cut to 4 and the rest goes. An empty text is a place, but two spaces
    // in a row leave an empty word, which is none.
    while (!at.empty()) {
        const size_t end = std::min(at.find(' '), at.size());
        if (!IsOneOf(at.substr(0, end), {"fill", "center", "left", "right", "top", "bottom"})) return false;
        at.remove_prefix(std::min(end + 1, at.size()));
    }
    return true;
}

/// What is wrong with the value of one of an object's own words; empty when it is sound.
std::string FaultOf(std::string_view key, const Value& value) {
    if (IsParameter(value)) return {};
    // The fallback "?" is no place, so a value that is no text is refused; an empty fallback would
    // pass.
    if (key == "at" && !IsPlace(value.Text("?"))) return "is no place such as \"top left\" or \"fill\"";
    if (IsOneOf(key, {"position", "size", "pivot", "scale", "place"}) && !IsListOfNumbers(value, 2) &&
        !(key == "scale" && IsNumber(value)))
        return "needs two numbers: [x, y]";
    if (key == "margin" && !IsListOfNumbers(value, 4))
        return "needs four numbers: [left, bottom, right, top]";
    if (IsOneOf(key, {"rotation", "z"}) && !IsNumber(value)) return "needs a number";
    if (key == "active" && !value.As<bool>()) return "needs true or false";
    if (IsOneOf(key, {"name", "use", "slot", "if"}) && !value.As<std::string>()) return "needs a text";
    if (key == "children" && !value.As<Value::List>()) return "needs a list";
    if (key == "set" && !value.As<Value::Map>()) return "needs the names of objects";
    return {};
}

/// Whether the file does anything with a parameter of that name.
bool Takes(const Value& text, std::string_view parameter) {
    // Parameters are written "$title" where a value stands, but bare in "if" and "slot", hence the
    // two comparisons. A name that only occurs as a key, as in "defaults", doesn't count.
    if (IsParameter(text)) return text.Text().substr(1) == parameter;
    if (const auto* list = text.As<Value::List>())
        return std::ranges::any_of(*list, [=](const Value& element) { return Takes(element, parameter); });
    const auto* map = text.As<Value::Map>();
    return map && std::ranges::any_of(*map, [=](const auto& entry) {
               return (IsOneOf(entry.first, {"if", "slot"}) && entry.second.Text() == parameter) ||
                      Takes(entry.second, parameter);
           });
}

class SlipFinder {
public:
    SlipFinder(const ComponentRegistry& classes, const std::function<const Value*(std::string_view)>& textOf)
        : _classes(classes), _textOf(textOf) {}

    void ReadObject(const Value& object, bool isWholeFile) {
        if (!object.As<Value::Map>()) return;
        for (const auto& entry : *object.As<Value::Map>()) {
            const auto& [key, value] = entry;
            // Files that use this one may fill its slots and parameters.
            const bool isForOthers = isWholeFile && key == "defaults";
            // With a slot beside it, an empty list of children is fine, since the slot may fill
            // it.
            if (key != "children" || !object.Find("slot")) CheckSense(entry, false);
            // A preset may be an empty list, for the using file to replace. In other cases
            // Entries(nullptr) gives nothing to loop over.
            for (const Entry& preset : Entries(isForOthers ? &value : nullptr)) CheckSense(preset, true);
            if (IsClassName(key)) {
                ReadComponent(entry);
            } else if (IsOwnKey(key)) {
                ReadOwn(entry);
            } else if (!isForOthers) {
                ReadParameter(entry, object.Find("use"));
            }
        }
    }

    // Each slip points at an entry within the view, so the view must outlive the slips and keep
    // its entries.
    std::vector<ViewSlip> slips;

private:
    using Entry = Value::Map::value_type;

    // `entry` must be a reference into the map itself. Loops therefore use the map's exact
    // value_type, as another pair type would make a temporary copy and leave its address behind.
    void Note(const Entry& entry, const std::string& what) {
        slips.push_back({&entry, "\"" + entry.first + "\" " + what});
    }
    /// What can be read and yet can't be meant. A negative size turns things inside out, or hides them.
    void CheckSense(const Entry& entry, bool mayBeEmpty) {
        const auto& [key, value] = entry;
        const auto isNegative = [](const Value& number) { return number.Number() < 0; };
        const auto* list = value.As<Value::List>();
        if (list && list->empty() && !mayBeEmpty) Note(entry, "is empty: fill it, or leave it out");
        // Covers "size" as well as names like "fontSize", and both a single number and the numbers
        // of a list: [-20, 40] is noted.
        if ((key.ends_with("size") || key.ends_with("Size")) &&
            (isNegative(value) || (list && std::ranges::any_of(*list, isNegative))))
            Note(entry, "can't be less than nothing");
    }
    void ReadOwn(const Entry& entry) {
        const auto& [key, value] = entry;
        // Returning here is what lets the code below rely on "set" being a map, once a parameter
        // is ruled out too.
        if (const std::string fault = FaultOf(key, value); !fault.empty()) return Note(entry, fault);
        if (key == "children") ReadObjects(value);
        if (key != "set" || IsParameter(value)) return;
        for (const auto& [object, changes] : *value.As<Value::Map>()) {
            const bool isPlaced = changes.Find("at") || changes.Find("position") || changes.Find("size");
            for (const Entry& change : Entries(&changes)) {
                CheckSense(change, false);
                // The order matters: IsChange also accepts class names, "margin" and "pivot", so
                // these must be dealt with before it. It leaves out "set" and "children", so
                // ReadOwn goes no deeper from here.
                if (IsClassName(change.first))
                    ReadComponent(change);
                else if (!isPlaced && IsOneOf(change.first, {"margin", "pivot"}))
                    Note(change, "does nothing without \"at\", \"position\" or \"size\"");
                else if (IsChange(change.first))
                    ReadOwn(change);
                else
                    Note(change, "can't be set");
            }
        }
    }
    void ReadObjects(const Value& value) {
        const auto* list = value.As<Value::List>();
        for (size_t i = 0; list && i < list->size(); ++i) ReadObject((*list)[i], false);
    }
    void ReadParameter(const Entry& entry, const Value* used) {
        if (!used) return Note(entry, "means nothing for an object that uses no other file");
        // When the file is itself a parameter, or textOf has no text for it, there is nothing to
        // compare with, and only the content is read.
        const Value* text = IsParameter(*used) ? nullptr : _textOf(used->Text());
        if (text && !Takes(*text, entry.first))
            return Note(entry, "is nothing that " + std::string(used->Text()) + " asks for");
        ReadObjects(entry.second);  // what goes into its slot
    }
    void ReadComponent(const Entry& entry) {
        const ComponentClass* type = _classes.Find(entry.first);
        if (!type) return Note(entry, "is no component");
        if (!entry.second.As<Value::Map>()) return Note(entry, "needs its fields, or {}");
        ReadFields(*type->fields, entry.second);
    }
    void ReadFields(const RecordInfo& record, const Value& fields) {
        for (const Entry& field : Entries(&fields)) {
            CheckSense(field, false);
            const FieldInfo* known = record.Find(field.first);
            if (!known) {
                Note(field, "is no field of " + std::string(record.name));
                continue;
            }
            // Only whole numbers are caught; a parameter is a text and passes.
            if (known->type().kind == TypeKind::Enum && field.second.As<int64_t>())
                Note(field, "needs a word, not a number");
            ReadRecords(known->type(), field.second);
        }
    }
    /// Some fields are records, or lists of them, with fields of their own.
    void ReadRecords(const TypeInfo& type, const Value& value) {
        // Follows the type and the value together: for a list of records, each element is read
        // against the record's fields. A value of another shape, such as a parameter, gives no
        // entries and passes.
        if (type.kind == TypeKind::Record) ReadFields(static_cast<const RecordInfo&>(type), value);
        const auto* list = type.kind == TypeKind::List ? value.As<Value::List>() : nullptr;
        for (size_t i = 0; list && i < list->size(); ++i)
            ReadRecords(static_cast<const ListInfo&>(type).element(), (*list)[i]);
    }

    const ComponentRegistry& _classes;
    const std::function<const Value*(std::string_view)>& _textOf;
};

}  // namespace

bool IsClassName(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

// ViewTexts::Expand also goes by this list: these words stay with the object that has "use", and
// the others go to the used file. A word added here can therefore no longer be given as a
// parameter, and FaultOf accepts any value for it until it has a rule there.
bool IsOwnKey(std::string_view key) {
    return IsOneOf(key, {"name", "use", "at", "position", "size", "margin", "pivot", "scale", "z", "place",
                         "rotation", "active", "slot", "children", "set", "if", "sample"});
}

// What "set" may change in an object of a used file. Words that shape the tree, such as
// "children", "use" and "slot", are left out.
bool IsChange(std::string_view key) {
    return IsClassName(key) || IsOneOf(key, {"at", "position", "size", "margin", "pivot", "scale", "active"});
}

const Value::Map& Entries(const Value* value) {
    // Static, so that the returned reference stays valid. Callers can loop over null or over a
    // value that is no map without asking first.
    static const Value::Map none;
    const auto* map = value ? value->As<Value::Map>() : nullptr;
    return map ? *map : none;
}

// Only the first character counts, so a text such as "$5" is a parameter as well.
bool IsParameter(const Value& value) { return value.Text().starts_with('$'); }

std::vector<ViewSlip> FindViewSlips(const Value& view, const ComponentRegistry& classes,
                                    const std::function<const Value*(std::string_view)>& textOf) {
    SlipFinder finder(classes, textOf);
    finder.ReadObject(view, true);
    return std::move(finder.slips);
}

}  // namespace vantrel
