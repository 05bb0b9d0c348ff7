#pragma once
#include "engine/content/asset.h"

namespace engine {

// A common volume for many sources, such as those of the music.
class AudioGroup : public Asset {
    REFLECTED(AudioGroup, Asset)
    static void Describe(Fields<AudioGroup>& fields);

public:
    float volume = 0;  // in decibels: 0 changes nothing, and -80 is silence
};

}  // namespace engine
