#pragma once

#include <array>
#include <bit>
#include <concepts>
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include <boost/describe/bases.hpp>
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>

#include "engine/base/type_name.h"
#include "engine/records/type_info.h"

namespace vantrel {

struct Vec2;
struct Vec2i;
struct Vec3;

template <class T>
const TypeInfo& TypeOf();

/// Specialise this for a type that is none of the shapes below: `static const TextInfo& Get();` or similar.
template <class T>
struct CustomType;

namespace detail {

template <class T>
constexpr TypeInfo Basics(TypeKind kind) {
    return {kind, [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }};
}

template <class T>
struct IsList : std::false_type {};
template <class E, class A>
struct IsList<std::vector<E, A>> : std::true_type {};
template <class E, size_t N>
struct IsList<std::array<E, N>> : std::true_type {};

template <class T>
struct IsMap : std::false_type {};
template <class K, class V, class C, class A>
struct IsMap<std::map<K, V, C, A>> : std::true_type {};
template <class K, class V, class H, class E, class A>
struct IsMap<std::unordered_map<K, V, H, E, A>> : std::true_type {};

template <class T>
struct IsOptional : std::false_type {};
template <class V>
struct IsOptional<std::optional<V>> : std::true_type {};

template <class T>
const EnumInfo& EnumType() {
    static const auto names = [] {
        std::vector<EnumInfo::Name> list;
        if constexpr (boost::describe::has_describe_enumerators<T>::value) {
            boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>([&](auto d) {
                list.push_back({static_cast<int64_t>(d.value), d.name});
            });
        }
        return list;
    }();
    using Number = std::underlying_type_t<T>;
    static const EnumInfo info{{Basics<T>(TypeKind::Enum), sizeof(T), std::is_signed_v<Number>}, names};
    return info;
}

template <class T>
const ListInfo& ListType() {
    using E = typename T::value_type;
    static_assert(!std::is_same_v<E, bool>, "use std::vector<uint8_t>");
    static constexpr ListInfo info{
        Basics<T>(TypeKind::List),
        &TypeOf<E>,
        sizeof(E),
        [](const void* list) { return static_cast<const T*>(list)->size(); },
        [](const void* list, size_t i) -> const void* { return &(*static_cast<const T*>(list))[i]; },
        [](void* list) -> void* {
            if constexpr (requires(T t) { t.emplace_back(); }) {
                return &static_cast<T*>(list)->emplace_back();
            } else {
                return nullptr;
            }
        },
        [](void* list) {
            if constexpr (requires(T t) { t.clear(); }) static_cast<T*>(list)->clear();
        },
        [] {
            void (*dropLast)(void*) = nullptr;
            if constexpr (requires { T::IsReadByEntry; })
                dropLast = [](void* list) { static_cast<T*>(list)->LeaveOutLast(); };
            return dropLast;
        }()};
    return info;
}

template <class T>
const MapInfo& MapType() {
    using K = typename T::key_type;
    static constexpr MapInfo info{
        Basics<T>(TypeKind::Map),
        &TypeOf<K>,
        &TypeOf<typename T::mapped_type>,
        sizeof(typename T::value_type),
        [](const void* map) { return static_cast<const T*>(map)->size(); },
        [](const void* map, void* context, void (*visit)(void*, const void*, const void*)) {
            for (const auto& [key, value] : *static_cast<const T*>(map)) visit(context, &key, &value);
        },
        [](void* map, const void* key) -> void* {
            return &(*static_cast<T*>(map))[*static_cast<const K*>(key)];
        },
        [](void* map) { static_cast<T*>(map)->clear(); }};
    return info;
}

template <class T>
const OptionalInfo& OptionalType() {
    static constexpr OptionalInfo info{
        Basics<T>(TypeKind::Optional), &TypeOf<typename T::value_type>,
        [](const void* optional) -> const void* {
            const T& value = *static_cast<const T*>(optional);
            return value ? &*value : nullptr;
        },
        [](void* optional) -> void* { return &static_cast<T*>(optional)->emplace(); },
        [](void* optional) { static_cast<T*>(optional)->reset(); }};
    return info;
}

template <class Derived, class Base>
size_t BaseOffset() {
    // Any address serves; 0 would be taken for "no object".
    auto* derived = reinterpret_cast<Derived*>(0x1000);
    return static_cast<size_t>(reinterpret_cast<std::byte*>(static_cast<Base*>(derived)) -
                               reinterpret_cast<std::byte*>(derived));
}

template <class Owner, class M>
size_t MemberOffset(M Owner::*member) {
    static_assert(sizeof(member) == sizeof(std::ptrdiff_t));
    return static_cast<size_t>(std::bit_cast<std::ptrdiff_t>(member));
}

struct ListedField {
    const char* name;
    size_t offset;
    TypeGetter type;
};

/// Out of line: what is written in these templates is compiled again for each record. A field whose name is a
/// word of C++ has an underscore behind it: `long_` is read and written as "long".
void AddFields(RecordInfo& record, size_t offset, std::span<const ListedField> fields,
               std::span<const FieldNote> notes);

/// A place or a direction, which goes either way. It can't have notes, since it knows nothing of records.
template <class T>
constexpr bool isPlace = std::is_same_v<T, Vec2> || std::is_same_v<T, Vec2i> || std::is_same_v<T, Vec3>;
inline constexpr FieldNote placeNotes[] = {{"x", AnyNumber}, {"y", AnyNumber}, {"z", AnyNumber}};

struct OtherNotes {
    int fieldNotes;
};
template <class T>
struct WithOtherNotes : T, OtherNotes {};

/// Whether the class has notes, private ones included. Their name is then ambiguous in a class that has two
/// of it.
template <class T>
constexpr bool hasNotes = !requires {
    &WithOtherNotes<T>::fieldNotes;
};

/// Becomes whatever a base or a field is made of.
struct Anything {
    template <class T>
    operator T&() const;
};

/// Whether a record can be made of so many values: one for each base, and one for each field.
template <class T, size_t... I>
constexpr bool CanBeMadeOf(std::index_sequence<I...>) {
    return requires { T{(void(I), Anything())...}; };
}

/// Whether each field is listed. Some records say with `hasUnsavedFields` that they leave out others on
/// purpose, and those with a constructor can't be asked.
template <class T, size_t Listed>
constexpr bool ListsAllFields() {
    if constexpr (std::is_aggregate_v<T> && !requires { T::hasUnsavedFields; }) {
        using Bases = boost::describe::describe_bases<T, boost::describe::mod_any_access>;
        // One base has no description: that which brings parts.
        constexpr size_t hasParts = requires { std::declval<T&>().Parts(); };
        return !CanBeMadeOf<T>(
            std::make_index_sequence<hasParts + boost::mp11::mp_size<Bases>::value + Listed + 1>());
    }
    return true;
}

template <class T, class... D>
void AddOwnFields(RecordInfo& record, size_t offset, boost::mp11::mp_list<D...>) {
    static_assert(ListsAllFields<T, sizeof...(D)>(),
                  "a field that isn't listed is never saved: list it, or say hasUnsavedFields");
    std::span<const FieldNote> notes;
    if constexpr (requires { T::fieldNotes; }) {
        notes = T::fieldNotes;
    } else if constexpr (isPlace<T>) {
        notes = placeNotes;
    } else {
        static_assert(!hasNotes<T>, "fieldNotes must be public, or they are ignored");
    }
    if constexpr (sizeof...(D) > 0) {
        const ListedField fields[] = {
            {D::name, MemberOffset(D::pointer),
             &TypeOf<std::remove_reference_t<decltype(std::declval<T&>().*D::pointer)>>}...};
        AddFields(record, offset, fields, notes);
    }
}

template <class T>
void AddFieldsOf(RecordInfo& record, size_t offset) {
    namespace bd = boost::describe;
    boost::mp11::mp_for_each<bd::describe_bases<T, bd::mod_any_access>>([&](auto d) {
        using Base = typename decltype(d)::type;
        if constexpr (bd::has_describe_members<Base>::value) {
            AddFieldsOf<Base>(record, offset + BaseOffset<T, Base>());
        }
    });
    AddOwnFields<T>(
        record, offset,
        boost::mp11::mp_rename<bd::describe_members<T, bd::mod_any_access>, boost::mp11::mp_list>());
}

}  // namespace detail

/// The fields of a described class, whether or not it can be copied (components can't).
///
/// Every source that asks for them makes them anew, which takes seconds for a large record. One that many ask
/// for has this line below it, and the same without "extern" in a .cpp file:
///
///     extern template const RecordInfo& RecordOf<UserStateData>();
template <class T>
const RecordInfo& RecordOf() {
    static const RecordInfo info = [] {
        TypeInfo basics{TypeKind::Record, nullptr};
        if constexpr (std::is_copy_assignable_v<T>) basics = detail::Basics<T>(TypeKind::Record);
        RecordInfo record{basics, TypeName<T>(), nullptr, nullptr, nullptr, {}};
        if constexpr (requires(const T& t) { t.Fault(); }) {
            record.fault = [](const void* value) -> std::string {
                return static_cast<const T*>(value)->Fault();
            };
        }
        if constexpr (requires(T & t) { t.Parts().All(); }) {
            record.parts = [](void* value) -> RecordParts& { return static_cast<T*>(value)->Parts(); };
            record.partTypes = &T::PartTypes;
        }
        detail::AddFieldsOf<T>(record, 0);
        return record;
    }();
    return info;
}

template <class T>
const TypeInfo& TypeOf() {
    if constexpr (requires { CustomType<T>::Get(); }) {
        return CustomType<T>::Get();
    } else if constexpr (std::is_same_v<T, bool>) {
        static constexpr TypeInfo info = detail::Basics<T>(TypeKind::Bool);
        return info;
    } else if constexpr (std::is_integral_v<T>) {
        static constexpr NumberInfo info{detail::Basics<T>(TypeKind::Int), sizeof(T), std::is_signed_v<T>};
        return info;
    } else if constexpr (std::is_floating_point_v<T>) {
        static constexpr NumberInfo info{detail::Basics<T>(TypeKind::Float), sizeof(T), true};
        return info;
    } else if constexpr (std::is_enum_v<T>) {
        return detail::EnumType<T>();
    } else if constexpr (std::is_same_v<T, std::string>) {
        static constexpr TextInfo info{
            detail::Basics<T>(TypeKind::Text),
            [](const void* value) { return *static_cast<const std::string*>(value); },
            [](void* value, std::string_view text) {
                *static_cast<std::string*>(value) = text;
                return true;
            }};
        return info;
    } else if constexpr (std::is_same_v<T, std::vector<uint8_t>>) {
        static constexpr TypeInfo info = detail::Basics<T>(TypeKind::Bytes);
        return info;
    } else if constexpr (detail::IsList<T>::value) {
        return detail::ListType<T>();
    } else if constexpr (detail::IsMap<T>::value) {
        return detail::MapType<T>();
    } else if constexpr (detail::IsOptional<T>::value) {
        return detail::OptionalType<T>();
    } else {
        static_assert(boost::describe::has_describe_members<T>::value, "describe the fields of this record");
        return RecordOf<T>();
    }
}

}  // namespace vantrel
