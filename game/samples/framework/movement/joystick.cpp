/*
 * Touches are turned into a direction of length 0 to 1, as long as the curve's factors stay within
 * that range. PointerDown places and shows the base, PointerDrag computes the direction, and LetGo
 * clears it for both a release and a disable. The events are not raised by the touch callbacks but
 * by OnUpdate, which compares _direction with _cachedDirection.
 */
#include "game/samples/framework/movement/joystick.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "game/services/scene_data/data_providers.h"
#include "game/services/touch/input_manager.h"

namespace game {

// The class adds nothing to its base, but gives this instantiation of the template a type that can
// be registered.
class JoystickProvider : public DataProvider<Joystick> {
    REFLECTED(JoystickProvider, DataProvider<Joystick>)
};
REGISTER(JoystickProvider)

REGISTER(Joystick)
void Joystick::Describe(Fields<Joystick>& fields) {
    FIELDS(_baseTransform, _stickTransform, _radius, _referenceResolution, _smoothingCurve);
}

void Joystick::OnCreate() {
    const vec2 factors = _referenceResolution / vec2(Application::Current().screen.size);
    // The smaller factor wins: a screen of 1440 x 1920 against 1080 x 1920 gives 0.75 and 1, so
    // 0.75 is used.
    _scaleFactor = std::min(factors.x, factors.y);
}

void Joystick::OnEnable() {
    Interactable::OnEnable();
    WhileEnabled(_inputManager->OnPointerUp.Subscribe([this](const InputData& data) { PointerUp(data); }));
}

void Joystick::PointerDown(const InputData& data) {
    if (!IsInteractable()) return;
    // The rectangle converts the point through the camera of its canvas, which follows the registry's "UI Camera".
    _baseTransform->SetPosition(Cast<RectTransform>(&GetTransform())->ScreenToWorld(data.touch->InitPosition()));
    _baseTransform->GetObject().SetActive(true);
    Interactable::PointerDown(data);
}

void Joystick::PointerDrag(const InputData& data) {
    if (!IsActiveAndEnabled()) return;  // The finger went down before the joystick was hidden.
    _cachedDirection = _direction;
    // A drag of 300 screen pixels at a scale of 0.5 and a radius of 100 gives 1.5, which is then
    // cut to 1.
    vec2 deflection = data.touch->AbsoluteDelta() * _scaleFactor / _radius;
    if (glm::length(deflection) > 1) deflection = Normalize(deflection);
    // The curve's value multiplies the deflection and does not replace it, so the default curve, 1
    // throughout, changes nothing.
    _direction = deflection * _smoothingCurve.At(glm::length(deflection));
    _stickTransform->SetAnchoredPosition(_direction * _radius);
    Interactable::PointerDrag(data);
}

void Joystick::PointerUp(const InputData&) { LetGo(); }

void Joystick::OnDisable() {
    Interactable::OnDisable();
    LetGo();
}

void Joystick::LetGo() {
    _baseTransform->GetObject().SetActive(false);
    _stickTransform->SetAnchoredPosition(vec2(0));
    // The cache takes the direction that was just given up, so OnUpdate sees a difference and
    // reports the zero to its listeners.
    _cachedDirection = std::exchange(_direction, vec2(0));
}

void Joystick::OnUpdate() {
    Interactable::OnUpdate();
    if (!IsInteractable() || _direction == _cachedDirection) return;
    OnHorizontalChanged.Raise(_direction.x);
    OnVerticalChanged.Raise(_direction.y);
    OnDirectionChanged.Raise(_direction);
}

}  // namespace game
