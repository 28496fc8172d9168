#include "engine/records/unknown_keys.h"

#include "engine/records/record_reader.h"

namespace vantrel {

std::vector<std::string> FindUnknownKeys(std::string_view text, const TypeInfo& type, void* record) {
    std::vector<std::string> keys;
    RecordReader reader(type, record);
    reader.NoteUnknownKeys(keys);
    nlohmann::json::sax_parse(text.begin(), text.end(), &reader);
    return keys;
}

}  // namespace vantrel
