#pragma once
// Takes a screenshot.
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game::Legacy {

class ScreenCapture : public Component {
    REFLECTED(ScreenCapture, Component)

public:
    static ScreenCapture* Capture();  // of the duel that goes on, or none

    std::vector<uint8_t> Image;  // the last screenshot, as a PNG file

    // The screenshot shows the end of this frame. It is in `Image` a frame later.
    void SaveScreenshot() { StartSequence(TakeScreenshot()); }

protected:
    void OnCreate() override;

private:
    Task<> TakeScreenshot();
};

}  // namespace game::Legacy
