#include "engine/base/visit.h"

namespace engine {

static void VisitValue(void* value, const ValueType& type, const ValueType& wanted,
                       const std::function<void(void*)>& visit) {
    if (&type == &wanted) return visit(value);
    switch (type.shape) {
        case Shape::Struct:
            for (const Field& field : type.fields().fields) VisitValue(field.In(value), *field.type, wanted, visit);
            break;
        case Shape::List:
            for (size_t i = 0; i < type.count(value); ++i)
                VisitValue(static_cast<char*>(type.data(value)) + i * type.element->size, *type.element, wanted, visit);
            break;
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

void VisitValues(Object& object, const ValueType& type, const std::function<void(void*)>& visit) {
    for (const Field& field : object.GetType().GetFields()) VisitValue(field.In(&object), *field.type, type, visit);
}

}  // namespace engine
