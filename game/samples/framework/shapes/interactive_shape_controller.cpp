/*
 * Keeps a shape as a grid of cells that units absorb and dig away. In each cell red is what is
 * left to absorb and alpha what is left to dig; both start from the mask and are then replaced by
 * saved progress, if there is any. Process lowers red and Dig lowers alpha, and each keeps a
 * running amount in step with the cells and hands them to the picture. While the shape is active,
 * a routine marks the units that gain material, and switching it off saves the cells. GetWorkArea
 * refills one shared list of cells, so its result must be used up before the next call.
 */
#include "game/samples/framework/shapes/interactive_shape_controller.h"

#include <numbers>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/samples/framework/shapes/shape_attributes.h"

namespace game {

// Only the upper half of a channel counts as material: 0.5 and below give 0, 0.75 gives 0.5 and 1
// gives 1.
static float MaterialOf(float channel) { return std::clamp(channel - 0.5f, 0.f, 1.f) * 2; }
static float Squared(float value) { return value * value; }
static float SquaredDistance(const vec3& a, const vec3& b) { return glm::dot(a - b, a - b); }

static bool Contains(const std::vector<Ref<ShapeAbsorptionController>>& units, const ShapeAbsorptionController& unit) {
    return std::ranges::any_of(units, [&](const auto& listed) { return listed.Get() == &unit; });
}

// The member pointer picks the channel, so one loop counts both what is left to absorb (red) and
// what is left to dig (alpha).
static float SumMaterial(const std::vector<Color>& cells, float Color::* channel) {
    float sum = 0;
    for (const Color& cell : cells) sum += MaterialOf(cell.*channel);
    return sum;
}

REGISTER(InteractiveShapeController)
void InteractiveShapeController::Describe(Fields<InteractiveShapeController>& fields) {
    FIELDS(level, digThreshold, bounds, density, shapePlaneRenderer, cutoutPlaneRenderer);
    FIELDS(morphMaterial, grayscaleToNormalMaterial, maskTexture);
}
void InteractiveShapeController::Box::Describe(Fields<Box>& fields) { FIELDS(center, extents); }

// An extent is half a side, so the smallest shape that passes has 2 by 2 cells.
void InteractiveShapeController::AfterRead() {
    if (density <= 0 || std::min(bounds.extents.x, bounds.extents.z) < density)
        throw std::runtime_error("a shape needs a density above 0, and extents of at least one cell");
}

Bounds InteractiveShapeController::Bounds() const {
    return engine::Bounds::Around(GetTransform().GetPosition() + bounds.center, bounds.extents * 2.f);
}

// ---- life

void InteractiveShapeController::OnCreate() {
    for (const auto& plane : {shapePlaneRenderer, cutoutPlaneRenderer}) {
        plane->GetTransform().SetLocalScale({bounds.extents.x, 1, bounds.extents.z});
        plane->GetTransform().SetLocalPosition(vec3(0));
    }
    // Extents of 5 with a density of 0.1 give 100 cells along a side.
    _textureSize = {RoundToInteger(2 * bounds.extents.x / density), RoundToInteger(2 * bounds.extents.z / density)};

    const float offset = _picture.Create(_textureSize, *morphMaterial, *grayscaleToNormalMaterial);
    Log::Info(Format("{0}: {1}", GetObject().GetName(), offset));
    SetUpPlanes();
    // The mask has to come before the save: it sets the total from which Load derives the amounts.
    FillFromMask();
    Load();
    _picture.SetCells(_shapeColors);
    _picture.Redraw();
    // The subscription captures this object, so it is tied to the object's life.
    WhileAlive(Graphics::Current().OnOpened.Subscribe([this] { _picture.Redraw(); }));
}

void InteractiveShapeController::SetUpPlanes() {
    shapePlaneRenderer->GetMaterial()->SetTexture("_MaskMap", &_picture.Result());
    shapePlaneRenderer->GetMaterial()->SetTexture("_ShapeBumpMap", &_picture.Normals());
    cutoutPlaneRenderer->GetMaterial()->SetTexture("_MainTex", &_picture.Result());
    SetCutoutAlpha(0);
}

// The mask is scaled in memory, so that a shape works without a screen too.
void InteractiveShapeController::FillFromMask() {
    for (int row = 0; row < _textureSize.y; ++row)
        for (int column = 0; column < _textureSize.x; ++column) {
            // Half a cell is added to sample at the middle of the cell. The cells are appended row
            // by row, which is the order that the index in GetWorkArea relies on.
            const float alpha = maskTexture->SampleAlpha((vec2(column, row) + 0.5f) / vec2(_textureSize));
            _shapeColors.push_back(ColorBytes(Color{alpha, alpha, alpha, alpha}));
        }
    _totalAmount = SumMaterial(_shapeColors, &Color::a);
}

// A scene that ends while a unit stands on the shape keeps its progress too.
void InteractiveShapeController::OnDisable() {
    ShapesMember::OnDisable();
    SetActive(false);
    // The routine may be in the middle of a wait here, so the marks are taken off directly.
    MarkAbsorbing({});
}

void InteractiveShapeController::SetActive(bool isActive) {
    // The order of the two tests matters: on a complete shape the flag isn't even changed, so it
    // neither starts the routine nor saves again.
    if (_isComplete || std::exchange(_isActive, isActive) == isActive) return;
    if (!isActive) return Save().Forget();
    // After a quick switch off and on, the old routine may still be waiting. Two of them would
    // share the lists of gaining and marked units.
    StopSequence(_absorptionRoutine);
    _absorptionRoutine = StartSequence(CheckAbsorption());
}

// ---- the file

std::filesystem::path InteractiveShapeController::SaveFilePath() const {
    // The name of the mask is the key to the progress, so a renamed mask starts afresh, and shapes
    // whose masks have the same name use the same path.
    return Application::Current().settings.data / (maskTexture->GetName() + ".database");
}

void InteractiveShapeController::ClearSaveData() const { std::filesystem::remove(SaveFilePath()); }

void InteractiveShapeController::Load() {
    if (!_file.Open(SaveFilePath())) return;
    // The amounts are derived from the cells and not stored beside them, so the two can't disagree
    // after loading.
    const float left = SumMaterial(_shapeColors, &Color::r);
    _isComplete = left == 0;
    _absorptionAmount = _totalAmount - left;
    // Both values start equal, or the first Dig after loading would also return what was dug in
    // earlier sessions.
    _digAmount = _previousDigAmountValue = _totalAmount - SumMaterial(_shapeColors, &Color::a);
}

Task<> InteractiveShapeController::Save() {
    if (!_file.BeginWrite()) co_return;
    // The wait lasts until destruction and not until disabling, because OnDisable itself starts a
    // save. While EndWrite returns true, the loop waits for another write.
    do co_await Until([this] { return _file.IsWritten(); }, UntilDestroyed());
    while (_file.EndWrite());
}

// A phone may end a paused game without telling it.
void InteractiveShapeController::OnAppPause(bool isPaused) {
    if (isPaused) _file.Flush(/*hasChanged=*/_isActive);
}

// ---- absorbing

InteractiveShapeController::WorkArea InteractiveShapeController::GetWorkArea(
    const ShapeAbsorptionController& absorber) {
    const vec3 origin = GetTransform().GetPosition() - bounds.extents;
    const auto toCells = [&](const vec3& point) { return glm::ceil((point - origin) / density); };
    const auto toGrid = [&](const vec3& point) {
        const vec3 cell = toCells(point);
        // Clamping keeps each index inside the grid. A box wholly to one side of the shape gets
        // the same first and end there, and so no cells.
        return glm::clamp(glm::ivec2(ToInteger(cell.x), ToInteger(cell.z)), glm::ivec2(0), _textureSize - 1);
    };
    const engine::Bounds box = absorber.AbsorptionBounds();
    // With the origin at -5 and a density of 0.1, a box from 1.23 to 2.04 gives 62.3 and 70.4,
    // rounded up to 63 and 71. The end is excluded, so columns 63 to 70 are listed.
    const glm::ivec2 first = toGrid(box.min), end = toGrid(box.max);
    _pixelsList.clear();
    for (int row = first.y; row < end.y; ++row)
        for (int column = first.x; column < end.x; ++column)
            _pixelsList.push_back({vec3(column, 0, row), column + row * _textureSize.x});

    const vec3 center = toCells(box.Center());
    // All of this is in cells, like the positions in the list. A radius of 1.5 at a density of 0.1
    // becomes 15 cells, and the stride is a third of that, 5 cells.
    return {.center = {center.x, 0, center.z},
            .stride = absorber.GetTransform().GetForward() / density * (absorber.radius / 3),
            .radius = absorber.radius / density};
}

// A unit without the attribute counts as too weak for every level.
bool InteractiveShapeController::IsStrongEnough(const ShapeAbsorptionController& absorber) const {
    const auto* strength = absorber.Attributable().GetAttribute<CharacteristicsTag, AbsorptionLevelAttribute>();
    return strength && strength->Value() >= level;
}

// Returns whether the cells were worked on. A unit that is too weak gets a speed limit instead.
// The share is tested before absorbing, so the shape is completed by the call after the one that
// passed 99 percent.
bool InteractiveShapeController::Process(ShapeAbsorptionController& absorber) {
    constexpr float CompleteShare = 0.99f;
    if (_isComplete) return false;
    if (!IsStrongEnough(absorber)) {
        CalculateSpeedLimit(absorber);
        return false;
    }
    const WorkArea area = GetWorkArea(absorber);
    if (GetAbsorbedShare() > CompleteShare) {
        // The remainder is cleared at once, but alpha is kept, so that the shape can still be dug.
        for (Color& cell : _shapeColors) cell = Color::Black.WithAlpha(cell.a);
        OnAllShapeAbsorbed.Raise();
        _isComplete = true;
    } else {
        const float before = _absorptionAmount;
        Absorb(area);
        // Only a unit that has just removed material is listed, and only once. CheckAbsorption
        // takes the list over.
        if (_absorptionAmount > before && !Contains(_gaining, absorber)) _gaining.emplace_back(&absorber);
    }
    _picture.SetCells(_shapeColors);
    RaiseProgress();
    // SetActive ignores a complete shape, so the last save has to start here.
    if (_isComplete) Save().Forget();
    return true;
}

// The unit clears a large circle ahead of the middle and a smaller one behind it. Both have soft rims.
void InteractiveShapeController::Absorb(const WorkArea& area) {
    const vec3 front = area.center + area.stride * 0.75f, rear = area.Rear();
    for (const PixelData& pixel : _pixelsList) {
        // Each squared distance is divided by that of its circle's rim, and the smaller one
        // counts, capped at 1 outside both circles.
        const float away = std::min({SquaredDistance(pixel.Position, front) / Squared(0.75f * area.radius),
                                     SquaredDistance(pixel.Position, rear) / Squared(0.5f * area.radius), 1.f});
        // The curve runs from 0 in the middle to 1 at the rim: 0.5 gives 0.5 before squaring and
        // 0.25 after it.
        const float left = Squared(3 * away * away - 2 * away * away * away);
        float& red = _shapeColors[pixel.Index].r;
        // Red only ever falls here, so going over cleared ground neither restores material nor
        // lowers the amount.
        if (red < left) continue;
        _absorptionAmount += MaterialOf(red) - MaterialOf(left);
        red = left;
    }
}

void InteractiveShapeController::CalculateSpeedLimit(ShapeAbsorptionController& absorber) {
    const WorkArea area = GetWorkArea(absorber);
    const vec3 feet = area.center + area.stride * 0.25f;
    float cells = 0, red = 0;
    for (const PixelData& pixel : _pixelsList) {
        if (SquaredDistance(pixel.Position, feet) >= Squared(area.radius / 4)) continue;
        ++cells;
        red += _shapeColors[pixel.Index].r;
    }
    // The more is left underfoot, the slower the unit: a mean red of 0.5 gives 0.25, and a mean of
    // 1 gives 0. Without cells underfoot the multiplier goes back to 1.
    if (auto* multiplier = absorber.Attributable().GetAttribute<VariablesTag, SpeedMultiplierAttribute>())
        multiplier->SetValue(cells == 0 ? 1 : Squared(1 - red / cells));
}

// A shape that never had material counts as absorbed.
float InteractiveShapeController::GetAbsorbedShare() const {
    return _totalAmount > 0 ? _absorptionAmount / _totalAmount : 1;
}

void InteractiveShapeController::RaiseProgress() const {
    OnShapeAbsorptionRelatedValue.Raise(GetAbsorbedShare());
    OnShapeAbsorptionValues.Raise(_absorptionAmount, _totalAmount);
}

// Takes over the units that gained since the last round and marks them. After a gain the marks
// stay for the whole effect time, so they don't flicker between single gains; otherwise the list
// is looked at again in the next frame.
Task<> InteractiveShapeController::CheckAbsorption() {
    constexpr float EffectTime = 0.5f;  // seconds
    while (_isActive && !_isComplete) {
        const Absorbers gaining = std::exchange(_gaining, {});
        MarkAbsorbing(gaining);
        if (gaining.empty())
            co_await NextFrame();
        else
            co_await Seconds(EffectTime);
    }
    _gaining.clear();
    MarkAbsorbing({});
}

void InteractiveShapeController::MarkAbsorbing(const Absorbers& units) {
    // The effect is taken only from units that are no longer listed, so one that goes on absorbing
    // keeps it without a break. A reference may be empty by now, hence the test.
    for (const auto& unit : std::exchange(_marked, units))
        if (unit && !Contains(units, *unit))
            unit->Attributable().RemoveAttribute<EffectsTag, AbsorptionEffectAttribute>();
    for (const auto& unit : units)
        if (unit) unit->Attributable().AddAttribute<EffectsTag, AbsorptionEffectAttribute>();
}

// ---- digging

// The result is the alpha down to which a dig reaches. It is 0 in the middle of the hole and 1 at its rim.
float InteractiveShapeController::WorkArea::GetDigDepth(const vec3& cell) const {
    // This is the fourth power of the distance over the hole's radius: halfway out it is 0.0625.
    // Beyond the rim it exceeds 1, so callers need no distance test of their own.
    return Squared(Squared(SquaredDistance(cell, Rear()) / Squared(0.55f * radius)));
}

// Adds up the alpha that a dig would reach, without changing a cell. The sum grows with the number
// of cells, so digThreshold depends on the density: half the density value puts four times as many
// cells under the same hole.
bool InteractiveShapeController::CheckDig(ShapeAbsorptionController& absorber) {
    if (!IsStrongEnough(absorber)) return false;
    const WorkArea area = GetWorkArea(absorber);
    float sum = 0;
    for (const PixelData& pixel : _pixelsList)
        sum += std::max(_shapeColors[pixel.Index].a - area.GetDigDepth(pixel.Position), 0.f);
    return sum >= digThreshold;
}

// Returns the material dug since the previous call: an amount that goes from 12 to 15 gives 3.
// Strength and threshold aren't tested here but in CheckDig.
float InteractiveShapeController::Dig(ShapeAbsorptionController& absorber) {
    const WorkArea area = GetWorkArea(absorber);
    for (const PixelData& pixel : _pixelsList) {
        Color& cell = _shapeColors[pixel.Index];
        const float depth = area.GetDigDepth(pixel.Position);
        if (cell.a < depth) continue;
        _digAmount += MaterialOf(cell.a) - MaterialOf(depth);
        // Alpha stays at half of red or above, so a dig leaves a base under what isn't absorbed
        // yet. That base is at most 0.5 and counts as no material, so the amount above is right:
        // full red and alpha with a depth of 0.2 add 1 and leave alpha at 0.5.
        cell.a = std::max(depth, cell.r * 0.5f);
    }
    _picture.SetCells(_shapeColors);
    // A shape that was loaded complete is never activated, so OnLateUpdate doesn't call Morph for
    // it.
    if (_isComplete) _picture.Jump();
    return _digAmount - std::exchange(_previousDigAmountValue, _digAmount);
}

// ---- showing

void InteractiveShapeController::OnLateUpdate() {
    if (_isActive) _picture.Morph();
    // Listeners hear the progress in every frame, changed or not, so one that subscribes late soon
    // has the current values.
    RaiseProgress();
}

void InteractiveShapeController::ShowCutout() {
    StopSequence(_cutoutRoutine);
    _cutoutRoutine = StartSequence(PulseCutout());
}

Task<> InteractiveShapeController::PulseCutout() {
    constexpr float Pi = std::numbers::pi_v<float>, Brightest = 0.35f;
    // The sine makes two pulses in about 3.14 seconds, with peaks of 0.35 at a quarter and three
    // quarters of the time. Unscaled time keeps them independent of the game's time scale.
    for (float time = 0; time < Pi; time += Clock::Current().GetUnscaledDelta()) {
        SetCutoutAlpha((std::sin(4 * time - Pi / 2) * 0.5f + 0.5f) * Brightest);
        co_await NextFrame();
    }
    // The last frame rarely falls on the exact end of a pulse, so the plane is hidden explicitly.
    SetCutoutAlpha(0);
}

void InteractiveShapeController::SetCutoutAlpha(float alpha) const {
    cutoutPlaneRenderer->GetMaterial()->SetColor("_Color", Color::White.WithAlpha(alpha));
}

}  // namespace game
