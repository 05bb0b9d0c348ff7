/*
 * Shows an upgradable card and carries out its upgrades, either one level or as many as the player
 * can afford. Both button handlers first read all that they need from the card, then pay, grant
 * and raise the level inside one ProvideTogether call, and only then play the effects.
 * _isUpgrading is set while the effects play: it turns away further taps and holds back the redraw
 * that the spent items ask for. UpdateView brings the buttons, background and experience text up
 * to date when the effects are over.
 */
#include "game/screens/cards/new_card_screen.h"

#include "engine/animation/clip_player.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/particles/particle_effect.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/prices/purchases_manager.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/items/weapon_kind.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/upgrades/affordable_upgrades.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/card_tools.h"
#include "game/screens/cards/equipment_stat_views.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/animations/floating_label.h"
#include "game/ui/buttons/button.h"

namespace game {
namespace {

// The waits of PlayUpgrade add up to 1.5 + 0.5 + 0.5 = 2.5 seconds, which is just the time that
// the bars take to fill. Whoever changes one of these values should keep the sum equal, or the
// controls are released before or after the bar is full.
constexpr float FillSeconds = 2.5f, DrainSeconds = 1.5f, PauseSeconds = 0.5f;
constexpr float DimmedAlpha = 0.65f;

// Returns none for a card without a reward, and throws when the reward is of another class.
std::shared_ptr<ComplexReward> GetCardReward(const ItemData& card) {
    const auto reward = card.GetValue<StaticsTag, RewardAttribute>();
    if (!reward || Is<ComplexReward>(reward.get())) return Cast<ComplexReward>(reward);
    throw std::runtime_error(Format("The reward of the item {0} is no ComplexReward.", card.Id().Name()));
}

}  // namespace

REGISTER(NewCardScreen)
REGISTER(NewWeaponCardScreen)

const Type& GetCardScreenType(const ItemData& item) {
    return IsWeapon(item) ? TypeOf<NewWeaponCardScreen>() : TypeOf<NewCardScreen>();
}

void NewCardScreen::Describe(Fields<NewCardScreen>& fields) {
    FIELDS(_disableUpgradeButtons, _upgradeButtons, _maxUpgradeButtons);
    FIELDS(_onlyUpgrade, _onlyMaxUpgrade, _equipUpgrade, _equipMaxUpgrade, _maxButtonsGroups);
    FIELDS(_bg, _maxBGSprite, _mainBGSprite, _maxBGSize, _mainBGSize, _expValue, _cardValue, _progress);
    FIELDS(_progressParticle, _animation, _upgradeProgress, _maxUpgradeProgress, _upgradeProgressBar);
    FIELDS(_maxUpgradeProgressBar, _upgradeParticle, _maxUpgradeParticle, _upgradeClose, _canvasGroups);
    FIELDS(_upgradeParticles, _powerView, _soundUpgradeID, _startUpgrade, _endUpgrade);
    FIELDS(_noCardsAnimationContract);
}

void NewCardScreen::OnEnable() {
    ItemScreen::OnEnable();
    SetCardsProgressAndTextAlpha(1);
    for (const auto& progress : _upgradeProgress) progress->SetActive(false);
    for (const auto& progress : _maxUpgradeProgress) progress->SetActive(false);
    for (const auto& button : _upgradeButtons) OnClick(button, &NewCardScreen::HandleUpgradeButtonClick);
    for (const auto& button : _maxUpgradeButtons) OnClick(button, &NewCardScreen::HandleMaxUpgradeButtonClick);
    // Both events lead to the same delayed redraw, since a change in the stock of cards or
    // currency can alter what the player can afford.
    for (const auto* changed : {&_inventoriesManager->OnItemAdded, &_inventoriesManager->OnItemRemoved})
        WhileEnabled(changed->Subscribe([this](const auto&...) { StartSequence(ItemsChange()); }));
}

void NewCardScreen::OnDisable() {
    ItemScreen::OnDisable();
    // The flash has to stop before the alpha is reset, because a running tween would overwrite the
    // value. The exchange leaves an empty handle behind.
    std::exchange(_notEnoughCardsFlashTween, {}).Kill();
    SetCardsProgressAndTextAlpha(1);
    // The screen may be disabled before it was given an item, hence the first two checks. A weapon
    // that is equipped at this moment is also equipped under FakeWeaponAttribute.
    if (_item && _itemData && IsWeapon(*_itemData) && _equipmentsManager->CheckEquipped(_item->Id()))
        _equipmentsManager->EquipItem(TypeOf<FakeWeaponAttribute>(), _item->Id());
}

void NewCardScreen::Initialize(DataRef data) {
    ItemScreen::Initialize(std::move(data));
    UpdateView().Forget();
}

bool NewCardScreen::CanPurchase(std::shared_ptr<IPrice> price) const {
    // The result is taken from the task directly, so that callers can use the check as a plain
    // condition.
    return _purchasesManager->CanPurchase(std::move(price)).GetResult();
}

// ---- the view

// The player may take a reward while he looks at the card. An upgrade shows by itself what it has cost. It pays before
// _isUpgrading is set, so only the next frame tells whether one plays.
Task<> NewCardScreen::ItemsChange() {
    if (std::exchange(_isUpdateDue, true)) co_return;
    {
        // The inner block clears the flag before the view is redrawn. A change that arrives while
        // UpdateView is waiting can therefore start a redraw of its own.
        const ScopeGuard updated([this] { _isUpdateDue = false; });
        // The loop waits at least one frame before it looks at the flag. If an upgrade pays in
        // frame 10, _isUpgrading is already set in frame 11, and the redraw is held back until the
        // effects end.
        do co_await NextFrame();
        while (_isUpgrading);
    }
    if (!_item) co_return;
    _baseDataContainer->Initialize(_item);
    co_await UpdateView();
}

Task<> NewCardScreen::UpdateView() {
    const ItemData& card = ReadItemData();
    const bool isEquipped = _equipmentsManager->CheckEquipped(_item->Id());
    _onlyUpgrade->SetActive(isEquipped);
    _onlyMaxUpgrade->SetActive(isEquipped);
    _equipUpgrade->SetActive(!isEquipped);
    _equipMaxUpgrade->SetActive(!isEquipped);
    ShowUpgradeButtons(card);

    // The max layout needs at least two affordable levels. With one, the plain upgrade button
    // already does all that can be done.
    const bool offersMax =
        AffordableUpgrades::Count(card, *_upgradeManager, *_purchasesManager, "card_screen_update_view").Levels >= 2;
    _maxButtonsGroups->SetActive(offersMax);
    _bg->SetSprite((offersMax ? _maxBGSprite : _mainBGSprite).Get());
    _bg->GetRect().SetSize(Axis::Vertical, offersMax ? _maxBGSize : _mainBGSize);

    co_await ShowExperience(GetCardReward(card));
    // A complete card gets its covers here, in keeping with HandleUpgradeButtonClick, which
    // returns for such a card before it pays.
    for (const auto& cover : _disableUpgradeButtons) cover->SetActive(_upgradeManager->IsComplete(card));
}

void NewCardScreen::ShowUpgradeButtons(const ItemData& card) {
    const auto currency = RequireCurrencyPrice(card);
    const auto cards = MakeCardsPrice(card, "card_screen_update_view");
    // Currency is checked first, so a card that lacks both currency and cards shows NoCurrency.
    const ButtonState state = !CanPurchase(currency) ? ButtonState::NoCurrency
                              : !CanPurchase(cards)  ? ButtonState::Passive
                                                     : ButtonState::Active;
    for (const auto& button : _upgradeButtons) {
        // The buttons stay interactable in all three states, because a tap without enough cards is
        // answered with a warning.
        button->SetIsInteractable(true);
        button->SetState(state);
    }
}

Task<> NewCardScreen::ShowExperience(std::shared_ptr<ComplexReward> reward) {
    std::vector<std::string> texts;
    if (!reward)
        texts.emplace_back("O");
    else
        for (const auto& part : reward->Rewards())
            if (const auto items = Cast<ItemReward>(part); items && items->ItemId() == Constants::ExpItemId)
                texts.push_back(Format("+{0}", items->Amount()));
    // The parent's layout is rebuilt one frame after the text is set, so that it is laid out
    // around the new text. An amount of 50 is shown as "+50".
    for (const std::string& text : texts) {
        _expValue->SetText(text);
        co_await NextFrame();
        Ui::Current().layout.Rebuild(*_expValue->GetRect().GetParentRect());
    }
}

// ---- upgrading

Task<> NewCardScreen::HandleUpgradeButtonClick() {
    if (_isUpgrading) co_return;
    // Whatever is wrong with the card's content throws here, before anything is paid.
    const ItemData& card = ReadItemData();
    const auto currency = RequireCurrencyPrice(card);
    const auto cards = MakeCardsPrice(card);
    const auto reward = GetCardReward(card);
    const auto key = RequireAttribute<UpgradeKeyAttribute>(card).Value();
    if (_upgradeManager->IsComplete(card)) co_return;

    const bool hasCurrency = CanPurchase(currency);
    // The order differs from that of the button states: a player who lacks both is told about the
    // cards. If only the currency is missing, the tap ends here without a warning.
    if (!CanPurchase(cards)) co_return co_await ShowNotEnoughCards();
    if (!hasCurrency) co_return;
    Legacy::AudioManager::Play(_startUpgrade);
    if (!CanPurchase(currency) || !CanPurchase(cards)) co_return;

    bool isUpgraded = false;
    _databaseManager->ProvideTogether([&] {
        // The payment comes first, and a refused one leaves the block before a reward, a level or
        // a token is given. The outer variable carries the outcome to the effects below.
        isUpgraded = TryPay(currency, cards);
        if (!isUpgraded) return;
        GrantReward(card, reward);
        _upgradeManager->TryUpgrade(key, false).Forget();
        CountUpgrades(1);
    });
    if (isUpgraded) co_await PlayUpgrade(Upgrade::OneLevel, cards->Amount());
}

Task<> NewCardScreen::HandleMaxUpgradeButtonClick() {
    if (_isUpgrading) co_return;
    const ItemData& card = ReadItemData();
    const auto key = RequireAttribute<UpgradeKeyAttribute>(card).Value();
    // These throw for broken content, before anything is paid.
    RequireCurrencyPrice(card);
    GetCardReward(card);
    // One level's experience is stored before the upgrade, and FlyExperience hands it to the
    // animation.
    if (const auto experience = GetUpgradeExperience(card)) _rewardValue = experience->Amount();
    const auto run = AffordableUpgrades::Count(card, *_upgradeManager, *_purchasesManager,
                                               "cards_upgrade_handle_max_upgrade_button_click");
    // Nothing is affordable, so nothing is paid or played.
    if (run.Levels == 0) co_return;

    bool isUpgraded = false;
    _databaseManager->ProvideTogether([&] {
        // The whole run is paid in one purchase. With three affordable levels, the player pays
        // once, AddUpgradeLevel gets 3 and the token is counted with 3.
        isUpgraded = TryPay(run.Currency, run.Cards);
        if (!isUpgraded) return;
        _rewardsManager->TryReceive(run.Experience, InventoryRewardSource()).Forget();
        _upgradeManager->AddUpgradeLevel(key, run.Levels);
        CountUpgrades(run.Levels);
    });
    if (isUpgraded) co_await PlayUpgrade(Upgrade::Max, run.Cards->Amount());
}

bool NewCardScreen::TryPay(std::shared_ptr<IPrice> currency, std::shared_ptr<IPrice> cards) {
    // Both prices go into one ComplexPrice, so there is a single purchase with a single result for
    // currency and cards together.
    return _purchasesManager->TryPurchase(Make<ComplexPrice>(std::vector{std::move(currency), std::move(cards)}))
        .GetResult();
}

void NewCardScreen::GrantReward(const ItemData& card, std::shared_ptr<ComplexReward> reward) {
    // The card has been paid for by now, so a missing reward is only logged, and the caller goes
    // on to raise the level.
    if (!reward) return Log::Error("No rewards to receive for " + card.Id().Name());
    // The amount is stored because FlyExperience needs it about two seconds later, after the first
    // two waits of PlayUpgrade.
    if (const auto experience = GetUpgradeExperience(card)) _rewardValue = experience->Amount();
    _rewardsManager->TryReceive(std::move(reward), InventoryRewardSource()).Forget();
}

void NewCardScreen::CountUpgrades(int32_t levels) {
    // The class of the screen decides which token is counted, not the card itself.
    _tokensManager->RegisterToken(Is<NewWeaponCardScreen>(this) ? Constants::UpgradeWeapon : Constants::UpgradeItem,
                                  levels);
}

// ---- the effects of an upgrade

Task<> NewCardScreen::PlayUpgrade(Upgrade upgrade, int32_t requirement) {
    const bool isMax = upgrade == Upgrade::Max;
    {
        // The guard is made before the controls are locked, so they are released however the block
        // is left, be it at its end, by an exception or by the destruction of the coroutine.
        const ScopeGuard release([this, upgrade] { SetUpgrading(upgrade, false); });
        Legacy::AudioManager::Play(_soundUpgradeID);
        SetUpgrading(upgrade, true);
        for (const auto& bar : isMax ? _maxUpgradeProgressBar : _upgradeProgressBar) {
            // A tween left over from an earlier upgrade would go on moving the bar against the new
            // one.
            Tween::KillAll(*bar);
            bar->SetFillAmount(0);
            FillTo(*bar, 1, FillSeconds).Unscaled();
        }
        for (const auto& particles : isMax ? _maxUpgradeParticle : _upgradeParticle) particles->Play();
        // The drain and the wait below share DrainSeconds, so the card animation starts when the
        // counter reaches zero.
        DrainCards(requirement);
        co_await Seconds(DrainSeconds);

        _animation->Play();
        // The particles are looked up by the type of the rarity attribute. A card without a
        // rarity, or a rarity without an entry, plays none.
        if (const auto* rarity = _itemData->GetAttribute<StaticsTag, RarityAttribute>())
            if (const auto* particles = _upgradeParticles.Find(&rarity->GetType())) (*particles)->Play();
        if (!isMax) Legacy::AudioManager::Play(_endUpgrade);
        co_await Seconds(PauseSeconds);

        // The level was already raised with the payment, but the view shows it only now, after the
        // animation has played.
        _baseDataContainer->Initialize(_item);
        if (_equipmentsManager->CheckEquipped(_item->Id())) _powerView->AnimateStat();
        FlyExperience();
        co_await Seconds(PauseSeconds);
    }
    // This stands outside the block so that the guard has already unlocked the buttons. UpdateView
    // then sets their state for the price of the next level.
    UpdateView().Forget();
}

// This also runs when the screen is destroyed during an upgrade, and its references are empty then.
void NewCardScreen::SetUpgrading(Upgrade upgrade, bool isUpgrading) {
    _isUpgrading = isUpgrading;
    const auto setLocked = [isUpgrading](const Ref<Button>& button) {
        if (button) button->SetIsInteractable(!isUpgrading);
    };
    for (const auto& progress : upgrade == Upgrade::Max ? _maxUpgradeProgress : _upgradeProgress)
        if (progress) progress->SetActive(isUpgrading);
    std::ranges::for_each(_upgradeButtons, setLocked);
    // An upgrade by one level leaves the max buttons interactable, but their handler returns at
    // once while _isUpgrading is set.
    if (upgrade == Upgrade::Max) std::ranges::for_each(_maxUpgradeButtons, setLocked);
    setLocked(_upgradeClose);
    setLocked(_equipButton);
    for (const auto& group : _canvasGroups)
        if (group) group->SetAlpha(isUpgrading ? DimmedAlpha : 1);
}

// The counter and the bar run down side by side for the same time. With a requirement of 20, the
// text goes from "20/20" to "0/20" in 1.5 seconds.
void NewCardScreen::DrainCards(int32_t requirement) {
    const auto show = [this, requirement](int left) { _cardValue->SetText(Format("{0}/{1}", left, requirement)); };
    _tween = Tween::Between(*this, requirement, 0, DrainSeconds, show).Unscaled();
    _progressParticle->Play();
    _progress->SetFillAmount(static_cast<float>(requirement));
    FillTo(*_progress, 0, DrainSeconds).Unscaled();
}

void NewCardScreen::FlyExperience() {
    auto* animations = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    // The flight is only decoration. The experience was handed to the rewards manager together
    // with the payment, so the upgrade goes on without it.
    if (!animations) return;
    const ProggresInfo now{_progressManager->CurrentExp(), _progressManager->CurrentLevel(),
                           _progressManager->MaxExp()};
    animations->Animate(Constants::ExpItemId, _rewardValue, _expValue->GetTransform(), now, false);
}

// ---- too few cards

Task<> NewCardScreen::ShowNotEnoughCards() {
    // The label is loaded first, so that the flash and the warning begin together even when
    // loading takes a while.
    auto* warning = co_await _assetsManager->GetAsset(_noCardsAnimationContract);
    FlashCardsProgressBarAndText();
    warning->Initialize(GetObject(), GetActiveUpgradeButtonPosition());
}

void NewCardScreen::FlashCardsProgressBarAndText() {
    // A repeated tap can come in the middle of a flash. The old one is stopped and both alphas go
    // back to 1, so that the new one starts from full visibility.
    _notEnoughCardsFlashTween.Kill();
    SetCardsProgressAndTextAlpha(1);
    TweenSequence flash(*this);
    // Each round fades to 0 and back to 1, and Join moves the text along with the bar. As every
    // round ends at 1, both are visible when the flash is over.
    for (const float alpha : {0.f, 1.f})
        flash.Append(FadeTo(*_progress, alpha, NotEnoughCardsFlashDuration))
            .Join(FadeTo(*_cardValue, alpha, NotEnoughCardsFlashDuration));
    _notEnoughCardsFlashTween = flash.Loop(2).Unscaled();
}

void NewCardScreen::SetCardsProgressAndTextAlpha(float alpha) {
    _progress->SetAlpha(alpha);
    _cardValue->SetAlpha(alpha);
}

// The first active button gives the place for the warning, and the progress bar stands in when
// none is active.
vec3 NewCardScreen::GetActiveUpgradeButtonPosition() const {
    for (const auto& button : _upgradeButtons)
        if (button->GetObject().IsActive()) return button->GetTransform().GetPosition();
    return _progress->GetTransform().GetPosition();
}

}  // namespace game
