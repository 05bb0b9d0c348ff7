/*
 * Names the environment's fields for reading, swaps skies, and keeps the enabled sun lights in a
 * list of Graphics that OnEnable extends and OnDisable shortens.
 */
#include "engine/render/environment.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/render/graphics.h"

namespace engine {

void Environment::Describe(Fields<Environment>& fields) {
    FIELDS(sky, sun, ambientMode, ambientSky, ambientEquator, ambientGround, ambientIntensity, shadowColor);
    FIELDS(hasFog, fogMode, fogColor, fogDensity, fogStart, fogEnd, sunGlow);
}

void Environment::ChangeSkyOnly(Material* material) {
    // The lighting sky must be taken before sky changes. Further changes then still keep the first
    // one until UpdateLighting is called.
    keptSky = GetLightingSky();
    sky = material;
    if (keptSky == sky) UpdateLighting();
}

REGISTER(DirectionalLight)
void DirectionalLight::Describe(Fields<DirectionalLight>& fields) { FIELDS(color, intensity, castsShadow); }
void DirectionalLight::OnEnable() { Graphics::Current()._lights.push_back(this); }
void DirectionalLight::OnDisable() { std::erase(Graphics::Current()._lights, this); }

}  // namespace engine
