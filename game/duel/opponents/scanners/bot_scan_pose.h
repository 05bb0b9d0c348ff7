#pragma once
// The silhouettes of a hiding fighter, and the search for places on his side where one is wholly behind cover.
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

// The pixels go row by row from the ground up, and in each row by growing x. Files hold them as a list of true and false.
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

// The direction that makes a fighter take a pose, as for Unit::SetMoveDirection.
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
    // Returns the pose in another resolution. The columns that end within `headZone` metres of the highest one are
    // `headMargin` metres higher in it, so that the cover has to rise above the head.
    BotScanPose Adapt(float newResolution, float headMargin, float headZone) const;

    static void Describe(Fields<BotScanPose>& fields);
    void AfterRead();  // throws when the number of pixels doesn't fit the width and height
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

// A pose and the point where its centre is.
struct BotPosePlace {
    const BotScanPose* pose = nullptr;
    vec2 point{0};
};

// Returns whether nothing of the pose can be seen when its centre is at this point.
bool ScanFitsAt(const SideMap& map, vec2 point, const BotScanPose& pose);

// Returns the places at the height of a point and up to `searchRadiusX` metres beside it, the nearest first.
std::vector<BotPosePlace> FindNearbySafePositions(const SideMap& map, const std::vector<BotScanPose>& poses, vec2 point,
                                                  float searchRadiusX);
// Returns all places, from the ground up and by growing x.
std::vector<BotPosePlace> FindAnySafePositions(const SideMap& map, const std::vector<BotScanPose>& poses);

// Picks a place at random, and prefers those that a fighter at x already faces in their pose. Returns none without
// candidates.
std::optional<BotPosePlace> SelectPoseByDirection(float x, const std::vector<BotPosePlace>& candidates);

}  // namespace game::Legacy
