/*
 * Turns a picture from the gallery into a PNG of limited size in the data folder. Show starts Pick
 * and returns at once; Pick waits for the player's choice, has ReadPlayersPicture load and shrink
 * it, writes the copy and raises Completed with its path.
 */
#include "game/services/device/image_picker.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/device/gallery.h"
#include "engine/render/texture.h"
#include "engine/scene/container.h"

namespace game {

std::unique_ptr<Texture> ReadPlayersPicture(const std::filesystem::path& file, int maxSize) {
    std::unique_ptr<Texture> picture;
    try {
        picture = Texture::FromFile(file);
    } catch (const std::runtime_error& error) {
        Log::Warning(std::string("[Gallery] A picture is refused: ") + error.what());
        return nullptr;
    }
    // Multiplies before dividing, since maxSize / longer would be 0 in whole numbers. With a limit
    // of 512, 2000 by 1000 becomes 512 by 256. A smaller picture is never enlarged.
    if (const int longer = std::max(picture->GetWidth(), picture->GetHeight()); longer > maxSize)
        picture->ScaleTo(std::max(1, picture->GetWidth() * maxSize / longer),
                         std::max(1, picture->GetHeight() * maxSize / longer));
    return picture;
}

REGISTER(ImagePicker)
REGISTER(ImagePickerProvider)

void ImagePicker::Show(std::string title, std::string outputFileName, int maxSize) {
    // Nobody waits for the task, so the outcome reaches others only through Completed.
    Pick(std::move(title), std::move(outputFileName), maxSize).Forget();
}

Task<> ImagePicker::Pick(std::string title, std::string outputFileName, int maxSize) {
    Application& application = Application::Current();
    const std::filesystem::path file = co_await application.container->GetOrRegister<Gallery>().Pick(std::move(title));
    // An empty path means that nothing was picked.
    if (file.empty()) co_return;

    const std::unique_ptr<Texture> picture = ReadPlayersPicture(file, maxSize);
    if (!picture) co_return;
    const std::filesystem::path folder = application.settings.data / "picked";
    std::filesystem::create_directories(folder);
    picture->WritePng(folder / outputFileName);
    // Raised after the file is written, so that subscribers can read it at once.
    Completed.Raise(folder / outputFileName);
}

}  // namespace game
