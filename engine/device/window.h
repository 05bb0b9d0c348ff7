#pragma once
// The place where the game is drawn: a window on the desktop (on a phone, its whole screen), or a surface in memory
// that software draws into where there is neither display nor GPU. Brings the OpenGL ES 3.0 context, current from the
// start and as long as the window lives; what is drawn into framebuffer 0 is what `Present` shows.
#include <array>
#include <bitset>
#include <cstdint>
#include <filesystem>
#include <string>

#include "engine/base/event.h"
#include "engine/device/screen.h"

struct SDL_Window;

namespace engine {

class Input;
class Texture;
struct FingerSample;

class Window {
public:
    struct Settings {
        std::string title;
        glm::ivec2 size{540, 960};
        bool inMemory = false;
        bool fitsDisplay = false;  // a display with less room makes the window smaller, but keeps its shape
        bool mayBeWide = false;  // otherwise a window that is wider than high shows the game in a square in its middle
    };

    // Throws a std::runtime_error that says in one line what is missing. There is one window at a time.
    explicit Window(const Settings& settings);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Tells the player something while there is no game, and returns when he has read it.
    static void ShowMessage(const char* title, const char* text);

    const Screen& GetScreen() const { return _screen; }

    // The square picture by which the system's list of windows shows the game.
    void SetIcon(const Texture& icon);

    // Feeds what the player did since the last call, and follows changes of the window.
    void Poll(Input& input);
    Event<const std::filesystem::path&> OnFileDropped;  // Poll raises it.
    bool HasFocus() const { return _hasFocus; }
    bool IsMinimised() const { return _minimised; }
    bool IsClosed() const { return _closed; }  // the player wants to leave

    // Shows what was drawn. Waits for the display where it can.
    void Present();

private:
    void FitDisplay(const glm::ivec2& most);
    void Measure();
    glm::vec2 ToScreen(float x, float y) const;  // from the window's points, y down
    bool IsOnScreen(const glm::vec2& position) const;
    void Feed(Input& input, const FingerSample& sample, bool wentDown);
    int FingerOf(int64_t touch);

    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    const bool _mayBeWide;
    glm::ivec2 _size{0, 0};  // of the whole window, pixels
    Screen _screen;
    std::array<int64_t, 10> _touches;  // which of the system's touches each finger is; -1 for none
    std::bitset<10> _isBeside;         // fingers that went down beside the screen
    bool _hasFocus = true, _minimised = false, _closed = false;
};

}  // namespace engine
