/*
 * Runs Dear ImGui on the engine's input, renderer and font. Input events only store the finger,
 * the pointer and the wheel; RunPass hands them to the library, runs the body that makes the
 * controls, and turns the draw data into a batch, which is drawn later, on the overlay event.
 * While the body runs, areas and the controls in view are recorded in pixels for hit tests and
 * scripts. The library counts y downwards in panel units and the engine upwards in pixels, so what
 * passes between them is converted.
 */
#include "engine/debug_gui/debug_gui.h"

#include <imgui/imgui.h>
#include <imgui/imgui_internal.h>

#include <algorithm>
#include <bit>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/scope_guard.h"
#include "engine/input/input.h"
#include "engine/render/graphics.h"
#include "engine/render/texture.h"
#include "engine/text/font.h"
#include "engine/text/font_file.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {

constexpr float FontSize = 20;
constexpr float BoxMargin = 7;
constexpr float Gap = 4;              // between two controls
constexpr float SwipeThreshold = 12;  // how far a finger moves before it scrolls
// To the library a tiny negative width means "up to the right edge", while 0 would mean a default
// width.
constexpr float FullWidth = -FLT_MIN;
const ImVec4 Gold{1, 0.8f, 0.25f, 1}, Lit{0.2f, 0.6f, 0.3f, 1};

glm::vec2 ToVector(const ImVec2& vector) { return {vector.x, vector.y}; }

void SetStyle(ImGuiStyle& style) {
    style.WindowPadding = {BoxMargin, BoxMargin};
    style.WindowMinSize = {1, 1};
    style.WindowBorderSize = 0;
    style.WindowRounding = 10;
    style.FrameRounding = style.GrabRounding = 6;
    style.ItemSpacing = {Gap, Gap};
    style.ItemInnerSpacing.x = 10;
    style.ScrollbarSize = 20;
    style.GrabMinSize = 32;

    const ImVec4 usual{0.2f, 0.27f, 0.48f, 1}, hovered{0.26f, 0.35f, 0.6f, 1}, pressed{0.33f, 0.47f, 0.8f, 1};
    ImVec4* colors = style.Colors;
    colors[ImGuiCol_WindowBg] = {0.07f, 0.09f, 0.18f, 0.9f};
    colors[ImGuiCol_Button] = colors[ImGuiCol_FrameBg] = colors[ImGuiCol_ScrollbarGrab] = usual;
    colors[ImGuiCol_ButtonHovered] = colors[ImGuiCol_FrameBgHovered] = colors[ImGuiCol_ScrollbarGrabHovered] = hovered;
    colors[ImGuiCol_ButtonActive] = colors[ImGuiCol_FrameBgActive] = colors[ImGuiCol_ScrollbarGrabActive] = pressed;
    colors[ImGuiCol_CheckMark] = colors[ImGuiCol_SliderGrab] = colors[ImGuiCol_SliderGrabActive] = Gold;
}

// The library makes a frame as high as its text and its padding.
void PushFrameHeight(float height) {
    // A height of 44 gives (44 - 20) / 2 = 12 above and below the text. The caller pops this one
    // variable after its control.
    ImGui::PushStyleVar(ImGuiStyleVar_FramePadding, ImVec2(Gap, (height - FontSize) / 2));
}

}  // namespace

DebugGui::DebugGui(const Component& owner) : _owner(owner), _ui(Ui::Current()), _context(ImGui::CreateContext()) {
    // Without a file name the library doesn't save or load window settings.
    _context->IO.IniFilename = nullptr;
    SetStyle(_context->Style);

    Input& input = *Application::Current().input;
    _subscriptions.Add(input.OnFinger.Subscribe([this](const FingerSample& sample) { Take(sample); }));
    _subscriptions.Add(input.OnWheel.Subscribe([this](const WheelSample& sample) { Take(sample); }));
    _subscriptions.Add(Graphics::Current().OnOverlay.Subscribe([this] {
        if (_owner.IsActiveAndEnabled()) Graphics::Current().Draw(_batch);
    }));
    // The list holds a bare pointer, so the destructor has to take it out again.
    _ui.overlays.push_back(this);
}

DebugGui::~DebugGui() {
    std::erase(_ui.overlays, this);
    ImGui::DestroyContext(_context);
}

// ---- a pass

void DebugGui::RunPass(float scale, const Body& body) {
    ImGui::SetCurrentContext(_context);
    _scale = scale;
    // Controls are numbered from 0 in each pass. One keeps its identity, and so a press in
    // progress, as long as the same number of controls comes before it.
    _controlCount = 0;
    _wasPressed = false;
    _areas.clear();
    _shown.clear();
    // Both calls must precede NewFrame: it locks the font atlas, and reads the screen size, the
    // time and the mouse.
    FitFont();
    FeedInput();
    ImGui::NewFrame();
    // The guard ends the frame even when the body throws, so that the next pass can begin one.
    const ScopeGuard end([this] {
        ImGui::Render();
        FillBatch();
    });
    body();
}

// The letters are drawn in the size that they have on the screen, so that they are sharp at every scale.
void DebugGui::FitFont() {
    constexpr float FewestPixels = 8, MostPixels = 96;
    // At scale 2 the letters are made 40 pixels high, and the global scale of 20 / 40 = 0.5 keeps
    // them 20 units high in the layout. At scale 0.2 the 4 pixels are raised to 8, with a global
    // scale of 2.5.
    const float pixels = std::clamp(std::round(FontSize * _scale), FewestPixels, MostPixels);
    if (pixels == _fontPixels) return;

    ImGuiIO& io = ImGui::GetIO();
    ImFontConfig config;
    config.OversampleH = config.OversampleV = 2;
    io.Fonts->Clear();
    io.Fonts->AddFontFromFileTTF(FindFontFile(Font::Files().regular).c_str(), pixels, &config,
                                 io.Fonts->GetGlyphRangesCyrillic());
    io.FontGlobalScale = FontSize / pixels;

    uint8_t* alphas;
    int width, height;
    // This call builds the atlas, with one byte for each pixel.
    io.Fonts->GetTexDataAsAlpha8(&alphas, &width, &height);
    // The batch of the last pass still points to the texture that is replaced here. FillBatch must
    // run before the batch is drawn again.
    _font = std::make_unique<Texture>(width, height, Texture::Format::Mask);
    _font->SetPixels(0, 0, width, height, {alphas, size_t(width) * height});
    // Noted last, so that the next pass tries again if something above throws.
    _fontPixels = pixels;
}

void DebugGui::FillBatch() {
    _batch.Clear();
    const ImDrawData& data = *ImGui::GetDrawData();
    std::vector<UiVertex> vertices;
    for (int i = 0; i < data.CmdListsCount; ++i) {
        const ImDrawList* list = data.CmdLists[i];
        vertices.clear();
        // The commands of a list share its vertices and differ in their indices and clip edges, so
        // the vertices are converted once.
        for (const ImDrawVert& vertex : list->VtxBuffer)
            vertices.push_back(
                {ToPixels(ToVector(vertex.pos)), ToVector(vertex.uv), std::bit_cast<ColorBytes>(vertex.col)});
        for (const ImDrawCmd& command : list->CmdBuffer) {
            // The edges are left, top, right and bottom, in units.
            const ImVec4& edges = command.ClipRect;
            const Rect clip = ToPixels({edges.x, edges.y}, {edges.z, edges.w});
            _batch.Add({_font.get(), nullptr, {clip.min, clip.max}}, vertices,
                       {list->IdxBuffer.Data + command.IdxOffset, command.ElemCount});
        }
    }
}

glm::vec2 DebugGui::ToPixels(glm::vec2 place) const {
    // At scale 2 on a screen 1000 pixels high, (10, 20) becomes (20, 1000 - 40) = (20, 960).
    return {place.x * _scale, float(Application::Current().screen.size.y) - place.y * _scale};
}

Rect DebugGui::ToPixels(glm::vec2 upperLeft, glm::vec2 lowerRight) const {
    // Turning y over makes the lower edge the minimum. On the same screen, (10, 20) to (30, 50)
    // becomes (20, 900) to (60, 960).
    return {ToPixels({upperLeft.x, lowerRight.y}), ToPixels({lowerRight.x, upperLeft.y})};
}

// ---- fingers

// The first finger that touches down on an area is the library's mouse until it lifts.
void DebugGui::Take(const FingerSample& sample) {
    if (_finger && *_finger != sample.finger) return;
    if (!_finger && sample.touching) {
        const auto& fingers = Application::Current().input->GetFingers();
        const auto finger = std::ranges::find(fingers, sample.finger, &Finger::index);
        // Only a touch that has just begun can take the panel. A finger that slides onto it from
        // elsewhere can't.
        const bool hasBegun = finger != fingers.end() && finger->phase == Finger::Phase::Began;
        if (!hasBegun || _ui.FindOverlayAt(sample.position) != this) return;
        _gesture = Gesture::Press;
    } else if (!_finger && !sample.mouse) {
        // A mouse without a pressed button goes on from here, so that the controls can show that
        // it is over them.
        return;
    }
    // The pointer is kept when the finger lifts, because the library must see the release at the
    // place where it happened.
    _finger = sample.touching ? std::optional(sample.finger) : std::nullopt;
    _pointer = sample.position;
    _hovers = sample.mouse;
}

void DebugGui::Take(const WheelSample& sample) {
    if (_finger || _ui.FindOverlayAt(sample.position) != this) return;
    _pointer = sample.position;
    _wheelNotches += sample.notches.y;
}

void DebugGui::FeedInput() {
    constexpr float ShortestFrame = 1e-4f;  // seconds; the library refuses 0
    const glm::vec2 screen = Application::Current().screen.size;
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {screen.x / _scale, screen.y / _scale};
    io.DeltaTime = std::max(Clock::Current().GetUnscaledDelta(), ShortestFrame);
    // The library takes this far negative place to mean that there is no mouse.
    io.MousePos =
        _pointer ? ImVec2(_pointer->x / _scale, (screen.y - _pointer->y) / _scale) : ImVec2(-FLT_MAX, -FLT_MAX);
    io.MouseDown[ImGuiMouseButton_Left] = _finger.has_value();
    // The notches gathered since the last pass are used up here, so a second pass in the same
    // frame doesn't scroll again.
    io.MouseWheel = std::exchange(_wheelNotches, 0);
    // The library has its copy of the place for this pass. From the next one on, a lifted finger
    // leaves no control highlighted.
    if (!_finger && !_hovers) _pointer.reset();
}

// A finger that moves up or down scrolls the current window, and no longer presses the control on which it began.
void DebugGui::FollowSwipe() {
    const ImGuiIO& io = ImGui::GetIO();
    const ImVec2 start = io.MouseClickedPos[ImGuiMouseButton_Left];
    // The place where the press began decides, so a finger that leaves the window while it swipes
    // still scrolls it.
    if (!_finger || !ImGui::GetCurrentWindow()->InnerRect.Contains(start)) return;
    // The distance is in units: from 100, a move to 112 is still a press and one to 113 is a
    // swipe. Slide never turns into Swipe, so a slider in use keeps its finger.
    if (_gesture == Gesture::Press && std::abs(io.MousePos.y - start.y) > SwipeThreshold) _gesture = Gesture::Swipe;
    if (_gesture != Gesture::Swipe) return;
    // No control is active after this, so lifting the finger doesn't count as a click on the
    // button below it.
    ImGui::ClearActiveID();
    // The content follows the finger: a move of 8 units up changes a scroll position of 50 to 58.
    ImGui::SetScrollY(ImGui::GetScrollY() - io.MouseDelta.y);
}

bool DebugGui::Covers(glm::vec2 screenPoint) const {
    // The areas of the last pass remain when the owner is disabled. Without this check an unseen
    // panel would still take fingers.
    return _owner.IsActiveAndEnabled() &&
           std::ranges::any_of(_areas, [=](const Rect& area) { return area.Contains(screenPoint); });
}

bool DebugGui::IsPointerOver() const { return Covers(Application::Current().input->GetPointer()); }

std::vector<ShownElement> DebugGui::ListShown() const {
    return _owner.IsActiveAndEnabled() ? _shown : std::vector<ShownElement>();
}

// ---- areas

DebugGui::Place DebugGui::GetSafeArea() const {
    const Screen& screen = Application::Current().screen;
    // The upper edge is safeMax.y. With a screen 1000 pixels high, safeMax.y of 960 and scale 2,
    // the corner lies at y = 20.
    return {glm::vec2(screen.safeMin.x, float(screen.size.y) - screen.safeMax.y) / _scale,
            (screen.safeMax - screen.safeMin) / _scale};
}

void DebugGui::Area(const std::string& name, glm::vec2 corner, glm::vec2 size, const Body& body) {
    Window(name, {corner, size}, false, body);
}

void DebugGui::Box(const std::string& name, glm::vec2 corner, glm::vec2 size, const Body& body) {
    Window(name, {corner, size}, true, body);
}

void DebugGui::Window(const std::string& name, const Place& place, bool isBox, const Body& body) {
    // The library would fit a window of size 0 to its contents. Here an empty area has no window,
    // and its body doesn't run.
    if (place.size.x <= 0 || place.size.y <= 0) return;
    // Recorded before the body runs, so that IsPointerOver already counts this area inside it.
    _areas.push_back(ToPixels(place.corner, place.corner + place.size));
    constexpr ImGuiWindowFlags Fixed = ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove |
                                       ImGuiWindowFlags_NoNav | ImGuiWindowFlags_NoScrollWithMouse;
    const float margin = isBox ? BoxMargin : 0;
    ImGui::SetNextWindowPos({place.corner.x, place.corner.y});
    ImGui::SetNextWindowSize({place.size.x, place.size.y});
    ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, ImVec2(margin, margin));
    ImGui::Begin(name.c_str(), nullptr, isBox ? Fixed : Fixed | ImGuiWindowFlags_NoBackground);
    // Begin has taken the margin over, so it is popped before the body can open windows that would
    // inherit it.
    ImGui::PopStyleVar();
    // End is due whatever Begin returns, and also when the body throws.
    const ScopeGuard end(ImGui::End);
    Group(name, body);
}

void DebugGui::ScrollView(int controlsBelow, const Body& body) {
    // A negative height leaves that much free below: two controls need 2 * (44 + 4) = 96 units.
    // With 0 controls the view takes all the rest.
    const bool isSeen = ImGui::BeginChild("Scroll view", {0, -float(controlsBelow) * (ControlHeight + Gap)});
    const ScopeGuard end(ImGui::EndChild);
    if (!isSeen) return;
    // This comes before the body, so that a swipe takes the press away before the controls look at
    // it.
    FollowSwipe();
    body();
}

void DebugGui::Group(const std::string& name, const Body& body) {
    // Cutting back to the old length restores the path even after a throw: "Panel/" grows to
    // "Panel/Houses/" and returns to 6 letters.
    const ScopeGuard leave([this, length = _path.size()] { _path.resize(length); });
    _path += name + '/';
    body();
}

// ---- controls

// The library tells controls apart by what follows "###". Texts can't serve for that: they change, and may be equal.
std::string DebugGui::MakeLabel(const std::string& text) { return text + "###" + std::to_string(_controlCount++); }

// A control counts as shown while its middle is in view.
void DebugGui::ListLastControl(std::string_view name, const std::string& text, bool isPressable) {
    // The library only remembers the rectangle of its last item, so this call must come before
    // another item is made.
    const ImVec2 middle = ImRect(ImGui::GetItemRectMin(), ImGui::GetItemRectMax()).GetCenter();
    if (!ImGui::GetCurrentWindow()->ClipRect.Contains(middle)) return;
    _shown.push_back({_path + std::string(name), ToPixels(ToVector(middle)), isPressable, text, &_owner.GetObject()});
}

void DebugGui::Label(std::string_view name, const std::string& text) {
    // The "%s" keeps a percent sign in the text from being read as a format.
    ImGui::TextWrapped("%s", text.c_str());
    ListLastControl(name, text, false);
}

void DebugGui::Heading(const std::string& text) {
    ImGui::PushStyleColor(ImGuiCol_Text, Gold);
    Label("Heading", text);
    ImGui::PopStyleColor();
}

void DebugGui::Space(float height) { ImGui::SetCursorPosY(ImGui::GetCursorPosY() + height); }

bool DebugGui::LitButton(std::string_view name, const std::string& text, glm::vec2 size, bool isLit) {
    // Two colours are pushed in either case, to match the pop below. An unlit button pushes those
    // already in force.
    for (const ImGuiCol part : {ImGuiCol_Button, ImGuiCol_ButtonHovered})
        ImGui::PushStyleColor(part, isLit ? Lit : ImGui::GetStyleColorVec4(part));
    const bool isPressed = ImGui::Button(MakeLabel(text).c_str(), {size.x, size.y});
    ImGui::PopStyleColor(2);
    ListLastControl(name, text, true);
    // An earlier press in the same pass must not be lost, hence no plain assignment.
    _wasPressed |= isPressed;
    return isPressed;
}

bool DebugGui::Button(std::string_view name, const std::string& text, float height) {
    return LitButton(name, text, {FullWidth, height}, false);
}

std::optional<bool> DebugGui::ToggleButton(const std::string& text, bool isOn) {
    return LitButton(text, text, {FullWidth, ControlHeight}, isOn) ? std::optional(!isOn) : std::nullopt;
}

std::optional<bool> DebugGui::Checkbox(std::string_view name, const std::string& text, bool isOn) {
    PushFrameHeight(ControlHeight);
    // The library flips the local copy. The caller's value changes only when it stores the result.
    const bool hasChanged = ImGui::Checkbox(MakeLabel(text).c_str(), &isOn);
    ImGui::PopStyleVar();
    ListLastControl(name, text, true);
    _wasPressed |= hasChanged;
    return hasChanged ? std::optional(isOn) : std::nullopt;
}

std::optional<size_t> DebugGui::SelectionGrid(const std::string& name, std::span<const char* const> texts,
                                              size_t selected, size_t columns, float height) {
    // The rows are rounded up: 5 texts in 2 columns need (5 + 1) / 2 = 3. There must be at least
    // one column.
    const glm::vec2 counts(columns, (texts.size() + columns - 1) / columns);
    // Cells have one gap fewer than their count, so one is added before dividing: 300 units in 2
    // columns give 304 / 2 - 4 = 148, and 148 + 4 + 148 = 300.
    const glm::vec2 cell = (glm::vec2(ImGui::GetContentRegionAvail().x, height) + Gap) / counts - Gap;
    std::optional<size_t> chosen;
    Group(name, [&] {
        for (size_t i = 0; i < texts.size(); ++i) {
            if (i % columns != 0) ImGui::SameLine();
            // A press on the selected button returns nothing, but WasPressed still reports it.
            if (LitButton(texts[i], texts[i], cell, i == selected) && i != selected) chosen = i;
        }
    });
    return chosen;
}

std::optional<float> DebugGui::Slider(std::string_view name, float value, float min, float max, float height) {
    PushFrameHeight(height);
    ImGui::SetNextItemWidth(FullWidth);
    // The empty format hides the number, and NoRoundToFormat keeps the value from being rounded to
    // that format's digits.
    const bool hasMoved = ImGui::SliderFloat(MakeLabel("").c_str(), &value, min, max, "",
                                             ImGuiSliderFlags_NoInput | ImGuiSliderFlags_NoRoundToFormat);
    ImGui::PopStyleVar();
    // The slider is active from the press on, before the finger has moved far enough for a swipe,
    // so a drag that drifts up or down doesn't scroll.
    if (ImGui::IsItemActive()) _gesture = Gesture::Slide;
    ListLastControl(name, "", true);
    return hasMoved ? std::optional(value) : std::nullopt;
}

}  // namespace engine
