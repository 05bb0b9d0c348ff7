#pragma once
// The sky, the ambient light and the fog. Graphics::environment is the present one.
#include <optional>

#include "engine/base/object.h"
#include "engine/scene/component.h"
#include "engine/space/color.h"

namespace engine {

class DirectionalLight;
class Material;

enum class AmbientMode : uint8_t { Sky = 0, Gradient = 1, Color = 3 };
enum class FogMode : uint8_t { Linear = 1, Exponential = 2, ExponentialSquared = 3 };

struct Environment {
    Ref<Material> sky;          // The standard sky is drawn when this is empty.
    Ref<DirectionalLight> sun;  // The first enabled light counts when this is empty.

    AmbientMode ambientMode = AmbientMode::Gradient;
    Color ambientSky{0.62f, 0.72f, 0.85f, 1};  // AmbientMode::Color uses only this one, and ::Sky none.
    Color ambientEquator{0.60f, 0.62f, 0.66f, 1};
    Color ambientGround{0.50f, 0.45f, 0.38f, 1};
    float ambientIntensity = 1;
    Color shadowColor{0, 0, 0, 1};  // the sunlight that is left in shadows

    bool hasFog = false;
    FogMode fogMode = FogMode::ExponentialSquared;
    Color fogColor{0.5f, 0.5f, 0.5f, 1};
    float fogDensity = 0.01f;  // per metre, for the exponential modes
    float fogStart = 0;        // in metres, for the linear mode
    float fogEnd = 300;
    float sunGlow = 0.15f;  // how much sky and fog shine around the sun

    // Shows another sky. The light of AmbientMode::Sky stays as it is until UpdateLighting is called.
    void ChangeSkyOnly(Material* material);
    void UpdateLighting() { keptSky.reset(); }
    Material* GetLightingSky() const { return keptSky.value_or(sky).Get(); }
    std::optional<Ref<Material>> keptSky;  // the sky whose light is kept

    static void Describe(Fields<Environment>& fields);
};

// The sun. Its light falls along the forward direction of its object.
class DirectionalLight : public Component {
    REFLECTED(DirectionalLight, Component)
    static void Describe(Fields<DirectionalLight>& fields);

public:
    Color color{1, 0.95f, 0.85f, 1};
    float intensity = 1;
    bool castsShadow = true;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
