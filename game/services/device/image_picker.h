#pragma once
// Lets the player pick a picture from the gallery and hands on a copy of limited size. The one of the basics scene is
// published under ImagePicker::Id.
#include <filesystem>
#include <string>

#include "engine/tasks/task.h"
#include "game/services/scene_data/data_providers.h"

namespace engine {
class Texture;
}

namespace game {

// Reads a picture and scales it down until its longer side has at most `maxSize` pixels. For a file that is broken or
// huge, it logs a warning and returns null.
std::unique_ptr<Texture> ReadPlayersPicture(const std::filesystem::path& file, int maxSize);

class ImagePicker : public Component {
    REFLECTED(ImagePicker, Component)
public:
    static constexpr std::string_view Id = "Image Picker";

    // Carries the path of the copy. It is not raised when the player picks nothing, or a file that is refused.
    Event<const std::filesystem::path&> Completed;

    // The copy is a PNG file whose longer side has at most `maxSize` pixels. The next pick with this name overwrites it.
    void Show(std::string title, std::string outputFileName, int maxSize);

private:
    Task<> Pick(std::string title, std::string outputFileName, int maxSize);
};

class ImagePickerProvider : public DataProvider<ImagePicker> {
    REFLECTED(ImagePickerProvider, DataProvider<ImagePicker>)
};

}  // namespace game
