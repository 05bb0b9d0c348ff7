#pragma once
// Components that serve one attribute store: they carry out requests, show values, follow changes.
#include "engine/scene/component.h"
#include "game/core/attributes/attributable.h"

namespace game {

class AttributableComponent : public Component, public IAttributable {
    REFLECTED(AttributableComponent, Component, IAttributable)
    static void Describe(Fields<AttributableComponent>& fields);
};

// Can be switched on and off by others; what that means, a derived class says.
class AbstractHandler : public Component {
    REFLECTED(AbstractHandler, Component)
    static void Describe(Fields<AbstractHandler>& fields);

public:
    bool IsActive() const { return _isActive; }
    virtual void Activate() { _isActive = true; }
    virtual void Deactivate() { _isActive = false; }

private:
    bool _isActive = true;
};

// Hears of every attribute that comes and goes while it is enabled; what is there already, it reads itself.
class AttributeHandler : public AbstractHandler {
    REFLECTED(AttributeHandler, AbstractHandler)
    static void Describe(Fields<AttributeHandler>& fields);

public:
    bool IsInitialized() const { return _isInitialized; }

protected:
    virtual void HandleAttributeAdding(const Type& /*tag*/, Attribute& /*attribute*/) {}
    virtual void HandleAttributeRemoving(const Type& /*tag*/, Attribute& /*attribute*/) {}
    void OnEnable() override;  // a derived class calls it first

    Ref<IAttributable>
        _attributable;            // the store it serves; where content names none, that of the nearest object above
    bool _isInitialized = false;  // a derived class says when
};

}  // namespace game
