// Cheats that end or skip a duel, or act on the player in one.
#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/game_manager.h"
#include "game/items/counters/item_amount_display.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/samples/framework/unit.h"
#include "game/screens/roads/progress_display.h"
#include "game/screens/roads/temp_arena_controller.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tutorial/tutorial_manager.h"

namespace game {

namespace {

// A fighter of a duel and a unit of the samples are both published as "Player", each under its own class.
template <class PlayerUnit>
PlayerUnit* FindPlayer(DataManager& dataManager) {
    // Both classes share one id, so the template argument decides which kind of unit is asked for.
    // The result can be null even though the error is logged here, so a caller still has to test
    // it.
    PlayerUnit* player = dataManager.GetData<PlayerUnit>(Constants::PlayerId);
    if (!player) Log::Error("Player unit not found in DataManager");
    return player;
}

// Ends the running duel with the result held in `_win`. The field is described, so a winning and a
// losing entry can share this class and differ in data alone.
class CheatFinishFight : public OneShotCheat {
    REFLECTED(CheatFinishFight, OneShotCheat)
    static void Describe(Fields<CheatFinishFight>& fields) { FIELDS(_win); }
    void Construct(Needs needs) { needs(_dataManager, _tutorialManager); }

    void Use() override {
        // Outside a duel there is no GameManager to find, and the early return then leaves the
        // tutorial as it was.
        auto* duel = _dataManager->GetData<Legacy::GameManager>(Legacy::GameManager::Id);
        if (!duel) return;
        duel->ForceFinishGame(_win);
        // The forced end counts as having played the tutorial duel, whether it was won or lost.
        // The question comes first so that a sequence already completed isn't completed a second
        // time.
        if (!_tutorialManager->IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId))
            _tutorialManager->CompleteTutorialSequence(Constants::GameTutorialSequenceId);
    }

    bool _win = false;
    DataManager* _dataManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;
};
REGISTER(CheatFinishFight)

// It kills the player's unit in a sample. A duel ends by CheatFinishFight.
class CheatKillPlayer : public OneShotCheat {
    REFLECTED(CheatKillPlayer, OneShotCheat)
    void Construct(Needs needs) { needs(_dataManager); }

    void Use() override {
        // The death is put on the unit as an attribute, not dealt as damage. `Unit` here is the
        // class of the samples, so a `Legacy::Unit` of a duel isn't what this looks for.
        if (Unit* player = FindPlayer<Unit>(*_dataManager)) player->AddAttribute<EffectsTag, DeathAttribute>();
    }

    DataManager* _dataManager = nullptr;
};
REGISTER(CheatKillPlayer)

// After a start the stored state reaches only the first duel. In later ones the switch has to be used again.
class CheatImmortalPlayer : public ToggleCheat {
    REFLECTED(CheatImmortalPlayer, ToggleCheat)
    void Construct(Needs needs) { needs(_dataManager); }

    // Acts on the fighter that exists at this moment. With none, FindPlayer logs the error and no
    // attribute is changed.
    void Toggle(bool isOn) override {
        Legacy::Unit* player = FindPlayer<Legacy::Unit>(*_dataManager);
        if (!player) return;
        if (isOn)
            player->AddAttribute<EffectsTag, ImmortalEffectAttribute>();
        else
            player->RemoveAttribute<EffectsTag, ImmortalEffectAttribute>();
    }

    // The fighter may appear long after the cheats are set up, so the wait runs on as a task of
    // its own and this method returns at once.
    void OnInitialize() override { ApplyToFirstFighter().Forget(); }

    // Asks DataManager once a frame until a fighter is published. It calls GetData directly
    // because FindPlayer would log an error in every frame of the wait.
    Task<> ApplyToFirstFighter() {
        while (!_dataManager->GetData<Legacy::Unit>(Constants::PlayerId)) co_await NextFrame();
        // The value is read after the wait, so a switch moved in the meantime counts with its
        // latest position.
        Toggle(BoolValue());
    }

    DataManager* _dataManager = nullptr;
};
REGISTER(CheatImmortalPlayer)

// The player wins a duel without fighting it.
class CheatSkipMatch : public OneShotCheat {
    REFLECTED(CheatSkipMatch, OneShotCheat)
    void Construct(Needs needs) { needs(_arenaManager, _inventoriesManager, _rewardsManager, _enemyProfileManager); }

    void Use() override {
        // Added to the coins and not to the cups: an arena that pays 40 coins for a win gives 65
        // here.
        constexpr int32_t BonusCoins = 25;
        _enemyProfileManager->GenerateEnemyProfile();
        // Both amounts are copied before IncreasePlaysAmount, so counting this win can't change
        // what the same win pays.
        const int32_t cups = _arenaManager->GetCupsPerGame(true)->Amount();
        const int32_t coins = _arenaManager->GetMoneyPerGame(true)->Amount();
        _arenaManager->IncreasePlaysAmount(true);
        // Cups go straight into the inventory, while the coins pass through RewardsManager with
        // the source of a finished match. Both carry CheatPlacement, which tells them apart from
        // earned ones.
        _inventoriesManager->AddItem(Constants::TrophiesCurrencyId, cups, CheatPlacement);
        const auto reward = Make<ItemReward>(Constants::SoftCurrencyId, coins + BonusCoins, CheatPlacement);
        _rewardsManager->TryReceive(reward, MatchFinishedRewardSource()).Forget();
        RefreshMenu();
    }

    // The menu's parts are looked up in the loaded scenes at the time of use, since any of them
    // may be absent. It has to run after the cups and plays are changed, or the displays would be
    // updated from the old state.
    static void RefreshMenu() {
        const Scenes& scenes = *Application::Current().scenes;
        const std::vector<PopupsController*> directors = scenes.FindComponents<PopupsController>();
        // Without a popups controller the whole refresh is left out. The win itself has been
        // granted by then and stays.
        if (directors.empty()) return;
        directors[0]->WaitAndShowPopup(false, false);
        if (const auto panels = scenes.FindComponents<TempArenaController>(); !panels.empty()) panels[0]->SelectArena();
        // Cups and coins both change, so every counter found is updated, where the arena panel and
        // the progress bar are each taken as the first one found.
        for (ItemAmountDisplay* counter : scenes.FindComponents<ItemAmountDisplay>()) counter->UpdateState();
        if (const auto bars = scenes.FindComponents<ProgressDisplay>(); !bars.empty()) bars[0]->UpdateState();
    }

    ArenaManager* _arenaManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    EnemyProfileManager* _enemyProfileManager = nullptr;
};
REGISTER(CheatSkipMatch)

}  // namespace

}  // namespace game
