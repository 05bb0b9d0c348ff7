#include "game/wall_meta/wall_economy.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/wall_meta/wall_build_state.h"
#include "game/wall_meta/wall_settings.h"

namespace game {

void LevelEconomy::Describe(Fields<LevelEconomy>& fields) { FIELDS(level, bricks, money, gemsToSkip, timer); }

REGISTER(WallEconomy)

WallEconomy& WallEconomy::Current() { return Application::Current().container->GetOrRegister<WallEconomy>(); }

void WallEconomy::SetLevels(const std::vector<LevelEconomy>& rows) {
    const auto makeTable = [&](int LevelEconomy::* value) {
        std::vector<int> table{0};
        for (const LevelEconomy& row : rows) table.push_back(std::max(row.*value, 0));
        return table;
    };
    WallEconomy& economy = Current();
    economy._bricks = makeTable(&LevelEconomy::bricks);
    economy._soft = makeTable(&LevelEconomy::money);
    economy._hard = makeTable(&LevelEconomy::gemsToSkip);
    economy._seconds = makeTable(&LevelEconomy::timer);
}

void WallEconomy::ApplyRemote(const WallSettings& settings) {
    WallEconomy& economy = Current();
    TakeIfWithin(economy.UnlockLeagueWindow, settings.unlockLeagueWindow, 0);
    TakeIfWithin(economy.UnlockLeagueOuterBottom, settings.unlockLeagueOuterBottom, 0);
    TakeIfWithin(economy.UnlockLeagueOuterTop, settings.unlockLeagueOuterTop, 0);
    TakeIfWithin(economy.AdjacencyNeedState, settings.adjacencyNeedState, 0, WallBuildState::MaxState());
}

int WallEconomy::Bricks(int level) { return ToInteger(std::ceil(Current().CostMultiplier * BaseBricks(level))); }
int WallEconomy::Soft(int level) { return ToInteger(std::ceil(Current().CostMultiplier * BaseSoft(level))); }
int WallEconomy::Seconds(int level) {
    return std::max(1, RoundToInteger(Current().TimerMultiplier * BaseSeconds(level)));
}

static int GetDistance(const WallLayout& layout, int column) {
    return layout.HasSlot(column, 0) ? std::max(layout.Distance[column], 0) : 0;
}

int WallEconomy::StarterDistance(int column) { return GetDistance(WallLayout::Default(), column); }

float WallEconomy::SlotFactor(int column, int row) {
    const WallEconomy& economy = Current();
    const size_t distance = std::min<size_t>(StarterDistance(column), economy.CostDist.size() - 1);
    return (row >= 1 ? economy.CostRowTop : 1) * economy.CostDist[distance];
}

int WallEconomy::RoundTo(float value) {
    const int step = std::max(1, Current().CostRound);
    return std::max(step, ToInteger(step * double{std::floor(value / step + 0.5f)}));
}

int WallEconomy::GemsToSkip(int level, double secondsLeft, double totalSeconds) {
    const int most = MaxGemsToSkip(level);
    if (secondsLeft <= 0 || most <= 0) return 0;
    const double share = totalSeconds > 0 ? std::min(1.0, secondsLeft / totalSeconds) : 1;
    return std::clamp(ToInteger(std::ceil(static_cast<float>(share * most))), 1, most);
}

int WallEconomy::UnlockLeague(const WallLayout& layout, int column, int row) {
    if (GetDistance(layout, column) == 0) return 0;
    const WallEconomy& economy = Current();
    if (layout.Columns[column].Kind == WallColumnKind::Window) return economy.UnlockLeagueWindow;
    return row == 0 ? economy.UnlockLeagueOuterBottom : economy.UnlockLeagueOuterTop;
}

}  // namespace game
