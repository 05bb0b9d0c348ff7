#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/device/gallery.h"
#include "engine/scene/container.h"
#include "game/ui/buttons/button.h"

namespace game {

// While the gallery waits for a picture, this component tells the player to drop one on the window, and lets him give up.
class GalleryPrompt : public Component {
    REFLECTED(GalleryPrompt, Component)
    static void Describe(Fields<GalleryPrompt>& fields) { FIELDS(_prompt, _cancelButton); }

    void OnEnable() override {
        auto& gallery = Application::Current().container->GetOrRegister<Gallery>();
        WhileEnabled(gallery.OnOpenChanged.Subscribe([this](bool isOpen) { _prompt->SetActive(isOpen); }));
        WhileEnabled(_cancelButton->OnButtonClick.Subscribe([&gallery](Button&) { gallery.Cancel(); }));
    }

    Ref<SceneObject> _prompt;
    Ref<Button> _cancelButton;
};

REGISTER(GalleryPrompt)

}  // namespace game
