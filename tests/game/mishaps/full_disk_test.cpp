// A phone without room. The game goes on, and once there is room again, the saves hold all that has happened meanwhile.
#include <sys/resource.h>

#include <csignal>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/tokens/tokens_manager.h"
#include "playtest/game/career/career.h"
#include "tests/game/mishaps/belongings.h"
#include "tests/game/mishaps/veteran_test.h"

namespace game {
namespace {

// While it lives, no file of this process grows beyond so many bytes: a write stops there and fails.
class FullDisk {
public:
    explicit FullDisk(rlim_t room) : _handler(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &_usual);
        const rlimit limit{room, _usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &_usual);
        std::signal(SIGXFSZ, _handler);
    }
    FullDisk(const FullDisk&) = delete;

private:
    void (*_handler)(int);
    rlimit _usual;
};

// What the game tells of a full disk. Whatever else fails is a fault.
constexpr const char* Complaints[] = {
    "(while writing the saves)",
    "(while writing the settings)",
    // These are taken back, and can be done again when there is room.
    "(while buying an offer)",
    "[PurchaseProtection] Offer failed",
    "[Wall] transaction failed, rolled back",
    "(while opening a case)",
    "Case could not be opened and stays queued",
};

enum class Moment { AtTheStart, InTheMenu, InADuel };

// The second parameter is the room for each file: none, or enough for the small records only.
struct FullDiskTest : VeteranTest, testing::WithParamInterface<std::tuple<Moment, int>> {
    static constexpr int32_t Coins = Constants::SoftCurrencyId, Gems = Constants::HardCurrencyId;
    static constexpr int32_t Kestrel = UID::Hash("Kestrel");

    int32_t AmountOf(int32_t item) { return Get<InventoriesManager>().GetItemAmount(item); }
    void RestartAndCount() {
        onItem = {};
        Restart();
        onItem = Get<InventoriesManager>().OnItemAdded.Subscribe(
            [this](int32_t, int32_t item, int32_t, const PlacementInfo& placement) {
                leagueRewards += item == Coins && placement.PlacementId == "league_reward";
            });
    }

    int leagueRewards = 0;
    Subscription onItem;
};

TEST_P(FullDiskTest, CostsNothingOnceThereIsRoom) {
    const auto& [moment, room] = GetParam();
    for (const char* complaint : Complaints) AllowError(complaint);

    // A week has passed: there are the league's reward and a new day.
    Play("calendar 7 days");
    Belongings belongings;
    int32_t days = 0;
    {
        std::optional<FullDisk> disk;
        if (moment == Moment::AtTheStart) disk.emplace(room);
        RestartAndCount();
        days = Get<TokensManager>().GetTokenAmount(Constants::NewDayEnterGame);
        if (moment == Moment::InADuel) {
            EnterDuel();
            disk.emplace(room);
            FinishDuel(true);
        }
        GoHome();
        if (!disk) disk.emplace(room);

        const int32_t level = Get<UpgradeManager>().GetUpgradeLevel(Kestrel);
        Play(R"(
            tap ButtonsPanel/Inventory
            wait-for "Rifle slot/Card tile/Press"
            tap "Rifle slot/Card tile/Press"
            wait-for Upgrade/Buy
            tap Upgrade/Buy
            wait 4)");
        EXPECT_EQ(Get<UpgradeManager>().GetUpgradeLevel(Kestrel), level + 1);
        GoHome();

        const int32_t gems = AmountOf(Gems), coins = AmountOf(Coins);
        Play(R"(
            tap Coins/More/Button
            wait-for Coins250/Buy
            tap Coins250/Buy
            wait 0.4
            tap Confirm
            wait 1)");
        EXPECT_EQ(AmountOf(Gems), gems);
        EXPECT_EQ(AmountOf(Coins), coins);

        VisitScreens();
        PlayDuel();
        belongings = CaptureBelongings(*application->container);
    }
    RestartAndCount();
    EXPECT_EQ(Compare(belongings, CaptureBelongings(*application->container)), "");
    GoHome();
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::NewDayEnterGame), days + 1);
    EXPECT_EQ(leagueRewards, 1);
    PlayDuel();
}
INSTANTIATE_TEST_SUITE_P(Saves, FullDiskTest,
                         testing::Combine(testing::Values(Moment::AtTheStart, Moment::InTheMenu, Moment::InADuel),
                                          testing::Values(0, 2000)));

// ---- A career.

// The disk fills and empties again and again while a new player spends his day. The parameter is a seed.
struct FullDiskCareerTest : testing::TestWithParam<int> {
    FullDiskCareerTest() {
        for (const char* complaint : Complaints) phone.AllowError(complaint);
    }
    void FillOrEmpty() {
        if (phone.GetTime() < nextChange) return;
        if (disk)
            disk.reset();
        else
            disk.emplace(chance.Range(0, 2) * 2000);
        nextChange = phone.GetTime() + chance.Range(5.f, disk ? 60.f : 30.f);
    }

    const TemporaryFolder folder;
    playtest::Career career{folder.path, static_cast<uint64_t>(GetParam())};
    playtest::Phone& phone = career.GetPhone();
    RandomStream chance{static_cast<uint64_t>(GetParam())};
    std::optional<FullDisk> disk;
    double nextChange = 0;
};

TEST_P(FullDiskCareerTest, IsNeverStuckAndLosesNothing) {
    {
        const Subscription onFrame = phone.OnFrame.Subscribe([this](double) { FillOrEmpty(); });
        career.PlayDay();
    }
    disk.reset();
    phone.PutAwayUntil(phone.GetApplication().clock->GetUtcNow());
    const Belongings belongings = CaptureBelongings(*phone.GetApplication().container);
    phone.KillAndRestart();
    EXPECT_EQ(Compare(belongings, CaptureBelongings(*phone.GetApplication().container)), "");
    EXPECT_EQ(phone.GetLoggedErrors(), "");
}
INSTANTIATE_TEST_SUITE_P(Short, FullDiskCareerTest, testing::Range(1, 2));
// These run with `./test long/full_disk`.
INSTANTIATE_TEST_SUITE_P(DISABLED_Long, FullDiskCareerTest, testing::Range(101, 117));

}  // namespace
}  // namespace game
