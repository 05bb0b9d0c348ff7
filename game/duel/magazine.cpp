/*
 * Keeps the fighter's cartridges and their icons in step: each entry of the queue owns one icon,
 * cloned from the template of its type and destroyed with the entry.
 */
#include "game/duel/magazine.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace game::Legacy {

REGISTER(Magazine)
void Magazine::MagaziseBullet::Describe(Fields<MagaziseBullet>& fields) {
    fields("_ui", &MagaziseBullet::_ui)("_type", &MagaziseBullet::_type);
}
void Magazine::Describe(Fields<Magazine>& fields) {
    fields("_uiVisual", &Magazine::_uiVisual)("_backImage", &Magazine::_backImage);
    fields("_bulletTemplates", &Magazine::_bulletTemplates);
}

void Magazine::SetBullet(CollectableType type) {
    const auto kind = std::ranges::find(_bulletTemplates, type, &MagaziseBullet::_type);
    // A type without a template is dropped whole: it gets neither an icon nor a place in the
    // queue.
    if (kind == _bulletTemplates.end()) return;
    SceneObject& icon = SceneObject::Instantiate(*kind->_ui, kind->_ui->GetParent());
    icon.SetActive(true);
    _bullets.push_back({type, &icon});
    _backImage->SetActive(true);
}

void Magazine::RemoveBullet() {
    _bullets.front().icon->Destroy();
    _bullets.pop_front();
    // The background goes with the last cartridge.
    _backImage->SetActive(!_bullets.empty());
}

void Magazine::ShowMagazine(bool show) { _uiVisual->SetActive(show); }

}  // namespace game::Legacy
