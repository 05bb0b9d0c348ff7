#pragma once
// A unit's trigger reports the objects that the unit walks into and out of, and its controller runs the behaviour that
// content has named for the object's class.
#include <memory>
#include <vector>

#include "engine/base/fields.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class IInterplayObject {
public:
    virtual ~IInterplayObject() = default;

    Event<> OnDeactivate;
};

class InterplayObject : public Component, public IInterplayObject {
    REFLECTED(InterplayObject, Component, IInterplayObject)
protected:
    void InvokeOnDeactivate() const { OnDeactivate.Raise(); }
};

class IInterplayBehaviour {
public:
    virtual ~IInterplayBehaviour() = default;
    virtual void Interplay(IInterplayObject& interplayObject) = 0;
    virtual void Break(IInterplayObject& interplayObject) = 0;
};

class InterplayBehaviour : public Object, public IInterplayBehaviour {
    REFLECTED(InterplayBehaviour, Object, IInterplayBehaviour)
};

class InterplayController : public Component {
    REFLECTED(InterplayController, Component)
    static void Describe(Fields<InterplayController>& fields);

public:
    // These ignore an object whose exact class has no behaviour.
    void Interplay(IInterplayObject& interplayObject) const;
    void Break(IInterplayObject& interplayObject) const;

private:
    struct Entry {
        const Type* Key = nullptr;
        std::shared_ptr<IInterplayBehaviour> Value;

        static void Describe(Fields<Entry>& fields);
    };

    void Construct(Container& container);
    IInterplayBehaviour* FindBehaviour(const IInterplayObject& interplayObject) const;

    std::vector<Entry> _interplayBehaviours;
};

// The provider stands beside the unit's trigger collider.
class InterplayTriggerProvider : public Component {
    REFLECTED(InterplayTriggerProvider, Component)
    static void Describe(Fields<InterplayTriggerProvider>& fields);

protected:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override;

private:
    void Remove(const IInterplayObject& interplayObject);

    Ref<InterplayController> _interplayController;
    std::vector<Ref<IInterplayObject>> _interplayObjects;  // those that the unit is in, each once
};

}  // namespace game
