#pragma once
// The view builds the wall screen in code: the picture of the wall and the widgets over its slots. It knows which slot
// is selected, and keeps the widgets and the upgrade popup in step with the WallManager. There is at most one view at a
// time.
#include <array>
#include <memory>
#include <optional>

#include "engine/tasks/task.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/screens/wall/wall_menu_changes.h"

namespace game {

class WallBoard;
class WallCameraController;
class WallCommands;
class WallEdgeHint;
class WallManager;
class WallPopupController;
class WallPreview;
class WallScreen;
class WallUiAssets;
class WallSlot;
class WallSlotLayer;

class WallScreenView : public Component {
    REFLECTED(WallScreenView, Component)

public:
    using Slot = WallSlot;

    struct TutorialSlot {
        int column, row;
        RectTransform* rect;  // of its button
    };

    WallScreenView();
    ~WallScreenView() override;

    static WallScreenView* Current();
    static Event<bool>& OnVisibilityChanged();  // true when a view opens, false when it closes
    // Returns the open view if there is one. The result is none without a host or a wall manager.
    static WallScreenView* Open(WallScreen* host);
    static void CloseCurrent(bool deactivate);
    // Selects the slot at once, or as soon as a view has opened. It claims nothing.
    static void SelectWhenOpen(int column, int row);
    static void ResetPending();
    static std::string LevelLabel(int level);

    // Opens the popup of a slot. With `claimIfReady`, a finished job is claimed instead.
    void SelectSlot(int column, int row, bool claimIfReady);
    void CloseInspection();
    void Refresh();

    std::optional<TutorialSlot> TryGetTutorialSlot() const;
    std::optional<Rect> TryGetWallViewportRect() const;  // around all shown slots
    RectTransform* PreviewRect() const { return _previewRect.Get(); }
    WallPreview& Preview() const { return *_preview; }

protected:
    void OnUpdate() override;
    void OnAppPause(bool isPaused) override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void Build();
    void BuildPreview();
    void Listen();
    void ReleaseHost();
    Task<> SelectPending();

    bool HasSelection() const { return _col >= 0; }
    void OnManagerChanged();
    int32_t JobsKey() const;
    std::string HintText(bool hasJob) const;
    void Tick();

    void Fit();
    void AnchorSlots();
    void PlaceHint() const;

    void ShowClaim(int column, int row);
    static Task<> PlayClaimEffect(Ref<WallScreenView> view, int column, int row);
    void PlaceClaimEffect(SceneObject& effect, const vec3& point, int column, int row) const;

    WallManager* _wallManager = nullptr;
    Ref<WallUiAssets> _assets;
    Ref<WallScreen> _host;  // none once the view has closed
    WallMenuChanges _menu;
    std::unique_ptr<WallBoard> _board;
    Subscriptions _listening;  // until the view closes

    Ref<WallPreview> _preview;
    Ref<WallCameraController> _camera;
    Ref<RectTransform> _previewRect;
    Ref<RawImage> _previewImage;
    std::unique_ptr<WallSlotLayer> _slots;
    std::array<Ref<WallEdgeHint>, 2> _edgeHints;
    Ref<WallCommands> _commands;
    Ref<WallPopupController> _popup;

    int _col = -1, _row = 0;     // the selected slot; the column is -1 without one
    int32_t _hash = 0;           // of the levels that the preview shows
    int32_t _displayedJob = -1;  // the key of the jobs that the slots show
    double _nextTick = 0;        // unscaled time
};

}  // namespace game
