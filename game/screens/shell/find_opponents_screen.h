/*
 * Declares a fighter's card and the screen that holds two of them. The screen fills the cards from
 * its managers as soon as it is enabled, then runs through the search and the loading by itself
 * and hides at the end.
 */
#pragma once
// Finds the next opponent, shows both fighters to each other, and opens the duel behind itself.
#include "game/items/items_config.h"
#include "game/ui/framework/ui_element.h"

namespace engine {
class AlphaGroup;
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class EquipmentsManager;
class ItemsManager;
class EnemyProfileManager;
class InventoriesManager;
class LoadingManager;
class ProgressManager;

// A fighter's card.
class UnitInfoDisplay : public Component {
    REFLECTED(UnitInfoDisplay, Component)
    static void Describe(Fields<UnitInfoDisplay>& fields);

public:
    void SetUnitName(const std::string& name, Sprite* avatar);
    // Sets just the numbers; name and avatar are set apart from them, and the player's card gets
    // no more than those two.
    void SetStatsName(int health, int damage, int aimStability, int power);

private:
    Ref<Label> _name, _health, _damage, _aim, _power;
    Ref<Image> _avatar;
};

class NewFindOpponentsScreen : public AbstractScreen {
    REFLECTED(NewFindOpponentsScreen, AbstractScreen)
    static void Describe(Fields<NewFindOpponentsScreen>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    // Must have run before OnEnable, which uses the managers without testing them.
    void Construct(Needs needs) {
        needs(_enemyProfileManager, _loadingManager, _progressManager, _inventoriesManager, _equipmentsManager,
              _itemsManager);
    }
    void ShowPlayer();
    void ShowEnemy();
    Task<> OpenDuel(CancelToken token);

    // The opponent's card and the placeholder below take turns: one is shown when the other is
    // hidden.
    Ref<UnitInfoDisplay> _playerInfoDisplay, _enemyInfoDisplay;
    Ref<SceneObject> _fakeEnemyInfoDisplay;  // while the opponent is looked for
    Ref<AlphaGroup> _alphaGroup;
    Ref<Label> _enemyCupsAmountText;
    // The item whose amount in the player's inventory is the base for the opponent's cups.
    UIDRef<ItemsConfig> _cupsId;

    EnemyProfileManager* _enemyProfileManager = nullptr;
    LoadingManager* _loadingManager = nullptr;
    ProgressManager* _progressManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
