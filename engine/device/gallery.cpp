/*
 * Lets a coroutine wait for a picture: Pick suspends on a completion that Drop sets, with a file
 * or, through Cancel, with an empty path.
 */
#include "engine/device/gallery.h"

#include "engine/base/log.h"
#include "engine/base/register.h"

namespace engine {

REGISTER(Gallery)

Task<Gallery::Permission> Gallery::RequestPermission() { co_return permission; }

void Gallery::OpenAppSettings() { Log::Info("[Gallery] A phone would open the app's settings now."); }

Task<std::filesystem::path> Gallery::Pick(std::string /*title*/, std::string /*mediaType*/) {
    Cancel();
    const Completion<std::filesystem::path> pick = _pick.emplace();
    OnOpenChanged.Raise(true);
    co_return co_await pick;
}

void Gallery::Drop(const std::filesystem::path& file) {
    // Emptied before anyone is told, so that a listener or the waiting code can begin a new pick.
    const auto pick = std::exchange(_pick, std::nullopt);
    if (!pick) return;
    OnOpenChanged.Raise(false);
    pick->Set(file);
}

}  // namespace engine
