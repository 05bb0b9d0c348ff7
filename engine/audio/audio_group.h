#pragma once
#include "engine/content/asset.h"

namespace engine {

// Sources that get louder and softer together: the music, or all effects.
class AudioGroup : public Asset {
    REFLECTED(AudioGroup, Asset)
    static void Describe(Fields<AudioGroup>& fields);

public:
    float volume = 0;  // decibels: 0 leaves all as it is, at -80 nothing is heard
};

}  // namespace engine
