/*
 * Declares how overlay components join a class list; pointers are enough, so `ComponentClass`
 * stays incomplete.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddOverlayComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel
