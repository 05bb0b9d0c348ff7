#pragma once
// The scanner tells the opponent where he is covered while he hides, and whether he is seen.
#include "engine/physics/physics_world.h"
#include "game/core/layers.h"
#include "game/duel/opponents/scanners/bot_scan_pose.h"
#include "game/duel/opponents/scanners/side_scanner.h"
#include "game/duel/opponents/scanners/visible_level.h"

namespace game::Legacy {

class BotSafeZoneScanner : public SideScanner {
    REFLECTED(BotSafeZoneScanner, SideScanner)
    static void Describe(Fields<BotSafeZoneScanner>& fields);

public:
    BotSafeZoneScanner() : SideScanner(GamePhase::PlayerShooting, GamePhase::PlayerHiding, SideMap::Rest::Kept) {}

    void SetMapBounds(vec2 widthBounds, vec2 heightBounds, float newScanRayZ, float resolution) override;

    vec2 GetMapSize() const { return GetMap().GetWidthBounds(); }  // the least and the greatest x

    int BotVisibleCount() const { return _botVisibleCount; }  // the cells in which he can be hit
    VisibleLevel Visible() const { return ToVisibleLevel(_botVisibleCount); }
    static VisibleLevel ToVisibleLevel(int botVisibleCount);

    // These find places where one of his poses is wholly covered. See bot_scan_pose.h.
    bool ScanFitsAt(vec2 point, const BotScanPose& pose) const { return Legacy::ScanFitsAt(GetMap(), point, pose); }
    std::vector<BotPosePlace> FindNearbySafePositions(vec2 currentPosition, float searchRadiusX) const;
    std::vector<BotPosePlace> FindAnySafePositions() const;

    // Returns the covered stretches, the nearest first.
    std::vector<Segment> GetSafeSegments(float threshold, float minWidth, float position) const;
    // Returns the covered stretch around x without half a metre at each end, or (0, 0) when x lies in none.
    Segment GetCurrentSegment(float x) const;
    // Returns how well he is covered at the worst place of a way, from 0 to 1.
    float GetMinValueOnSegment(Segment segment) const;
    // Returns the index of the stretch that is best to run to. There must be one.
    static int GetBestDirection(const std::vector<Segment>& segments, float botX);
    // Rates a stretch by how much cover lies in its direction. A far one rates lower.
    static float CalculateDirectionValue(const std::vector<Segment>& segments, Segment target, float botX);
    static float GetDistanceToSegment(float x, Segment segment) { return Legacy::GetDistanceToSegment(x, segment); }

private:
    void Scan(SideMap& map) override;
    void OnScanExpired() override;
    static BotScanAsset* LoadAssetFromJson();  // or none, when the resource is missing
    void AdaptBotScans();

    uint32_t _obstacleMask = LayerBit(CoverLayer);
    uint32_t _botVisibleMask = LayerBit(CoverLayer) | LayerBit(BodyLayer);  // what ends a line of sight
    uint32_t _botLayer = LayerBit(BodyLayer);
    float _headMargin = 0.1f;                 // metres that the cover must rise above his head
    float _headZone = 0.35f;                  // What ends so few metres below his highest point counts as head too.
    Ref<BotScanAsset> _originalBotScanAsset;  // his poses; without them he fits nowhere
    std::vector<BotScanPose> _adaptedScans;   // the same in the resolution of the map
    int _botVisibleCount = 0;
};

}  // namespace game::Legacy
