// How the view opens, follows the wall manager and closes.
#include "game/screens/wall/wall_screen_view.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/canvas.h"
#include "game/core/localization/localization.h"
#include "game/screens/cards/previews/interactable_rotator.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/preview/wall_camera_controller.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/screens/wall/wall_hashes.h"
#include "game/screens/wall/wall_screen.h"
#include "game/screens/wall/wall_slot.h"
#include "game/ui/buttons/button_handlers.h"
#include "game/wall_meta/wall_layout.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

REGISTER(WallScreenView)
REGISTER(WallScreenMemory)

namespace {

constexpr double TickSeconds = 1;
constexpr int Left = 0, Right = 1;

}  // namespace

WallScreenMemory& WallScreenMemory::Get() {
    return Application::Current().container->GetOrRegister<WallScreenMemory>();
}

WallScreenView::WallScreenView() = default;
WallScreenView::~WallScreenView() = default;

WallScreenView* WallScreenView::Current() { return WallScreenMemory::Get()._current.Get(); }
Event<bool>& WallScreenView::OnVisibilityChanged() { return WallScreenMemory::Get()._onVisibilityChanged; }
WallPreview& WallScreenView::Preview() const { return *_preview; }

// ---- opening

WallScreenView* WallScreenView::Open(WallScreen* host) {
    if (Current()) return Current();
    if (!WallManager::Instance() || !host) return nullptr;

    RectTransform* board = host->_board.Get();
    if (!board) {
        board = &WallUiKit::Rect(host->_safeArea->GetObject(), "WallBoard", {0, 0, BoardWidth, 2009});
        board->GetObject().SetSiblingIndex(0);
    }
    SceneObject& dynamic = WallUiKit::Stretch(board->GetObject(), "WallDynamic").GetObject();
    dynamic.SetSiblingIndex(0);
    auto& view = dynamic.AddComponent<WallScreenView>();
    view._host = host;
    view._root = Cast<RectTransform>(&host->GetTransform());
    view._safe = host->_safeArea;
    view._board = board;
    view._ownsBoard = !host->_board;
    view._hostCanvas = Canvas::FindAbove(host->GetObject());
    view._wallManager = WallManager::Instance();
    view._assets = WallUiAssets::Instance();
    // An empty bundle stands in for one that can't be read. The screen then works without its art.
    if (!view._assets) view._assets = &Application::Current().container->GetOrRegister<WallUiAssets>();
    view._uiManager = host->_uiManager;

    view.RecordHostSorting();
    view.Build();
    WallScreenMemory& memory = WallScreenMemory::Get();
    memory._current = &view;
    view.SetMenuAside();
    view._wallManager->MarkIntroSeen();
    OnVisibilityChanged().Raise(true);
    if (memory._pendingCol >= 0) view.SelectPending().Forget();
    return &view;
}

void WallScreenView::Build() {
    if (const SceneObject* tabBar = _hostCanvas->GetRoot().GetObject().FindBelow("ButtonsPanel")) {
        _navPanel = Cast<RectTransform>(&tabBar->GetTransform());
        for (Graphic* graphic : tabBar->GetComponentsInChildren<Graphic>(Inactive::Include))
            _navGraphics.emplace_back(graphic);
    }
    _built = _host->_builtCount;
    _hint = _host->_hint;
    if (_hint) _hint->GetObject().SetActive(true);

    BuildPreview();
    BuildSlots(WallUiKit::Stretch(_previewRect->GetObject(), "SlotLayer").GetObject());
    WhileAlive(_preview->FramingChanged.Subscribe([this] { AnchorSlots(); }));
    _edgeHints = {BuildEdgeHint("WallEdgeHint_L", Left), BuildEdgeHint("WallEdgeHint_R", Right)};

    _boardInput = _board->GetObject().GetComponent<AlphaGroup>();
    if (!_boardInput) _boardInput = &_board->GetObject().AddComponent<AlphaGroup>();
    _onChanged = _wallManager->OnChanged.Subscribe([this] { OnManagerChanged(); });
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
    _hash = HashLevels(_wallManager->State());

    _camera = &frame.AddComponent<WallCameraController>();
    _camera->Initialize(*_preview, *_previewRect);
    frame.AddComponent<WallCameraInput>().Owner = _camera;
}

void WallScreenView::RecordHostSorting() {
    for (const auto& child : _hostCanvas->GetRoot().GetObject().GetChildren())
        if (auto* canvas = child->GetComponent<Canvas>())
            _hostSorting.push_back(
                {canvas, canvas->GetSortingOrder(), canvas->GetSortingLayer(), canvas->OverridesSorting()});
}

// The rotators of the menu's previews would take the fingers that are meant for the wall.
void WallScreenView::SetMenuAside() {
    const Scenes& scenes = Scenes::Current();
    for (const InteractableRotator* rotator : scenes.FindComponents<InteractableRotator>())
        for (Graphic* graphic : rotator->GetObject().GetComponentsInChildren<Graphic>(Inactive::Include)) {
            if (!graphic->CatchesPointers()) continue;
            graphic->SetCatchesPointers(false);
            _menuBlocked.emplace_back(graphic);
        }
    for (const Version* label : scenes.FindComponents<Version>()) {
        label->GetObject().SetActive(false);
        _hiddenLabels.emplace_back(&label->GetObject());
    }
}

// ---- closing

void WallScreenView::CloseCurrent(bool deactivate) {
    WallScreenView* view = std::exchange(WallScreenMemory::Get()._current, nullptr).Get();
    if (!view) return;
    // The view lives until the frame ends, and another one may open before that. So it gives everything back now.
    view->RestoreMenu();
    view->ReleaseHost();
    if (deactivate) view->GetObject().SetActive(false);
    WallUiKit::Kill(&view->GetObject());
    OnVisibilityChanged().Raise(false);
}

void WallScreenView::OnDisable() {
    for (Slot& slot : _slots)
        if (slot.CompletionStart >= 0) EndCompletion(slot);
}

void WallScreenView::OnDestroy() {
    _closed = true;
    RestoreMenu();
    ReleaseHost();
    if (Current() != this) return;
    WallScreenMemory::Get()._current = nullptr;
    OnVisibilityChanged().Raise(false);
}

void WallScreenView::RestoreMenu() {
    for (const auto& label : std::exchange(_hiddenLabels, {}))
        if (label) label->SetActive(true);
    for (const auto& graphic : std::exchange(_menuBlocked, {}))
        if (graphic) graphic->SetCatchesPointers(true);
    for (const HostSorting& sorting : std::exchange(_hostSorting, {})) {
        if (!sorting.Canvas) continue;
        if (sorting.Override)
            sorting.Canvas->SetSorting(sorting.Layer, sorting.Order);
        else
            sorting.Canvas->InheritSorting();
    }
}

void WallScreenView::ReleaseHost() {
    _onChanged = {};
    if (_preview) {
        _preview->GetObject().SetActive(false);  // The next preview stands in the same place.
        WallUiKit::Kill(&_preview->GetObject());
    }
    if (_boardInput) std::exchange(_boardInput, nullptr)->SetCatchesPointers(true);
    HidePopup();
    if (_ownsBoard && _board) WallUiKit::Kill(&_board->GetObject());
    _host = nullptr;
}

// ---- selection

void WallScreenView::SelectWhenOpen(int column, int row) {
    if (Current()) return Current()->SelectSlot(column, row, false);
    WallScreenMemory::Get()._pendingCol = column;
    WallScreenMemory::Get()._pendingRow = row;
}

void WallScreenView::ResetPending() { WallScreenMemory::Get()._pendingCol = -1; }

Task<> WallScreenView::SelectPending() {
    co_await NextFrame();
    WallScreenMemory& memory = WallScreenMemory::Get();
    if (IsCurrent()) SelectSlot(std::exchange(memory._pendingCol, -1), memory._pendingRow, false);
}

void WallScreenView::SelectSlot(int column, int row, bool claimIfReady) {
    if (!FindSlot(column, row)) return;
    if (claimIfReady && IsReady(column, row)) return ClaimAt(column, row);
    // What is paid for can be reached, also when new settings have locked its slot since.
    const bool isClosed =
        _wallManager->IsSlotLocked(column, row) || _wallManager->State().Get(column, row) >= WallBuildState::MaxState();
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

void WallScreenView::OnManagerChanged() {
    const int32_t hash = HashLevels(_wallManager->State());
    if (std::exchange(_hash, hash) != hash) _preview->Rebuild(_wallManager->State());
    Refresh();
}

void WallScreenView::OnAppPause(bool isPaused) {
    if (!isPaused) Refresh();
}

void WallScreenView::Refresh() {
    if (_slots.empty() || !_host) return;
    _nextTick = Clock::Current().GetUnscaledTime() + TickSeconds;
    const bool hasJob = _wallManager->JobState() != WallJobState::None;  // This also brings the timers up to date.
    _displayedJob = JobsKey();
    // The popup's details fade in again when another slot is selected or a level has changed.
    const int32_t presentation = ((_col * 10 + _row) * 397) ^ _hash;
    if (std::exchange(_presentationKey, presentation) != presentation) _detailTween.Restart();
    _preview->SyncGhost(*_wallManager);

    const auto freeSlot = _wallManager->IsTutorialBuildPending() ? TryGetTutorialSlot() : std::nullopt;
    int built = 0;
    for (Slot& slot : _slots) {
        built += _wallManager->State().Get(slot.C, slot.R) > 0;
        RefreshSlot(slot, freeSlot && slot.IsAt(freeSlot->column, freeSlot->row));
    }
    if (_built) {
        const std::string& format = _host->_builtCountFormat;
        _built->SetText(Format(format.empty() ? "{0}/{1}" : format, built, _slots.size()));
    }

    if (HasSelection())
        ShowPopup();
    else
        HidePopup();
    _boardInput->SetCatchesPointers(!HasSelection());
    _camera->SetBlocked(HasSelection());
    if (_hint) _hint->SetText(HintText(hasJob));
    AnchorSlots();
    if (HasSelection() && _popup) FillPopup();
}

// The key changes when a job begins, becomes ready or is claimed.
int32_t WallScreenView::JobsKey() const {
    int32_t key = _wallManager->JobCount();
    for (const auto& job : _wallManager->Jobs())
        key = HashStep(key, job->Column * 20 + job->Row * 2 + (job->RemainingTicks < 1));
    return key & 0xFFFFF;
}

std::string WallScreenView::HintText(bool hasJob) const {
    if (_wallManager->AnyReady()) return Localization::GetTranslation("Wall.HintClaim");
    const int jobs = _wallManager->JobCount();
    if (jobs >= 2) return Format(Localization::GetTranslation("Wall.HintBuildingMany"), jobs);
    return Localization::GetTranslation(hasJob ? "Wall.HintBuilding" : "Wall.HintBuild");
}

void WallScreenView::OnUpdate() {
    if (!_host) return;
    const Clock& clock = Clock::Current();
    Fit();
    UpdateEdgeHints();
    for (Slot& slot : _slots) {
        if (slot.CompletionStart >= 0) AdvanceCompletion(slot);
        slot.TagFade->SetAlpha(slot.TagAlpha);
        slot.BadgeFade->SetAlpha(
            MoveToward(slot.BadgeFade->GetAlpha(), slot.BadgeAlpha, clock.GetUnscaledDelta() / TagFadeIn));
    }
    if (_popup && IsRunning(_col, _row)) ShowDuration(DoneFraction(_col, _row));
    if (clock.GetUnscaledTime() >= _nextTick) Tick();
}

void WallScreenView::Tick() {
    _nextTick = Clock::Current().GetUnscaledTime() + TickSeconds;
    if (JobsKey() != _displayedJob) return Refresh();
    for (const Slot& slot : _slots)
        if (Slot::IsShown(slot.Badge) && IsRunning(slot.C, slot.R)) UpdateTimer(slot);
    if (_popup && IsRunning(_col, _row)) ShowRunningJob();
}

// ---- edge hints

WallScreenView::EdgeHint WallScreenView::BuildEdgeHint(std::string name, int side) {
    constexpr float Inset = 39, StrokeOffset = 14, StrokeAngle = 45;
    constexpr vec2 StrokeSize{8, 42}, Center{0.5f};
    const float outwards = side == Left ? -1 : 1;
    const vec2 anchor(side, 0.5f);
    RectTransform& rect = WallUiKit::Rect(_previewRect->GetObject(), std::move(name), anchor, anchor,
                                          {-outwards * Inset, 0}, vec2(WallCameraController::HintSize));
    const auto panToTarget = [this, side] {
        const int target = _edgeHints[side].target;
        if (target >= 0 && !HasSelection()) _camera->PanTo(_slots[target].C, _slots[target].R);
    };
    WallUiKit::Btn(rect, nullptr, panToTarget, {0, 0, 0, 0.25f});
    for (const int index : {0, 1}) {
        const float upwards = index == 0 ? 1 : -1;
        RectTransform& stroke = WallUiKit::Rect(rect.GetObject(), Format("Stroke{0}", index), Center, Center,
                                                {0, upwards * StrokeOffset}, StrokeSize);
        stroke.SetLocalEulerAngles({0, 0, outwards * upwards * StrokeAngle});
        WallUiKit::Img(stroke, nullptr);
    }
    auto& fade = rect.GetObject().AddComponent<AlphaGroup>();
    fade.SetAlpha(0);
    fade.SetCatchesPointers(false);
    return {.fade = &fade};
}

void WallScreenView::UpdateEdgeHints() {
    const float seconds = Clock::Current().GetUnscaledDelta();
    for (const int side : {Left, Right}) {
        EdgeHint& hint = _edgeHints[side];
        hint.target = -1;
        float nearest = std::numeric_limits<float>::infinity();
        for (int i = 0; i < std::ssize(_slots); ++i) {
            const Rect& viewport = _slots[i].Viewport;
            const bool isBeyond = side == Left ? viewport.min.x < 0 : viewport.max.x > 1;
            const float distance = std::abs(side == Left ? viewport.max.x : viewport.min.x - 1);
            if (!_slots[i].Attention || !isBeyond || distance >= nearest) continue;
            nearest = distance;
            hint.target = i;
        }
        const bool isWanted = hint.target >= 0 && !HasSelection();
        const float fadeTime = isWanted ? WallCameraController::HintFadeIn : WallCameraController::HintFadeOut;
        hint.fade->SetAlpha(MoveToward(hint.fade->GetAlpha(), isWanted ? 1.f : 0.f, seconds / fadeTime));
        if (hint.fade->CatchesPointers() != isWanted) hint.fade->SetCatchesPointers(isWanted);
    }
}

// ---- for the tutorial

std::optional<WallScreenView::TutorialSlot> WallScreenView::TryGetTutorialSlot() const {
    float sum = 0;
    int built = 0;
    for (const Slot& slot : _slots) {
        if (_wallManager->State().Get(slot.C, slot.R) < 1) continue;
        sum += _wallManager->Layout().Columns[slot.C].CenterX;
        ++built;
    }
    const float middle = built > 0 ? sum / float(built) : 0;
    const std::optional<TutorialSlot> empty = FindTutorialSlot(middle, false);
    return empty ? empty : FindTutorialSlot(middle, true);
}

// Slots to the left of the wall's middle come first. Then the lowest level counts, then the nearest column and the
// bottom row.
std::optional<WallScreenView::TutorialSlot> WallScreenView::FindTutorialSlot(float middle, bool wantsBuilt) const {
    std::optional<TutorialSlot> best;
    std::pair<bool, float> bestRank;
    for (const Slot& slot : _slots) {
        const int level = _wallManager->State().Get(slot.C, slot.R);
        const bool hasLevel = wantsBuilt ? level > 0 && level < WallBuildState::MaxState() : level == 0;
        if (!hasLevel || !WallPreview::IsShown(slot.C)) continue;
        if (_wallManager->IsSlotLocked(slot.C, slot.R) || _wallManager->JobAt(slot.C, slot.R)) continue;
        const float offset = _wallManager->Layout().Columns[slot.C].CenterX - middle;
        const std::pair rank(offset >= 0, float(level) * 1000 + std::abs(offset) * 10 + float(slot.R));
        if (best && rank >= bestRank) continue;
        best = {slot.C, slot.R, &slot.Button->GetRect()};
        bestRank = rank;
    }
    return best;
}

std::optional<Rect> WallScreenView::TryGetWallViewportRect() const {
    std::optional<Rect> whole;
    for (const Slot& slot : _slots) {
        if (!WallPreview::IsShown(slot.C)) continue;
        const Rect rect = _preview->SlotViewportRect(slot.C, slot.R);
        whole = whole ? Rect{glm::min(whole->min, rect.min), glm::max(whole->max, rect.max)} : rect;
    }
    return whole;
}

}  // namespace game
