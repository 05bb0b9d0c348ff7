/*
 * Plays the end of a week as a timed sequence in two parts. EndLeague stores the outcome, fills
 * the texts and rewards, waits for the medal's preview and then allows the tap. FlipMedal spins
 * the medal, reveals the next league by one of two routes and brings in the result step. Both
 * parts take their token from the source that OnEnable renews and OnDisable cancels, so the screen
 * has to be enabled before EndLeague is called. The event is raised when the player accepts.
 */
#include "game/screens/leagues/leagues_up_screen.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/ids/constants.h"
#include "game/screens/cards/card_container.h"
#include "game/screens/cards/previews/preview_spawner.h"
#include "game/screens/leagues/league_medal_controller.h"

namespace game {

namespace {

// The camera's field of view, in degrees, while the medal waits, spins, is shown off and makes room for the result.
constexpr float WaitingView = 45, SpinningView = 60, CloseView = 33, ResultView = 65;
// It is both the length of the zoom and the wait before the reveal, so the medal changes its
// material as the zoom ends.
constexpr float SpinSeconds = 1.5f;

// A fade of an earlier showing may still be running.
template <class Element>
void MakeTransparent(Element& element) {
    Tween::KillAll(element);
    element.SetAlpha(0);
}

// The indices follow the order of _rewardContainers: 0 for a case, 1 for an item other than coins,
// 2 for coins. Any other reward has no container.
std::optional<size_t> GetContainerIndex(const IReward* reward) {
    if (Cast<CaseReward>(reward)) return 0;
    if (const auto* item = Cast<ItemReward>(reward)) return item->ItemId().Id() == Constants::SoftCurrencyId ? 2 : 1;
    return std::nullopt;
}

}  // namespace

REGISTER(LeaguesUpScreen)
void LeaguesUpScreen::Describe(Fields<LeaguesUpScreen>& fields) {
    FIELDS(_basicCanvasGroup, _startPanel, _resultStepGroup, _tapToFlipGroup, _tapToFlipButton, _cardInfoUp);
    FIELDS(_cardInfoNoUp, _resultNoUpPanel, _rewardContainers, _newLeagueText, _stayLeagueText, _leagueNameText);
    FIELDS(_loseTextGroup, _loseTextPlayerCups, _loseTextTotalCups, _placeValueText, _currentBonusValueText);
    FIELDS(_oldBonusValueText, _newBonusValueText, _nextStepButton, _nextStepButtonEnd, _closeButton, _memberPanels);
    FIELDS(_previewSpawner);
}

void LeaguesUpScreen::OnEnable() {
    AbstractScreen::OnEnable();
    OnClick(_nextStepButtonEnd, &LeaguesUpScreen::GenerateNewLeague);
    OnClick(_closeButton, &LeaguesUpScreen::GenerateNewLeague);
    OnClick(_tapToFlipButton, &LeaguesUpScreen::FlipMedal);
    // OnDisable has cancelled the source of the last showing, so this one needs a new source.
    _cancellationTokenSource = CancelSource();

    // The groups are made active but transparent, so that the sequence only has to fade them in.
    for (const auto& group : {_resultStepGroup, _basicCanvasGroup, _tapToFlipGroup}) MakeTransparent(*group);
    SetCanFlip(false);
    _startPanel->GetObject().SetActive(true);
    _resultStepGroup->GetObject().SetActive(true);
    _nextStepButton->SetActive(false);
    _nextStepButtonEnd->SetActive(false);
    _resultNoUpPanel->SetActive(false);
    for (const auto& headline : {_newLeagueText, _stayLeagueText, _leagueNameText}) MakeTransparent(*headline);
    MakeTransparent(*_loseTextGroup);
}

void LeaguesUpScreen::OnDisable() {
    _cancellationTokenSource.Cancel();
    AbstractScreen::OnDisable();
}

// ---- before the tap

Task<> LeaguesUpScreen::EndLeague(const LeagueData& current, const LeagueData& next, bool result) {
    const CancelToken token = _cancellationTokenSource.GetToken();
    // Only the addresses are kept, and the steps after the tap still read them, so both leagues
    // have to outlive the sequence.
    _currentLeagueData = &current;
    _nextLeagueData = &next;
    _result = result;
    // From here on one press of an ending button is accepted.
    _awaitsAcceptance = true;
    FadeTo(*_basicCanvasGroup, 1, 0.5f);
    // ShowResultStep may have played the clip in an earlier showing. Sampling it at 0 puts the
    // panel back to its start.
    _startPanel->Stop();
    _startPanel->Sample(0);

    ShowLeagues();
    // The place counts from 1: index 4 gives "#5". The rewards below are looked up by the same
    // number, in the league that has just ended and not in the next one.
    _playerPlace = _leaguesManager->SaveLeaguesData()->GetPlayerIndex() + 1;
    _placeValueText->SetText(Format("#{0}", _playerPlace));
    ShowRewards(current.GetLeagueReward(_playerPlace));

    // FindMedal reads the preview's object without a check, so the object has to exist first.
    co_await Until([this] { return _previewSpawner->ObjectPreviewContainer() != nullptr; }, token);
    _leagueMedalController = FindMedal();
    _leagueMedalController->SetMaterial(current);
    _leagueMedalController->CameraFOV(WaitingView, 0);

    // The tap is allowed only now, when the medal has its material and the camera its starting
    // view.
    co_await Seconds(1, token);
    FadeTo(*_tapToFlipGroup, 1, 1);
    SetCanFlip(true);
}

void LeaguesUpScreen::ShowLeagues() {
    // A player who has won enough cups in the highest league has a true result but the same league
    // next. He gets the texts for staying, although the steps after the tap still follow _result.
    const bool isHigher = _result && _nextLeagueData != _currentLeagueData;
    _leagueNameText->SetText(GetLeagueName(*_nextLeagueData));
    _newLeagueText->GetObject().SetActive(isHigher);
    _cardInfoUp->SetActive(isHigher);
    _stayLeagueText->GetObject().SetActive(!isHigher);
    _cardInfoNoUp->SetActive(!isHigher);

    // A bonus of 15 gives "+15%". The next league's bonus goes to two labels, one for the card
    // without a rise and one for the card with it, and ShowLeagues has shown just one of these
    // cards.
    const std::string bonus = Format("+{0}%", GetLeagueBonusPercent(*_nextLeagueData));
    _currentBonusValueText->SetText(bonus);
    _oldBonusValueText->SetText(Format("+{0}%", GetLeagueBonusPercent(*_currentLeagueData)));
    _newBonusValueText->SetText(bonus);
}

void LeaguesUpScreen::ShowRewards(const ComplexReward* reward) {
    // Containers are chosen by the kind of reward and not by position, so all are hidden first.
    // Coins followed by a case fill containers 2 and 0, and container 1 stays hidden.
    for (const auto& container : _rewardContainers) container->SetActive(false);
    if (!reward) return;
    for (size_t i = 0; i < std::min(_rewardContainers.size(), reward->Rewards().size()); ++i) {
        const std::shared_ptr<IReward>& part = reward->Rewards()[i];
        const std::optional<size_t> index = GetContainerIndex(part.get());
        if (!index) continue;
        _rewardContainers.at(*index)->SetActive(true);
        _rewardContainers.at(*index)->Initialize(part);
    }
}

// A Button doesn't ask the groups above it whether it may be pressed.
void LeaguesUpScreen::SetCanFlip(bool canFlip) {
    _tapToFlipGroup->SetInteractable(canFlip);
    _tapToFlipButton->SetIsInteractable(canFlip);
}

LeagueMedalController* LeaguesUpScreen::FindMedal() const {
    return _previewSpawner->ObjectPreviewContainer()->GetComponent<LeagueMedalController>();
}

// ---- after the tap

Task<> LeaguesUpScreen::FlipMedal() {
    const CancelToken token = _cancellationTokenSource.GetToken();
    _tapToFlipButton->SetActive(false);
    _leagueMedalController = FindMedal();
    _leagueMedalController->PlaySpin();
    _leagueMedalController->CameraFOV(SpinningView, SpinSeconds);

    // The two routes differ in length: a promotion takes 1.5 + 3.1 = 4.6 seconds up to the flash,
    // and staying takes 1.5 + 1.1 + 0.75 + 1.5 = 4.85, because the cups are shown on the way.
    co_await (_result ? RevealPromotion(token) : RevealStay(token));
    _leagueMedalController->Blick();
    co_await Seconds(1, token);

    // The button that leads on appears only after the result step has faded in.
    co_await ShowResultStep(token);
    (_result ? _nextStepButtonEnd : _nextStepButton)->SetActive(true);
    if (!_result) ShowTopMembers();
}

void LeaguesUpScreen::RevealLeague() {
    // Both headlines fade in, but ShowLeagues has left only one of them active, so the player sees
    // just the right one.
    for (const auto& headline : {_newLeagueText, _stayLeagueText, _leagueNameText}) FadeTo(*headline, 1, 1);
    _leagueMedalController->SetMaterial(*_nextLeagueData);
    _leagueMedalController->CameraFOV(CloseView, 0.5f);
}

Task<> LeaguesUpScreen::RevealPromotion(CancelToken token) {
    co_await Seconds(SpinSeconds, token);
    RevealLeague();
    co_await Seconds(3.1, token);
}

Task<> LeaguesUpScreen::RevealStay(CancelToken token) {
    const std::vector<LeagueMemberData>& members = _leaguesManager->SaveLeaguesData()->Members;
    // The texts are filled before the wait, while their group is still transparent. If no member
    // is marked as the player, his cups stay blank.
    const auto player = std::ranges::find_if(members, &LeagueMemberData::IsPlayer);
    _loseTextPlayerCups->SetText(player == members.end() ? "" : std::to_string(player->Cups));
    _loseTextTotalCups->SetText(std::to_string(_currentLeagueData->LeagueCupsAmount));

    co_await Seconds(SpinSeconds, token);
    RevealLeague();
    co_await Seconds(1.1, token);
    co_await Seconds(0.75, token);
    // The cups come in after the league's name, which has had 1.85 seconds to itself by then.
    FadeTo(*_loseTextGroup, 1, 1);
    co_await Seconds(1.5, token);
}

Task<> LeaguesUpScreen::ShowResultStep(CancelToken token) {
    _leagueMedalController->CameraFOV(ResultView, 0.5f);
    // After a promotion this group was not shown, so fading it to 0 changes nothing visible.
    FadeTo(*_loseTextGroup, 0, 0.5f);
    _startPanel->Play();
    // Only this fade is awaited. The zoom and the fade of the cups take the same half second and
    // run beside it.
    co_await FadeTo(*_resultStepGroup, 1, 0.5f).With(Ease::Linear).Wait(token);
}

void LeaguesUpScreen::ShowTopMembers() {
    const std::vector<LeagueMemberData*> ranking = _leaguesManager->SaveLeaguesData()->GetRanking();
    // The ranking counts from 0 and the rewards from place 1, so the first panel gets the reward
    // of place 1. With fewer members than panels, the remaining panels are left as they are.
    for (size_t i = 0; i < std::min(_memberPanels.size(), ranking.size()); ++i)
        _memberPanels[i]->SetInfo(*ranking[i], _currentLeagueData->GetLeagueReward(static_cast<int32_t>(i) + 1));
}

void LeaguesUpScreen::GenerateNewLeague() {
    // The flag is cleared before the event is raised, so a second press, or a handler that leads
    // back here, doesn't raise it again. A press before EndLeague has been called does nothing.
    if (std::exchange(_awaitsAcceptance, false)) OnEndLeague.Raise(_result, _playerPlace);
}

}  // namespace game
