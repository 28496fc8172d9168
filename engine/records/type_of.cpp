#include "engine/records/type_of.h"

#include <algorithm>

namespace vantrel::detail {

void AddFields(RecordInfo& record, size_t offset, std::span<const ListedField> fields,
               std::span<const FieldNote> notes) {
    for (const ListedField& field : fields) {
        std::string_view name = field.name;
        const auto note = std::ranges::find(notes, name, &FieldNote::field);
        const FieldNote found = note == notes.end() ? FieldNote() : *note;
        if (name.ends_with('_')) name.remove_suffix(1);
        record.fields.push_back(
            {name, offset + field.offset, field.type, found.traits, found.least, found.most});
    }
}

}  // namespace vantrel::detail
