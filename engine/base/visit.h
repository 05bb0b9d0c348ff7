#pragma once
// Finds values by their type inside described objects:
//
//     VisitValues<FormulaValue>(entry, [&](FormulaValue& number) { number.SetOwner(&entry); });
#include <functional>

#include "engine/base/fields.h"

namespace engine {

void VisitValues(Object& object, const ValueType& type, const std::function<void(void*)>& visit);

// Every M in the fields of the object and of the data objects that it owns, in structs, lists and maps. What is only
// referred to is left out.
template <class M, class Visit>
void VisitValues(Object& object, const Visit& visit) {
    VisitValues(object, *ValueTypeOf<M>(), [&](void* value) { visit(*static_cast<M*>(value)); });
}

}  // namespace engine
