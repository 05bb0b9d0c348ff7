#pragma once
#include "engine/render/texture.h"

namespace engine {

// Noise for shaders, which repeats without a seam. Red holds large spots, and green holds small ones.
class NoiseTexture : public Texture {
    REFLECTED(NoiseTexture, Texture)
    static void Describe(Fields<NoiseTexture>& fields);
    void AfterRead();

    int _size = 256;  // pixels each way
    int _spots = 6;   // the number of large spots each way
};

}  // namespace engine
