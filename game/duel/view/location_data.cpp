/*
 * Lists a location's fields for reflection, pairing the name of each with its member: the
 * template, the barricades, the ambient sound, the environment and three light rotations.
 */
#include "game/duel/view/location_data.h"

#include "engine/base/register.h"

namespace game::Legacy {
REGISTER(LocationData)

void LocationData::Describe(Fields<LocationData>& fields) {
    fields("_locationTemplate", &LocationData::_locationTemplate)("_barricade", &LocationData::_barricade);
    fields("_ambient", &LocationData::_ambient)("_environment", &LocationData::_environment);
    fields("_lightRot0", &LocationData::_lightRot0)("_lightRot1", &LocationData::_lightRot1);
    fields("_winLightRot", &LocationData::_winLightRot);
}

}  // namespace game::Legacy
