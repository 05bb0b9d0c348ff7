/*
 * Connects the older panel and the barricade screen in one component. The panel is filled once, at
 * the start, while each push of the choosing button opens the screen anew and gives its start
 * button an action.
 */
#include "engine/base/register.h"
#include "engine/ui/controls.h"
#include "engine/ui/sprite.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/samples/older_menu/arena_panel.h"
#include "game/samples/older_menu/barricade_screen.h"

namespace game {

// Shows the present arena in the older menu's panel. A button opens the choice of a barricade.
class OlderMenuSample : public Component {
    REFLECTED(OlderMenuSample, Component)
    static void Describe(Fields<OlderMenuSample>& fields) { FIELDS(_panel, _choose, _screen, _barricades); }

protected:
    void OnStart() override {
        _panel->SetPanel(*_arenaManager->GetCurrentArenaInfo());
        WhileAlive(_choose->OnPushed.Subscribe([this] {
            // Open takes its list by value, so this passes a copy and the component's own list
            // remains for the next push.
            _screen->Open(_barricades);
            _screen->SetUpPlayButton([this] { _screen->Close(); });
        }));
    }

private:
    void Construct(Needs needs) { needs(_arenaManager); }

    Ref<Legacy::ArenaPanel> _panel;
    Ref<PushButton> _choose;
    Ref<Legacy::BarricadeScreen> _screen;
    std::vector<Legacy::Barricade> _barricades;
    const ArenaManager* _arenaManager = nullptr;
};
REGISTER(OlderMenuSample)

}  // namespace game
