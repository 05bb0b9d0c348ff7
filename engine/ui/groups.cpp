/*
 * Keeps the settings of groups and masks and tells the Ui when one changes, without asking any
 * graphic to draw itself again. Whether controls react takes another way: it is looked up by
 * climbing the parents, and a change goes to PressLook.
 */
#include "engine/ui/groups.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/press_look.h"
#include "engine/ui/ui.h"

namespace engine {

// ---- AlphaGroup

REGISTER(AlphaGroup)
void AlphaGroup::Describe(Fields<AlphaGroup>& fields) {
    fields("alpha", &AlphaGroup::_alpha);
    fields("interactable", &AlphaGroup::_isInteractable);
    fields("catchesPointers", &AlphaGroup::_catchesPointers);
}
// Starts at the object itself. A single active group that is switched off decides the answer, so a
// group further down can't enable its controls again.
bool AlphaGroup::IsInteractable(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->GetParent()) {
        const auto* group = above->GetComponent<AlphaGroup>();
        if (group && group->IsActiveAndEnabled() && !group->_isInteractable) return false;
    }
    return true;
}

void AlphaGroup::SetAlpha(float alpha) {
    // Clamped before comparing: 1.5 on a group at 1 changes nothing.
    alpha = std::clamp(alpha, 0.f, 1.f);
    if (alpha == _alpha) return;
    _alpha = alpha;
    Ui::Current().MarkChanged();
}
void AlphaGroup::SetInteractable(bool isInteractable) {
    if (isInteractable == _isInteractable) return;
    _isInteractable = isInteractable;
    PressLook::Refresh(GetObject());
}
void AlphaGroup::SetCatchesPointers(bool catches) {
    _catchesPointers = catches;
    Ui::Current().MarkChanged();
}
void AlphaGroup::OnEnable() { Ui::Current().MarkChanged(); }
void AlphaGroup::OnDisable() { Ui::Current().MarkChanged(); }

// ---- RectMask

REGISTER(RectMask)
void RectMask::OnRectChanged() { Ui::Current().MarkChanged(); }
void RectMask::OnEnable() { Ui::Current().MarkChanged(); }
void RectMask::OnDisable() { Ui::Current().MarkChanged(); }

}  // namespace engine
