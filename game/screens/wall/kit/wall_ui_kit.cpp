/*
 * Builds the rectangles, images, labels and buttons of the wall screen in code, and words its
 * numbers and times. The widget functions work in layers: Rect makes the object, Img or Text adds
 * what is seen, and Btn puts sound, action and press effects on top of an image. Fonts and the
 * atlas come from the shared wall assets, and widgets are still made when those can't be read. The
 * text functions keep no state.
 */
#include "game/screens/wall/kit/wall_ui_kit.h"

#include "engine/base/date_time.h"
#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/press_look.h"
#include "game/core/layers.h"
#include "game/core/localization/localization.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/kit/wall_widgets.h"
#include "game/ui/buttons/button_handlers.h"

namespace game {

namespace {

constexpr float SmallestFont = 30;
constexpr vec2 UpperLeft{0, 1};
constexpr int SecondsInMinute = 60, SecondsInHour = 3600;

}  // namespace

// The button of the kit holds the subscription of its own action.
class WallKitButton : public PushButton {
    REFLECTED(WallKitButton, PushButton)

public:
    // The subscription lives as long as the button, so callers needn't store it. Whatever the
    // action captures must remain valid for that time.
    void SetAction(std::function<void()> click) { WhileAlive(OnPushed.Subscribe(std::move(click))); }
};
REGISTER(WallKitButton)

void WallUiKit::Kill(SceneObject* object) {
    // None is accepted, so callers needn't check before they clear something away.
    if (object) object->Destroy();
}

// ---- rectangles

RectTransform& WallUiKit::Rect(SceneObject& parent, std::string name, vec2 anchorMin, vec2 anchorMax, vec2 position,
                               vec2 size, vec2 pivot) {
    RectTransform& rect = RectTransform::Create(std::move(name), parent);
    rect.GetObject().SetLayer(UiLayer);
    return rect.SetAnchors(anchorMin, anchorMax).SetPivot(pivot).SetAnchoredPosition(position).SetSizeDelta(size);
}

RectTransform& WallUiKit::Rect(SceneObject& parent, std::string name, const Box& box) {
    // A box counts y downwards from the parent's upper left corner, while the position counts
    // upwards, hence the minus. A box at (10, 20) with a size of 100 x 50 gets the position (10,
    // -20) and reaches from 20 to 70 below the top edge.
    return Rect(parent, std::move(name), UpperLeft, UpperLeft, {box.x, -box.y}, {box.width, box.height}, UpperLeft);
}

RectTransform& WallUiKit::Stretch(SceneObject& parent, std::string name, float left, float right, float top,
                                  float bottom) {
    // Mind the order: the insets go on as left, bottom, right, top, unlike the parameters.
    return Rect(parent, std::move(name), vec2(0), vec2(1), vec2(0), vec2(0)).Stretch({left, bottom, right, top});
}

// The slots are placed in every frame of a gesture, so only what differs is set.
void WallUiKit::Place(RectTransform& rect, const Box& box, float scale) {
    const vec2 position(box.x, -box.y), size(box.width, box.height);
    // A rectangle made with other anchors or another pivot is brought to the upper left corner
    // first, since the position below is meant from there. The scale then also grows from that
    // corner.
    if (rect.GetAnchorMin() != UpperLeft || rect.GetAnchorMax() != UpperLeft) rect.SetAnchor(UpperLeft);
    if (rect.GetPivot() != UpperLeft) rect.SetPivot(UpperLeft);
    if (rect.GetAnchoredPosition() != position) rect.SetAnchoredPosition(position);
    if (rect.GetSizeDelta() != size) rect.SetSizeDelta(size);
    if (rect.GetLocalScale() != vec3(scale)) rect.SetLocalScale(vec3(scale));
}

// ---- widgets

Image& WallUiKit::Img(RectTransform& rect, Sprite* sprite, const Color& color, bool takesInput) {
    auto& image = rect.GetObject().AddComponent<Image>();
    image.SetSprite(sprite);
    image.SetColor(color);
    image.SetCatchesPointers(takesInput);
    return image;
}

Label& WallUiKit::Text(RectTransform& rect, std::string text, float size, const Color& color, TextAlign align,
                       bool hasOutline) {
    auto& label = rect.GetObject().AddComponent<engine::Label>();
    // Without the assets the label keeps the style it was created with. An outline that is missing
    // from the asset falls back to the plain font.
    if (const WallUiAssets* assets = WallUiAssets::Instance())
        label.SetStyle(hasOutline && assets->FontOutline ? assets->FontOutline.Get() : assets->Font.Get());
    label.SetText(std::move(text));
    // The upper limit never drops below the lower one: a size of 24 gives 30 to 30, and a size of
    // 48 gives 30 to 48.
    label.SetAutomaticSize(SmallestFont, std::max(SmallestFont, size));
    label.SetAutomaticSize(false);
    label.SetItalic(true);
    label.SetColor(color);
    label.SetAlign(align, TextPlace::Middle);
    label.SetWraps(true);
    label.SetOverflow(Overflow::Cut);
    return label;
}

Label& WallUiKit::Label(SceneObject& parent, std::string name, std::string text, const Color& color, TextAlign align,
                        bool hasOutline, float size, vec2 anchorMin, vec2 anchorMax, vec2 position, vec2 rectSize) {
    RectTransform& rect = Rect(parent, std::move(name), anchorMin, anchorMax, position, rectSize);
    return Text(rect, std::move(text), size, color, align, hasOutline);
}

PushButton& WallUiKit::Btn(RectTransform& rect, Sprite* sprite, std::function<void()> click, const Color& tint) {
    SceneObject& object = rect.GetObject();
    // The image has to catch pointers, or the button would get no presses. It is also the picture
    // that PressLook tints below.
    Image& image = Img(rect, sprite, tint, true);
    object.AddComponent<ControlClickSound>();
    auto& button = object.AddComponent<WallKitButton>();
    // An empty function isn't subscribed, because calling it on a push would throw.
    if (click) button.SetAction(std::move(click));
    auto& look = object.AddComponent<PressLook>();
    look.SetTarget(&image);
    look.SetTints({0.85f, 0.85f, 0.85f, 1}, {0.55f, 0.55f, 0.55f, 1});
    // A pressed scale of 1 leaves the size alone here, so that PressLook and WallPressScale don't
    // both change it.
    look.SetPressedScale(1);
    object.AddComponent<WallPressScale>();
    return button;
}

RawImage& WallUiKit::BrickIcon(SceneObject& parent, std::string name, vec2 anchor, vec2 position, float size) {
    constexpr float Proportion = 1.45f;
    // The icon is wider than high: a size of 40 gives 58 x 40.
    SceneObject& object =
        Rect(parent, std::move(name), anchor, anchor, position, {size * Proportion, size}).GetObject();
    auto& image = object.AddComponent<RawImage>();
    if (const WallUiAssets* assets = WallUiAssets::Instance()) image.SetTexture(assets->Atlas.Get());
    // The atlas holds many blocks, so the icon shows just one cell of it.
    image.SetUv(WallMaterialArt::GetCell(WallMaterial::Brick, 1));
    image.SetCatchesPointers(false);
    object.AddComponent<Shadow>().SetLook({0.12f, 0.05f, 0.03f, 0.9f}, {3, -4});
    return image;
}

// ---- texts

void WallUiKit::SetReductionText(engine::Label& label, float percent, bool isGain) {
    // Rounds to hundredths and then shows no more decimals than needed: 12 gives "12", 12.5 gives
    // "12.5" and 12.34 gives "12.34". The tolerance of 0.005 absorbs floating-point error, yet is
    // smaller than the 0.01 by which a real hundredth differs.
    const double value = Round(percent * 100.0) / 100;
    const auto isWhole = [](double number) { return std::abs(number - Round(number)) < 0.005; };
    const int decimals = isWhole(value) ? 0 : isWhole(value * 10) ? 1 : 2;
    const std::string text = ToDecimals(value, decimals, decimals);
    // The sign is added here, so percent is expected without one. A gain of 12.5 reads "+12.5%",
    // and otherwise "-12.5" goes into the translated pattern.
    label.SetText(isGain ? "+" + text + "%" : Format(Localization::GetTranslation("Wall.Damage"), "-" + text));
}

// Rounds up, so a single remaining tick still counts as one second and 0 appears only when the
// time is over. Exactly one second of ticks gives 1, and one tick more gives 2.
int64_t WallUiKit::SecondsLeft(int64_t ticks) { return ticks < 1 ? 0 : (ticks - 1) / TimeSpan::TicksPerSecond + 1; }

// Cuts off what doesn't fit: 3661 seconds read "1h 1m" and 3599 read "59m 59s". Hours aren't
// gathered into days, so 90000 reads "25h 0m".
std::string WallUiKit::TimeLeftText(int64_t seconds) {
    if (seconds >= SecondsInHour)
        return Format("{0}h {1}m", seconds / SecondsInHour, seconds % SecondsInHour / SecondsInMinute);
    return Format("{0}m {1}s", seconds / SecondsInMinute, seconds % SecondsInMinute);
}

// Gives one unit, rounded up, so the text never promises less than the real time: 3600 reads "1h",
// 3601 reads "2h" and 61 reads "2m". Just below an hour, 3599 reads "60m". Negative input reads
// "0s".
std::string WallUiKit::BuildTimeText(int seconds) {
    const auto roundedUp = [seconds](int unit) { return (seconds - 1) / unit + 1; };
    if (seconds >= SecondsInHour) return Format("{0}h", roundedUp(SecondsInHour));
    if (seconds >= SecondsInMinute) return Format("{0}m", roundedUp(SecondsInMinute));
    return Format("{0}s", std::max(0, seconds));
}

}  // namespace game
