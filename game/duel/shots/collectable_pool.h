#pragma once
// Makes pickups, and parks those that are not in use. It stands beside Collectables.
#include <deque>
#include <map>
#include <vector>

#include "engine/scene/component.h"
#include "game/duel/collectable_type.h"
#include "game/names.h"

namespace game::Legacy {

class Collectable;

class CollectablePool : public Component {
    REFLECTED(CollectablePool, Component)
    static void Describe(Fields<CollectablePool>& fields);

public:
    // A parked pickup or a new one. Throws for a type without a template.
    Collectable& Get(CollectableType type);
    // A pickup that is parked already is ignored.
    void Return(Collectable& pickup);
    void ReturnAll();

private:
    Collectable& Make(CollectableType type) const;

    std::vector<Ref<Collectable>> templates;  // one of each type
    std::map<CollectableType, std::deque<Ref<Collectable>>> pools;
    std::vector<Ref<Collectable>> activeObjects;
};

}  // namespace game::Legacy
