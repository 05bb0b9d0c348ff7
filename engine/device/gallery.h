#pragma once
// The player's own pictures. A desktop has no gallery, so he picks one by dropping its file on the window.
#include <filesystem>
#include <optional>
#include <string>

#include "engine/base/event.h"
#include "engine/tasks/completion.h"

namespace engine {

// A service that adds itself to the run's container: GetOrRegister<Gallery>().
class Gallery : public Object {
    REFLECTED(Gallery, Object)
public:
    enum class Permission : uint8_t { Granted, Denied, Undecided };

    // It tells whether the game may read pictures. Nobody asks on a desktop; tests say what the player answers.
    Permission permission = Permission::Granted;
    Task<Permission> RequestPermission();
    // Opens the system's page on which the player can grant the permission. A desktop has none, and logs a line.
    void OpenAppSettings();

    // Returns the picked file, or an empty path when the player gives up. A second call cancels the first.
    // Only a phone's gallery shows the title and lists files by their media type, so the file may be anything.
    Task<std::filesystem::path> Pick(std::string title, std::string mediaType = "image/*");
    // The event is raised with true when a pick begins, and with false when it ends.
    Event<bool> OnOpenChanged;

    // These two end the pick. They do nothing while none is under way.
    void Drop(const std::filesystem::path& file);
    void Cancel() { Drop({}); }

private:
    std::optional<Completion<std::filesystem::path>> _pick;
};

}  // namespace engine
