#include "engine/records/lined_text.h"

#include <algorithm>

#include "engine/records/record_reader.h"
#include "engine/records/tracking_iterator.h"

namespace vantrel {

namespace {

/// Notes the line of each key, in the order of the text.
class KeyLineReader : public RecordReader {
public:
    KeyLineReader(Value& content, const char* const& finger)
        : RecordReader(TypeOf<Value>(), &content), _finger(finger), _counted(finger) {}

    bool key(string_t& name) override {
        _line += static_cast<int>(std::count(_counted, _finger, '\n'));
        _counted = _finger;
        lines.push_back(_line);
        return RecordReader::key(name);
    }

    std::vector<int> lines;

private:
    const char* const& _finger;
    const char* _counted;
    int _line = 1;
};

}  // namespace

LinedText::LinedText(std::string_view text) {
    const char *begin = text.data(), *end = begin + text.size(), *finger = begin;
    KeyLineReader reader(_content, finger);
    if (!nlohmann::json::sax_parse(TrackingIterator{begin, &finger}, TrackingIterator{end, &finger},
                                   &reader)) {
        _content = {};
        return;
    }
    auto line = reader.lines.begin();
    ForEachEntry(_content, [&](const Value::Map::value_type& entry) { _lines[&entry] = *line++; });
}

}  // namespace vantrel
