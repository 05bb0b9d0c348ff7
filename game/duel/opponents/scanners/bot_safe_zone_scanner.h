#pragma once
// What the opponent knows while he hides: where he is covered, and whether he is seen.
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

    vec2 GetMapSize() const { return GetMap().GetWidthBounds(); }  // x from and to

    int BotVisibleCount() const { return _botVisibleCount; }  // cells from which he can be hit
    VisibleLevel Visible() const { return ToVisibleLevel(_botVisibleCount); }
    static VisibleLevel ToVisibleLevel(int botVisibleCount);

    // Where one of his poses is wholly covered: game/duel/opponents/scanners/bot_scan_pose.h.
    bool ScanFitsAt(vec2 point, const BotScanPose& pose) const { return Legacy::ScanFitsAt(GetMap(), point, pose); }
    std::vector<BotPosePlace> FindNearbySafePositions(vec2 currentPosition, float searchRadiusX) const;
    std::vector<BotPosePlace> FindAnySafePositions() const;

    // Covered stretches, the nearest first.
    std::vector<Segment> GetSafeSegments(float threshold, float minWidth, float position) const;
    // The covered stretch that he stands in, without half a metre at its ends; (0, 0) when he stands in none.
    Segment GetCurrentSegment(float x) const;
    // How well he is covered at the worst place on the way, 0 to 1.
    float GetMinValueOnSegment(Segment segment) const;
    // The index of the stretch to run to.
    static int GetBestDirection(const std::vector<Segment>& segments, float botX);
    // How much cover lies in the direction of a stretch, less for a far one.
    static float CalculateDirectionValue(const std::vector<Segment>& segments, Segment target, float botX);
    static float GetDistanceToSegment(float x, Segment segment) { return Legacy::GetDistanceToSegment(x, segment); }

private:
    void Scan(SideMap& map) override;
    void OnScanExpired() override;
    static BotScanAsset* LoadAssetFromJson();  // none when the resource is missing
    void AdaptBotScans();

    uint32_t _obstacleMask = LayerBit(CoverLayer);
    uint32_t _botVisibleMask = LayerBit(CoverLayer) | LayerBit(BodyLayer);  // what a look stops at
    uint32_t _botLayer = LayerBit(BodyLayer);
    float _headMargin = 0.1f;                 // metres that his head needs to be covered more
    float _headZone = 0.35f;                  // what is so far below his top counts as head, too
    Ref<BotScanAsset> _originalBotScanAsset;  // his poses; without them he fits nowhere
    std::vector<BotScanPose> _adaptedScans;   // the same in the resolution of the map
    int _botVisibleCount = 0;
};

}  // namespace game::Legacy
