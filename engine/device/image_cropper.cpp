/*
 * Cuts the middle out of a picture one frame after Show and hands it to a callback. Show keeps the
 * picture and the callback and starts a task; the task and Cancel both end in Finish, which closes
 * the cropper and then calls back. Hide cancels the task and drops both.
 */
#include "engine/device/image_cropper.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/render/texture.h"
#include "engine/tasks/waits.h"

namespace engine {

REGISTER(ImageCropper)

static std::shared_ptr<Texture> CopyMiddle(const Texture& image, int width, int height) {
    auto part = Make<Texture>(width, height, image.GetFormat());
    const size_t left = (image.GetWidth() - width) / 2, bottom = (image.GetHeight() - height) / 2;
    const size_t pixelSize = image.GetPixelSize();
    for (int y = 0; y < height; ++y) {
        const size_t first = (bottom + y) * image.GetWidth() + left;
        part->SetPixels(0, y, width, 1, image.GetPixels().subspan(first * pixelSize, width * pixelSize));
    }
    return part;
}

void ImageCropper::Show(std::shared_ptr<Texture> image, Callback onResult, const Settings& settings) {
    Hide();
    _image = std::move(image);
    _onResult = std::move(onResult);
    CropInNextFrame(settings, _cropping.emplace().GetToken()).Forget();
}

void ImageCropper::Hide() {
    if (_cropping) _cropping->Cancel();
    _image = nullptr;
    _onResult = nullptr;
}

void ImageCropper::Cancel() {
    if (IsOpen()) Finish(nullptr);
}

Task<> ImageCropper::CropInNextFrame(Settings settings, CancelToken token) {
    co_await NextFrame(token);
    const int width = _image->GetWidth(), height = _image->GetHeight();
    // A picture of 400 x 100 with ratios from 0.5 to 2 gives widest 200 and highest 800, which is
    // clamped to 100: the part is 200 x 100.
    const int widest = RoundToInteger<int>(double(height) * settings.maxAspectRatio);
    const int highest = RoundToInteger<int>(double(width) / settings.minAspectRatio);
    Finish(CopyMiddle(*_image, std::clamp(widest, 1, width), std::clamp(highest, 1, height)));
}

void ImageCropper::Finish(std::shared_ptr<Texture> cropped) {
    // Hide clears both members, so they are copied first. The cropper is closed when the callback
    // runs, which may therefore call Show.
    const std::shared_ptr<Texture> original = _image;
    const Callback onResult = _onResult;
    Hide();
    onResult(cropped != nullptr, original, cropped);
}

}  // namespace engine
