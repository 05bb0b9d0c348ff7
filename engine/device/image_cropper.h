#pragma once
// The cropper lets the player cut a part out of a picture. On a desktop it has no controls: one frame after it opens,
// it takes the largest centred part that has an allowed shape.
#include <functional>
#include <memory>

#include "engine/base/object.h"
#include "engine/space/color.h"
#include "engine/tasks/cancel.h"
#include "engine/tasks/task.h"

namespace engine {

class Texture;

// A service that adds itself to the run's container: GetOrRegister<ImageCropper>().
class ImageCropper : public Object {
    REFLECTED(ImageCropper, Object)
public:
    struct Settings {
        // These three only change how a phone's cropper looks.
        bool zoomsAutomatically = false;
        bool hasOvalFrame = false;
        Color background{0, 0, 0, 1};
        // The width of the selection divided by its height lies between these.
        float minAspectRatio = 0.01f, maxAspectRatio = 100;
    };
    // `result` is false and `cropped` is null when the player cancels.
    using Callback =
        std::function<void(bool result, std::shared_ptr<Texture> original, std::shared_ptr<Texture> cropped)>;

    bool IsOpen() const { return _image != nullptr; }
    // The picture takes the place of one that is being cropped, whose callback is never called.
    void Show(std::shared_ptr<Texture> image, Callback onResult, const Settings& settings);
    // Closes the cropper without calling back.
    void Hide();
    // Closes the cropper as the player does when he gives up.
    void Cancel();

private:
    Task<> CropInNextFrame(Settings settings, CancelToken token);
    void Finish(std::shared_ptr<Texture> cropped);

    std::shared_ptr<Texture> _image;
    Callback _onResult;
    std::optional<CancelSource> _cropping;
};

}  // namespace engine
