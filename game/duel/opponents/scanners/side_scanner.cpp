/*
 * Runs a derived scanner's Scan in a loop between two duel phases and hands it the map that
 * callers read.
 */
#include "game/duel/opponents/scanners/side_scanner.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/duel/game_manager.h"

namespace game::Legacy {

namespace {
constexpr double ScanInterval = 0.1;
}

REGISTER(SideScanner)

void SideScanner::SetMapBounds(vec2 widthBounds, vec2 heightBounds, float newScanRayZ, float resolution) {
    _map = SideMap(widthBounds, heightBounds, newScanRayZ, resolution, _rest);
}

void SideScanner::OnEnable() {
    if (!_gameManager) return;
    WhileEnabled(_gameManager->OnPhaseChanged.Subscribe([this](GamePhase phase) { OnPhaseChanged(phase); }));
}

void SideScanner::OnPhaseChanged(GamePhase phase) {
    if (phase == _last) {
        // The loop is waiting here, so the last scan still has to expire. Without a running scan
        // there is nothing to expire.
        if (std::exchange(_isScanning, false)) OnScanExpired();
        StopSequences();
    } else if (phase == _first) {
        StartScanning();
    }
}

void SideScanner::StartScanning() {
    // A second start while a scan runs changes nothing, so two loops never share the map.
    if (!std::exchange(_isScanning, true)) StartSequence(ScanAgainAndAgain());
}

Task<> SideScanner::ScanAgainAndAgain() {
    while (true) {
        Scan(_map);
        co_await Seconds(ScanInterval);
        OnScanExpired();
    }
}

}  // namespace game::Legacy
