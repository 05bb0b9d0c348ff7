#pragma once
// The functions with which the wall screen builds its widgets in code. Sizes are units of the canvas.
#include <functional>
#include <string>

#include "engine/space/math.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/names.h"

namespace game {

struct WallUiKit {
    // A box is measured from the upper left corner of its parent, with y pointing down.
    struct Box {
        float x = 0, y = 0, width = 0, height = 0;
    };

    static void Kill(SceneObject* object);  // at the end of the frame

    static RectTransform& Rect(SceneObject& parent, std::string name, vec2 anchorMin, vec2 anchorMax, vec2 position,
                               vec2 size, vec2 pivot = vec2(0.5f));
    static RectTransform& Rect(SceneObject& parent, std::string name, const Box& box);
    static RectTransform& Stretch(SceneObject& parent, std::string name, float left = 0, float right = 0, float top = 0,
                                  float bottom = 0);
    // Anchors the rectangle to the upper left corner of its parent, and scales it around its own.
    static void Place(RectTransform& rect, const Box& box, float scale = 1);

    static Image& Img(RectTransform& rect, Sprite* sprite, const Color& color = Color::White, bool takesInput = false);
    static engine::Label& Text(RectTransform& rect, std::string text, float size, const Color& color = Color::White,
                               TextAlign align = TextAlign::Center, bool hasOutline = true);
    static engine::Label& Label(SceneObject& parent, std::string name, std::string text, const Color& color,
                                TextAlign align, bool hasOutline, float size, vec2 anchorMin, vec2 anchorMax,
                                vec2 position, vec2 rectSize);
    // The button keeps the action for as long as it exists.
    static PushButton& Btn(RectTransform& rect, Sprite* sprite, std::function<void()> click,
                           const Color& tint = Color::White);
    // A brick from the atlas of the wall's blocks. `size` is its height.
    static RawImage& BrickIcon(SceneObject& parent, std::string name, vec2 anchor, vec2 position, float size);

    // Writes "-12.5% DMG", or "+12.5%" for a gain.
    static void SetReductionText(engine::Label& label, float percent, bool isGain);
    static int64_t SecondsLeft(int64_t ticks);         // rounded up, and never below 0
    static std::string TimeLeftText(int64_t seconds);  // "1h 5m" or "4m 59s"
    static std::string BuildTimeText(int seconds);     // "1h", "5m" or "30s", rounded up
};

}  // namespace game
