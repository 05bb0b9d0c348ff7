/*
 * Submits a box volume with its fade and world-to-box matrix for the shader; a fade of zero or
 * less submits nothing.
 */
#include "engine/render/decal.h"

#include "engine/base/register.h"
#include "engine/render/draw_list.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"

namespace engine {

REGISTER(Decal)
void Decal::Describe(Fields<Decal>& fields) { FIELDS(fade); }

Bounds Decal::GetBounds() const { return Bounds::Around(vec3(0), vec3(1)).Transformed(GetTransform().GetMatrix()); }

void Decal::Collect(DrawList& list) {
    if (fade <= 0) return;
    const mat4& matrix = GetTransform().GetMatrix();
    GetValues().SetFloat("_Fade", fade);
    // Takes world positions into the box's own space, so the matrix must be invertible: no zero
    // scale.
    GetValues().SetMatrix("_FromWorld", glm::inverse(matrix));
    list.AddVolume(*this, Graphics::Current().GetCube(), matrix);
}

}  // namespace engine
