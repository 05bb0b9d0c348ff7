/*
 * Draws a particle effect as part of the canvas instead of through cameras. Enabling hides the
 * effect from them, the late update asks for a new drawing while it plays, and Draw brings its
 * triangles from the world into the space of the rectangle and adds them to the batch. Without a
 * ParticleEffect on the object nothing is drawn.
 */
#include "engine/particles/ui_particles.h"

#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/sprite.h"

namespace engine {

REGISTER(UiParticles)
void UiParticles::Describe(Fields<UiParticles>& fields) { fields("sprite", &UiParticles::_sprite); }

void UiParticles::OnEnable() {
    Graphic::OnEnable();
    if (auto* effect = GetComponent<ParticleEffect>()) effect->isHidden = true;  // from cameras
}

void UiParticles::OnLateUpdate() {
    const auto* effect = GetComponent<ParticleEffect>();
    const bool isPlaying = effect && effect->IsPlaying();
    // Also true in the first update after the end, so that the picture is renewed once more
    // without the effect playing.
    if (isPlaying || _wasPlaying) RequestDrawing();
    _wasPlaying = isPlaying;
}

void UiParticles::Draw(UiBatch& picture, const Rect&) const {
    auto* effect = GetComponent<ParticleEffect>();
    if (!effect) return;
    const RectTransform& rect = GetRect();
    const vec3 forward = rect.GetForward();
    // The viewpoint lies 10000 units behind the element, which makes the lines of sight to its
    // particles almost parallel.
    const MeshData& data =
        effect->GetTriangles({rect.GetPosition() - forward * 1e4f, rect.GetRight(), rect.GetUp(), forward}).GetData();

    const Rect uv = _sprite ? _sprite->GetUv() : Rect{vec2(0), vec2(1)};
    const mat4 toRect = glm::inverse(rect.GetMatrix());
    std::vector<UiVertex> vertices;
    for (size_t i = 0; i < data.positions.size(); ++i) {
        Color color = Color(data.colors[i]) * GetColor();
        if (data.uv.empty()) {  // solid pieces are brightest where they face the player
            const float light = 0.6f + 0.4f * std::abs(glm::dot(data.normals[i], forward));
            color = Color{color.r * light, color.g * light, color.b * light, color.a};
        }
        const vec2 place = data.uv.empty() ? vec2(0.5f) : data.uv[i];
        // Dropping z flattens the effect onto the rectangle.
        vertices.push_back({vec2(toRect * vec4(data.positions[i], 1)), uv.min + uv.GetSize() * place, color});
    }
    const std::vector<uint16_t> indices(data.submeshes[0].begin(), data.submeshes[0].end());
    picture.Add({_sprite ? _sprite->GetTexture() : nullptr, GetMaterial(), {}}, vertices, indices);
}

}  // namespace engine
