#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/records/type_info.h"

namespace vantrel {

class Value;

/// Walks through any described value and tells its pieces, one after the other. Each format says what becomes
/// of them.
class RecordWriter {
public:
    virtual ~RecordWriter() = default;

    void Write(const TypeInfo& type, const void* value);

protected:
    virtual void Null() = 0;
    virtual void Flag(bool value) = 0;
    virtual void Signed(int64_t value) = 0;
    virtual void Unsigned(uint64_t value) = 0;
    virtual void Single(float value) = 0;
    virtual void Real(double value) = 0;
    virtual void Text(std::string_view value) = 0;
    virtual void Bytes(const std::vector<uint8_t>& value) = 0;

    virtual void OpenList(size_t count) = 0;
    virtual void Element() {}  ///< before each of a list
    virtual void CloseList() {}
    virtual void OpenMap(size_t count) = 0;
    virtual void Key(std::string_view name) = 0;
    virtual void CloseMap() {}

    virtual bool Has(const FieldInfo& field, const void* value) const = 0;
    virtual bool IsMasked(const FieldInfo&) const { return false; }

private:
    void Free(const Value& value);
    void Map(const MapInfo& type, const void* map);
    void Record(const RecordInfo& type, const void* record);
    size_t CountFields(const RecordInfo& type, const void* record) const;
    void Fields(const RecordInfo& type, const void* record);
};

}  // namespace vantrel
