/*
 * Hints register themselves while enabled and leave when disabled, so the manager holds plain
 * pointers that it doesn't own. PlayInfo looks through that list until the id turns up, then plays
 * the hint.
 */
#include "game/ui/hints/ui_info_manager.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"
#include "game/services/touch/input_manager.h"

namespace game {

REGISTER(UiInfoData)
REGISTER(UiInfoConfig)

REGISTER(PlayableUiInfo)
void PlayableUiInfo::Describe(Fields<PlayableUiInfo>& fields) { FIELDS(_value, _info); }

void PlayableUiInfo::OnEnable() {
    _uiInfoManager->RegisterInfo(*this);
    // Stop runs at each pointer up, even when the hint isn't showing; it then sets an inactive
    // object inactive again.
    WhileEnabled(_inputManager->OnPointerUp.Subscribe([this](const InputData&) { Stop(); }));
}
void PlayableUiInfo::OnDisable() { _uiInfoManager->UnregisterInfo(*this); }

void PlayableUiInfo::Play() {
    _info->SetActive(true);
    auto* const list = GetObject().GetComponentInParents<ScrollView>();
    if (!list) return;
    // The screen may have opened just now, and other parts of it may stand above the hint today.
    Ui::Current().Update();
    list->ScrollTo(static_cast<const RectTransform&>(GetTransform()));
}
void PlayableUiInfo::Stop() { _info->SetActive(false); }

REGISTER(UiInfoManager)

void UiInfoManager::UnregisterInfo(PlayableUiInfo& hint) {
    // A hint that isn't in the list is passed over, so unregistering twice does no harm.
    const auto found = std::ranges::find(_registredInfo, &hint);
    if (found != _registredInfo.end()) _registredInfo.erase(found);
}

// The id is taken by value because the lambda still reads it after the caller has gone on.
Task<> UiInfoManager::PlayInfo(UiInfoRef id, CancelToken token) {
    co_await Until([&] { return Find(id) != nullptr; }, token);
    Find(id)->Play();
}

PlayableUiInfo* UiInfoManager::Find(const UiInfoRef& id) const {
    // The projection compares by Id(), and of two hints with the same id the one registered
    // earlier is found.
    const auto found = std::ranges::find(_registredInfo, id, &PlayableUiInfo::Id);
    return found == _registredInfo.end() ? nullptr : *found;
}

}  // namespace game
