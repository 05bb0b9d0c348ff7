#pragma once
#include "engine/base/object.h"
#include "game/names.h"

namespace game {

// The player's three switches, each 1 (on) or 0. Above 0 counts as on.
class SettingsData : public Object {
    REFLECTED(SettingsData, Object)
    static void Describe(Fields<SettingsData>& fields);

public:
    static constexpr const char* Key = "Settings";  // of the save store

    int HapticEnabled = 1;
    int SoundEnabled = 1;
    int MusicEnabled = 1;
};

}  // namespace game
