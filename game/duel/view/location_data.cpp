#include "game/duel/view/location_data.h"

#include "engine/base/register.h"
#include "engine/render/graphics.h"

namespace game::Legacy {
REGISTER(LocationData)
REGISTER(LocationSample)

void LocationData::Describe(Fields<LocationData>& fields) {
    fields("_locationTemplate", &LocationData::_locationTemplate)("_barricade", &LocationData::_barricade);
    fields("_ambient", &LocationData::_ambient)("_environment", &LocationData::_environment);
    fields("_lightRot0", &LocationData::_lightRot0)("_lightRot1", &LocationData::_lightRot1);
    fields("_winLightRot", &LocationData::_winLightRot);
}

void LocationSample::Describe(Fields<LocationSample>& fields) { fields("_location", &LocationSample::_location); }

void LocationSample::OnCreate() {
    SceneObject::Instantiate(_location->LocationTemplate().Load(), &GetObject());
    Graphics::Current().environment = _location->GetEnvironment();
}

}  // namespace game::Legacy
