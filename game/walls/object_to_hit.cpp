/*
 * Plays the sound of a hit, using the body type as index into a table.
 */
#include "game/walls/object_to_hit.h"

#include "game/presentation/audio/audio_manager.h"

namespace game {

void PlayHitSound(HitBodyType bodyType) {
    constexpr std::string_view Sounds[] = {"Hit_WallHit", "Hit_BodyHit", "Hit_BarrelHit", "Hit_WoodHit"};
    const auto index = static_cast<size_t>(bodyType);
    // Ground is 4, beyond the last index of 3.
    if (index < std::size(Sounds)) Legacy::AudioManager::Play(Sounds[index]);
}

}  // namespace game
