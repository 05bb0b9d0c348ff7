/*
 * Sets up the current arena's location and changes its light and sound during the duel.
 * LoadLocation comes first, because TurnLight and SetWalls read the location it stores. It
 * replaces the old terrain, finds the sun in the new one, hands the environment to Graphics and
 * starts the ambient sound, which LevelEnd or disabling fades out.
 */
#include "game/duel/view/location_manager.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/arenas/location_data.h"
#include "game/wall_meta/wall_feature.h"
#include "game/walls/match/wall_match.h"

namespace game::Legacy {

REGISTER(LocationManager)

void LocationManager::LoadLocation() {
    _location = &_arenaManager->GetCurrentArenaInfo()->LocationData();
    FreeOtherLocations();
    if (_currentTerrain) _currentTerrain->Destroy();
    _currentTerrain = &SceneObject::Instantiate(_location->LocationTemplate().Load(), *GetObject().GetScene());
    SceneObject* light = _currentTerrain->FindBelow("Directional Light");
    _light = light ? &light->GetTransform() : nullptr;
    // Needs the new terrain and the light found by name above, as it searches the one when the
    // other gives no sun.
    ApplyEnvironmentSettings();
    _audioPlayer = AudioManager::Play(_location->Ambient(), true);
}

// A location has several megabytes of land, so only one stays in memory.
void LocationManager::FreeOtherLocations() const {
    for (int32_t arena = 0; arena < _arenaManager->GetArenaCount(); ++arena)
        if (const ArenaInfo* other = _arenaManager->GetArenaInfo(arena); other != _arenaManager->GetCurrentArenaInfo())
            other->FreeLocation();
}

void LocationManager::ApplyEnvironmentSettings() {
    if (!_location) return;
    Environment environment = _location->GetEnvironment();
    // Keeps the fog's range from running backwards: a start of 50 with an end of 30 becomes 50 to
    // 50.
    environment.fogEnd = std::max(environment.fogStart, environment.fogEnd);
    DirectionalLight* sun = _light ? _light->GetObject().GetComponent<DirectionalLight>() : nullptr;
    // Without a usable light of the expected name, a directional light anywhere in the terrain
    // will do, even an inactive one. TurnLight then turns that one.
    if (!sun) sun = _currentTerrain->GetComponentInChildren<DirectionalLight>(Inactive::Include);
    if (sun) {
        environment.sun = sun;
        _light = &sun->GetTransform();
    }
    Graphics::Current().environment = environment;
}

void LocationManager::TurnLight(int lightRot) {
    // A terrain without a sun, or a number outside 0 to 2, leaves the light as it is.
    if (!_light || lightRot < 0 || lightRot > 2) return;
    const vec3* const rotations[] = {&_location->LightRot0(), &_location->LightRot1(), &_location->WinLightRot()};
    _light->SetLocalRotation(Euler(*rotations[lightRot]));
}

void LocationManager::SetWalls(Transform& point, bool isPlayerWall) {
    const auto& barricades = _location->Barricade();
    const ArenaDatabaseInfo* record = _arenaManager->GetCurrentArenaDatabaseInfo();
    const int32_t plays = record ? record->TotalPlaysCount() : 0;
    // The barricades take turns by the number of plays: with three of them, play count 7 gives
    // index 1. The list must not be empty, since its size is the divisor.
    SceneObject& wall =
        SceneObject::Instantiate(barricades.at(plays % barricades.size()).Load(), *GetObject().GetScene());
    wall.GetTransform().SetPosition(point.GetPosition());
    wall.GetTransform().SetRotation(point.GetRotation());
    if (WallFeature::IsEnabled()) WallMatch::Spawn(&wall, isPlayerWall);
}

void LocationManager::LevelEnd() {
    if (!_audioPlayer)
        return Log::Info("[SupportDiagnostics] Location ambient audio player is unavailable; level end will continue");
    // Leaves an empty player behind, so a second call ends at the check above.
    std::exchange(_audioPlayer, {}).FadeOut();
}

}  // namespace game::Legacy
