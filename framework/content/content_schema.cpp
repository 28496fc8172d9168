#include "framework/content/content_schema.h"

#include <algorithm>
#include <map>

#include "engine/base/hash.h"
#include "engine/scene/named_calls.h"
#include "engine/views/component_registry.h"
#include "framework/core/config_resolver.h"

namespace vantrel {

namespace {

class SchemaWriter {
public:
    void Add(std::string_view word) { (_text += word) += ' '; }
    void Add(const TypeInfo& type);
    const std::string& Text() const { return _text; }

private:
    std::string _text;
    std::map<const RecordInfo*, size_t> _known;  ///< with their numbers: records may hold lists of themselves
};

void SchemaWriter::Add(const TypeInfo& type) {
    _text += static_cast<char>('a' + static_cast<int>(type.kind));
    switch (type.kind) {
        case TypeKind::Enum:
            for (const auto& [value, name] : static_cast<const EnumInfo&>(type).names) {
                Add(name);
                Add(std::to_string(value));
            }
            break;
        case TypeKind::List:
            return Add(static_cast<const ListInfo&>(type).element());
        case TypeKind::Map:
            Add(static_cast<const MapInfo&>(type).key());
            return Add(static_cast<const MapInfo&>(type).value());
        case TypeKind::Optional:
            return Add(static_cast<const OptionalInfo&>(type).value());
        case TypeKind::Link:
            return Add(static_cast<const LinkInfo&>(type).targetType);
        case TypeKind::Record: {
            const auto& record = static_cast<const RecordInfo&>(type);
            const auto [known, isNew] = _known.emplace(&record, _known.size());
            Add(std::to_string(known->second));  // no file bears its name
            if (!isNew) break;
            for (const FieldInfo& field : record.fields) {
                Add(field.name);
                // What must be set may have been missing before, and a number may have had other limits.
                _text += static_cast<char>('0' + field.Is(MayBeUnset) + 2 * field.Is(AnyNumber));
                _text += std::to_string(field.least) + " " + std::to_string(field.most);
                Add(field.type());
            }
            if (!record.partTypes) break;
            // The linker chooses the order in which they come. No two parts share a field's name.
            std::vector<const RecordInfo*> parts = record.partTypes();
            std::ranges::sort(parts, {}, [](const RecordInfo* part) { return part->fields.front().name; });
            for (const RecordInfo* part : parts) Add(*part);
            break;
        }
        default:
            break;
    }
    _text += '\n';
}

}  // namespace

std::set<TypeGetter>& ContentRecords() {
    static std::set<TypeGetter> records;
    return records;
}

std::string SchemaHash(const ComponentRegistry& classes) {
    SchemaWriter schema;
    for (const auto& [name, type] : classes.All()) {
        schema.Add(name);
        schema.Add(*type->fields);
        const std::unique_ptr<Component> component = type->make();
        auto* called = dynamic_cast<INamedCalls*>(component.get());
        if (!called) continue;
        for (const NamedMethod& method : called->NamedMethods()) schema.Add(method.name);
    }
    std::map<std::string_view, TypeGetter> configs;
    for (const ConfigKind& kind : ConfigKinds()) {
        // The settings of services never come from a server.
        if (kind.folder == "FeatureConfigs/") configs.emplace(kind.name, kind.type);
    }
    for (const auto& [name, type] : configs) {
        schema.Add(name);
        schema.Add(type());
    }
    // No file bears the names of these either, and the linker chooses their order.
    std::set<std::string> records;
    for (const TypeGetter type : ContentRecords()) {
        SchemaWriter record;
        record.Add(type());
        records.insert(record.Text());
    }
    for (const std::string& record : records) schema.Add(record);
    return ContentHash(schema.Text()).substr(0, 12);
}

}  // namespace vantrel
