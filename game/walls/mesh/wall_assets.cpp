/*
 * Hands out the two materials of block walls from one object in the application's container. Each
 * getter passes a name and a fallback shader to its own slot, which resolves the material on first
 * use and answers from its reference afterwards.
 */
#include "game/walls/mesh/wall_assets.h"

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(WallAssets)

WallAssets& WallAssets::Current() { return Application::Current().container->GetOrRegister<WallAssets>(); }

Material* WallAssets::BlockMaterial() { return Current()._block.Get("WallBlockMat", "lit"); }
Material* WallAssets::FxMaterial() { return Current()._effect.Get("WallFxMat", "particle"); }

Material* WallAssets::Slot::Get(const std::string& name, const std::string& fallbackShader) {
    if (material) return material.Get();
    const std::string path = "materials/" + name;
    if (Content::Contains(path)) {
        material = &Content::Load<Material>(path);
    } else {
        Log::Error("[Wall] " + name + " missing in Resources; using fallback shader");
        fallback = std::make_unique<Material>(fallbackShader);
        material = fallback.get();
    }
    return material.Get();
}

}  // namespace game
