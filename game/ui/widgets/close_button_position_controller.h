#pragma once
#include "engine/scene/component.h"
#include "engine/ui/rect_transform.h"
#include "game/names.h"

namespace game {

// Keeps a popup's close button below the popup on every screen.
class CloseButtonPositionController : public Component {
    REFLECTED(CloseButtonPositionController, Component)
    static void Describe(Fields<CloseButtonPositionController>& fields);

public:
    void Refresh();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    Task<> RefreshNextFrame();

    Ref<RectTransform> _popupRect, _closeButton;
    float _gap = 20;                // between the two
    float _bottomMargin = 10;       // the button stays so far from the edge below it
    float _defaultY = 0;            // anchored, where there is room for it
    glm::ivec2 _lastScreenSize{0};  // none yet
};

}  // namespace game
