// A career on a phone that dies: between two frames, and also between two files that the game writes.
#include <gmock/gmock.h>

#include <iostream>

#include "engine/base/format.h"
#include "engine/base/random.h"
#include "game/duel/game_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "playtest/game/career/career.h"
#include "tests/game/mishaps/file_moves.h"
#include "tests/game/mishaps/ledger.h"
#include "tests/game/mishaps/veteran_test.h"

namespace game {
namespace {

namespace fs = std::filesystem;

struct Session {
    int seed, days;
};

struct KilledCareerTest : testing::TestWithParam<Session> {
    KilledCareerTest() {
        phone.shouldKill = [this] {
            if (!isDead && chance.Fraction() < GetRisk() / 1200) Die();
            if (!isDead) return false;
            fs::remove_all(saves);
            fs::rename(grave, saves);
            return true;
        };
        FileMoves::before = [this](const fs::path& to) {
            if (!isDead && to.parent_path() == saves && chance.Fraction() < GetRisk() / 40) Die();
        };
        FileMoves::after = [this](const fs::path& to) {
            if (!isDead && to.parent_path() == saves) ledger.NoteFile(to);
        };
        onStarted = phone.OnStarted.Subscribe([this] { isDead = false; });
    }
    ~KilledCareerTest() override { FileMoves::before = FileMoves::after = {}; }

    // How dangerous this moment is, compared with others in the menu. A duel must have a chance to end, and a payment is
    // over soon.
    double GetRisk() {
        if (isPaying) return 10;
        return phone.Get<DataManager>().GetData<Legacy::GameManager>(Legacy::GameManager::Id) ? 0.1 : 1;
    }
    // The disk stays as it is now. The game goes on to the end of the frame and doesn't know.
    void Die() {
        fs::copy(saves, grave, fs::copy_options::recursive);
        ledger.NoteDeath();
        isDead = true;
        ++kills;
    }

    void Pay() {
        isPaying = true;
        try {
            phone.Play(BuyGems);
        } catch (const playtest::Phone::Killed&) {
            phone.KillAndRestart();
        }
        isPaying = false;
    }
    // What is due comes within a few seconds of a start.
    void Rest() {
        constexpr double Seconds = 5;
        for (;;) try {
                return phone.Pass(Seconds);
            } catch (const playtest::Phone::Killed&) {
                phone.KillAndRestart();
            }
    }

    const TemporaryFolder folder;
    const fs::path saves = folder.path / "saves", grave = folder.path / "grave";
    playtest::Career career{saves, static_cast<uint64_t>(GetParam().seed)};
    playtest::Phone& phone = career.GetPhone();
    Ledger ledger{phone};
    RandomStream chance{static_cast<uint64_t>(GetParam().seed)};
    bool isDead = false, isPaying = false;
    int kills = 0;
    Subscription onStarted;
};

TEST_P(KilledCareerTest, LosesNothingAndGetsNothingTwice) {
    for (int day = 0; day < GetParam().days; ++day) {
        const std::string line = career.PlayDay().ToLine();
        Pay();
        Rest();
        ledger.AuditStore();
        std::cout << line << "  " << kills << " kills" << std::endl;
        ASSERT_EQ(ledger.GetMistakes(), "") << line;
        ASSERT_EQ(phone.GetLoggedErrors(), "") << line;
    }
    EXPECT_GT(kills, 0);
}

auto Sessions(int firstSeed, int count, int days) {
    std::vector<Session> sessions;
    for (int seed = firstSeed; seed < firstSeed + count; ++seed) sessions.push_back({seed, days});
    return testing::ValuesIn(sessions);
}
std::string NameBySeed(const testing::TestParamInfo<Session>& test) { return std::to_string(test.param.seed); }

INSTANTIATE_TEST_SUITE_P(Short, KilledCareerTest, Sessions(1, 1, 1), NameBySeed);
// These bring more than 1,000 kills, and run with `./test long/killed_career`.
INSTANTIATE_TEST_SUITE_P(DISABLED_Long, KilledCareerTest, Sessions(101, 4, 9), NameBySeed);

}  // namespace
}  // namespace game
