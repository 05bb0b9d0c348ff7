/*
 * Names the fields of the grass and outline settings for the engine's reflection, and offers one
 * helper that clears a texture.
 */
#include "game/presentation/atmosphere/art_settings.h"

#include "engine/base/register.h"
#include "engine/render/graphics.h"

namespace game {

void GrassParams::Describe(Fields<GrassParams>& fields) { FIELDS(radius, heightRange, sizeRange, angleRange); }

REGISTER(GrassFieldController)
void GrassFieldController::Area::Describe(Fields<Area>& fields) { FIELDS(center, size); }
// `bounds` and `grassParams` are structs with a Describe of their own, given above.
void GrassFieldController::Describe(Fields<GrassFieldController>& fields) {
    FIELDS(bounds, grassParams, curve, maskTexture, material, density);
}

// Static, so it needs no grass field in the scene; it overwrites what the texture held.
void GrassFieldController::ClearRenderTexture(RenderTexture& texture, const Color& color) {
    Graphics::Current().Clear(texture, color);
}

REGISTER(GrassGenerator)
void GrassGenerator::Describe(Fields<GrassGenerator>& fields) {
    FIELDS(grassMaterial, radius, heightRange, sizeRange, angleRange);
}

REGISTER(OutlineSetup)
void OutlineSetup::Describe(Fields<OutlineSetup>& fields) { FIELDS(outlineMaterial); }

}  // namespace game
