/*
 * Opens an SDL window with an OpenGL ES 3.0 context and turns SDL's events into samples for Input.
 * The constructor sets SDL up, makes the window and then the context, and measures them; after
 * that, Poll takes in the events and measures again when the size changes. Positions arrive in the
 * window's points or as fractions of it, y down, and leave as pixels of the screen, y up. The
 * conversions rest on _size and _screen, which Measure sets together.
 */
#include "engine/device/window.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

#include "engine/input/input.h"
#include "engine/render/texture.h"

namespace engine {
namespace {

constexpr int64_t NoTouch = -1;

[[noreturn]] void Fail(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }

// Asked first: SDL's attempts to find one write lines of their own.
bool HasDisplay() {
#if defined(__linux__) && !defined(__ANDROID__)
    return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
#else
    return true;
#endif
}

}  // namespace

Window::Window(const Settings& settings) : _mayBeWide(settings.mayBeWide) {
    // FingerOf knows a free place by this value; a 0 could be the id of a real touch.
    _touches.fill(NoTouch);
    // Without these two hints SDL would also report a touch as a mouse and a mouse as a touch, and
    // one tap would reach Input twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // SDL would otherwise turn an interrupt or termination signal into an SDL_QUIT event.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "Portrait");  // however the phone is held
    if (settings.inMemory)
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    else if (!HasDisplay())
        throw std::runtime_error("no display");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("no display");  // from now on SDL keeps the screen awake

    try {
        // Also SDL's last resort where the display doesn't answer.
        if (!settings.inMemory && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen")
            throw std::runtime_error("the display doesn't answer");
        // SDL applies these attributes when it creates the window and its context, so they have to
        // be set before both.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
        const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
        _window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                   settings.size.x, settings.size.y, flags);
        if (!_window) Fail("no window");
        if (settings.fitsDisplay) FitDisplay(settings.size);
        _context = SDL_GL_CreateContext(_window);
        if (!_context) Fail("no OpenGL ES 3.0");
    } catch (...) {
        // The destructor doesn't run when the constructor throws, so what was made so far is
        // undone here. _window is still null if the failure came before it.
        if (_window) SDL_DestroyWindow(_window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw;
    }
    // In memory there is no display whose refresh is worth waiting for.
    SDL_GL_SetSwapInterval(settings.inMemory ? 0 : 1);
    // SDL may begin with text input switched on; Poll starts it when the input wants text.
    SDL_StopTextInput();
    Measure();
    glClear(GL_COLOR_BUFFER_BIT);
    Present();  // Until the first frame, some systems would show a white window.
}

Window::~Window() {
    // The context goes first, while the window it belongs to still exists.
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::ShowMessage(const char* title, const char* text) {
    if (HasDisplay()) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title, text, nullptr);
}

void Window::SetIcon(const Texture& icon) {
    const int width = icon.GetWidth(), height = icon.GetHeight();
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    if (!surface) return;  // The game does without.
    const auto row = size_t(width) * 4;
    // The texture begins with its lowest row, so with a height of 64 its row 0 goes to row 63 of
    // the surface. Rows are copied one by one because the surface's pitch may be larger than a
    // row's bytes.
    for (int y = 0; y < height; ++y)  // SDL begins with the upper row.
        std::memcpy(static_cast<uint8_t*>(surface->pixels) + size_t(height - 1 - y) * size_t(surface->pitch),
                    icon.GetPixels().data() + size_t(y) * row, row);
    SDL_SetWindowIcon(_window, surface);
    // SDL has made its own copy of the icon.
    SDL_FreeSurface(surface);
}

// Only a desktop tells how wide a window's borders are. A phone's window is its whole screen.
void Window::FitDisplay(const glm::ivec2& most) {
    SDL_Rect room;
    int top, left, bottom, right;
    SDL_PumpEvents();  // The window's manager has told them by now.
    // If either query fails, the window keeps the size and place it was created with.
    if (SDL_GetWindowBordersSize(_window, &top, &left, &bottom, &right) != 0) return;
    if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(_window), &room) != 0) return;
    const glm::ivec2 free(room.w - left - right, room.h - top - bottom);
    const glm::vec2 parts = glm::vec2(free) / glm::vec2(most);
    // The smaller ratio decides, and 1 keeps the window from growing. For 540 x 960 with 1000 x
    // 720 free, the ratios are 1.85 and 0.75, so the window becomes 405 x 720.
    const glm::ivec2 size = glm::vec2(most) * std::min({parts.x, parts.y, 1.0f});
    SDL_SetWindowSize(_window, size.x, size.y);
    // SDL places the inside of the window, without its borders, so the left and top border are
    // added before it is centred in the free room.
    SDL_SetWindowPosition(_window, room.x + left + (free.x - size.x) / 2, room.y + top + (free.y - size.y) / 2);
}

// A desktop's window stands for the whole screen of a phone, so the density of the display it lies on says nothing.
void Window::Measure() {
    SDL_GL_GetDrawableSize(_window, &_size.x, &_size.y);
    // A window of 1600 x 900 that may not be wide gets a screen of 900 x 900 with its corner at
    // (350, 0). One of 540 x 960 is used whole.
    _screen.size = {_mayBeWide ? _size.x : std::min(_size.x, _size.y), _size.y};
    _screen.corner = (_size - _screen.size) / 2;
    _screen.safeMin = {0, 0};
    _screen.safeMax = _screen.size;
}

glm::vec2 Window::ToScreen(float x, float y) const {
    glm::ivec2 points{1, 1};
    SDL_GetWindowSize(_window, &points.x, &points.y);
    const glm::vec2 size = _size, corner = _screen.corner;
    // Points and pixels differ on a dense display. If 800 x 450 points are 1600 x 900 pixels and
    // the corner is (350, 0), the point (400, 100) becomes (800, 700) in the window and (450, 700)
    // on the screen.
    return glm::vec2(x * size.x / points.x, size.y - y * size.y / points.y) - corner;
}

bool Window::IsOnScreen(const glm::vec2& position) const {
    // The screen is as high as the window, so a position can lie beside it only to the left or
    // right.
    return position.x >= 0 && position.x <= float(_screen.size.x);
}

// A finger that went down on the screen counts wherever it goes, and one that went down beside it counts nowhere.
void Window::Feed(Input& input, const FingerSample& sample, bool wentDown) {
    // FingerOf returns Most when it has no place left; such a sample must not index _isBeside.
    if (sample.finger >= FingerSample::Most) return;
    if (wentDown) _isBeside[sample.finger] = !IsOnScreen(sample.position);
    if (!_isBeside[sample.finger]) input.Feed(sample);
    // Cleared only after the check above, so that the release of a press that began beside the
    // screen is held back as well.
    if (!sample.touching) _isBeside[sample.finger] = false;
}

int Window::FingerOf(int64_t touch) {
    // A touch keeps its place until it lifts, and a new one takes the first free place. With
    // touches 7 and 9 in places 0 and 1, lifting 7 frees 0 for the next finger while 9 stays
    // finger 1.
    auto place = std::ranges::find(_touches, touch);
    if (place == _touches.end()) place = std::ranges::find(_touches, NoTouch);
    if (place == _touches.end()) return FingerSample::Most;  // an eleventh finger
    *place = touch;
    return static_cast<int>(place - _touches.begin());
}

void Window::Poll(Input& input) {
    if (input.wantsText != (SDL_IsTextInputActive() == SDL_TRUE))
        input.wantsText ? SDL_StartTextInput() : SDL_StopTextInput();

    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT:
                _closed = true;
                break;
            case SDL_WINDOWEVENT:
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_SIZE_CHANGED:
                        Measure();
                        break;
                    case SDL_WINDOWEVENT_FOCUS_GAINED:
                        _hasFocus = true;
                        break;
                    case SDL_WINDOWEVENT_FOCUS_LOST:
                        _hasFocus = false;
                        break;
                    // Leaves the loop early; events still in the queue wait for the next Poll.
                    case SDL_WINDOWEVENT_MINIMIZED:
                    case SDL_WINDOWEVENT_HIDDEN:
                        _minimised = true;
                        return;  // a phone stops the program when it asks for more: the game saves before that
                    case SDL_WINDOWEVENT_RESTORED:
                    case SDL_WINDOWEVENT_SHOWN:
                        _minimised = false;
                        break;
                }
                break;
            case SDL_MOUSEMOTION:
                // A motion never counts as going down, even with the button held, so a drag that
                // began beside the screen stays ignored when it crosses the edge.
                Feed(input,
                     {.touching = (event.motion.state & SDL_BUTTON_LMASK) != 0,
                      .position = ToScreen(event.motion.x, event.motion.y),
                      .mouse = true},
                     false);
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT)
                    Feed(input,
                         {.touching = event.button.state == SDL_PRESSED,
                          .position = ToScreen(event.button.x, event.button.y),
                          .mouse = true},
                         event.type == SDL_MOUSEBUTTONDOWN);
                break;
            case SDL_MOUSEWHEEL: {
                const glm::vec2 position = ToScreen(event.wheel.mouseX, event.wheel.mouseY);
                if (IsOnScreen(position))
                    input.Feed(WheelSample{position, {event.wheel.preciseX, event.wheel.preciseY}});
                break;
            }
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP: {
                const int finger = FingerOf(event.tfinger.fingerId);
                const bool touching = event.type != SDL_FINGERUP;
                // SDL gives a finger's place as fractions of the window, y down. In a window of
                // 1600 x 900 with its corner at (350, 0), (0.5, 0.25) becomes (450, 675).
                const glm::vec2 place(event.tfinger.x, 1 - event.tfinger.y), size = _size, corner = _screen.corner;
                Feed(input,
                     {.finger = finger,
                      .touching = touching,
                      .position = place * size - corner,
                      .pressure = event.tfinger.pressure},
                     event.type == SDL_FINGERDOWN);
                // The place is freed only after Feed has used its number. Most is no index into
                // _touches.
                if (!touching && finger < FingerSample::Most) _touches[finger] = NoTouch;
                break;
            }
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                // Only the first press of a held key is passed on. The cast needs the values of
                // Key to equal SDL's scancodes.
                if (!event.key.repeat)
                    input.Feed(KeySample{static_cast<Key>(event.key.keysym.scancode), event.type == SDL_KEYDOWN});
                break;
            case SDL_TEXTINPUT:
                input.Feed(TextSample{event.text.text});
                break;
            case SDL_DROPFILE: {
                // The event owns its text, so the path is copied and the text freed before the
                // handlers run; one that throws then leaks nothing.
                const std::filesystem::path file = event.drop.file;
                SDL_free(event.drop.file);
                OnFileDropped.Raise(file);
                break;
            }
        }
    }
}

void Window::Present() { SDL_GL_SwapWindow(_window); }

}  // namespace engine
