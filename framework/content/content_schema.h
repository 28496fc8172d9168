#pragma once

#include <set>
#include <string>

#include "engine/records/type_of.h"

namespace vantrel {

class ComponentRegistry;

/// The records that this program reads out of its content.
std::set<TypeGetter>& ContentRecords();
/// Whoever reads such a record names this, which notes it before the program begins.
template <class T>
inline const bool isContentRecord = ContentRecords().insert(&TypeOf<T>).second;

/// A hash of all that this program can read in its content: its components and what may be called on them,
/// its records, and all their fields. Any change to these gives another one.
///
/// Content is published for the games that have the same one, so nobody has to know which game can use what.
std::string SchemaHash(const ComponentRegistry& classes);

}  // namespace vantrel
