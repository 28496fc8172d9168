#pragma once

#include <memory>
#include <vector>

#include "engine/records/value.h"

namespace vantrel {

/// What an open record holds beyond its own fields.
class RecordParts {
public:
    struct Kind {
        const RecordInfo& (*type)();
        std::shared_ptr<void> (*make)();
    };
    struct Part : Kind {
        std::shared_ptr<void> value;
    };

    explicit RecordParts(const std::vector<Kind>& kinds);
    RecordParts(const RecordParts& other);
    /// Copies the parts. Each stays in its place, so that references to it remain good.
    RecordParts& operator=(const RecordParts& other);

    const std::vector<Part>& All() const { return _parts; }

    Value::Map unknown;  ///< keys of the text read last that no part has; they are written again

private:
    std::vector<Part> _parts;
};

/// The base of a record whose fields come from many folders, so that none of them knows the others'.
///
/// A part is a record of its own. Its fields lie side by side with all others in the text, which makes their
/// names the keys. Nothing else is needed to add one: using it makes it known to the whole program, from its
/// start on.
///
///     struct ZenBoostRecord { ZenBoostData zenBoostData; };
///     BOOST_DESCRIBE_STRUCT(ZenBoostRecord, (), (zenBoostData))
///     …
///     record.Part<ZenBoostRecord>().zenBoostData.progress
template <class Owner>
class OpenRecord {
public:
    template <class T>
    T& Part() {
        return *static_cast<T*>(_parts.All()[place<T>].value.get());
    }
    template <class T>
    const T& Part() const {
        return *static_cast<const T*>(_parts.All()[place<T>].value.get());
    }
    RecordParts& Parts() { return _parts; }
    static std::vector<const RecordInfo*> PartTypes() {
        std::vector<const RecordInfo*> types;
        for (const RecordParts::Kind& kind : Kinds()) types.push_back(&kind.type());
        return types;
    }

private:
    static std::vector<RecordParts::Kind>& Kinds() {
        static std::vector<RecordParts::Kind> kinds;
        return kinds;
    }
    template <class T>
    static size_t Add() {
        Kinds().push_back({&RecordOf<T>, []() -> std::shared_ptr<void> { return std::make_shared<T>(); }});
        return Kinds().size() - 1;
    }
    /// Makes the part known before `main` begins. If that happened only when it is first asked for, it would
    /// miss the record that was read before.
    template <class T>
    static inline const size_t place = Add<T>();

    RecordParts _parts{Kinds()};
};

struct FieldPlace {
    const FieldInfo* field = nullptr;
    void* owner = nullptr;  ///< the record or its part
};
/// The field of that name in a record or in one of its parts, none without one.
FieldPlace FindField(const RecordInfo& type, void* record, std::string_view name);

/// The key under which a record stores one of its fields.
template <class Owner, class T>
std::string_view KeyOf(T Owner::*field) {
    for (const FieldInfo& info : RecordOf<Owner>().fields) {
        if (info.offset == detail::MemberOffset(field)) return info.name;
    }
    return {};
}

}  // namespace vantrel
