#pragma once
// The wall reads the settings store through this cache, because it asks for some keys in every frame.
#include <string>
#include <string_view>

#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class WallPrefs : public Object {
    REFLECTED(WallPrefs, Object)
public:
    // While this is false, what the cheat menu stores under a key that begins with "Cheat_" reads as absent.
    static constexpr bool CheatsAllowed = false;
    static constexpr int RefreshFrames = 30;

    static bool Blocked(std::string_view key) { return !CheatsAllowed && key.starts_with("Cheat_"); }
    static int GetInt(std::string_view key, int fallback);
    static float GetFloat(std::string_view key, float fallback);
    static bool HasKey(std::string_view key);
    // Whoever writes a key calls this, so that the next read sees it.
    static void Invalidate() { ++Current()._epoch; }

private:
    struct Entry {
        int64_t Frame = 0;
        int Epoch = -1;
        int Int = 0;
        bool Has = false;
        float Float = 0;
    };

    static WallPrefs& Current();
    static Entry Read(std::string_view key, bool asFloat);

    Map<std::string, Entry> _ints, _floats;
    int _epoch = 0;
};

}  // namespace game
