/*
 * Instantiates a location's template under its own object when it is created, and makes that
 * location's environment the current one for graphics.
 */
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"
#include "game/progression/arenas/location_data.h"

namespace game {

// Shows a location where no duel does.
class LocationSample : public Component {
    REFLECTED(LocationSample, Component)
    static void Describe(Fields<LocationSample>& fields) { FIELDS(_location); }

protected:
    void OnCreate() override {
        // The location must be set, since it is dereferenced without a test.
        SceneObject::Instantiate(_location->LocationTemplate().Load(), &GetObject());
        Graphics::Current().environment = _location->GetEnvironment();
    }

private:
    Ref<Legacy::LocationData> _location;
};
REGISTER(LocationSample)

}  // namespace game
