#include "engine/records/type_of.h"

namespace vantrel::detail {

void AddFields(RecordInfo& record, size_t offset, std::span<const ListedField> fields,
               std::span<const FieldNote> notes) {
    for (const ListedField& field : fields) {
        uint8_t traits = 0;
        for (const FieldNote& note : notes) {
            if (note.field == field.name) traits |= note.traits;
        }
        record.fields.push_back({field.name, offset + field.offset, field.type, traits});
    }
}

}  // namespace vantrel::detail
