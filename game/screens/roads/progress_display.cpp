#include "game/screens/roads/progress_display.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/ids/constants.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/shell/find_opponents_screen.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(ProgressDisplay)
void ProgressDisplay::Describe(Fields<ProgressDisplay>& fields) {
    FIELDS(_itemId, _expAmountText, _levelAmountText, _levelBar, _follower, _fillArea, _fillParticle, _pulseAnimations);
    FIELDS(_warning, _soundID);
}

void ProgressDisplay::Construct(Needs needs, DataManager& dataManager) {
    needs(_progressManager, _tutorialManager);
    _dataManager = &dataManager;
}

void ProgressDisplay::OnEnable() {
    UiElement::OnEnable();
    UpdateState();
    WhileEnabled(_progressManager->OnLevelUpdate.Subscribe([this] { UpdateState(); }));
    _currencyAnimationsController =
        _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    if (!_currencyAnimationsController) return;
    _currencyAnimationsController->AddCurrencyViewTransform(_itemId, static_cast<RectTransform&>(GetTransform()));
    WhileEnabled(_currencyAnimationsController->CompleteAction.Subscribe(
        [this](const std::optional<ProggresInfo>& info) { StartSequence(Animate(info)); }));
}
void ProgressDisplay::OnDisable() {
    if (_currencyAnimationsController)
        _currencyAnimationsController->RemoveCurrencyViewTransform(_itemId,
                                                                   static_cast<RectTransform&>(GetTransform()));
    UiElement::OnDisable();
}

void ProgressDisplay::UpdateState() {
    ShowWarning(_progressManager->LastRewardedLevel() != _progressManager->CurrentLevel());
    _shown = {_progressManager->CurrentExp(), _progressManager->CurrentLevel(), _progressManager->MaxExp()};
    ShowExperience(_shown.CurrentExp, _shown.CurrentMax);
    _levelAmountText->SetText(std::to_string(_shown.CurrentLevel + 1));
    _levelBar->SetFillAmount(float(_shown.CurrentExp) / float(std::max(1, _shown.CurrentMax)));
}

void ProgressDisplay::ShowExperience(int experience, int needed) {
    _expAmountText->SetText(std::to_string(experience) + "/" + std::to_string(needed));
}

void ProgressDisplay::ShowWarning(bool isShown) {
    for (const auto& warning : _warning) warning->SetActive(isShown);
    for (const auto& pulse : _pulseAnimations) isShown ? pulse->Play() : pulse->Stop();
    if (isShown) ShowTutorial();
}

void ProgressDisplay::ShowTutorial() {
    if (_uiManager->ContainsUiElement<NewFindOpponentsScreen>()) return;
    constexpr std::string_view Sequence = Constants::LevelUpTutorialSequenceId;
    if (!_tutorialManager->IsTutorialSequenceCompleted(Sequence)) _tutorialManager->RequestTutorialSequence(Sequence);
}

// ---- experience has flown in

Task<> ProgressDisplay::Animate(std::optional<ProggresInfo> info) {
    if (!info || info->CurrentExp == _shown.CurrentExp) co_return;
    const ProggresInfo before = std::exchange(_shown, *info);
    const float end = float(info->CurrentExp) / float(std::max(1, info->CurrentMax));
    if (before.CurrentLevel == info->CurrentLevel)
        co_return co_await Fill(end, before.CurrentExp, info->CurrentExp, info->CurrentMax);

    // Round once, however many levels it was.
    co_await Fill(1, before.CurrentExp, before.CurrentMax, before.CurrentMax);
    ShowWarning(true);
    _levelAmountText->SetText(std::to_string(info->CurrentLevel + 1));
    Legacy::AudioManager::Play(_soundID);
    co_await Seconds(0.5);
    _levelBar->SetFillAmount(0);
    co_await Fill(end, 0, info->CurrentExp, info->CurrentMax);
}

Task<> ProgressDisplay::Fill(float to, int fromExperience, int toExperience, int needed) {
    _tween.Kill();
    _valueTween.Kill();
    if (_fillParticle) _fillParticle->Play();
    _tween = FillTo(*_levelBar, to, 1).OnStep([this] {
        if (!_follower) return;
        glm::vec3 place = _follower->GetLocalPosition();
        place.x = _fillArea->GetSize().x * (_levelBar->GetFillAmount() - 0.5f);
        _follower->SetLocalPosition(place);
    });
    _valueTween = Tween::Between(*this, fromExperience, toExperience, 1,
                                 [=, this](int experience) { ShowExperience(experience, needed); });
    co_await Seconds(1);
    if (_fillParticle) _fillParticle->Stop();
}

}  // namespace game
