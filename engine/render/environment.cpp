#include "engine/render/environment.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/render/graphics.h"

namespace engine {

void Environment::Describe(Fields<Environment>& fields) {
    fields("sky", &Environment::sky)("sun", &Environment::sun);
    fields("ambientMode", &Environment::ambientMode)("ambientSky", &Environment::ambientSky);
    fields("ambientEquator", &Environment::ambientEquator)("ambientGround", &Environment::ambientGround);
    fields("ambientIntensity", &Environment::ambientIntensity)("shadowColor", &Environment::shadowColor);
    fields("hasFog", &Environment::hasFog)("fogMode", &Environment::fogMode)("fogColor", &Environment::fogColor);
    fields("fogDensity", &Environment::fogDensity)("fogStart", &Environment::fogStart);
    fields("fogEnd", &Environment::fogEnd)("sunGlow", &Environment::sunGlow);
}

REGISTER(DirectionalLight)
void DirectionalLight::Describe(Fields<DirectionalLight>& fields) {
    fields("color", &DirectionalLight::color)("intensity", &DirectionalLight::intensity);
    fields("castsShadow", &DirectionalLight::castsShadow);
}
void DirectionalLight::OnEnable() { Graphics::Current()._lights.push_back(this); }
void DirectionalLight::OnDisable() { std::erase(Graphics::Current()._lights, this); }

}  // namespace engine
