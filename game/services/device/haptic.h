#pragma once
// Short pulses that the player feels in the hand: shots, hits, pickups. A desktop can't vibrate: the pulses are counted.
#include <array>

#include "engine/base/object.h"
#include "game/names.h"

namespace game {

class Haptic : public Object {
    REFLECTED(Haptic, Object)
public:
    enum class Impact : uint8_t { Selection, Success, Warning, Failure, Light, Medium, Heavy, Rigid, Soft };

    // The player's choice; nothing is felt before it is known.
    static void ActivateHaptic(bool isEnabled) { Current()._hapticEnabled = isEnabled; }

    static void ShootHaptic() { Current().Play(Impact::Soft); }
    static void CollectHaptic() { Current().Play(Impact::Light); }
    // Several hits at a time are felt as one; those on the head beside the others.
    static void Hit() { Current().PlayOnce(Impact::Soft, Current()._nextHitTime); }
    static void HitHead() { Current().PlayOnce(Impact::Medium, Current()._nextHeadHitTime); }

    static void PlayPreset(Impact impact) { Current().Play(impact); }

    static int GetCount(Impact impact) { return Current()._counts[static_cast<size_t>(impact)]; }

private:
    static Haptic& Current();
    void Play(Impact impact);
    void PlayOnce(Impact impact, double& nextTime);

    bool _hapticEnabled = false;
    double _nextHitTime = 0, _nextHeadHitTime = 0;  // unscaled
    std::array<int, 9> _counts{};
};

}  // namespace game
