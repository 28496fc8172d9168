#include "framework/content/content_schema.h"

#include <algorithm>
#include <set>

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
    std::set<const RecordInfo*> _known;  ///< records may hold lists of themselves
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
            Add(record.name);
            if (!_known.insert(&record).second) break;
            for (const FieldInfo& field : record.fields) {
                Add(field.name);
                // What must be set may have been missing before, and a number may have had other limits.
                _text += static_cast<char>('0' + field.Is(MayBeUnset) + 2 * field.Is(AnyNumber));
                _text += std::to_string(field.least) + " " + std::to_string(field.most);
                Add(field.type());
            }
            if (!record.partTypes) break;
            // The linker chooses the order in which they come.
            std::vector<const RecordInfo*> parts = record.partTypes();
            std::ranges::sort(parts, {}, &RecordInfo::name);
            for (const RecordInfo* part : parts) Add(*part);
            break;
        }
        default:
            break;
    }
    _text += '\n';
}

}  // namespace

std::map<std::string_view, TypeGetter>& ContentRecords() {
    static std::map<std::string_view, TypeGetter> records;
    return records;
}

std::string SchemaHash(const ComponentRegistry& classes) {
    SchemaWriter schema;
    for (const auto& [name, type] : classes.All()) {
        schema.Add(*type->fields);
        const std::unique_ptr<Component> component = type->make();
        auto* called = dynamic_cast<INamedCalls*>(component.get());
        if (!called) continue;
        for (const NamedMethod& method : called->NamedMethods()) schema.Add(method.name);
    }
    std::map<std::string_view, TypeGetter> records = ContentRecords();
    for (const ConfigKind& kind : ConfigKinds()) {
        // The settings of services never come from a server.
        if (kind.folder == "FeatureConfigs/") records.emplace(kind.name, kind.type);
    }
    for (const auto& [name, type] : records) schema.Add(type());
    return ContentHash(schema.Text()).substr(0, 12);
}

}  // namespace vantrel
