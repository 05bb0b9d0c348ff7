/*
 * Connects trigger contacts with the behaviour that fits the thing touched. The trigger provider
 * looks up the interplay object from the collider and tells the controller, which picks a
 * behaviour by the object's type and forwards the start or the break. The provider also remembers
 * whom it has started with, so that it can break off when it is disabled.
 */
#include "game/samples/framework/interplay/interplay.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"

namespace game {
REGISTER(InterplayObject)
REGISTER(InterplayBehaviour)
REGISTER(InterplayController)
REGISTER(InterplayTriggerProvider)

// ---- InterplayController

void InterplayController::Describe(Fields<InterplayController>& fields) { FIELDS(_interplayBehaviours); }
void InterplayController::Entry::Describe(Fields<Entry>& fields) { FIELDS(Key, Value); }

void InterplayController::Construct(Container& container) {
    // A listed behaviour has to be an Object as well; for one that is not, the cast throws
    // std::bad_cast.
    for (const Entry& entry : _interplayBehaviours) container.Inject(dynamic_cast<Object&>(*entry.Value));
}

IInterplayBehaviour* InterplayController::FindBehaviour(const IInterplayObject& interplayObject) const {
    const Type& type = dynamic_cast<const Object&>(interplayObject).GetType();
    // Types are compared by address, so only the exact type matches: an object of a derived type
    // needs its own entry. With duplicate keys the first entry wins. Objects without an entry are
    // ignored by both callers.
    const auto entry = std::ranges::find(_interplayBehaviours, &type, &Entry::Key);
    return entry == _interplayBehaviours.end() ? nullptr : entry->Value.get();
}

void InterplayController::Interplay(IInterplayObject& interplayObject) const {
    if (IInterplayBehaviour* behaviour = FindBehaviour(interplayObject)) behaviour->Interplay(interplayObject);
}

void InterplayController::Break(IInterplayObject& interplayObject) const {
    if (IInterplayBehaviour* behaviour = FindBehaviour(interplayObject)) behaviour->Break(interplayObject);
}

// ---- InterplayTriggerProvider

void InterplayTriggerProvider::Describe(Fields<InterplayTriggerProvider>& fields) { FIELDS(_interplayController); }

void InterplayTriggerProvider::OnTriggerEnter(Collider& other) {
    auto* interplayObject = other.GetObject().GetComponentInParents<IInterplayObject>();
    if (!interplayObject) return;
    _interplayController->Interplay(*interplayObject);
    // An object with several colliders can enter more than once; removing it first keeps it listed
    // only once.
    Remove(*interplayObject);
    _interplayObjects.emplace_back(interplayObject);
}

void InterplayTriggerProvider::OnTriggerExit(Collider& other) {
    auto* interplayObject = other.GetObject().GetComponentInParents<IInterplayObject>();
    if (!interplayObject) return;
    _interplayController->Break(*interplayObject);
    Remove(*interplayObject);
}

void InterplayTriggerProvider::OnDisable() {
    // The list is emptied before the calls, so a Break that leads back to this provider cannot
    // change the range being walked. Objects that are gone by now are skipped.
    for (const auto& interplayObject : std::exchange(_interplayObjects, {}))
        if (interplayObject) _interplayController->Break(*interplayObject);
}

void InterplayTriggerProvider::Remove(const IInterplayObject& interplayObject) {
    std::erase_if(_interplayObjects, [&](const auto& listed) { return listed.Get() == &interplayObject; });
}

}  // namespace game
