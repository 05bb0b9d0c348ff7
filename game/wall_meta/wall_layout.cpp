#include "game/wall_meta/wall_layout.h"

#include <algorithm>
#include <deque>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/space/math.h"
#include "game/wall_meta/wall_build_state.h"
#include "game/wall_meta/wall_economy.h"
#include "game/wall_meta/wall_tuning.h"

namespace game {

namespace {

// Earlier layouts are kept, because a wall that stands still refers to the one that it was built from.
class WallLayoutCache : public Object {
    REFLECTED(WallLayoutCache, Object)
public:
    std::deque<WallLayout> layouts;
    float starterScale = -1, otherScale = -1;  // The scales of the last layout.
};
REGISTER(WallLayoutCache)

}  // namespace

const WallLayout& WallLayout::Default() {
    auto& cache = Application::Current().container->GetOrRegister<WallLayoutCache>();
    const float starterScale = WallTuning::StarterWidthScale(), otherScale = WallTuning::OtherWidthScale();
    if (!NearlyEqual(starterScale, cache.starterScale) || !NearlyEqual(otherScale, cache.otherScale)) {
        cache.layouts.push_back(Build(starterScale, otherScale));
        cache.starterScale = starterScale;
        cache.otherScale = otherScale;
    }
    return cache.layouts.back();
}

WallLayout WallLayout::Build(float starterScale, float otherScale) {
    using enum WallColumnKind;
    constexpr float BaseWidth = 1.6f, BaseGap = 2.4f, StarterX = 2;
    constexpr float RowHeight = 1.7f, Depth = 0.3f, WindowSide = 0.85f, WindowCenterY = 1.9f;
    const float starter = starterScale * BaseWidth, other = otherScale * BaseWidth;
    const float windowX = starter / 2 + StarterX + other / 2;
    const float outerX = other + windowX, secondX = other + outerX, thirdX = (other + other) + outerX;
    std::vector<WallColumn> columns{
        {-outerX, other, Normal},     {-windowX, other, Window},
        {-StarterX, starter, Normal}, {0, BaseGap - (starter - BaseWidth), Gap},
        {StarterX, starter, Normal},  {windowX, other, Window},
        {outerX, other, Normal},      {-secondX, other, Normal},
        {secondX, other, Normal},     {-thirdX, other, Normal},
        {thirdX, other, Normal},
    };
    return {std::move(columns), RowHeight, Depth, WindowSide, WindowSide, WindowCenterY};
}

WallLayout::WallLayout(std::vector<WallColumn> columns, float rowHeight, float depth, float windowWidth,
                       float windowHeight, float windowCenterY)
    : Columns(std::move(columns)),
      RowHeight(rowHeight),
      Depth(depth),
      WindowSize(windowWidth, windowHeight),
      WindowCenterY(windowCenterY),
      Distance(Columns.size(), -1),
      Inner(Columns.size(), -1) {
    for (int column = 0; column < ColumnCount(); ++column) {
        if (Columns[column].Kind == WallColumnKind::Gap) continue;
        const float x = Columns[column].CenterX;
        Distance[column] = 0;
        for (int other = 0; other < ColumnCount(); ++other) {
            const float otherX = Columns[other].CenterX;
            const bool isFurtherIn = (otherX < 0) == (x < 0) && std::abs(otherX) < std::abs(x);
            if (!isFurtherIn || Columns[other].Kind == WallColumnKind::Gap) continue;
            ++Distance[column];
            if (Inner[column] < 0 || std::abs(otherX) > std::abs(Columns[Inner[column]].CenterX)) Inner[column] = other;
        }
    }
}

bool WallLayout::IsSlotUsable(int column, int) const {
    return HasSlot(column, 0) && Columns[column].Kind != WallColumnKind::Gap &&
           Distance[column] < WallEconomy::Current().ColumnsPerSide;
}

Rect WallLayout::SlotRect(int column, int row) const {
    const glm::vec2 corner(Columns[column].CenterX - Columns[column].Width / 2, RowHeight * row);
    return {corner, corner + glm::vec2(Columns[column].Width, RowHeight)};
}

int WallLayout::ShownDistance(const WallBuildState* state) const {
    constexpr int LeastShown = 2;
    int built = 0;
    for (int column = 0; state && column < ColumnCount(); ++column)
        if (state->Get(column, 0) > 0) built = std::max(built, Distance[column]);
    return std::clamp(built + 1, LeastShown, std::max(LeastShown, WallEconomy::Current().ColumnsPerSide - 1));
}

}  // namespace game
