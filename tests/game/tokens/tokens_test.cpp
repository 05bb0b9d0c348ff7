/*
 * Registers and removes tokens and checks the counts, the events they raise, the saved file and
 * the conditions and attributes built on them. The manager starts from its default register unless
 * a save can be read. The events go into one list, with removals negative, so a test can compare
 * their order and amounts. After a restart the fixture has to look up the new manager and
 * subscribe again before it is used.
 */
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "game/core/ids/constants.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/offers/unlock_item_condition.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/token_conditions.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using testing::ElementsAre;
using testing::Pair;

struct Tokens : GameTest {
    // Plum is known but not held at first, while LevelUp and Pear start with 1 and 2.
    const std::shared_ptr<TokensConfig> config = Authored<TokensConfig>(R"({
        "_tokensDatabaseKey": "Tokens", "_defaultTokensRegister": { "LevelUp": 1, "Pear": 2 },
        "entries": { "LevelUp": {}, "Pear": {}, "Plum": {} } })");
    const std::filesystem::path file = folder.path / "Tokens.database";
    TokensManager* tokens = nullptr;
    std::vector<std::pair<int, int>> told;  // token, amount; unregistered ones with a minus
    Subscriptions subscriptions;

    Tokens() {
        Add<GameManager>();
        Add<DatabaseManager>();
        Add<TokensManager>(*config);
        Start();
        Find();
    }
    // The pointer and the subscriptions belong to one run of the game. Call this after each
    // restart, or the test would go on with the manager of the last run. The list of events starts
    // empty again.
    void Find() {
        tokens = &Get<TokensManager>();
        told.clear();
        subscriptions.Add(tokens->OnTokenRegistered.Subscribe(
            [this](const TokenRef& token, int amount) { told.emplace_back(token.Id(), amount); }));
        subscriptions.Add(tokens->OnTokenUnregistered.Subscribe(
            [this](const TokenRef& token, int amount) { told.emplace_back(token.Id(), -amount); }));
    }

    static constexpr int Pear = UID::Hash("Pear"), Plum = UID::Hash("Plum");
};

TEST_F(Tokens, AreCountedAndSaved) {
    EXPECT_EQ(tokens->GetTokenAmount(Constants::LevelUp), 1);
    tokens->RegisterToken(Plum, 3);
    tokens->RegisterToken(Plum, -5);  // lowers the count and keeps the token
    // Peach has no entry in the config, so it raises no event and isn't saved.
    tokens->RegisterToken(UID::Hash("Peach"));
    tokens->UnregisterToken(Pear, 1);
    EXPECT_THAT(told, ElementsAre(Pair(Plum, 3), Pair(Plum, -5), Pair(Pear, -1)));

    Restart();
    Find();
    // Tokens are saved under their numeric ids. Plum is at 3 - 5 = -2, as a count may go below
    // zero this way, and LevelUp and Pear are at 1.
    EXPECT_EQ(ReadFile(file), R"({"442744974":1,"922704269":1,"495798155":-2})");
    EXPECT_EQ(tokens->GetTokenAmount(Plum), -2);
    // Taking 5 from 1 ends at 0, not at -4, yet the event tells the 5 that were asked for. The
    // second call finds nothing to take and tells nothing.
    tokens->UnregisterToken(Pear, 5);
    tokens->UnregisterToken(Pear, 5);
    EXPECT_EQ(tokens->GetTokenAmount(Pear), 0);
    EXPECT_THAT(told, ElementsAre(Pair(Pear, -5)));
}

TEST_F(Tokens, ComeBackAfterAFailedPurchase) {
    const std::string state = tokens->CapturePurchaseState();
    tokens->RegisterToken(Plum);
    tokens->RemoveToken(Pear);
    tokens->RestorePurchaseState(state);
    EXPECT_EQ(tokens->GetTokenAmount(Plum), 0);
    EXPECT_EQ(tokens->GetTokenAmount(Pear), 2);
    // The one event is that of registering Plum. Neither removing Pear nor restoring the state
    // raises one.
    EXPECT_EQ(told.size(), 1u);
}

TEST_F(Tokens, AnUnreadableSaveDoesNotEndTheStart) {
    ExpectError("Tokens.database can't be read");
    // A key that isn't an id and a text that breaks off both lead back to the default of 2 Pears.
    // A plain null can be read and means an empty register, so there are 0.
    const std::pair<const char*, int> saves[] = {{R"({"pear": 1})", 2}, {R"({"12": )", 2}, {"null", 0}};
    for (const auto& [text, pears] : saves) {
        ReplaceFile(file, text);
        KillAndRestart();
        Find();
        EXPECT_EQ(tokens->GetTokenAmount(Pear), pears) << text;
    }
    EXPECT_THAT(log, testing::HasSubstr("Invalid UIDRef key: 'pear'."));
    EXPECT_THAT(log, testing::HasSubstr("Tokens register loaded from database with  tokens."));
}

TEST_F(Tokens, AttributesTellWhenTheyNameAnotherToken) {
    TokenIdAttribute attribute;
    CompleteTokenIdAttribute other;
    other.SetTokenId(Plum);
    subscriptions.Add(attribute.OnChanged.Subscribe([this](const Attribute&) { told.emplace_back(0, 0); }));
    attribute.SetTokenId(Pear);
    // The same id again isn't a change, and an attribute of another type isn't taken over, so Pear
    // stays and one change is told.
    attribute.SetTokenId(Pear);
    attribute.SetInstance(other);
    EXPECT_EQ(attribute.TokenId(), Pear);
    EXPECT_EQ(told.size(), 1u);
}

TEST_F(Tokens, AnUnlockCanBeForced) {
    const auto unlock = Authored<UnlockItemCondition>(R"({ "_tokenId": "Plum", "_satisfyingValue": 3 })");
    application->container->Inject(*unlock);
    int unlocks = 0;
    subscriptions.Add(unlock->OnSatisfied.Subscribe([&](Condition&) { ++unlocks; }));
    unlock->Initialize();
    // No Plum is held at this point. Reaching the three later must not raise the event a second
    // time.
    unlock->ForceSatisfy();
    EXPECT_TRUE(unlock->WasSatisfied());
    tokens->RegisterToken(Plum, 3);
    EXPECT_EQ(unlocks, 1);
}

TEST_F(Tokens, MeetConditions) {
    const auto held = Authored<ContainTokenCondition>(R"({ "_tokenId": "Pear", "_satisfyingValue": 3 })");
    const auto counted = Authored<RegisterTokenCondition>(R"({ "_tokenId": "Pear", "_satisfyingValue": 3 })");
    const auto either =
        Authored<RegisterTokenCondition>(R"({ "_tokenId": "Pear", "_otherTokenId": "Plum", "_satisfyingValue": 9 })");
    for (TokenCondition* condition : std::initializer_list<TokenCondition*>{held.get(), counted.get(), either.get()}) {
        // Conditions need their services injected before they are initialised, as they begin to
        // watch the tokens there.
        application->container->Inject(*condition);
        condition->Initialize();
    }
    EXPECT_EQ(held->CurrentValue(), 2);
    // Two Pears go and two come, so 2 are held, one short of 3. The condition with two ids adds
    // both tokens: 2 + 2 = 4.
    tokens->UnregisterToken(Pear, 2);
    tokens->RegisterToken(Pear, 2);
    tokens->RegisterToken(Plum, 2);
    EXPECT_FALSE(held->WasSatisfied());
    EXPECT_EQ(counted->CurrentValue(), 2);
    EXPECT_EQ(either->CurrentValue(), 4);
    // Now 4 Pears are held and 4 have been registered, and both conditions pass 3.
    tokens->RegisterToken(Pear, 2);
    EXPECT_TRUE(held->WasSatisfied());
    EXPECT_TRUE(counted->WasSatisfied());
    tokens->UnregisterToken(Pear, 4);
    EXPECT_FALSE(held->IsSatisfying());
    EXPECT_EQ(held->CurrentValue(), 4);  // as it was when it came true
}

}  // namespace game
