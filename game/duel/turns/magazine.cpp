/*
 * Keeps the queue of cartridges and their icons in step: SetBullet adds at the back, RemoveBullet
 * takes from the front, and the background shows only while something is left.
 */
#include "game/duel/turns/magazine.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"

namespace game::Legacy {

REGISTER(Magazine)
void Magazine::MagaziseBullet::Describe(Fields<MagaziseBullet>& fields) { FIELDS(_ui, _type); }
void Magazine::Describe(Fields<Magazine>& fields) { FIELDS(_back, _backImage, _bulletTemplates); }

void Magazine::OnCreate() { _uiVisual = GetObject().FindBelow("ammo"); }

void Magazine::SetBullet(CollectableType type) {
    const auto kind = std::ranges::find(_bulletTemplates, type, &MagaziseBullet::_type);
    if (kind == _bulletTemplates.end()) return;
    SceneObject& icon = SceneObject::Instantiate(*kind->_ui, kind->_ui->GetParent());
    // The template is inactive, and so would its copy be.
    icon.SetActive(true);
    _bullets.push_back({type, &icon});
    _backImage->SetEnabled(true);
}

void Magazine::RemoveBullet() {
    // The icon lives until the next frame, but the cartridge leaves the queue at once, so Count
    // and GetNextBullet are already right for the caller.
    DestroyInNextFrame(_bullets.front().icon).Forget();
    _bullets.pop_front();
    _backImage->SetEnabled(!_bullets.empty());
}

Task<> Magazine::DestroyInNextFrame(Ref<SceneObject> icon) {
    co_await NextFrame();
    // The icon may have been destroyed during the wait.
    if (icon) icon->Destroy();
}

void Magazine::ShowMagazine(bool show) {
    _uiVisual->SetActive(show);
    _back->SetActive(show);
}

}  // namespace game::Legacy
