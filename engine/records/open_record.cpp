#include "engine/records/open_record.h"

namespace vantrel {

RecordParts::RecordParts(const std::vector<Kind>& kinds) {
    for (const Kind& kind : kinds) _parts.push_back({kind, kind.make()});
}

RecordParts::RecordParts(const RecordParts& other) {
    for (const Part& part : other._parts) _parts.push_back({part, part.make()});
    *this = other;
}

RecordParts& RecordParts::operator=(const RecordParts& other) {
    for (size_t i = 0; i < _parts.size(); ++i)
        _parts[i].type().copy(_parts[i].value.get(), other._parts[i].value.get());
    unknown = other.unknown;
    return *this;
}

FieldPlace FindField(const RecordInfo& type, void* record, std::string_view name) {
    if (const FieldInfo* field = type.Find(name)) return {field, record};
    if (!type.parts) return {};
    for (const RecordParts::Part& part : type.parts(record).All()) {
        if (const FieldInfo* field = part.type().Find(name)) return {field, part.value.get()};
    }
    return {};
}

}  // namespace vantrel
