/*
 * Queues made-up mouse, finger and wheel events with SDL and checks where the window says the
 * screen was touched. Poll turns the queued events into samples in the Input, and Deliver hands
 * these to subscribers. Places count from the lower left corner of the square, so y is turned
 * round: pixel (31, 0) becomes (1, 40).
 */
#include "engine/device/window.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "engine/input/input.h"

namespace engine {
namespace {

using glm::vec2;

// A square of 40 pixels between two sides of 30.
struct WideWindow : testing::Test {
    void Press(Uint32 type, int x, int y) {
        SDL_Event event{.type = type};
        event.button.button = SDL_BUTTON_LEFT;
        event.button.state = type == SDL_MOUSEBUTTONDOWN ? SDL_PRESSED : SDL_RELEASED;
        event.button.x = x;
        event.button.y = y;
        SDL_PushEvent(&event);
    }
    void Move(int x, int y) {
        SDL_Event event{.type = SDL_MOUSEMOTION};
        event.motion.state = SDL_BUTTON_LMASK;
        event.motion.x = x;
        event.motion.y = y;
        SDL_PushEvent(&event);
    }
    void Touch(Uint32 type, float x, float y) {
        SDL_Event event{.type = type};
        event.tfinger.fingerId = 7;
        // SDL gives finger places as shares of the window: 0.5 and 0.25 of 100 by 40 are pixel
        // (50, 10), or (20, 30) in the square.
        event.tfinger.x = x;
        event.tfinger.y = y;
        SDL_PushEvent(&event);
    }
    // Where the screen was touched since the last call.
    std::vector<vec2> GetTouches() {
        std::vector<vec2> touches;
        const Subscription onFinger = input.OnFinger.Subscribe([&](const FingerSample& sample) {
            if (sample.touching) touches.push_back(sample.position);
        });
        window.Poll(input);
        // One Deliver may keep a finger's next change for a later frame, so a press and its
        // release need more than one call.
        for (int frame = 0; frame < 3; ++frame) input.Deliver();
        return touches;
    }

    Window window{{.title = "test", .size = {100, 40}, .inMemory = true}};
    Input input;
};

TEST_F(WideWindow, CountsFingersFromTheCornerOfItsSquare) {
    EXPECT_EQ(window.GetScreen().size, glm::ivec2(40));

    Press(SDL_MOUSEBUTTONDOWN, 31, 0);
    Move(95, 10);
    Press(SDL_MOUSEBUTTONUP, 95, 10);
    EXPECT_EQ(GetTouches(), (std::vector<vec2>{{1, 40}, {65, 30}})) << "a finger may leave the square";
    // The square begins at x = 30. A press at 29 misses it, and the move to 50 must not make up
    // for that.
    Press(SDL_MOUSEBUTTONDOWN, 29, 10);
    Move(50, 10);
    Press(SDL_MOUSEBUTTONUP, 50, 10);
    EXPECT_EQ(GetTouches(), std::vector<vec2>{}) << "but has to begin in it";

    Touch(SDL_FINGERDOWN, 0.5f, 0.25f);
    Touch(SDL_FINGERUP, 0.5f, 0.25f);
    Touch(SDL_FINGERDOWN, 0.75f, 0.25f);
    Touch(SDL_FINGERUP, 0.5f, 0.25f);
    EXPECT_EQ(GetTouches(), (std::vector<vec2>{{20, 30}}));
}

TEST_F(WideWindow, CountsTheWheelInItsSquareOnly) {
    std::vector<vec2> turns;
    const Subscription onWheel =
        input.OnWheel.Subscribe([&](const WheelSample& turn) { turns.push_back(turn.position); });
    // Only 50 lies between 30 and 70, so one turn is left, at (50 - 30, 40 - 10).
    for (const int x : {10, 50, 80}) {
        SDL_Event event{.type = SDL_MOUSEWHEEL};
        event.wheel.preciseY = 1;
        event.wheel.mouseX = x;
        event.wheel.mouseY = 10;
        SDL_PushEvent(&event);
    }
    window.Poll(input);
    input.Deliver();
    EXPECT_EQ(turns, (std::vector<vec2>{{20, 30}}));
}

}  // namespace
}  // namespace engine
