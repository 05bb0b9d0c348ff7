#pragma once
// The materials of block walls. Each is loaded when it is first needed and then kept for the run.
#include <memory>

#include "engine/render/material.h"
#include "game/names.h"

namespace game {

class WallAssets : public Object {
    REFLECTED(WallAssets, Object)

public:
    // Neither is ever none: a missing material is logged, and a plain one stands in.
    static Material* BlockMaterial();
    static Material* FxMaterial();

private:
    struct Slot {
        Material* Get(const std::string& name, const std::string& fallbackShader);

        Ref<Material> material;
        std::unique_ptr<Material> fallback;
    };

    static WallAssets& Current();

    Slot _block, _effect;
};

}  // namespace game
