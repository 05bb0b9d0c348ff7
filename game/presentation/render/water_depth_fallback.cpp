/*
 * Decides whether the device needs water without depth, and if so replaces the water materials in
 * the renderers' slots by runtime copies with another shader. Two lists carry the state: the
 * copies, one for each source material, and the original materials of the renderers that were
 * changed. Restore uses both to undo the swap, and Apply begins with it, so it can be called again
 * after a setting has changed.
 */
#include "game/presentation/render/water_depth_fallback.h"

#include <algorithm>
#include <cctype>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/strings.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(WaterDepthFallback)
void WaterDepthFallback::Describe(Fields<WaterDepthFallback>& fields) {
    FIELDS(mode, noDepthShader, waterRenderers, noDepthDeviceModels, fallbackOpacity);
}

void WaterDepthFallback::Apply() {
    // Without this, a second Apply would find the copies in the slots, and would not take them for
    // water because their shader differs.
    Restore();
    Graphics& graphics = Graphics::Current();
    Log::Info(Format("Water device: {0}; API: {1}; depth format: {2}", Application::Current().device.model,
                     Graphics::Api, graphics.hasDepthTextures ? "True" : "False"));
    if (!NeedsFallback()) return;
    if (noDepthShader.empty() || !graphics.SupportsShader(noDepthShader))
        return Log::Error("Assign a supported No Depth water shader to WaterDepthFallback.");

    // An empty list means the renderers below this object; the loop after this one then has
    // nothing to do.
    if (waterRenderers.empty())
        for (Renderer* renderer : GetObject().GetComponentsInChildren<Renderer>(Inactive::Include)) Swap(*renderer);
    for (const Ref<Renderer>& renderer : waterRenderers)
        if (renderer) Swap(*renderer);
}

bool WaterDepthFallback::NeedsFallback() const {
    // A forced mode settles the question before the device is looked at.
    if (mode != Selection::Auto) return mode == Selection::ForceNoDepth;
    if (!Graphics::Current().hasDepthTextures) return true;
    const std::string model = Normalize(Application::Current().device.model);
    return std::ranges::any_of(noDepthDeviceModels, [&](const std::string& entry) {
        // Blank entries are skipped, because an empty text is found in every model name.
        return !IsBlank(entry) && model.find(Normalize(entry)) != std::string::npos;
    });
}

// "HONOR 400 Lite" becomes "honor400lite", and so does "HONOR400Lite". The letters are read as
// unsigned because tolower isn't defined for negative values other than EOF.
std::string WaterDepthFallback::Normalize(std::string_view text) {
    std::string normal;
    for (const unsigned char letter : text)
        if (letter != ' ' && letter != '-') normal += char(std::tolower(letter));
    return normal;
}

void WaterDepthFallback::Swap(Renderer& renderer) {
    std::vector<Ref<Material>> materials = renderer.GetSharedMaterials();
    for (Ref<Material>& slot : materials) {
        if (!slot || slot->GetShader() != WaterShader) continue;
        Material* copy = FindCopy(slot.Get());
        slot = copy ? copy : &MakeCopy(*slot);
    }
    // A renderer without water is not recorded, so Restore leaves it alone.
    if (materials == renderer.GetSharedMaterials()) return;
    originals.push_back({&renderer, renderer.GetSharedMaterials()});
    renderer.SetSharedMaterials(std::move(materials));
}

Material* WaterDepthFallback::FindCopy(const Material* source) const {
    const auto copy = std::ranges::find_if(copies, [=](const Copy& one) { return one.source == source; });
    // Null never matches, even if the source of some copy is gone and its reference has become
    // empty.
    return source && copy != copies.end() ? copy->material.get() : nullptr;
}

Material& WaterDepthFallback::MakeCopy(Material& source) {
    // The material lives behind a unique_ptr, so this reference and the pointers from FindCopy
    // stay valid when the list grows.
    Material& copy = *copies.emplace_back(&source, std::make_unique<Material>(source)).material;
    copy.SetShader(noDepthShader);
    copy.name = source.name + " (No Depth Runtime)";
    copy.SetFloat("_FallbackOpacity", fallbackOpacity);
    copy.Switch("_DEPTH_OFF", false);
    copy.Switch("_SHORELINE_OFF", false);
    return copy;
}

void WaterDepthFallback::Restore() {
    for (const auto& [renderer, materials] : originals) {
        for (size_t slot = 0; renderer && slot < materials.size(); ++slot) {
            const Material* copy = FindCopy(materials[slot].Get());
            // A slot is put back only if it still holds the copy made for its original.
            if (copy && renderer->GetSharedMaterial(slot) == copy)
                renderer->SetSharedMaterial(materials[slot].Get(), slot);
        }
    }
    originals.clear();
    // The copies go last, as FindCopy needs them in the loop above.
    copies.clear();
}

}  // namespace game
