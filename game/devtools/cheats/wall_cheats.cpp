// Cheats for the player's wall and the walls of a duel.
//
// Those that store a key beginning with "Cheat_" change nothing while WallPrefs::CheatsAllowed is false.
#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"
#include "game/wall_meta/wall_prefs.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/match/wall_match.h"

namespace game {

namespace {

SettingsStore& GetSettings() { return *Application::Current().settingsStore; }

// ---- The player's wall.

// Such a cheat does nothing while there is no WallManager.
class WallManagerCheat : public OneShotCheat {
    // Subclasses implement UseOn and leave Use alone, so each gets a wall that exists and needs no
    // null check of its own.
    REFLECTED(WallManagerCheat, OneShotCheat)
    virtual void UseOn(WallManager& wall) = 0;

    void Use() override {
        // The manager is looked up at each use and not kept, as it may come and go while the
        // menu's entries live on.
        if (WallManager* wall = WallManager::Instance()) UseOn(*wall);
    }
};
REGISTER(WallManagerCheat)

class CheatWallAddBricks : public WallManagerCheat {
    REFLECTED(CheatWallAddBricks, WallManagerCheat)
    void UseOn(WallManager& wall) override { wall.AddBricks(100); }
};
REGISTER(CheatWallAddBricks)

class CheatWallDrainBricks : public WallManagerCheat {
    REFLECTED(CheatWallDrainBricks, WallManagerCheat)
    void UseOn(WallManager& wall) override { wall.CheatDrainBricks(); }
};
REGISTER(CheatWallDrainBricks)

class CheatWallFinishTimer : public WallManagerCheat {
    REFLECTED(CheatWallFinishTimer, WallManagerCheat)
    void UseOn(WallManager& wall) override { wall.CheatFinishJob(); }
};
REGISTER(CheatWallFinishTimer)

class CheatWallBusyBuilder : public WallManagerCheat {
    REFLECTED(CheatWallBusyBuilder, WallManagerCheat)
    void UseOn(WallManager& wall) override { wall.CheatStartLongJob(); }
};
REGISTER(CheatWallBusyBuilder)

// Every slot gets the level above that of the weakest block.
class CheatWallUpgradeAll : public WallManagerCheat {
    REFLECTED(CheatWallUpgradeAll, WallManagerCheat)
    void UseOn(WallManager& wall) override {
        // Starts at the highest level, so that any block found can lower it.
        int lowest = WallBuildState::MaxState();
        for (const int level : wall.State().Slots)
            if (level > 0) lowest = std::min(lowest, level);
        // Slots at level 0 don't count as the weakest but are raised with the rest: levels 0, 2
        // and 3 all become 3. The cap keeps a finished wall at MaxState(). With no block at all
        // the start value stands, so every slot goes to the highest level.
        wall.CheatSetAll(std::min(lowest + 1, WallBuildState::MaxState()));
    }
};
REGISTER(CheatWallUpgradeAll)

class CheatWallReset : public OneShotCheat {
    REFLECTED(CheatWallReset, OneShotCheat)
    void Use() override {
        // The null check is made here and not through WallManagerCheat, because the override below
        // has to be cleared even when there is no WallManager.
        if (WallManager* wall = WallManager::Instance()) wall->CheatReset();
        // A negative level means no override, so the walls of a duel follow the save again.
        WallMatch::SetForcedStateCheat(-1);
    }
};
REGISTER(CheatWallReset)

// ---- Buttons that step through an override, and show it in their name.

class WallOverrideCheat : public OneShotCheat {
    // Use calls the subclass's Step and then logs CheatName, so a subclass supplies the change and
    // a name that reads the current state.
    REFLECTED(WallOverrideCheat, OneShotCheat)
    virtual void Step() = 0;

    void Use() override {
        Step();
        // Built after the step, so the log shows the new state and not the one just left.
        Log::Info("[Wall] " + CheatName());
    }
};
REGISTER(WallOverrideCheat)

class CheatWallArena : public WallOverrideCheat {
    REFLECTED(CheatWallArena, WallOverrideCheat)
    static constexpr int MaxArena = 5;

    // -1 stands for no override, which is also what a missing key gives.
    static int Current() { return WallPrefs::GetInt(WallManager::LeagueCheatKey, -1); }
    static void Set(int index) {
        // Going back to the real arena removes the key, so no override is left in the store.
        if (index < 0)
            GetSettings().Remove(WallManager::LeagueCheatKey);
        else
            GetSettings().SetInt(WallManager::LeagueCheatKey, index);
        // The store was changed directly, so WallPrefs has to drop what it has already read.
        // Otherwise Current() could still give the old index, and the name and the next step would
        // follow it.
        WallPrefs::Invalidate();
    }

    std::string CheatName() const override {
        return "WALL: arena override: " +
               (Current() < 0 ? "REAL" : Format("ARENA {0} (index {1})", Current() + 1, Current()));
    }
    // Runs from -1 through 0 to 5 and back to -1, so seven presses come full circle. The name
    // counts from one: index 2 is shown as ARENA 3.
    void Step() override { Set(Current() < MaxArena ? Current() + 1 : -1); }
    void Reset() override { Set(-1); }
};
REGISTER(CheatWallArena)

class CheatWallForceState : public WallOverrideCheat {
    REFLECTED(CheatWallForceState, WallOverrideCheat)
    std::string CheatName() const override {
        const int level = WallMatch::ForcedStateCheat();
        return "WALL: walls in match: " +
               (level < 0 ? "REAL (my save)" : Format("ALL S{0} {1}", level, WallBuildState::StateName(level)));
    }

    void Step() override {
        // Raising -1 to 0 makes the first press force level 1, so level 0 is skipped. If
        // MaxState() were 3, the presses would give 1, 2, 3 and then -1 for the real walls.
        const int level = std::max(WallMatch::ForcedStateCheat(), 0);
        WallMatch::SetForcedStateCheat(level < WallBuildState::MaxState() ? level + 1 : -1);
    }
};
REGISTER(CheatWallForceState)

class CheatWallBevel : public WallOverrideCheat {
    REFLECTED(CheatWallBevel, WallOverrideCheat)
public:
    // Takes the cheat beside which it is placed. CheatWallFeel::CreateCompanion makes it and
    // passes itself.
    explicit CheatWallBevel(const CheatBase& neighbour) { TakePlaceOf(neighbour); }

private:
    std::string CheatName() const override {
        return std::string("WALL: edge bevel: ") + (BlockWall::WallBevel() ? "BROAD" : "CURRENT");
    }
    void Step() override { BlockWall::SetWallBevel(!BlockWall::WallBevel()); }

    void Reset() override {
        // The stored choice is removed and not overwritten, and as in CheatWallArena::Set,
        // WallPrefs must then be told of the change.
        GetSettings().Remove("Cheat_WallBevel");
        WallPrefs::Invalidate();
    }
};
REGISTER(CheatWallBevel)

class CheatWallFeel : public WallOverrideCheat {
    // The order of Labels, the wrap in Step and the cast to WallFeelVariant all rely on the same
    // numbers, so a change to one has to be made in the others.
    REFLECTED(CheatWallFeel, WallOverrideCheat)
    static constexpr std::array<const char*, 3> Labels{"CRISP", "HEAVY", "DUSTY"};

    // Keeps a stored value inside Labels, which CheatName indexes without a check: -1 gives 0,
    // CRISP, and 7 gives 2, DUSTY.
    static int GetFeel() { return std::clamp<int>(WallMatch::FeelCheat(), 0, Labels.size() - 1); }
    std::string CheatName() const override { return std::string("WALL: impact feel: ") + Labels[GetFeel()]; }
    std::shared_ptr<CheatBase> CreateCompanion() const override { return Make<CheatWallBevel>(*this); }

    void Step() override {
        // Goes 0, 1, 2 and back to 0.
        WallMatch::SetFeelCheat((WallMatch::FeelCheat() + 1) % std::ssize(Labels));
        // The tuning in use is set as well as the stored choice. GetFeel is asked after the store
        // is written, so both hold the same variant.
        WallTuning::Current().Feel = static_cast<WallFeelVariant>(GetFeel());
    }
};
REGISTER(CheatWallFeel)

// ---- Switches.

class CheatWallFeatureOff : public ToggleCheat {
    REFLECTED(CheatWallFeatureOff, ToggleCheat)
    void Toggle(bool isOn) override {
        // 0 forces the feature off and -1 lifts the override. Switching off lifts just the 0 that
        // this switch sets, so an override with another value, such as 1, stays in place.
        if (isOn)
            WallFeature::SetCheat(0);
        else if (WallFeature::GetCheat() == 0)
            WallFeature::SetCheat(-1);
    }
};
REGISTER(CheatWallFeatureOff)

class CheatWallUnlockNow : public ToggleCheat {
    // The bool is stored as a number, 1 for on and 0 for off.
    REFLECTED(CheatWallUnlockNow, ToggleCheat)
    void Toggle(bool isOn) override { GetSettings().SetInt(WallManager::UnlockedCheatKey, isOn); }
};
REGISTER(CheatWallUnlockNow)

// Shots through a wall keep their full damage.
class CheatWallNoReduction : public ToggleCheat {
    // Sets a flag on the tuning object in use and writes no key of its own, unlike
    // CheatWallUnlockNow.
    REFLECTED(CheatWallNoReduction, ToggleCheat)
    void Toggle(bool isOn) override { WallTuning::Current().CheatNoReduction = isOn; }
};
REGISTER(CheatWallNoReduction)

}  // namespace

}  // namespace game
