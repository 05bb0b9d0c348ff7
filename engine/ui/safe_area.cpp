/*
 * Turns the safe part of the screen from pixels into anchors, and sets them only when they differ,
 * so an unchanged screen causes no Refresh.
 */
#include "engine/ui/safe_area.h"

#include "engine/application.h"
#include "engine/base/register.h"

namespace engine {

REGISTER(SafeArea)

void SafeArea::OnLateUpdate() {
    const Screen& screen = Application::Current().screen;
    const glm::vec2 size = screen.size;
    const glm::vec2 min = screen.safeMin / size, max = screen.safeMax / size;
    RectTransform& rect = GetRect();
    if (rect.GetAnchorMin() != min || rect.GetAnchorMax() != max) rect.SetAnchors(min, max).SetOffsets({}, {});
}

}  // namespace engine
