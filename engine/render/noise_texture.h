#pragma once
#include "engine/render/texture.h"

namespace engine {

// Grey spots that repeat without a seam, from which shaders make surfaces lively: large ones in red, small ones in green.
class NoiseTexture : public Texture {
    REFLECTED(NoiseTexture, Texture)
    static void Describe(Fields<NoiseTexture>& fields);
    void AfterRead();

    int _size = 256;  // each way
    int _spots = 6;   // large ones, each way
};

}  // namespace engine
