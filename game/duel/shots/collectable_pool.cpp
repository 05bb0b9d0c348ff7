/*
 * Hands out pickups and takes them back, so that one is built from its template only when none of
 * its type is parked. Get puts a pickup into activeObjects, and Return moves it from there into
 * the queue of its type. ReturnAll repeats Return until activeObjects is empty.
 */
#include "game/duel/shots/collectable_pool.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/duel/shots/collectable.h"
#include "game/duel/shots/collectables.h"

namespace game::Legacy {

REGISTER(CollectablePool)
void CollectablePool::Describe(Fields<CollectablePool>& fields) { FIELDS(templates); }

Collectable& CollectablePool::Get(CollectableType type) {
    auto& parked = pools[type];
    Collectable& pickup = parked.empty() ? Make(type) : *parked.front();
    if (!parked.empty()) parked.pop_front();
    pickup._collectables = GetComponent<Collectables>();
    activeObjects.emplace_back(&pickup);
    return pickup;
}

Collectable& CollectablePool::Make(CollectableType type) const {
    for (const auto& original : templates)
        if (original->Type() == type)
            return *SceneObject::Instantiate(original->GetObject(), &GetObject()).GetComponent<Collectable>();
    throw std::logic_error("there is no template for a pickup of type " + std::to_string(int(type)));
}

void CollectablePool::Return(Collectable& pickup) {
    // The erase count tells whether the pickup was out. At 0 it stops here, so that no pickup is
    // parked twice and then handed to two callers.
    if (std::erase_if(activeObjects, [&](const auto& active) { return active.Get() == &pickup; }) == 0) return;
    pickup.Activate(false);
    pools[pickup.Type()].emplace_back(&pickup);
}

void CollectablePool::ReturnAll() {
    while (!activeObjects.empty()) Return(*activeObjects.back());
}

}  // namespace game::Legacy
