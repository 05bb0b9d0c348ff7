/*
 * Reads the silhouettes of the hiding poses, converts them to the resolution of the map, and finds
 * where the cover hides every set pixel of one. The poses have to be adapted before a search,
 * because one pixel is compared with one cell. ScanFitsAt tests a single place pixel by pixel and
 * serves the search nearby, while the search of the whole map tests up to 64 columns at a time
 * with bit operations. The places found point to the caller's poses, so those have to outlive
 * them.
 */
#include "game/duel/opponents/scanners/bot_scan_pose.h"

#include <cmath>
#include <stdexcept>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/core/utilities/collections.h"

namespace game::Legacy {

namespace {

int ToPixels(float metres, float resolution) { return static_cast<int>(std::nearbyint(metres * resolution)); }

// The pixels of the source that a target pixel lies on, from and to.
std::pair<int, int> GetSource(int target, int targetCount, int sourceCount) {
    // Rounds the start down and the end up, so that source pixels which are only partly touched
    // count too. From 10 pixels to 4, target 1 spans 2.5 to 5 and gets {2, 5}, the end excluded.
    // The clamp leaves at least one pixel when the target is finer than the source.
    const int from = std::min(target * sourceCount / targetCount, sourceCount - 1);
    const int to = ((target + 1) * sourceCount + targetCount - 1) / targetCount;
    return {from, std::clamp(to, from + 1, sourceCount)};
}

// Where the pose's lower left corner is.
glm::ivec2 GetCorner(const SideMap& map, vec2 point, const BotScanPose& pose) {
    // WorldToMatrixPosition clamps to the map, so the corner is never negative. A pose that hangs
    // over the left or lower edge is tested from cell 0.
    return map.WorldToMatrixPosition(point - vec2(pose.worldWidth, pose.worldHeight) * 0.5f);
}

// Keeps those bits of `fits` that are also set `distance` places further on in `cover`.
void AndShifted(std::span<uint64_t> fits, std::span<const uint64_t> cover, int distance) {
    const size_t words = distance / 64;
    const int bits = distance % 64;
    const auto at = [&](size_t i) { return i < cover.size() ? cover[i] : 0; };
    for (size_t i = 0; i < fits.size(); ++i) {
        // For a distance of 70, words is 1 and bits is 6, so bit 0 of word 0 is compared with bit
        // 6 of word 1. The upper bits come from the word after that. Words past the end read as 0,
        // which means no cover.
        uint64_t shifted = at(i + words) >> bits;
        // A shift by 64 is undefined for a 64-bit value, so a distance of whole words skips this.
        if (bits > 0) shifted |= at(i + words + 1) << (64 - bits);
        fits[i] &= shifted;
    }
}

// Sets a bit for each cell where the pose's lower left corner may lie. Each row starts with all
// the columns that leave room for the pose's width, and each set pixel then strikes out those
// without cover at its offset. Rows too near the top are left clear, and a pose larger than the
// map fits nowhere.
GridBits FindFits(const SideMap& map, const BotScanPose& pose) {
    GridBits fits(map.GetWidth(), map.GetHeight());
    for (int row = 0; row <= map.GetHeight() - pose.pixelHeight; ++row) {
        const std::span<uint64_t> bits = fits.GetRow(row);
        for (int column = 0; column <= map.GetWidth() - pose.pixelWidth; ++column)
            bits[column / 64] |= uint64_t{1} << column % 64;
        for (int y = 0; y < pose.pixelHeight; ++y)
            for (int x = 0; x < pose.pixelWidth; ++x)
                if (pose.IsSet(x, y)) AndShifted(bits, map.GetCover().GetRow(row + y), x);
    }
    return fits;
}

}  // namespace

Json PosePixels::ToJson() const {
    Json::List list;
    for (const uint8_t pixel : _isSet) list.emplace_back(pixel != 0);
    return list;
}

void PosePixels::FromJson(const Json& json) {
    _isSet.clear();
    for (const Json& pixel : json.GetList()) _isSet.push_back(pixel.GetBool());
}

void PoseDirection::Describe(Fields<PoseDirection>& fields) { fields("x", &PoseDirection::x)("y", &PoseDirection::y); }

void BotScanPose::Describe(Fields<BotScanPose>& fields) {
    fields("moveDirection", &BotScanPose::moveDirection)("worldWidth", &BotScanPose::worldWidth);
    fields("worldHeight", &BotScanPose::worldHeight)("pixelWidth", &BotScanPose::pixelWidth);
    fields("pixelHeight", &BotScanPose::pixelHeight)("pixels", &BotScanPose::pixels);
    fields("resolution", &BotScanPose::resolution);
}

void BotScanPose::AfterRead() {
    // IsSet indexes the pixels without a check of its own, so the count has to match here. The
    // sizes are tested first, because a negative one would turn into a huge number in the cast.
    if (pixelWidth < 1 || pixelHeight < 1 || pixels.size() != static_cast<size_t>(pixelWidth) * pixelHeight)
        throw std::runtime_error("a pose of " + std::to_string(pixelWidth) + " x " + std::to_string(pixelHeight) +
                                 " pixels has " + std::to_string(pixels.size()));
}

BotScanPose BotScanPose::Adapt(float newResolution, float headMargin, float headZone) const {
    BotScanPose adapted = *this;
    adapted.resolution = newResolution;
    // At least one pixel each way, so that GetSource never divides by 0 and the search for the
    // highest column has an element to find.
    const int width = adapted.pixelWidth = std::max(1, ToPixels(worldWidth, newResolution));
    const int height = adapted.pixelHeight = std::max(1, ToPixels(worldHeight, newResolution));
    adapted.pixels = PosePixels(width * height);

    const auto isCovered = [&](int column, int row) {
        const auto [left, right] = GetSource(column, width, pixelWidth);
        const auto [bottom, top] = GetSource(row, height, pixelHeight);
        for (int y = bottom; y < top; ++y)
            for (int x = left; x < right; ++x)
                if (IsSet(x, y)) return true;
        return false;
    };
    // The highest set row of each column, or -1 for an empty one. Rows are visited upwards, so the
    // last write wins.
    std::vector<int> tops(width, -1);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
            if (isCovered(column, row)) {
                adapted.pixels.Set(row * width + column);
                tops[column] = row;
            }

    const int margin = static_cast<int>(std::ceil(headMargin * newResolution));
    const int highest = *std::ranges::max_element(tops);
    // At 8 pixels per metre, a margin of 0.1 gives 1 row and a zone of 0.35 gives 3. If the
    // highest column ends in row 14, those that end in row 11 or above are raised by one. The
    // lower limit of 0 keeps out empty columns, whose top is -1, and the grid keeps its height, so
    // the margin ends at its top row.
    const int headFrom = std::max(0, highest - static_cast<int>(std::ceil(headZone * newResolution)));
    for (int column = 0; column < width; ++column)
        if (tops[column] >= headFrom)
            for (int row = tops[column] + 1; row <= std::min(tops[column] + margin, height - 1); ++row)
                adapted.pixels.Set(row * width + column);
    return adapted;
}

void BotScanDataFile::Describe(Fields<BotScanDataFile>& fields) { fields("poses", &BotScanDataFile::poses); }

REGISTER(BotScanAsset)
std::unique_ptr<BotScanAsset> BotScanAsset::FromFile(const std::string& path) {
    auto asset = std::make_unique<BotScanAsset>();
    asset->poses = engine::FromJson<BotScanDataFile>(ReadFile(path)).poses;
    return asset;
}

bool ScanFitsAt(const SideMap& map, vec2 point, const BotScanPose& pose) {
    const glm::ivec2 corner = GetCorner(map, point, pose);
    // Only the right and upper edges need a test, since the corner is already clamped at the other
    // two.
    if (corner.x + pose.pixelWidth > map.GetWidth() || corner.y + pose.pixelHeight > map.GetHeight()) return false;
    for (int row = 0; row < pose.pixelHeight; ++row)
        for (int column = 0; column < pose.pixelWidth; ++column)
            if (pose.IsSet(column, row) && !map.GetCover().Get(corner.x + column, corner.y + row)) return false;
    return true;
}

std::vector<BotPosePlace> FindNearbySafePositions(const SideMap& map, const std::vector<BotScanPose>& poses, vec2 point,
                                                  float searchRadiusX) {
    std::vector<BotPosePlace> places;
    const float from = std::max(map.GetWidthBounds().x, point.x - searchRadiusX);
    const float to = std::min(map.GetWidthBounds().y, point.x + searchRadiusX);
    for (int step = 0;; ++step) {
        // Computed anew from the step number, so that rounding errors don't add up along the way.
        // One step is one cell at the map's resolution.
        const float x = from + static_cast<float>(step) / map.GetResolution();
        if (x > to) break;
        for (const BotScanPose& pose : poses)
            if (ScanFitsAt(map, {x, point.y}, pose)) places.push_back({&pose, {x, point.y}});
    }
    return SortedBy(places, [&](const BotPosePlace& place) { return std::abs(place.point.x - point.x); });
}

std::vector<BotPosePlace> FindAnySafePositions(const SideMap& map, const std::vector<BotScanPose>& poses) {
    struct Fit {
        GridBits corners;                // where the lower left corner of the pose may be
        std::vector<int> columns, rows;  // of that corner, by the column and row of the pose's centre
    };
    // The corner's column depends only on the centre's column, and its row only on the centre's
    // row. Two short lists for each pose therefore replace a conversion for each cell, and the
    // loops below only look up bits.
    std::vector<Fit> fits;
    for (const BotScanPose& pose : poses) {
        Fit& fit = fits.emplace_back(Fit{FindFits(map, pose), {}, {}});
        for (int column = 0; column < map.GetWidth(); ++column)
            fit.columns.push_back(GetCorner(map, map.MatrixToWorldPosition(column, 0), pose).x);
        for (int row = 0; row < map.GetHeight(); ++row)
            fit.rows.push_back(GetCorner(map, map.MatrixToWorldPosition(0, row), pose).y);
    }

    std::vector<BotPosePlace> places;
    for (int row = 0; row < map.GetHeight(); ++row)
        for (int column = 0; column < map.GetWidth(); ++column)
            for (size_t i = 0; i < poses.size(); ++i)
                if (fits[i].corners.Get(fits[i].columns[column], fits[i].rows[row]))
                    places.push_back({&poses[i], map.MatrixToWorldPosition(column, row)});
    return places;
}

std::optional<BotPosePlace> SelectPoseByDirection(float x, const std::vector<BotPosePlace>& candidates) {
    if (candidates.empty()) return {};
    std::vector<BotPosePlace> fitting;
    // A place at or to the right of x goes with a moveDirection.x of 0 or less, and one to the
    // left with a positive one. From x = 2, a place at 5 is preferred with -1 and passed over with
    // 1. If no candidate matches, the pick is made among all of them.
    for (const BotPosePlace& place : candidates)
        if ((place.point.x - x >= 0) == (place.pose->moveDirection.x <= 0)) fitting.push_back(place);
    return Random::Current().Pick(fitting.empty() ? candidates : fitting);
}

}  // namespace game::Legacy
