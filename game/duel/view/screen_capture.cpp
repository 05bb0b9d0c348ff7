/*
 * Takes a picture once the frame has been drawn, and keeps it as PNG bytes for whoever finds the
 * component through Capture.
 */
#include "game/duel/view/screen_capture.h"

#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/render/texture.h"
#include "engine/tasks/waits.h"
#include "game/duel/view/scene_singleton.h"

namespace game::Legacy {

REGISTER(ScreenCapture)

ScreenCapture* ScreenCapture::Capture() { return FindSingleton<ScreenCapture>("ScreenCapture"); }
void ScreenCapture::OnCreate() { BecomeSingleton(*this, "ScreenCapture"); }

Task<> ScreenCapture::TakeScreenshot() {
    co_await EndOfFrame();
    const std::unique_ptr<Texture> picture = Graphics::Current().TakePicture();
    // Puts the encoding into another frame than the capture. Until it is done, Image holds the
    // earlier screenshot.
    co_await NextFrame();
    Image = picture->EncodePng();
}

}  // namespace game::Legacy
