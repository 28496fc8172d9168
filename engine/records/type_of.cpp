#include "engine/records/type_of.h"

namespace vantrel::detail {

void AddFields(RecordInfo& record, size_t offset, std::span<const ListedField> fields,
               std::span<const FieldNote> notes) {
    for (const ListedField& field : fields) {
        std::string_view name = field.name;
        uint8_t traits = 0, least = 0;
        for (const FieldNote& note : notes) {
            if (note.field != name) continue;
            traits |= note.traits;
            least = std::max(least, note.least);
        }
        if (name.ends_with('_')) name.remove_suffix(1);
        record.fields.push_back({name, offset + field.offset, field.type, traits, least});
    }
}

}  // namespace vantrel::detail
