#pragma once
// A scanner looks at one fighter's side of the range every 0.1 s while the other one shoots. Between the turns it keeps
// what it saw last.
#include "engine/scene/component.h"
#include "game/duel/game_phase.h"
#include "game/duel/opponents/scanners/side_map.h"

namespace game::Legacy {

class GameManager;

class SideScanner : public Component {
    REFLECTED(SideScanner, Component)
public:
    // Sets the part of the side that is scanned, and forgets what was seen. The bounds are in metres, the resolution is in
    // cells per metre, and the rays begin at `newScanRayZ`.
    virtual void SetMapBounds(vec2 widthBounds, vec2 heightBounds, float newScanRayZ, float resolution);
    // The duel's phases start and stop the scans. Outside a duel this call starts them.
    void StartScanning();
    const SideMap& GetMap() const { return _map; }

    const Curve& MapSafeCurve() const { return _map.MapSafeCurve(); }
    glm::ivec2 WorldToMatrixPosition(vec2 point) const { return _map.WorldToMatrixPosition(point); }
    vec3 MatrixToWorldPosition(int column, int row) const { return _map.MatrixToWorldPosition(column, row); }

protected:
    static constexpr float RayLength = 10;  // metres

    // It scans from the beginning of the `first` phase until the `last` one begins.
    SideScanner(GamePhase first, GamePhase last, SideMap::Rest rest) : _first(first), _last(last), _rest(rest) {}
    virtual void Scan(SideMap& map) = 0;
    // The scanner calls it when the time of a scan is over: before the next one, and at the end of the turn.
    virtual void OnScanExpired() {}
    void OnEnable() override;
    void OnDisable() override { _isScanning = false; }

private:
    void Construct(Needs needs) { needs.IfThere(_gameManager); }
    void OnPhaseChanged(GamePhase phase);
    Task<> ScanAgainAndAgain();

    const GamePhase _first, _last;
    const SideMap::Rest _rest;
    GameManager* _gameManager = nullptr;
    SideMap _map;
    bool _isScanning = false;
};

}  // namespace game::Legacy
