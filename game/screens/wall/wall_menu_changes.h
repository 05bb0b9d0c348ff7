#pragma once
// What the open wall screen changes in the menu around it, until Restore puts everything back.
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "game/names.h"

namespace game {

class WallMenuChanges {
public:
    // Remembers how the canvases directly below the root are sorted. Others may change that while the screen is open.
    void RecordHostSorting(const Canvas& root);
    // Keeps fingers from the menu's previews, and hides the game's version.
    void SetMenuAside();
    void Restore();

private:
    struct HostSorting {
        Ref<engine::Canvas> Canvas;
        int Order, Layer;
        bool Override;
    };

    std::vector<HostSorting> _hostSorting;
    std::vector<Ref<SceneObject>> _hiddenLabels;
    std::vector<Ref<Graphic>> _menuBlocked;
};

}  // namespace game
