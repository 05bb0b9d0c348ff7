/*
 * Runs back-to-back cup tournaments between the player and simulated bots, and keeps their state
 * in GameData. Initialize loads the dates, the cups and the bots, then calls TrySettle, which
 * closes the tournaments that have ended, pays for the player's rank and brings the bots up to the
 * present. Bots gain cups for the hours since _lastSeen, so that date has to move along with their
 * cups. GetBoard and GetPlayerRank simulate nothing; they show the state after the last settling.
 */
#include "game/samples/tournament/tournament_core.h"

#include <algorithm>
#include <map>

#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/net/http.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/services/addresses.h"
#include "game/services/game_data.h"

namespace game::Legacy {

namespace {

constexpr double TimeRequestSeconds = 5;
constexpr int IconCount = 20;
// A new player joins a tournament of which such a part has passed.
constexpr float EarliestEntry = 0.25f, LatestEntry = 0.85f;

// clang-format off
constexpr const char* BotNicknames[] = {
    "Zyph0r", "KirinEcho", "tau9x", "FeralQuant", "hex:0xDEAD", "SaharaSkate", "BrickWren", "n0vaMoth", "Élan_Vif",
    "Κεραυνός", "さくらもち", "小石头", "DustyQuill", "mossy.byte", "Søvnløs", "ArcLantern", "pixel_yak", "Ñandú77",
    "GlassOtter", "Αστραπή", "カミナリ", "夜猫子", "RustKettle", "vex~vex", "MüdeKatze", "TinHeron", "0ddSock",
    "CobaltFig", "Żubrzyk", "quietFuse", "Λύκος9", "ねこぱんち", "风筝", "SlateFinch", "ember//ash", "JoãoZinho",
    "WobbleAxe", "k1ln", "PolarMango", "Çakıl", "driftw00d", "Ωμέγα", "タヌキ丸", "竹影", "NettleKing", "s1dewinder",
    "Fjällräv", "OpalBadger", "[mute]", "HollowPeak", "lumen_ix", "Crêpe&Co", "Θάλασσα", "ゆきだるま", "流星雨",
    "BasaltBee", "zigzag88", "Årvaken", "TundraTea", "x_marrow_x", "CinderPup", "Piñata!", "GaleForge", "Φοίνικας",
    "ホタル", "老虎钳", "MintRaptor", "null&void", "Šotek", "VelvetSlug", "r00kery", "AmberGecko", "Öljy", "PlumOrbit",
    "Δελφίνι", "こむぎ", "山茶", "IronSprout", "w4ffle", "Léopardeau", "SnowCactus", "#bramble", "QuartzMole",
    "Tűzkő", "foggy_dice", "Ζέφυρος", "ワサビ", "白鹭", "CopperNewt", "m1rage", "Ræven", "LunarTurnip", "<sprocket>",
    "SableKoi", "Açaí_Bowl", "thistle42", "Ήλιος", "そらまめ", "青柠", "LastPebble"};
// clang-format on
static_assert(std::size(BotNicknames) == TournamentCore::BOT_COUNT + 1);

// Yields nothing when the stored text is no date, and the callers then choose their own fallback.
// The conversion matters because these dates are compared with a UTC time.
std::optional<DateTime> LoadDate(const StringKey& key) {
    const std::optional<DateTime> date = DateTime::Parse(GameData::Load(key));
    return date ? std::optional(date->ToUtc()) : std::nullopt;
}

// The sum is formed as a double and can't fall below zero: 10 cups with a gain of -25 become 0.
int32_t AddCups(int32_t cups, double gain) { return std::max(0, ToInteger(cups + gain)); }

}  // namespace

void RewardTier::Describe(Fields<RewardTier>& fields) { FIELDS(maxRankInclusive, coins); }

REGISTER(TournamentCore)
void TournamentCore::Describe(Fields<TournamentCore>& fields) {
    FIELDS(durationDays, botMinCupsPerHour, botMaxCupsPerHour, maxRolloversPerLogin, rewardTiers);
}

// ---- the start

Task<> TournamentCore::Initialize() {
    const DateTime now = co_await GetNetworkUtc();
    LoadDates(now);
    playerCups = GameData::Load(GameDataKeys::K_PCUPS);
    LoadBots();

    // TrySettle needs these two, but they go unused here; by then the coins are already in the
    // inventory.
    int32_t totalCoins = 0, lastRank = 0;
    TrySettle(now, totalCoins, lastRank);
    _lastSeen = now;
    SaveLastSeen();
    SaveBotCups();
    SaveDates();
}

Task<DateTime> TournamentCore::GetNetworkUtc() {
    // This is the fallback for a missing address, a failed request or an answer without a date. It
    // is read before the wait, so after a timeout it lags by about that time.
    const DateTime deviceTime = Clock::Current().GetUtcNow();
    const std::string address = Addresses::Get().timeServer;
    if (address.empty()) co_return deviceTime;
    const HttpAnswer answer =
        co_await Http::Send({.address = address, .method = "HEAD", .timeout = TimeRequestSeconds});
    co_return answer.IsOk() ? answer.GetDate().value_or(deviceTime) : deviceTime;
}

void TournamentCore::LoadDates(DateTime now) {
    // A stored start marks a tournament under way. A missing last visit counts as now, so the bots
    // gain nothing for an unknown span.
    if (const std::optional<DateTime> start = LoadDate(GameDataKeys::K_START)) {
        _start = *start;
        _end = LoadDate(GameDataKeys::K_END).value_or(_start + GetDuration());
        _lastSeen = LoadDate(GameDataKeys::K_LAST).value_or(now);
        return;
    }
    // With a duration of 10 days and a drawn part of 0.5, the start lies 5 days back. The last
    // visit is set to the same moment, so TrySettle gives the bots 120 hours of cups and the
    // player meets a board in progress.
    _lastSeen = _start = now - TimeSpan::FromDays(durationDays * Random::Current().Range(EarliestEntry, LatestEntry));
    _end = _start + GetDuration();
    SaveDates();
    SaveLastSeen();
}

void TournamentCore::LoadBots() {
    std::vector<int> icons = GameData::Load(GameDataKeys::K_BICONS), cups = GameData::Load(GameDataKeys::K_BCUPS);
    // Icons are drawn only when none are stored, and saved below, so a bot keeps its picture
    // between sessions.
    if (icons.empty())
        while (icons.size() < BOT_COUNT) icons.push_back(Random::Current().Range(0, IconCount));
    // Both lists are brought to BOT_COUNT, with zeros for what is missing, so the loop can index
    // them whatever was stored.
    icons.resize(BOT_COUNT);
    cups.resize(BOT_COUNT);
    for (size_t i = 0; i < BOT_COUNT; ++i) _bots[i] = {BotNicknames[i], icons[i], std::max(0, cups[i])};
    GameData::Save(GameDataKeys::K_BICONS, icons);
    SaveBotCups();
}

// ---- the board

std::vector<LeaderboardEntry> TournamentCore::GetBoard() const {
    // Entries with equal cups keep the order in which they are added.
    std::multimap<int32_t, LeaderboardEntry, std::greater<>> byCups{
        {playerCups, {GameData::Load(GameDataKeys::Nickname), GameData::Load(GameDataKeys::Avatar), playerCups, true}}};
    for (const BotState& bot : _bots) byCups.emplace(bot.cups, LeaderboardEntry{bot.name, bot.iconIndex, bot.cups});

    std::vector<LeaderboardEntry> board;
    for (auto& [cups, entry] : byCups) board.push_back(std::move(entry));
    return board;
}

// Only bots with strictly more cups count: 50 cups against 70, 50 and 30 give rank 2. GetBoard
// agrees, because the player is inserted before the bots and so leads a tie.
int32_t TournamentCore::GetPlayerRank() const {
    const auto isAhead = [this](const BotState& bot) { return bot.cups > playerCups; };
    return static_cast<int32_t>(std::ranges::count_if(_bots, isAhead)) + 1;
}

// Without an argument this uses the device's clock, not the network time. The result is negative
// once the end has passed and until the tournament is settled.
TimeSpan TournamentCore::GetTimeLeftUtc(std::optional<DateTime> now) const {
    return _end - now.value_or(Clock::Current().GetUtcNow());
}

// A loss is passed as a negative number.
void TournamentCore::IncrementPlayerCups(int32_t cups) {
    playerCups = AddCups(playerCups, cups);
    GameData::Save(GameDataKeys::K_PCUPS, playerCups);
}

// ---- settling

Task<> TournamentCore::TrySettleFromNetwork(SettleCallback callback) {
    const DateTime now = co_await GetNetworkUtc();
    int32_t totalCoins = 0, lastRank = 0;
    const bool isSettled = TrySettle(now, totalCoins, lastRank);
    // When nothing was settled, the callback gets false, 0 coins and a rank of -1.
    if (callback) callback(isSettled, totalCoins, lastRank);
}

bool TournamentCore::TrySettle(DateTime now, int32_t& totalCoins, int32_t& lastRank) {
    totalCoins = 0;
    lastRank = -1;
    int32_t settled = 0;
    // Each pass closes one tournament. If one of 7 days ended 10 days ago, the next ended 3 days
    // ago and is closed too; the third has 4 days left and stops the loop, unless the limit stops
    // it sooner. The rank reported is that of the last one closed.
    for (; now >= _end && settled < maxRolloversPerLogin; ++settled) {
        // The bots must reach their final cups before the rank is taken, so they are simulated up
        // to the end and not up to now.
        SimulateBotsProgress((_end - std::max(_lastSeen, _start)).GetTotalHours());
        lastRank = GetPlayerRank();
        if (const int32_t coins = EvaluateReward(lastRank); coins > 0) {
            _inventoriesManager->AddItem(Constants::BaseInventoryId, Constants::SoftCurrencyId, coins, {});
            totalCoins += coins;
        }
        BeginNextTournament();
    }

    // What remains is the time in the tournament now open, counted from its start or from the last
    // visit, whichever is later.
    if (const DateTime from = std::max(_lastSeen, _start); now > from) {
        SimulateBotsProgress((now - from).GetTotalHours());
        _lastSeen = now;
        // Cups and date are saved together; with only the cups saved, the same hours would count
        // again after a restart.
        SaveBotCups();
        SaveLastSeen();
    }
    return settled > 0;
}

void TournamentCore::BeginNextTournament() {
    // The next tournament starts at the old end and not at the present, so no time is skipped.
    // This line must read _end before the next one moves it.
    _lastSeen = _start = _end;
    _end = _start + GetDuration();
    playerCups = 0;
    for (BotState& bot : _bots) bot.cups = 0;
    GameData::Save(GameDataKeys::K_PCUPS, playerCups);
    SaveBotCups();
    SaveDates();
}

// The tier with the lowest bound that still includes the rank wins, so the order of the list
// doesn't matter. With bounds of 1, 3 and 10, rank 2 gets the tier of 3, and rank 11 gets 0 coins.
int32_t TournamentCore::EvaluateReward(int32_t rank) const {
    const RewardTier* narrowest = nullptr;
    for (const RewardTier& tier : rewardTiers)
        if (rank <= tier.maxRankInclusive && (!narrowest || tier.maxRankInclusive < narrowest->maxRankInclusive))
            narrowest = &tier;
    return narrowest ? narrowest->coins : 0;
}

void TournamentCore::SimulateBotsProgress(double hours) {
    if (hours <= 0) return;
    RandomStream random(Clock::Current().GetUtcNow().GetTicks() / TimeSpan::TicksPerMillisecond);
    for (BotState& bot : _bots) {
        // Each bot draws a new rate on every call. With limits of 2 and 6 and a fraction of 0.25
        // the rate is 3, which makes 30 cups in 10 hours.
        const float rate =
            botMinCupsPerHour + (botMaxCupsPerHour - botMinCupsPerHour) * static_cast<float>(random.Fraction());
        bot.cups = AddCups(bot.cups, std::max(0.0, Round(rate * hours)));
    }
}

// ---- saving

void TournamentCore::SaveDates() const {
    GameData::Save(GameDataKeys::K_START, _start.ToText());
    GameData::Save(GameDataKeys::K_END, _end.ToText());
}

void TournamentCore::SaveLastSeen() const { GameData::Save(GameDataKeys::K_LAST, _lastSeen.ToText()); }

// Cups are stored by position only, and LoadBots pairs them with names and icons by the same
// index, so reordering the nicknames would hand a bot's cups to another name.
void TournamentCore::SaveBotCups() const {
    std::vector<int> cups;
    for (const BotState& bot : _bots) cups.push_back(bot.cups);
    GameData::Save(GameDataKeys::K_BCUPS, cups);
}

}  // namespace game::Legacy
