#pragma once
// Builds the place of a duel: the arena around it, its light, and the cover on both sides.
#include "engine/scene/component.h"
#include "game/names.h"
#include "game/presentation/audio/legacy_audio_player.h"

namespace game {
class ArenaManager;
}

namespace game::Legacy {

class LocationData;

class LocationManager : public Component {
    REFLECTED(LocationManager, Component)
public:
    void LoadLocation();  // of the arena that the player fights in
    void ApplyEnvironmentSettings();
    // The sun for what is seen: 0 the player's side, 1 the opponent's, 2 the winner.
    void TurnLight(int lightRot);
    // A barricade at the base point of a side; both sides have the same. With the wall feature on, a block wall takes
    // its place.
    void SetWalls(Transform& point, bool isPlayerWall);
    void LevelEnd();  // fades the ambient sound out

protected:
    void OnDisable() override { _audioPlayer.FadeOut(); }

private:
    void Construct(Needs needs) { needs(_arenaManager); }
    void FreeOtherLocations() const;

    const ArenaManager* _arenaManager = nullptr;
    Ref<LocationData> _location;
    Ref<SceneObject> _currentTerrain;
    Ref<Transform> _light;
    PlayedSound _audioPlayer;
};

}  // namespace game::Legacy
