#include "engine/records/type_of.h"

namespace vantrel::detail {

void AddFields(RecordInfo& record, size_t offset, std::span<const ListedField> fields,
               std::span<const FieldNote> notes) {
    for (const ListedField& field : fields) {
        std::string_view name = field.name;
        uint8_t traits = 0;
        for (const FieldNote& note : notes) {
            if (note.field == name) traits |= note.traits;
        }
        if (name.ends_with('_')) name.remove_suffix(1);
        record.fields.push_back({name, offset + field.offset, field.type, traits});
    }
}

}  // namespace vantrel::detail
