#pragma once
// Looks at one side of the range every 0.1 s while the other side shoots. Between the turns it remembers the last look.
#include "engine/scene/component.h"
#include "game/duel/game_phase.h"
#include "game/opponents/side_map.h"

namespace game::Legacy {

class GameManager;

class SideScanner : public Component {
    REFLECTED(SideScanner, Component)
public:
    // Metres, and cells per metre; `newScanRayZ` is where the rays begin. Forgets what was seen.
    virtual void SetMapBounds(vec2 widthBounds, vec2 heightBounds, float newScanRayZ, float resolution);
    const SideMap& GetMap() const { return _map; }

protected:
    static constexpr float RayLength = 10;

    // Scans during this phase, and until the `last` one begins.
    SideScanner(GamePhase first, GamePhase last) : _first(first), _last(last) {}
    virtual void Scan(SideMap& map) = 0;
    void OnEnable() override;
    void OnDisable() override { _isScanning = false; }

private:
    void Construct(GameManager& gameManager) { _gameManager = &gameManager; }
    void OnPhaseChanged(GamePhase phase);
    Task<> ScanAgainAndAgain();

    const GamePhase _first, _last;
    GameManager* _gameManager = nullptr;
    SideMap _map;
    bool _isScanning = false;
};

}  // namespace game::Legacy
