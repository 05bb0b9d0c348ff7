/*
 * Stores an object before raising its event, so that subscribers who look it up find the new one.
 */
#include "game/services/scene_data/data_manager.h"

#include "engine/base/register.h"

namespace game {

REGISTER(DataManager)

void DataManager::Set(Entry& entry, Object* value) {
    entry.object = value;
    entry.OnSet.Raise(value);
}

}  // namespace game
