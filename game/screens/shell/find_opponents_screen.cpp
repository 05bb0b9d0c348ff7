/*
 * Runs the screen between the menu and the duel on a timetable. OnEnable fades it in, fills both
 * cards and starts OpenDuel, which swaps the placeholder for the opponent after three seconds,
 * loads the duel, fades out and hides the screen. The opponent's card is filled before it is
 * shown, so the swap needs no further work. OnDisable brings the placeholder back for the next
 * time.
 */
#include "game/screens/shell/find_opponents_screen.h"

#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/progression/upgrades/best_weapon.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_manager.h"

namespace game {

REGISTER(UnitInfoDisplay)
REGISTER(NewFindOpponentsScreen)

// ---- UnitInfoDisplay

void UnitInfoDisplay::Describe(Fields<UnitInfoDisplay>& fields) {
    FIELDS(_name, _avatar, _health, _damage, _aim, _power);
}
void UnitInfoDisplay::SetUnitName(const std::string& name, Sprite* avatar) {
    _name->SetText(name);
    _avatar->SetSprite(avatar);
}
// Labels that are not set are passed over, so a card may show fewer than four numbers.
void UnitInfoDisplay::SetStatsName(int health, int damage, int aimStability, int power) {
    // The pairs refer to the label fields instead of copying them, which is fine as the table
    // lives no longer than this call.
    const std::pair<const Ref<Label>&, int> stats[] = {
        {_health, health}, {_damage, damage}, {_aim, aimStability}, {_power, power}};
    for (const auto& [label, value] : stats)
        if (label) label->SetText(std::to_string(value));
}

// ---- NewFindOpponentsScreen

void NewFindOpponentsScreen::Describe(Fields<NewFindOpponentsScreen>& fields) {
    FIELDS(_playerInfoDisplay, _enemyInfoDisplay, _fakeEnemyInfoDisplay, _alphaGroup, _enemyCupsAmountText, _cupsId);
}

void NewFindOpponentsScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _alphaGroup->SetAlpha(0);
    // Nobody waits for this fade; it runs while the cards are filled and the search goes on.
    FadeTo(*_alphaGroup, 1, 0.3f).With(Ease::Linear);
    ShowPlayer();
    ShowEnemy();
    OpenDuel(UntilDisabled()).Forget();
}

void NewFindOpponentsScreen::OnDisable() {
    _fakeEnemyInfoDisplay->SetActive(true);
    _enemyInfoDisplay->GetObject().SetActive(false);
    AbstractScreen::OnDisable();
}

void NewFindOpponentsScreen::ShowPlayer() {
    _playerInfoDisplay->SetUnitName(_progressManager->PlayerName(),
                                    Legacy::IconHub::GetAvatar(_progressManager->AvatarId()));
}

void NewFindOpponentsScreen::ShowEnemy() {
    const EnemyProfile profile = _enemyProfileManager->EnemyProfile();
    _enemyInfoDisplay->SetUnitName(profile.Nickname, Legacy::IconHub::GetAvatar(profile.Avatar));
    const auto weapon = BestWeapon::Find(false, *_equipmentsManager, *_itemsManager, *_enemyProfileManager);
    // Without a weapon the damage from the profile is shown.
    const int32_t damage =
        weapon ? BestWeapon::GetTotalDamage(*weapon, false, *_itemsManager, *_enemyProfileManager) : profile.Damage;
    _enemyInfoDisplay->SetStatsName(profile.TotalHealth, damage, profile.AimStability, profile.Power);
    // Somebody of about the player's rank.
    constexpr int Spread = 50;
    const int64_t own = _inventoriesManager->GetItemAmount(_cupsId);
    // With 200 cups the result lies between 150 and 250. Below 50 the offset starts at 0, so 30
    // cups give 30 to 80 and never a negative number. A player without cups sees 0.
    const int cups = own > 0 ? ToInteger(own + Random::Current().looks.Range(own < Spread ? 0 : -Spread, Spread)) : 0;
    _enemyCupsAmountText->SetText(std::to_string(cups));
}

Task<> NewFindOpponentsScreen::OpenDuel(CancelToken token) {
    // The token comes from UntilDisabled, so the wait is tied to the screen staying enabled.
    co_await Seconds(3, token);
    _fakeEnemyInfoDisplay->SetActive(false);
    _enemyInfoDisplay->GetObject().SetActive(true);
    // A second finger may have opened a popup along with this screen. It would lie over the duel.
    _uiManager->HideAllUiElements(_uiManager->GetUiContainer(UiLayers::Popups));
    // The screen still covers everything while the duel loads. Unlike the waits around it, the
    // load is not given the token.
    co_await _loadingManager->Load(_loadingManager->GameplayLoadingData(), 1.5f);
    // Both fighters stay in view for one more second after the load, and then the fade uncovers
    // the duel.
    co_await Seconds(1, token);
    co_await FadeTo(*_alphaGroup, 0, 0.3f).With(Ease::Linear);
    _uiManager->HideUiElement(this);
}

}  // namespace game
