#pragma once
// Finds who handles an object by the object's class: the handler of that class, or else of the nearest base class.
#include <stdexcept>

#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

template <class THandler>
class ClassHandlers {
public:
    // Fails when the class has one already.
    void Add(const Type& handled, THandler& handler) {
        if (!_handlers.Add(&handled, &handler)) throw std::logic_error(std::string(handled.name) + " has two handlers");
    }

    // Or none.
    THandler* Find(const Object& object) const {
        for (const Type* type = &object.GetType(); type; type = type->base)
            if (THandler* const* handler = _handlers.Find(type)) return *handler;
        return nullptr;
    }

private:
    Map<const Type*, THandler*> _handlers;
};

}  // namespace game
