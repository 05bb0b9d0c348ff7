#pragma once
// Finds who handles an object by the object's class: the handler of that class, or else the first one that was added
// for one of its base classes.
#include <stdexcept>

#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

template <class THandler>
class ClassHandlers {
public:
    // Throws when the class has one already.
    void Add(const Type& handled, THandler& handler) {
        if (!_handlers.Add(&handled, &handler)) throw std::logic_error(std::string(handled.name) + " has two handlers");
    }

    // Returns the handler of the object's class, or none.
    THandler* Find(const Object& object) const {
        const Type& type = object.GetType();
        if (THandler* const* handler = _handlers.Find(&type)) return *handler;
        for (const auto& [handled, handler] : _handlers)
            if (type.IsA(*handled)) return handler;
        return nullptr;
    }

private:
    Map<const Type*, THandler*> _handlers;
};

}  // namespace game
