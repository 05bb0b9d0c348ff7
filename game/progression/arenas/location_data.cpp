/*
 * Registers LocationData and describes its seven fields, so a field left out here stays unknown to
 * reflection.
 */
#include "game/progression/arenas/location_data.h"

#include "engine/base/register.h"

namespace game::Legacy {
REGISTER(LocationData)

void LocationData::Describe(Fields<LocationData>& fields) {
    FIELDS(_locationTemplate, _barricade, _ambient, _environment, _lightRot0, _lightRot1, _winLightRot);
}

}  // namespace game::Legacy
