/*
 * Turns recorded draw calls into lines of three fields with tabs between them; shadow calls show
 * that word instead of their shader, and a missing renderer leaves an empty path.
 */
#include "engine/render/draw_counts.h"

#include "engine/base/format.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"

namespace engine {

std::string DrawCounts::Describe() const {
    std::string text;
    for (const DrawCall& call : calls) {
        const std::string shader = call.material ? call.material->GetShader() : "";
        text += Format("{0}\t{1}\t{2}\n", call.triangles, call.isShadow ? "shadow" : shader,
                       call.renderer ? call.renderer->GetObject().GetPath() : "");
    }
    return text;
}

}  // namespace engine
