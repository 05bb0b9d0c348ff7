#pragma once
// The player's own pictures. A desktop has no gallery: the system's window for choosing files stands in for it.
#include <filesystem>
#include <string>

#include "engine/tasks/task.h"

namespace engine {

// A service that adds itself to the run's container: GetOrRegister<Gallery>().
class Gallery : public Object {
    REFLECTED(Gallery, Object)
public:
    // The file that the player has picked; empty when he has picked none.
    Task<std::filesystem::path> Pick(std::string title);

    std::filesystem::path picked;  // what runs without a window pick
};

}  // namespace engine
