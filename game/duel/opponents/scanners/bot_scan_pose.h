#pragma once
// The silhouettes of a fighter who hides, and where on his side they are wholly behind cover.
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/duel/opponents/scanners/side_map.h"

namespace engine {
class Json;
template <class T>
class Fields;
}  // namespace engine

namespace game::Legacy {

// Row by row from the ground up, each from left to right. In files a list of true and false.
class PosePixels {
public:
    PosePixels() = default;
    explicit PosePixels(int count) : _isSet(count) {}

    size_t size() const { return _isSet.size(); }
    bool operator[](size_t index) const { return _isSet[index]; }
    void Set(size_t index) { _isSet[index] = 1; }

    Json ToJson() const;
    void FromJson(const Json& json);

private:
    std::vector<uint8_t> _isSet;
};

// What a fighter is told so that he takes a pose: see Unit::SetMoveDirection.
struct PoseDirection {
    float x = 0, y = 0;

    static void Describe(Fields<PoseDirection>& fields);
};

struct BotScanPose {
    PoseDirection moveDirection{};
    float worldWidth = 0;  // metres
    float worldHeight = 0;
    int32_t pixelWidth = 0;
    int32_t pixelHeight = 0;
    PosePixels pixels;
    float resolution = 1;  // pixels per metre

    bool IsSet(int column, int row) const { return pixels[row * pixelWidth + column]; }
    // The same with other pixels, and `headMargin` metres of air above all columns that end less than `headZone` below
    // the highest one.
    BotScanPose Adapt(float newResolution, float headMargin, float headZone) const;

    static void Describe(Fields<BotScanPose>& fields);
    void AfterRead();  // fails when there aren't as many pixels as it says
};

// The JSON of content/opponents/BotScanBackup.txt, which tools/scan_poses.cpp writes.
struct BotScanDataFile {
    std::vector<BotScanPose> poses;

    static void Describe(Fields<BotScanDataFile>& fields);
};

class BotScanAsset : public Asset {
    REFLECTED(BotScanAsset, Asset)
public:
    static std::unique_ptr<BotScanAsset> FromFile(const std::string& path);

    std::vector<BotScanPose> poses;
};

// A pose and where its centre is.
struct BotPosePlace {
    const BotScanPose* pose = nullptr;
    vec2 point{0};
};

// Whether nothing of the pose can be seen when its centre is at this point.
bool ScanFitsAt(const SideMap& map, vec2 point, const BotScanPose& pose);

// Up to `searchRadiusX` to both sides of a point and on its height, the nearest first.
std::vector<BotPosePlace> FindNearbySafePositions(const SideMap& map, const std::vector<BotScanPose>& poses, vec2 point,
                                                  float searchRadiusX);
// Everywhere, from the ground up and from left to right.
std::vector<BotPosePlace> FindAnySafePositions(const SideMap& map, const std::vector<BotScanPose>& poses);

// Picks a place at random, and prefers those toward which a fighter at x already looks in their pose. None without candidates.
std::optional<BotPosePlace> SelectPoseByDirection(float x, const std::vector<BotPosePlace>& candidates);

}  // namespace game::Legacy
