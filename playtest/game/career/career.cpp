/*
 * Lets a new player live through his days in the game on a Phone and writes down what happens to
 * him. Facts arrive in two ways: handlers on the game's services fill the day and the record while
 * he plays, and NoteProgress and NoteEvening read the state between duels and at the end of the
 * day. The handlers belong to one start of the game, so Listen has to run again after each start.
 * When the game is killed, PlayDay restarts it and goes on with the same day, whose count of duels
 * is kept here and not in the game.
 */
#include "playtest/game/career/career.h"

#include <unistd.h>

#include <fstream>
#include <numeric>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/scene/scenes.h"
#include "game/core/ids/constants.h"
#include "game/duel/turns/player_shooting.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/leagues/leagues_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/tasks/tasks_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/wall_meta/wall_manager.h"

namespace playtest {

using namespace game;

namespace {

// In the order of CareerRecord::CurrencyNames.
const std::array<int32_t, 3> Currencies{Constants::SoftCurrencyId, Constants::HardCurrencyId,
                                        Constants::BricksCurrencyId};

// The file gives numbers of pages, first of the whole address space and then of the part in
// memory, so the first is read only to reach the second. 25,600 pages of 4096 bytes are 100 MB. If
// the file can't be read, the result is 0.
double GetResidentMegabytes() {
    double allPages = 0, residentPages = 0;
    std::ifstream("/proc/self/statm") >> allPages >> residentPages;
    return residentPages * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

// The handler keeps a reference, so the amounts have to outlive the subscription. Those of _today
// do: PlayDay gives the member a new value each morning, but it stays in its place. Items other
// than the three currencies are passed over.
auto CountInto(CareerRecord::Amounts& amounts) {
    return [&amounts](int32_t, int32_t item, int32_t amount, const PlacementInfo&) {
        for (size_t i = 0; i < Currencies.size(); ++i)
            if (item == Currencies[i]) amounts[i] += amount;
    };
}

}  // namespace

Career::Career(const std::filesystem::path& saves, uint64_t seed)
    : _seed(seed), _phone({.data = saves, .content = GetContentFolder(), .seed = seed}) {
    // Subscribed before Start, so that Listen hears of the first start as well as of the later
    // ones.
    _onStarted = _phone.OnStarted.Subscribe([this] { Listen(); });
    _phone.Start();
    _morning = _phone.GetApplication().clock->GetUtcNow();
}

void Career::Listen() {
    // Drops the handlers on the services of the previous start before new ones are added.
    _subscriptions = {};
    InventoriesManager& inventories = _phone.Get<InventoriesManager>();
    _subscriptions.Add(inventories.OnItemAdded.Subscribe(CountInto(_today.got)));
    _subscriptions.Add(inventories.OnItemRemoved.Subscribe(CountInto(_today.spent)));
    _subscriptions.Add(_phone.Get<CasesManager>().OnCaseOpened.Subscribe([this](int32_t) {
        NoteFirst(_record.firstCase);
        NoteReward();
    }));
    _subscriptions.Add(_phone.Get<UpgradeManager>().OnUpgraded.Subscribe([this](const auto&) {
        NoteFirst(_record.firstUpgrade);
        NoteReward();
    }));
    for (Event<>* claim :
         {&_phone.Get<DailyTasksManager>().OnRewardClaim, &_phone.Get<MainTasksManager>().OnRewardClaim,
          &_phone.Get<ArenaManager>().OnArenaRewardClaimed})
        _subscriptions.Add(claim->Subscribe([this] { NoteReward(); }));
}

const CareerRecord::Day& Career::PlayDay() {
    // Set once, before the loop below, so that a restart in the middle of the day keeps the duels
    // and amounts noted so far.
    _today = {.number = static_cast<int>(_record.days.size()) + 1};
    // The game isn't closed for the night, so that whatever it leaks adds up.
    if (_today.number > 1) {
        // Counted from the last morning and not from the present time, so mornings stay exactly a
        // day apart however long he played.
        _morning = _morning + TimeSpan(TimeSpan::TicksPerDay);
        _phone.PutAwayUntil(_morning);
    }
    // If the game is killed after five of the eight duels, the next round plays the three that are
    // left.
    for (;;) {
        try {
            PlayRestOfDay();
            NoteEvening();
            // The reference points into the vector, so it holds only until the next day is added.
            return _record.days.emplace_back(_today);
        } catch (const Phone::Killed&) {
            _phone.KillAndRestart();
        }
    }
}

// The restart comes first, so that the figure belongs to a fresh start. Another call replaces the
// figure of the one before.
void Career::MeasureStart() {
    _phone.KillAndRestart();
    _phone.Play("wait-for-menu");
    _record.startToMenuSeconds = _phone.GetWorkedSeconds();
}

// The way out lies between errands and duel, so he also spends what the last duel brought: a day
// without a kill has eight duels and nine rounds of errands.
void Career::PlayRestOfDay() {
    for (;;) {
        _player.RunErrands();
        NoteProgress();
        if (_today.duels == DuelsInDay) break;
        PlayDuel();
    }
    _player.LookAtLeague();
}

void Career::PlayDuel() {
    _player.EnterDuel();
    ArenaManager& arenas = _phone.Get<ArenaManager>();
    // Arena and power are read before the fight, so they describe the duel as it began and not
    // what its result leads to.
    CareerRecord::Duel duel{.arena = arenas.SelectedLeagueIndex() + 1,
                            .opponentsPower = _phone.Get<EnemyProfileManager>().EnemyProfile().Power};
    const double start = _phone.GetTime();
    // The duel is noted within the event and not after Fight, so it still counts if the game is
    // killed while the result is on the screen. A duel killed before that leaves no trace and is
    // fought anew.
    const auto onPlayed = arenas.OnMatchPlayed.Subscribe([&](bool isWon) {
        duel.isWon = isWon;
        duel.seconds = _phone.GetTime() - start;
        _record.duels.push_back(duel);
        ++_today.duels;
        _today.wins += isWon;
    });
    // The component is looked for among inactive objects too, and at(0) throws if there is none.
    auto* shooting = _phone.GetApplication().scenes->FindComponents<Legacy::PlayerShooting>(Inactive::Include).at(0);
    const auto onShot = shooting->OnShoot.Subscribe([this] {
        if (!_record.firstShotSeconds) _record.firstShotSeconds = _phone.GetTime();
    });
    // The seed depends on the career's seed and the number of duels booked so far, so a career can
    // be repeated while its duels differ from each other.
    _player.Fight(RandomStream(_seed, _record.duels.size()).Bits());
}

// A reward belongs to the last booked duel, whenever it is taken before the next one is booked.
// Before the first duel there is nothing to mark.
void Career::NoteReward() {
    if (!_record.duels.empty()) _record.duels.back().isRewarded = true;
}

// Keeps the number of duels booked when something happened for the first time. 0 means before the
// end of the first duel, and later calls change nothing.
void Career::NoteFirst(std::optional<int>& moment) const {
    if (!moment) moment = static_cast<int>(_record.duels.size());
}

int Career::CountBlockLevels() {
    const auto& slots = _phone.Get<WallManager>().State().Slots;
    return std::accumulate(slots.begin(), slots.end(), 0);
}

void Career::NoteProgress() {
    // Listen has no handler for the wall, so its growth shows only by comparison with the last
    // look. The exchange stores the new sum even when it hasn't grown.
    if (const int levels = CountBlockLevels(); std::exchange(_blockLevels, levels) < levels) NoteReward();

    const auto isPassed = [this](std::string_view id) {
        return _phone.Get<TutorialManager>().IsTutorialSequenceCompleted(id);
    };
    if (isPassed(Constants::UpgradeTutorialSequenceId) && isPassed(Constants::MarketTutorialSequenceId) &&
        isPassed(Constants::LeaguesTutorialSequenceId) && isPassed(Constants::WallTutorialSequenceId))
        NoteFirst(_record.allTabsOpen);

    const std::vector<OwnedCard> cards = _player.ListCards();
    // Kinds are compared by address, since OwnedCard::kind points to the type itself.
    const auto owns = [&](const Type& kind) { return std::ranges::count(cards, &kind, &OwnedCard::kind) > 0; };
    if (owns(TypeOf<ShotgunTypeAttribute>()) && owns(TypeOf<RocketTypeAttribute>())) NoteFirst(_record.allWeaponsOwned);
}

void Career::NoteEvening() {
    const ArenaManager& arenas = _phone.Get<ArenaManager>();
    _today.arena = arenas.SelectedLeagueIndex() + 1;
    _today.cups = arenas.CurrentTrophies();
    _today.level = _phone.Get<ProgressManager>().CurrentLevel() + 1;
    _today.power = _phone.Get<EquipmentsManager>().GetPlayerPower();
    // There are always enough duels for last(), and they are today's, because the evening comes
    // only after eight duels were booked, each of them in both the day and the record.
    for (const CareerRecord::Duel& duel : std::span(_record.duels).last(DuelsInDay))
        _today.opponentsPower += duel.opponentsPower;
    _today.opponentsPower /= DuelsInDay;
    // Asks with the index from 0, while _today.arena counts from 1.
    _today.hasOwnOpponents = !Content::Load<EnemyProfileConfig>("configs/opponents")
                                  .GetEnemyEquipmentDataInfo(arenas.SelectedLeagueIndex())
                                  .second;

    for (size_t i = 0; i < Currencies.size(); ++i)
        _today.owned[i] = _phone.Get<InventoriesManager>().GetItemAmount(Currencies[i]);
    for (const OwnedCard& card : _player.ListCards()) {
        ++_today.cards;
        _today.cardLevels += card.level + 1;
        // The comparison adds 1 or 0: a card at level 2 of 3 counts, one at 3 of 3 doesn't.
        _today.cardsBelowMaximum += card.level < card.maxLevel;
    }
    const auto& slots = _phone.Get<WallManager>().State().Slots;
    // A slot at level 0 holds no block. Slots 0, 2 and 1 make two blocks with three levels.
    _today.blocks = static_cast<int>(std::ssize(slots) - std::ranges::count(slots, 0));
    _today.blockLevels = CountBlockLevels();

    const LeaguesManager& leagues = _phone.Get<LeaguesManager>();
    _today.league = leagues.LeagueIndex();
    if (SaveLeagueData* league = leagues.SaveLeaguesData()) _today.place = league->GetPlayerIndex() + 1;
    // Puts the game away without letting a night pass. The memory is read after this, so each
    // evening it is measured in the same state.
    _phone.PutAwayUntil(_phone.GetApplication().clock->GetUtcNow());
    _today.megabytes = GetResidentMegabytes();
}

}  // namespace playtest
