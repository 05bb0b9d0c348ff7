// What is counted in a duel and between them.
#include <gmock/gmock.h>

#include "engine/scene/scene_object.h"
#include "game/combat/combat_attributes.h"
#include "game/core/formulas/attribute_formula_manager.h"
#include "game/core/ids/constants.h"
#include "game/duel/currency_manager.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/game_test.h"

namespace game {

using Legacy::CollectableType;
using Legacy::GameplayEventController;
using Legacy::HitType;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

// Records the tokens that a GameplayEventController registers. The vector is declared before the
// subscription that writes into it, so it is built earlier and destroyed later than its writer.
struct MatchStatistics
    : GameWith<GameManager, DatabaseManager, EventsManager, DataManager, TokensManager, ItemsManager,
               InventoriesManager, RewardsManager, AttributeFormulaManager, ArenaManager, CurrencyManager> {
    std::vector<int32_t> tokens;
    Subscription onToken = Get<TokensManager>().OnTokenRegistered.Subscribe(
        [this](const TokenRef& token, int) { tokens.push_back(token); });
    SceneObject& object = SceneObject::Create("Statistics");
    GameplayEventController& events = object.AddComponent<GameplayEventController>();

    // A full hit takes these four calls in this order; RegisterShot alone stands for a shot that
    // hits nobody.
    void Hit(CollectableType with, HitType where) {
        events.RegisterShot(with);
        events.RegisterHitType(with);
        events.RegisterLanding();
        events.RegisterHit(where);
    }
    std::vector<int32_t> Win(float health) {
        // Tokens from the hits before are dropped, so only those of the victory itself are
        // returned.
        tokens.clear();
        events.Win(HealthAttribute(health, 0, 100));
        return tokens;
    }
};

TEST_F(MatchStatistics, TellHowADuelWasWon) {
    for (int i = 0; i < 4; ++i) Hit(CollectableType::Bullet, HitType::HeadShot);
    // Four headshots give the token twice: the count of a run doesn't begin anew after three, so
    // shots 1 to 3 and 2 to 4 both qualify.
    EXPECT_THAT(tokens, ElementsAre(Constants::Make3HeadshotsRow, Constants::Make3HeadshotsRow));
    EXPECT_THAT(Win(50),
                UnorderedElementsAre(Constants::WinWithoutHit, Constants::WinWithoutMiss, Constants::WinWithHalfHP,
                                     Constants::WinWith5Bullet, Constants::WinWithAllHeadShot));
    // A hit on the player, a shot without a landing and a body shot between them take away the
    // tokens for no hit, no miss and all headshots. Health of 20 counts as low, where 50 counted
    // as half.
    events.RegisterPlayerHit();
    events.RegisterShot(CollectableType::Bullet);
    Hit(CollectableType::Missile, HitType::BodyShot);
    Hit(CollectableType::Shell, HitType::BlindShot);
    EXPECT_THAT(Win(20), UnorderedElementsAre(Constants::WinWithLowHP, Constants::WinWithShotgun,
                                              Constants::WinWithBlindShot, Constants::HitWithAllWeapon));
    // Switching the object off and on begins a new count: the hit on the player is forgotten.
    // WinWith5Bullet is back without a single shot, as it also came after four.
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_THAT(Win(30), testing::IsSupersetOf({Constants::WinWithoutHit, Constants::WinWith5Bullet}));
}

TEST_F(MatchStatistics, GemsComeAfterSomeVictories) {
    std::string gems;
    for (const char result : std::string("wwlwlwwwlw")) {
        Get<ArenaManager>().IncreasePlaysAmount(result == 'w');
        gems += Get<CurrencyManager>().CanSpawnHardCurrency() ? '+' : '-';
    }
    // Gems are allowed while the number of victories is 3 or 6; defeats don't move it. The fourth
    // letter is the third victory and gives '+', the defeat after it keeps '+', and the next
    // victory, the fourth, ends it.
    EXPECT_EQ(gems, "---++--++-");
    Pass(3);
    KillAndRestart();
    EXPECT_FALSE(Get<CurrencyManager>().CanSpawnHardCurrency());
    // The count survives the restart: seven victories were won before, and two more make nine,
    // again a multiple of three.
    for (int i = 0; i < 2; ++i) Get<ArenaManager>().IncreasePlaysAmount(true);
    EXPECT_TRUE(Get<CurrencyManager>().CanSpawnHardCurrency());
}

}  // namespace game
