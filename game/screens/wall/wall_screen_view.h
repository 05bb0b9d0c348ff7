#pragma once
// The view builds the wall screen in code: the picture of the wall, a button with its tags over each slot, and two hints
// at the edges. It keeps them and the upgrade popup in step with the WallManager, and turns taps into its commands.
// There is at most one view at a time.
//
// Sizes are units of a board that is 1080 wide on every device.
#include <functional>
#include <limits>
#include <optional>

#include "engine/tasks/task.h"
#include "engine/tween/tween.h"
#include "game/screens/wall/kit/wall_ui_kit.h"
#include "game/screens/wall/wall_popup_view.h"
#include "game/ui/framework/ui_layers.h"

namespace engine {
class AlphaGroup;
class Canvas;
}  // namespace engine

namespace game {

class UiManager;
class WallCameraController;
class WallManager;
class WallPreview;
class WallScreen;
class WallUiAssets;

class WallScreenView : public Component {
    REFLECTED(WallScreenView, Component)

public:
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
    WallPreview& Preview() const;

protected:
    void OnUpdate() override;
    void OnAppPause(bool isPaused) override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    using Box = WallUiKit::Box;
    struct Slot;  // wall_slot.h

    struct HostSorting {
        Ref<engine::Canvas> Canvas;
        int Order, Layer;
        bool Override;
    };
    // A hint at the edge of the picture leads to a slot that wants attention and lies out of view.
    struct EdgeHint {
        Ref<AlphaGroup> fade;
        int target = -1;  // an index of _slots
    };

    static constexpr UiLayers PopupContainer = UiLayers::Screens;
    static constexpr float BoardWidth = 1080;
    static constexpr float TagWidth = 136, TagRowHeight = 48, TagFontSize = 40, TagLevelFontSize = 36, TagGap = 6;
    static constexpr float TagFadeIn = 0.12f;  // seconds
    static constexpr float PillGap = 5;
    static constexpr float BadgeW = 170, BadgeH = 68, TimeFont = 36;
    static constexpr float FillX = 15, FillY = 13, FillW = 151, FillH = 47;  // the progress bar of a badge

    // ---- opening and closing: wall_screen_view.cpp
    void Build();
    void BuildPreview();
    void RecordHostSorting();
    void SetMenuAside();
    void RestoreMenu();
    void ReleaseHost();
    Task<> SelectPending();
    bool IsCurrent() const { return !_closed && Current() == this; }
    bool HasSelection() const { return _col >= 0; }
    void OnManagerChanged();
    int32_t JobsKey() const;
    std::string HintText(bool hasJob) const;
    void Tick();
    EdgeHint BuildEdgeHint(std::string name, int side);
    void UpdateEdgeHints();
    std::optional<TutorialSlot> FindTutorialSlot(float middle, bool wantsBuilt) const;

    // ---- slots: wall_screen_view_slots.cpp
    void BuildSlots(SceneObject& layer);
    Slot BuildSlot(SceneObject& layer, int column, int row);
    void BuildTag(Slot& slot) const;
    void BuildBadge(Slot& slot) const;
    Slot* FindSlot(int column, int row);
    void RefreshSlot(Slot& slot, bool isFree);
    void RefreshOutline(Slot& slot, bool isBright) const;
    void RefreshTag(Slot& slot, int level, bool isLocked, bool hasJob, bool isFree);
    void UpdateTimer(const Slot& slot) const;
    std::string TimeLeftText(int column, int row) const;
    float DoneFraction(int column, int row) const;
    bool IsRunning(int column, int row) const;
    bool IsReady(int column, int row) const;
    void ClaimAt(int column, int row);
    bool ClaimSlot(int column, int row);
    void StartCompletion(int column, int row);
    static void AdvanceCompletion(Slot& slot);
    static void EndCompletion(Slot& slot);
    static Task<> PlayClaimEffect(Ref<WallScreenView> view, int column, int row);
    void PlaceClaimEffect(SceneObject& effect, const vec3& point, int column, int row) const;

    // ---- layout: wall_screen_view_layout.cpp
    void Fit();
    void FitBoard();
    float NavigationTop() const;
    float RectTop(const RectTransform& rect) const;
    void AnchorSlots();
    void PlaceHint() const;
    void SplitOverlap(Slot& one, Slot& other) const;
    float CommonTagScale(vec2 size) const;
    void LayoutCard(Slot& slot) const;
    void FitCardText(Label& label, float fontSize) const;
    static float RefNumberWidth(Label& price);
    static float CardCapHeight(const Label& label);
    void LayoutSlotTag(Slot& slot, vec2 size, const std::array<vec2, 4>& corners, float pixelFactor) const;
    static Box SlotFace(const std::array<vec2, 4>& corners, vec2 size);
    static void PlaceTag(Slot& slot, const Box& face, float scale, float levelRoom);
    static void PlacePlus(const Slot& slot, const Box& face, float tagScale);
    void AnchorOverlay(const Slot& slot, RectTransform& overlay, vec2 box, vec2 size) const;
    static float TagReadability(float pixels);

    // ---- the popup and its commands: wall_screen_view_popup.cpp
    void ShowPopup();
    static Task<> RequestPopup(Ref<WallScreenView> view, UiManager& ui);
    void HidePopup();
    void BindPopup(WallPopupView& popup);
    void UnbindPopup();
    void OnPopupContainerChanged();
    void PrepareInstantCost();
    void UseRow(const WallPopupView::Row& row);
    void FillPopup();
    void FillOffer(int level);
    void FillJob();
    void FillCard(const WallPopupView::Card& card, int level, bool isGain) const;
    void ShowRunningJob();
    void ShowInstantCost();
    void ShowDuration(float fraction) const;
    bool IsIdle() const { return !_command && !_rvPending; }
    void RunCommand(const std::function<void()>& command);
    void FinishClaim();
    void Confirm();
    void Instant();
    void Rv();
    void OnRvDone(bool isWatched);
    void Claim();

    WallManager* _wallManager = nullptr;
    UiManager* _uiManager = nullptr;
    Ref<WallUiAssets> _assets;
    Subscription _onChanged;

    Ref<WallPreview> _preview;
    Ref<WallCameraController> _camera;
    Ref<RectTransform> _previewRect;
    Ref<RawImage> _previewImage;

    Ref<WallScreen> _host;
    Ref<RectTransform> _root, _safe, _board;
    bool _ownsBoard = false;
    Ref<Canvas> _hostCanvas;
    Ref<Label> _built, _hint;
    Ref<AlphaGroup> _boardInput;
    std::array<EdgeHint, 2> _edgeHints;  // left and right

    std::vector<Slot> _slots;
    int _col = -1, _row = 0;     // the selected slot; the column is -1 without one
    int32_t _hash = 0;           // of the levels that the preview shows
    int32_t _displayedJob = -1;  // the key of the jobs that the slots show
    double _nextTick = 0;        // unscaled time

    bool _command = false;    // A command of the manager is running.
    bool _rvPending = false;  // The player is watching a video for this slot:
    int _rvColumn = 0, _rvRow = 0;
    bool _closed = false;

    Ref<WallPopupView> _popup;
    bool _popupRequested = false;
    const WallPopupView::Row* _activeRow = nullptr;  // of the bound popup
    Ref<Label> _confirmLabel;
    Ref<RectTransform> _instantIcon;
    vec2 _instantLabelPosition{0};
    float _instantCostY = 0, _instantCostH = 0, _instantIconY = 0;
    Tween _detailTween;
    int32_t _presentationKey = std::numeric_limits<int32_t>::min();  // The details fade in when it changes.
    Subscriptions _unlisten;

    vec2 _lastSize{0};
    Rect _lastSafe;
    Ref<RectTransform> _navPanel;  // the tab bar
    std::vector<Ref<Graphic>> _navGraphics;
    float _lastNavTop = std::numeric_limits<float>::quiet_NaN();
    float _navTopMax = -std::numeric_limits<float>::infinity();
    double _navSettleUntil = -1;  // Until this unscaled time the tab bar may still be moving.
    float _tagScale = 1;

    // What the view has changed in the menu, and restores when it closes.
    std::vector<HostSorting> _hostSorting;
    std::vector<Ref<SceneObject>> _hiddenLabels;
    std::vector<Ref<Graphic>> _menuBlocked;
};

// What a run remembers from one view to the next.
class WallScreenMemory : public Object {
    REFLECTED(WallScreenMemory, Object)
    friend class WallScreenView;

    static WallScreenMemory& Get();

    Ref<WallScreenView> _current;
    Event<bool> _onVisibilityChanged;
    int _pendingCol = -1, _pendingRow = 0;  // the slot that the next view selects; the column is -1 without one
    float _refNumberWidth = -1;             // of a price with three digits; -1 until it is measured
};

}  // namespace game
