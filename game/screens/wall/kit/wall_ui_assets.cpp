/*
 * Hands out the wall's shared asset and paints two sprites in code. Instance reads the asset on
 * demand, while PrewarmAsync prepares it over time, and both keep the result in one cache object
 * held by the application's container. The cache's loading flag prevents a second prewarm and also
 * lets a reset call off the one under way. The painted sprites are made pixel by pixel and kept in
 * the asset.
 */
#include "game/screens/wall/kit/wall_ui_assets.h"

#include <algorithm>
#include <cmath>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"

namespace game {

// What a run remembers of the asset.
class WallUiAssetsCache : public Object {
    REFLECTED(WallUiAssetsCache, Object)

public:
    static WallUiAssetsCache& Current() { return Application::Current().container->GetOrRegister<WallUiAssetsCache>(); }

    // After a FormatError the instance stays empty, so the next call of Instance tries again.
    void Read() {
        try {
            instance = &Content::Borrow<WallUiAssets>(WallUiAssets::AddressableKey);
        } catch (const FormatError&) {
            // The content has logged its mistakes, and the caller gets none.
        }
    }
    Task<> Prewarm() {
        isLoading = true;
        co_await Content::Prepare(std::string(WallUiAssets::AddressableKey));
        // ResetStatics clears the flag during the wait, and the read is then skipped. If Instance
        // has read the asset in the meantime, there is nothing left to do either.
        if (std::exchange(isLoading, false) && !instance) Read();
    }

    Ref<WallUiAssets> instance;
    bool isLoading = false;
};

REGISTER(WallUiAssetsCache)
REGISTER(WallUiAssets)
void WallUiAssets::Describe(Fields<WallUiAssets>& fields) {
    FIELDS(Font, FontOutline, FontOutlineThin, Background, Panel, Header, InfoPill, GreenButton);
    FIELDS(SoftIcon, TimerIcon, Attention, LockIcon, Slot, Popup, Brick, Reward);
    FIELDS(Atlas, PopupSprites);
}

WallUiAssets* WallUiAssets::Instance() {
    WallUiAssetsCache& cache = WallUiAssetsCache::Current();
    if (!cache.instance) cache.Read();
    return cache.instance.Get();
}

void WallUiAssets::PrewarmAsync() {
    WallUiAssetsCache& cache = WallUiAssetsCache::Current();
    if (!cache.instance && !cache.isLoading) cache.Prewarm().Forget();
}

void WallUiAssets::Reload() {
    // The cache lets go first, so that it doesn't point to an asset already given back.
    ResetStatics();
    Content::GiveBack(AddressableKey);
}

void WallUiAssets::ResetStatics() {
    WallUiAssetsCache& cache = WallUiAssetsCache::Current();
    cache.instance = nullptr;
    cache.isLoading = false;
}

Sprite* WallUiAssets::PopupArt(std::string_view name) const {
    const Ref<Sprite>* sprite = PopupSprites.Find(name);
    // An entry whose sprite is empty gives none as well, just like a missing name.
    return sprite ? sprite->Get() : nullptr;
}

// ---- generated sprites

namespace {

// `paint` gives the colour of each pixel. Row 0 is the bottom one.
std::unique_ptr<Sprite> PaintSprite(glm::ivec2 size, glm::vec4 border, ColorBytes (*paint)(int column, int row)) {
    auto texture = std::make_shared<Texture>(size.x, size.y);
    for (int row = 0; row < size.y; ++row)
        for (int column = 0; column < size.x; ++column) texture->SetPixel(column, row, paint(column, row));
    return std::make_unique<Sprite>(texture, Rect{glm::vec2(0), size}, Sprite::Shape{.size = size, .border = border});
}

// A rounded button of 136 x 78 with a dark outline and three bands of purple.
ColorBytes PaintVideoButton(int column, int row) {
    constexpr int Radius = 12, Outline = 3;
    // Measures how far the pixel lies outside the core, which spans columns 12 to 123 and rows 12
    // to 65. The corner (0, 0) is 12 off both ways, about 17 in all, and stays clear. At (2, 40)
    // the distance is 10, which is outline, and at (3, 40) it is 9, which is fill.
    const int dx = std::max({0, Radius - column, column - 123}), dy = std::max({0, Radius - row, row - 65});
    const float fromCore = std::hypot(float(dx), float(dy));
    if (fromCore > Radius) return {0, 0, 0, 0};
    if (fromCore > Radius - Outline) return {18, 9, 34};
    // Rows count from the bottom, so the darkest band is the lowest and the lightest is on top.
    if (row < 17) return {157, 0, 214};
    return row < 50 ? ColorBytes(195, 23, 239) : ColorBytes(224, 93, 255);
}

// A pale square with a white bracket in each corner.
constexpr int TileSize = 128, BracketLength = 36, BracketThickness = 6;
ColorBytes PaintPlacementTile(int column, int row) {
    // Folds the four corners onto one, so column 127 is treated like column 0. The pixel (10, 3)
    // is in a bracket, (40, 3) is beyond its length, and (10, 10) is inside its angle.
    const int x = std::min(column, TileSize - 1 - column), y = std::min(row, TileSize - 1 - row);
    const bool isBracket = std::max(x, y) < BracketLength && std::min(x, y) < BracketThickness;
    return isBracket ? ColorBytes() : ColorBytes(150, 190, 210, 55);
}

}  // namespace

Sprite& WallUiAssets::PurpleRvButton() {
    // Every border is wider than the corner radius of 12, so the round corners keep their shape
    // when the button is stretched.
    if (!_purpleRv) _purpleRv = PaintSprite({136, 78}, {14, 18, 14, 14}, PaintVideoButton);
    return *_purpleRv;
}

// The border equals the length of the brackets, which therefore keep their size on a tile of any
// size.
Sprite& WallUiAssets::PlacementTile() {
    if (!_placementTile)
        _placementTile = PaintSprite(glm::ivec2(TileSize), glm::vec4(BracketLength), PaintPlacementTile);
    return *_placementTile;
}

}  // namespace game
