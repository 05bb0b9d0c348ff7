/*
 * Fills the arena panel along two paths that OnEnable starts together. UpdatePanel hides the
 * marker, waits a frame, writes the texts and the bar through ShowArena and then lays the power
 * label out twice. NextRewardView works at once and without waiting: it asks the arena manager for
 * a near reward and places the marker on the bar. Both touch the marker, so NextRewardView has to
 * come after UpdatePanel, as in OnEnable.
 */
#include "game/screens/roads/temp_arena_controller.h"

#include <algorithm>

#include "engine/animation/clip_player.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "game/core/localization/localization.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/screens/roads/road_parts.h"

namespace game {

REGISTER(TempArenaController)
void TempArenaController::Describe(Fields<TempArenaController>& fields) {
    FIELDS(_arenaName, _arenaLevel, _recommendedPower, _progressText, _reward, _complete, _bar, _follower, _arenaBG);
    FIELDS(_rewardIcons, _roadmapButton, _showRewardDelta);
}

void TempArenaController::OnEnable() {
    UpdatePanel().Forget();
    WhileEnabled(_arenaManager->OnArenaSelected.Subscribe([this] { SelectArena(); }));
    WhileEnabled(Localization::languageChanged().Subscribe([this] { SelectArena(); }));
    NextRewardView(false);
}

// With a recommended power of 1000, a power of 790 is red, 1000 is yellow and 1210 is green.
Color TempArenaController::GetPowerColor(float recommendedPower, float currentPower) {
    if (currentPower < recommendedPower * 0.8f) return {1, 0, 0, 1};
    if (currentPower > recommendedPower * 1.2f) return {0, 1, 0, 1};
    return ColorBytes(255, 235, 4);
}

Task<> TempArenaController::UpdatePanel() {
    // Each call takes a new number, and OnDisable raises it too. When the arena and the language
    // change in one frame, just the later call goes on after the wait.
    const int version = ++_updateVersion;
    _follower->GetObject().SetActive(false);
    co_await NextFrame();
    if (version != _updateVersion) co_return;
    ShowArena();
    Ui::Current().layout.Rebuild(*_recommendedPower->GetRect().GetParentRect());
    co_await NextFrame();
    if (version == _updateVersion) Ui::Current().layout.Rebuild(*_recommendedPower->GetRect().GetParentRect());
}

void TempArenaController::ShowArena() {
    const int arena = _arenaManager->SelectedLeagueIndex();
    const ArenaInfo& info = *_arenaManager->GetCurrentArenaInfo();
    _arenaName->SetText(Localization::GetTranslation(info.GetArenaName(arena, _arenaManager->GetArenaCount())));
    const int power = _arenaManager->GetRecommendedPower();
    _recommendedPower->SetText(std::to_string(power));
    // The index counts from zero, so arena 0 is shown with the number 1.
    _arenaLevel->SetText(Format("{0} {1}", Localization::GetTranslation("Meta.Arena"), arena + 1));
    _arenaBG->SetSprite(info.SimpleIcon());
    _recommendedPower->SetColor(GetPowerColor(float(power), float(_equipmentsManager->GetPlayerPower())));
    for (const auto& object : {_complete, _reward})
        if (object) object->SetActive(false);
    _roadmapButton->SetIsInteractable(true);

    // An arena always spans at least one cup.
    const int cups = std::max(_arenaManager->LastTrophy(), _arenaManager->CurrentTrophies());
    // The bar shows the part of this arena's own span. With a first cup of 200, a span of 100 and
    // 250 cups, it is half full.
    _bar->SetFillAmount(float(cups - _arenaManager->GetFirstCup(arena)) /
                        float(_arenaManager->GetRequiredCupsPerLevel(arena)));
    if (_progressText) _progressText->SetText("");
}

void TempArenaController::NextRewardView(bool withAnimations) {
    _follower->GetObject().SetActive(false);
    std::shared_ptr<IReward> reward;
    float progress = 0;
    // The call fills in reward and progress. When it returns false, the marker stays hidden, as
    // set above.
    if (!_arenaManager->CanGetArenaReward(_showRewardDelta, reward, progress)) return;

    ClipPlayer& animation = *_follower->GetObject().GetComponent<ClipPlayer>();
    animation.SampleEnd("Show Reward");
    // Without an icon the images keep the sprite they had.
    if (Sprite* icon = FindIcon(reward.get()))
        for (const auto& image : _rewardIcons) image->SetSprite(icon);
    const float width = _bar->GetRect().GetSize().x;
    // The position is measured from the middle of the bar. With a width of 400 and a progress of
    // 0.25, x is 100 - 200 = -100. The clamp keeps the marker between the two ends.
    _follower->SetAnchoredPosition(
        {width * std::clamp(progress, 0.f, 1.f) - 0.5f * width, _follower->GetAnchoredPosition().y});
    _follower->GetObject().SetActive(true);
    if (withAnimations) animation.Play();
}

// A reward of several parts is shown by its first part. An empty one becomes null, which the casts
// below have to accept, and ends without an icon.
Sprite* TempArenaController::FindIcon(const IReward* reward) const {
    if (const auto* parts = Cast<ComplexReward>(reward))
        reward = parts->Rewards().empty() ? nullptr : parts->Rewards().front().get();
    if (const auto* item = Cast<ItemReward>(reward))
        return Road::GetSmallIcon(_itemsManager->GetItemData(item->ItemId()));
    if (const auto* cases = Cast<CaseReward>(reward))
        return Road::GetSmallIcon(_casesManager->GetCaseData(cases->CaseId()));
    return nullptr;
}

}  // namespace game
