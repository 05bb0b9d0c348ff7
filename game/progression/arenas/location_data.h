#pragma once
// A place for duels: what stands there, how it is lit and what one hears. Arenas name theirs.
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/content/asset_reference.h"
#include "engine/render/environment.h"
#include "engine/scene/scene_object.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game::Legacy {

class LocationData : public Asset {
    REFLECTED(LocationData, Asset)
    static void Describe(Fields<LocationData>& fields);

public:
    // Stands at the origin; its child "Directional Light" is the sun.
    const AssetReference<SceneObject>& LocationTemplate() const { return _locationTemplate; }
    // Each duel has the next one, on both sides.
    const std::vector<AssetReference<SceneObject>>& Barricade() const { return _barricade; }
    const std::string& Ambient() const { return _ambient; }  // the sound event that goes on all the time
    const Environment& GetEnvironment() const { return _environment; }

    // How the sun is turned, in degrees: while we see the player's side, the opponent's, and the winner.
    const vec3& LightRot0() const { return _lightRot0; }
    const vec3& LightRot1() const { return _lightRot1; }
    const vec3& WinLightRot() const { return _winLightRot; }

private:
    AssetReference<SceneObject> _locationTemplate;
    std::vector<AssetReference<SceneObject>> _barricade;
    std::string _ambient;
    Environment _environment;
    vec3 _lightRot0{0};
    vec3 _lightRot1{0};
    vec3 _winLightRot{0};
};

}  // namespace game::Legacy
