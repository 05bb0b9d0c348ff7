/*
 * Walks through described values and calls visit for those of the wanted type. VisitFields goes
 * through the members of an object or struct and VisitValue decides by shape how to go deeper, so
 * the two call each other down the tree. An owned object enters through VisitValues again, so that
 * its actual class decides which fields it has.
 */
#include "engine/base/visit.h"

#include <algorithm>

namespace engine {

using Visit = std::function<void(void*)>;

static void VisitValue(void* value, const ValueType& type, const ValueType& wanted, const Visit& visit);

static void VisitFields(void* owner, const std::vector<Field>& fields, const ValueType& wanted, const Visit& visit) {
    for (auto field = fields.begin(); field != fields.end(); ++field)
        if (std::find_if(fields.begin(), field, [&](const Field& other) { return other.offset == field->offset; }) ==
            field)  // else it is another name of the same member
            VisitValue(field->In(owner), *field->type, wanted, visit);
}

static void VisitValue(void* value, const ValueType& type, const ValueType& wanted, const Visit& visit) {
    // Types are compared by address. A match ends the descent, so a value of the wanted type
    // inside another one isn't visited.
    if (&type == &wanted) return visit(value);
    switch (type.shape) {
        case Shape::Struct:
            return VisitFields(value, type.fields().fields, wanted, visit);
        case Shape::List:
        case Shape::Optional:
            for (size_t i = 0; i < type.count(value); ++i)
                VisitValue(static_cast<char*>(type.data(value)) + i * type.element->size, *type.element, wanted, visit);
            break;
        // Only the values are visited, not the keys.
        case Shape::Map:
            for (size_t i = 0; i < type.count(value); ++i)
                VisitValue(type.valueAt(value, i), *type.element, wanted, visit);
            break;
        case Shape::Owned:
            if (Object* object = type.get(value)) VisitValues(*object, wanted, visit);
            break;
        default:
            break;
    }
}

void VisitValues(Object& object, const ValueType& type, const Visit& visit) {
    VisitFields(&object, object.GetType().GetFields(), type, visit);
}

}  // namespace engine
