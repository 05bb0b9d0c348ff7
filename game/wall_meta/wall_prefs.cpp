/*
 * Reads integer and float settings through a cache, so that repeated reads of a key seldom reach
 * the store. Read keeps an entry until RefreshFrames frames have passed or the shared epoch
 * changes, and it remembers missing keys too. The getters return the caller's fallback for a
 * blocked or missing key. The two kinds have separate caches, since an entry is filled for one
 * kind only.
 */
#include "game/wall_meta/wall_prefs.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(WallPrefs)

WallPrefs& WallPrefs::Current() { return Application::Current().container->GetOrRegister<WallPrefs>(); }

int WallPrefs::GetInt(std::string_view key, int fallback) {
    if (Blocked(key)) return fallback;
    const Entry entry = Read(key, false);
    return entry.Has ? entry.Int : fallback;
}

float WallPrefs::GetFloat(std::string_view key, float fallback) {
    if (Blocked(key)) return fallback;
    const Entry entry = Read(key, true);
    return entry.Has ? entry.Float : fallback;
}

bool WallPrefs::HasKey(std::string_view key) { return !Blocked(key) && Read(key, false).Has; }

WallPrefs::Entry WallPrefs::Read(std::string_view key, bool asFloat) {
    WallPrefs& prefs = Current();
    Entry& entry = (asFloat ? prefs._floats : prefs._ints)[key];
    const int64_t frame = Clock::Current().GetFrame();
    // A frame number below the entry's also forces a new read, so an entry can't outlive a frame
    // count that went back.
    if (entry.Epoch == prefs._epoch && frame >= entry.Frame && frame - entry.Frame < RefreshFrames) return entry;

    const SettingsStore& store = *Application::Current().settingsStore;
    entry = {.Frame = frame,
             .Epoch = prefs._epoch,
             .Int = asFloat ? 0 : store.GetInt(key),
             .Has = store.Contains(key),
             .Float = asFloat ? store.GetFloat(key) : 0};
    return entry;
}

}  // namespace game
