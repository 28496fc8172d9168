#include "engine/records/each_field.h"

#include "engine/records/json.h"
#include "engine/records/record_reader.h"
#include "engine/records/value.h"

namespace vantrel {

bool ReadEachField(std::string_view text, const TypeInfo& type, void* record, std::string* fault) {
    if (FromJson(text, type, record, fault)) return true;
    Value content;
    if (type.kind != TypeKind::Record || !FromJson(text, content) || !content.As<Value::Map>()) return false;
    for (const auto& [name, value] : *content.As<Value::Map>()) {
        const FieldInfo* field = static_cast<const RecordInfo&>(type).Find(name);
        if (field) RecordReader(field->type(), field->In(record)).Replay(value);
    }
    return true;
}

}  // namespace vantrel
