#pragma once
// An arena, and what the player has done in it.
#include <string>
#include <vector>

#include "engine/content/asset_reference.h"
#include "engine/ui/sprite.h"
#include "game/core/ids/uid.h"

namespace game {

namespace Legacy {
class LocationData;
}

class ArenaInfo : public Object {
    REFLECTED(ArenaInfo, Object)
    static void Describe(Fields<ArenaInfo>& fields);

public:
    const UID& Id() const { return _id; }  // its place on the road, from 0
    Sprite* Icon() const { return _icon.Get(); }
    Sprite* PassiveIcon() const { return _passiveIcon.Get(); }  // while it is locked
    Sprite* SimpleIcon() const { return _simpleIcon.Get(); }
    Legacy::LocationData& LocationData() const;  // read when it is first needed
    void FreeLocation() const;                   // with all that its scene has read

    // The key of its name. The road repeats its arenas, and each time they are called differently.
    const std::string& GetArenaName(int32_t selectedArena, int32_t arenaCount) const;

private:
    UID _id;
    std::vector<std::string> _arenaNames;
    Ref<Sprite> _icon, _passiveIcon, _simpleIcon;
    AssetReference<Legacy::LocationData> _locationData;
};

// The player's duels in one arena.
class ArenaDatabaseInfo : public Object {
    REFLECTED(ArenaDatabaseInfo, Object)
    static void Describe(Fields<ArenaDatabaseInfo>& fields);

public:
    // Counts that are read from a save are cut to this, which leaves room to count on.
    static constexpr int32_t MostDuels = 1'000'000'000;

    void AfterRead();

    bool IsUnlocked() const { return _isUnlocked; }
    int32_t VictoriesCount() const { return _victoriesCount; }
    int32_t RewardedVictoriesCount() const { return _rewardedVictoriesCount; }
    int32_t DefeatsCount() const { return _defeatsCount; }
    int32_t TotalPlaysCount() const { return _totalPlaysCount; }

    void IncreasePlaysAmount(bool isVictory);
    void SetIsUnlocked(bool isUnlocked) { _isUnlocked = isUnlocked; }

private:
    bool _isUnlocked = false;
    int32_t _victoriesCount = 0;
    int32_t _rewardedVictoriesCount = 0;
    int32_t _defeatsCount = 0;
    int32_t _totalPlaysCount = 0;
};

}  // namespace game
