/*
 * Builds the picture of the wall and its slot widgets under the host screen and keeps them in step
 * with the WallManager. Open creates the parts and subscribes to them. From then on, changes
 * reported by the manager or the commands and a new selection lead to Refresh, while OnUpdate fits
 * the board, animates the slots and ticks the timers once a second. CloseCurrent and OnDestroy
 * give the menu and the host back through the same calls. The current view, the visibility event
 * and a pending selection live in the application's container, so they outlast a single view.
 */
#include "game/screens/wall/wall_screen_view.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/particles/ui_particles.h"
#include "engine/tasks/waits.h"
#include "game/core/localization/localization.h"
#include "game/core/utilities/particle_tools.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/preview/wall_camera_controller.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/screens/wall/wall_board.h"
#include "game/screens/wall/wall_commands.h"
#include "game/screens/wall/wall_edge_hint.h"
#include "game/screens/wall/wall_hashes.h"
#include "game/screens/wall/wall_popup_controller.h"
#include "game/screens/wall/wall_screen.h"
#include "game/screens/wall/wall_slot_layer.h"
#include "game/wall_meta/wall_manager.h"
#include "game/walls/match/wall_impact_fx.h"

namespace game {

// What a run remembers from one view to the next.
class WallScreenMemory : public Object {
    REFLECTED(WallScreenMemory, Object)

public:
    static WallScreenMemory& Get() { return Application::Current().container->GetOrRegister<WallScreenMemory>(); }

    Ref<WallScreenView> current;
    Event<bool> onVisibilityChanged;
    int pendingCol = -1, pendingRow = 0;  // the slot that the next view selects; the column is -1 without one
};

REGISTER(WallScreenMemory)
REGISTER(WallScreenView)

static constexpr double TickSeconds = 1;

// Both are defined here because the header only forward-declares WallBoard and WallSlotLayer, and
// a unique_ptr needs the complete type to delete its object.
WallScreenView::WallScreenView() = default;
WallScreenView::~WallScreenView() = default;

WallScreenView* WallScreenView::Current() { return WallScreenMemory::Get().current.Get(); }
Event<bool>& WallScreenView::OnVisibilityChanged() { return WallScreenMemory::Get().onVisibilityChanged; }

// ---- opening

WallScreenView* WallScreenView::Open(WallScreen* host) {
    // A second call gets the open view, even when it passes another host.
    if (Current()) return Current();
    if (!WallManager::Instance() || !host) return nullptr;

    auto board =
        std::make_unique<WallBoard>(*Cast<RectTransform>(&host->GetTransform()), host->SafeArea(), host->Board());
    SceneObject& dynamic = WallUiKit::Stretch(board->GetObject(), "WallDynamic").GetObject();
    dynamic.SetSiblingIndex(0);
    // The component gets what it depends on only after it has been added, so the building is an
    // explicit call further down and not part of a lifecycle method.
    auto& view = dynamic.AddComponent<WallScreenView>();
    view._host = host;
    view._board = std::move(board);
    view._wallManager = WallManager::Instance();
    view._assets = WallUiAssets::Instance();
    // An empty bundle stands in for one that can't be read. The screen then works without its art.
    if (!view._assets) view._assets = &Application::Current().container->GetOrRegister<WallUiAssets>();

    view._menu.RecordHostSorting(view._board->GetHostCanvas().GetRoot());
    view.Build();
    WallScreenMemory& memory = WallScreenMemory::Get();
    // This is set before the event goes out, so that listeners find the new view through
    // Current().
    memory.current = &view;
    view._menu.SetMenuAside();
    view._wallManager->MarkIntroSeen();
    OnVisibilityChanged().Raise(true);
    if (memory.pendingCol >= 0) view.SelectPending().Forget();
    return &view;
}

// The order matters: the slot layer and the edge hints take the preview and the camera, the popup
// takes the commands, and Listen subscribes to nearly all of them. Fit and Refresh come last
// because they use every part.
void WallScreenView::Build() {
    if (Label* hint = _host->Hint()) hint->GetObject().SetActive(true);
    BuildPreview();
    // A tap on the wall is the one selection in this class that may claim a finished job. The
    // pending selection and SelectWhenOpen pass false.
    const auto tap = [this](int column, int row) { SelectSlot(column, row, true); };
    _slots = std::make_unique<WallSlotLayer>(*_previewRect, *_preview, *_camera, *_wallManager, *_assets, tap);
    // The value of a side is its index in an array of two, so the sides have to be 0 and 1.
    // OnUpdate follows both entries without a null check.
    for (const auto side : {WallEdgeHint::Side::Left, WallEdgeHint::Side::Right})
        _edgeHints[int(side)] = &WallEdgeHint::Create(_previewRect->GetObject(), side, *_camera);
    _commands = &GetObject().AddComponent<WallCommands>();
    _popup = &GetObject().AddComponent<WallPopupController>();
    _popup->Initialize(*_commands, *_assets);
    Listen();
    Fit();
    Refresh();
}

void WallScreenView::BuildPreview() {
    constexpr int FirstWidth = 1032, FirstHeight = 558;  // until the board is fitted
    _previewRect = &WallUiKit::Rect(GetObject(), "WallPreview", {24, 328, FirstWidth, FirstHeight});
    SceneObject& frame = _previewRect->GetObject();
    frame.AddComponent<RectMask>();
    _previewImage = &WallUiKit::Stretch(frame, "WallPreviewImage").GetObject().AddComponent<RawImage>();
    _preview = &WallPreview::Create(FirstWidth, FirstHeight);
    _previewImage->SetTexture(_preview->GetTexture());
    _preview->Rebuild(_wallManager->State());
    // The hash belongs to the levels that were just built. OnManagerChanged compares with it and
    // rebuilds the preview only when a level differs.
    _hash = HashLevels(_wallManager->State());

    _camera = &frame.AddComponent<WallCameraController>();
    _camera->Initialize(*_preview, *_previewRect);
    frame.AddComponent<WallCameraInput>().Owner = _camera;
}

// The callbacks capture `this`, so the subscriptions must not outlast the view's parts.
// ReleaseHost drops them before it takes anything apart.
void WallScreenView::Listen() {
    _listening.Add(_preview->FramingChanged.Subscribe([this] { AnchorSlots(); }));
    _listening.Add(_wallManager->OnChanged.Subscribe([this] { OnManagerChanged(); }));
    _listening.Add(_commands->OnChanged.Subscribe([this] { Refresh(); }));
    _listening.Add(_commands->OnClaimed.Subscribe([this](int column, int row) { ShowClaim(column, row); }));
    _listening.Add(_commands->OnFinished.Subscribe([this](int column, int row) {
        if (Slot* slot = _slots->Find(column, row)) slot->StartCompletion();
    }));
    // A popup that has just been bound may still lack its content. Refresh shows it again and
    // fills it for the selected slot.
    _listening.Add(_popup->OnBound.Subscribe([this] { Refresh(); }));
    _listening.Add(_popup->OnLeft.Subscribe([this] { CloseInspection(); }));
}

// ---- closing

void WallScreenView::CloseCurrent(bool deactivate) {
    // The current view is cleared first. OnDestroy, which follows later for the same view, then
    // sees that it is no longer current and doesn't report the closing a second time.
    WallScreenView* view = std::exchange(WallScreenMemory::Get().current, nullptr).Get();
    if (!view) return;
    // The view lives until the frame ends, and another one may open before that. So it gives everything back now.
    view->_menu.Restore();
    view->ReleaseHost();
    if (deactivate) view->GetObject().SetActive(false);
    WallUiKit::Kill(&view->GetObject());
    OnVisibilityChanged().Raise(false);
}

void WallScreenView::OnDisable() {
    if (_slots) _slots->EndCompletions();
}

// This covers a view that is destroyed without CloseCurrent, but it also runs after that call.
// Restore and ReleaseHost therefore have to bear being called twice.
void WallScreenView::OnDestroy() {
    _menu.Restore();
    ReleaseHost();
    if (Current() != this) return;
    WallScreenMemory::Get().current = nullptr;
    OnVisibilityChanged().Raise(false);
}

// Listening ends first, so that hiding the popup can't call back into a view that is being taken
// apart. The null host then marks the view as closed: Refresh and OnUpdate return at once until
// the object is gone.
void WallScreenView::ReleaseHost() {
    _listening = {};
    if (_preview) {
        _preview->GetObject().SetActive(false);  // The next preview stands in the same place.
        WallUiKit::Kill(&_preview->GetObject());
    }
    if (_popup) _popup->HidePopup();
    _board.reset();
    _host = nullptr;
}

// ---- selection

void WallScreenView::SelectWhenOpen(int column, int row) {
    if (Current()) return Current()->SelectSlot(column, row, false);
    // Only the latest request is kept; a further call before a view opens overwrites the slot.
    WallScreenMemory::Get().pendingCol = column;
    WallScreenMemory::Get().pendingRow = row;
}

void WallScreenView::ResetPending() { WallScreenMemory::Get().pendingCol = -1; }

Task<> WallScreenView::SelectPending() {
    co_await NextFrame();
    WallScreenMemory& memory = WallScreenMemory::Get();
    // The view may have closed during the frame of waiting. The pending slot is then left for the
    // next view; otherwise it is taken out, so that it is selected only once.
    if (Current() == this) SelectSlot(std::exchange(memory.pendingCol, -1), memory.pendingRow, false);
}

void WallScreenView::SelectSlot(int column, int row, bool claimIfReady) {
    // A slot that the layer doesn't know is ignored, and the earlier selection stays as it was.
    if (!_slots->Find(column, row)) return;
    if (claimIfReady && _wallManager->SlotJobState(column, row) == WallJobState::Ready)
        return _commands->Claim(column, row);
    // What is paid for can be reached, also when new settings have locked its slot since.
    const bool isClosed =
        _wallManager->IsSlotLocked(column, row) || _wallManager->State().Get(column, row) >= WallBuildState::MaxState();
    // A locked slot or one at the top level has nothing to offer, unless a job is still attached
    // to it.
    if (isClosed && !_wallManager->JobAt(column, row)) return;
    _col = column;
    _row = row;
    Refresh();
}

void WallScreenView::CloseInspection() {
    _col = -1;
    Refresh();
}

// ---- following the manager

std::string WallScreenView::LevelLabel(int level) {
    // Level 0 has no label, a level below MaxState is shown with its number, and MaxState itself
    // gets the text for the top level.
    if (level <= 0) return "";
    return level < WallBuildState::MaxState() ? Format(Localization::GetTranslation("Wall.Level"), level)
                                              : Localization::GetTranslation("Wall.TopLevel");
}

void WallScreenView::OnManagerChanged() {
    const int32_t hash = HashLevels(_wallManager->State());
    // The manager also reports changes that leave the levels alone, such as those of a job. The
    // exchange stores the new hash and compares the old one in one step, so the preview is rebuilt
    // once per change of levels.
    if (std::exchange(_hash, hash) != hash) {
        const int shownBefore = WallPreview::ShownDistance();
        _preview->Rebuild(_wallManager->State());
        // The view then has other limits, and a glide that went on would end beyond them.
        if (WallPreview::ShownDistance() != shownBefore) _camera->CancelGesture();
    }
    Refresh();
}

void WallScreenView::OnAppPause(bool isPaused) {
    // Time has passed during the pause, so the timers are updated on return without waiting for
    // the next tick.
    if (!isPaused) Refresh();
}

void WallScreenView::Refresh() {
    if (!_host) return;
    // Everything is brought up to date below, so the next tick can wait a full second from now.
    _nextTick = Clock::Current().GetUnscaledTime() + TickSeconds;
    const bool hasJob = _wallManager->JobState() != WallJobState::None;  // This also brings the timers up to date.
    // The key reads the remaining time of the jobs, so it is taken after JobState has updated the
    // timers. Tick compares with it later.
    _displayedJob = JobsKey();
    _preview->SyncGhost(*_wallManager);

    _slots->Refresh(_col, _row);
    if (Label* count = _host->BuiltCount()) {
        const std::string& format = _host->BuiltCountFormat();
        // With an empty format, 5 built slots out of 12 read "5/12".
        count->SetText(Format(format.empty() ? "{0}/{1}" : format, _slots->CountBuilt(), _slots->GetSlots().size()));
    }

    if (HasSelection())
        _popup->ShowPopup(_col, _row);
    else
        _popup->HidePopup();
    // While a slot is selected, the board catches no pointers and the camera is blocked, so the
    // wall behind the popup keeps its place.
    _board->SetCatchesPointers(!HasSelection());
    _camera->SetBlocked(HasSelection());
    if (Label* hint = _host->Hint()) hint->SetText(HintText(hasJob));
    AnchorSlots();
    if (HasSelection()) _popup->FillPopup();
}

// The key changes when a job begins, becomes ready or is claimed.
int32_t WallScreenView::JobsKey() const {
    int32_t key = _wallManager->JobCount();
    // A running job in column 3, row 1 adds 3 * 20 + 1 * 2 = 62, and 63 once it is ready. Two jobs
    // can't share a number as long as rows stay below 10.
    for (const auto& job : _wallManager->Jobs())
        key = HashStep(key, job->Column * 20 + job->Row * 2 + (job->RemainingTicks < 1));
    // The mask leaves 20 bits, so a key is never negative and can't equal the -1 with which
    // _displayedJob starts.
    return key & 0xFFFFF;
}

std::string WallScreenView::HintText(bool hasJob) const {
    // A ready job comes before the number of jobs: with three jobs of which one is ready, the hint
    // speaks of claiming.
    if (_wallManager->AnyReady()) return Localization::GetTranslation("Wall.HintClaim");
    const int jobs = _wallManager->JobCount();
    if (jobs >= 2) return Format(Localization::GetTranslation("Wall.HintBuildingMany"), jobs);
    return Localization::GetTranslation(hasJob ? "Wall.HintBuilding" : "Wall.HintBuild");
}

void WallScreenView::OnUpdate() {
    if (!_host) return;
    Fit();
    for (const auto& hint : _edgeHints) hint->Follow(_slots->GetSlots(), !HasSelection());
    _slots->Animate();
    if (Clock::Current().GetUnscaledTime() >= _nextTick) Tick();
}

void WallScreenView::Tick() {
    _nextTick = Clock::Current().GetUnscaledTime() + TickSeconds;
    // When a job has begun, finished or gone since the last refresh, the slots need more than new
    // timer texts. Refresh also sets the next tick.
    if (JobsKey() != _displayedJob) return Refresh();
    _slots->UpdateTimers();
    _popup->UpdateJob();
}

// ---- the place of the slots

void WallScreenView::Fit() {
    const std::optional<WallUiKit::Box> picture = _board->Fit();
    // Without a box there is nothing to place anew. This keeps the call cheap enough for every
    // frame.
    if (!picture) return;
    WallUiKit::Place(*_previewRect, *picture);
    // A resize that returns true calls for the texture to be assigned again, since the image would
    // otherwise keep the earlier one.
    if (_preview->Resize(int(picture->width), RoundToInteger(picture->height)))
        _previewImage->SetTexture(_preview->GetTexture());
    _camera->RefreshScreenScale();
    _camera->CancelGesture();
    AnchorSlots();
}

void WallScreenView::AnchorSlots() {
    _slots->Anchor(_board->GetPixelFactor());
    PlaceHint();
}

// The hint hangs just below the wall. Who looks closer has it at the foot of the picture.
void WallScreenView::PlaceHint() const {
    constexpr float HintGap = 48;
    const std::optional<Rect> wall = TryGetWallViewportRect();
    const Label* hint = _host->Hint();
    if (!hint || !wall) return;
    RectTransform& plate = *hint->GetRect().GetParentRect();
    const Rect picture = _previewRect->GetRect();
    const auto toPlace = [&](float y) { return plate.GetParentRect()->ToLocal(_previewRect->ToWorld({0, y, 0})).y; };
    vec3 position = plate.GetLocalPosition();
    // The higher of two places wins. If the picture's foot is at 0, its height 800 and the plate's
    // 60, a wall that ends at 0.25 gives 200 - 48 = 152. One that ends at 0.05 gives -8, so the
    // plate stays at 60.
    position.y = std::max(toPlace(picture.min.y + wall->min.y * picture.GetHeight()) - HintGap,
                          toPlace(picture.min.y) + plate.GetSize().y);
    plate.SetLocalPosition(position);
}

// ---- for the tutorial

std::optional<WallScreenView::TutorialSlot> WallScreenView::TryGetTutorialSlot() const {
    const Slot* slot = _slots->FindTutorialSlot();
    return slot ? std::optional<TutorialSlot>({slot->C, slot->R, &slot->Button->GetRect()}) : std::nullopt;
}

std::optional<Rect> WallScreenView::TryGetWallViewportRect() const { return _slots->GetViewportRect(); }

// ---- claiming

void WallScreenView::ShowClaim(int column, int row) {
    _preview->SettleClaim(column, row);
    if (Slot* slot = _slots->Find(column, row)) slot->StartCompletion();
    PlayClaimEffect(this, column, row).Forget();
    // This only drops the selection. The popup is hidden by the next refresh.
    _col = -1;
}

// This task is static so that it outlives the view: an effect that arrives late must go back to its pool.
Task<> WallScreenView::PlayClaimEffect(Ref<WallScreenView> view, int column, int row) {
    VFXFactory* factory = WallImpactFX::Factory();
    if (!factory || !view->_host) co_return;
    const WallPreview& preview = *view->_preview;
    // Corners 0 and 1 are the lower ones, so this is the middle of the slot's lower edge, in
    // shares of the picture.
    const vec2 foot = (preview.SlotViewportCorner(column, row, 0) + preview.SlotViewportCorner(column, row, 1)) / 2.f;
    const Rect picture = view->_previewRect->GetRect();
    const vec3 point = view->_previewRect->ToWorld({picture.min + foot * picture.GetSize(), 0});

    VFXInstance* effect = co_await factory->SpawnVFX("Wall Segment Claim", point, 1, &view->_host->GetObject());
    if (!effect) co_return;
    // The view may have been destroyed or closed during the wait. A closed view has neither host
    // nor board, and PlaceClaimEffect reads both.
    if (view && view == Current())
        view->PlaceClaimEffect(effect->GetObject(), point, column, row);
    else
        effect->Release();
}

void WallScreenView::PlaceClaimEffect(SceneObject& effect, const vec3& point, int column, int row) const {
    constexpr float SlotShare = 0.5f;
    // Climbs from the view to the ancestor that is a direct child of the host. The effect takes
    // the place right after it among the siblings.
    const SceneObject* holder = &GetObject();
    while (holder && holder->GetParent() != &_host->GetObject()) holder = holder->GetParent();
    if (holder) effect.SetSiblingIndex(holder->GetSiblingIndex() + 1);
    effect.GetTransform().SetPositionAndRotation(point, NoRotation);

    if (const auto* particles = effect.GetComponentInChildren<UiParticles>()) {
        const float toCanvas =
            _previewRect->GetScale().x / _board->GetHostCanvas().GetRoot().GetTransform().GetScale().x;
        // The slot's share of the picture becomes a size in canvas units. A slot of 0.2 by 0.1 in
        // a picture of 1000 by 600 measures 200 by 60; with equal scales the longer side gives a
        // particle scale of 200 * 0.5 = 100.
        const vec2 size = _preview->SlotViewportRect(column, row).GetSize() * _previewRect->GetSize() * toCanvas;
        particles->GetTransform().SetLocalScale(vec3(std::max(size.x, size.y) * SlotShare));
    }
    if (auto* particles = effect.GetComponentInChildren<ParticleEffect>()) TryReload(*particles);
}

}  // namespace game
