#include "game/tutorial/tutor_screen.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(TutorScreen)
void TutorScreen::Describe(Fields<TutorScreen>& fields) { FIELDS(_backGroungImage, _info, _textPanel); }

void TutorScreen::OnCreate() {
    AbstractScreen::OnCreate();
    _basicOffset = _textPanel->GetAnchoredPosition().y;
}

void TutorScreen::OnDisable() {
    _isClaimed = false;
    AbstractScreen::OnDisable();
}

void TutorScreen::SetInfo(const std::string& infoKey, int32_t offset) {
    _info->SetText(Localization::GetTranslation(infoKey));
    _textPanel->SetAnchoredPosition({_textPanel->GetAnchoredPosition().x, _basicOffset + static_cast<float>(offset)});
}

void TutorScreen::SetBackGround(bool state) { _backGroungImage->SetEnabled(state); }

void TutorScreen::Lift(RectTransform& element) {
    // An element that stretches with its parent would otherwise grow to the size of the screen. One that is anchored where
    // it stands stays in view when the screen changes its shape.
    const glm::vec3 position = element.GetPosition();
    const glm::vec2 size = element.GetSize();
    element.GetObject().SetParent(&GetObject(), Keep::World);
    const Rect screen = static_cast<const RectTransform&>(GetTransform()).GetRect();
    const glm::vec2 place = glm::vec2(element.GetLocalPosition()) - screen.min;
    element.SetAnchor(place / screen.GetSize()).SetSizeDelta(size).SetPosition(position);
}

void TutorScreen::ParentUiElement(RectTransform& element, const std::string& infoKey) {
    _info->SetText(Localization::GetTranslation(infoKey));
    _waitingElement = &element;
    StartSequence(LiftNextFrame(&element));
}

Task<> TutorScreen::LiftNextFrame(Ref<RectTransform> element) {
    co_await NextFrame();
    if (!element || _waitingElement != element) co_return;
    _waitingElement = nullptr;
    Lift(*element);
    _lastElement = element;
}

RectTransform* TutorScreen::UnparentUiElement(bool autoHide) {
    if (_waitingElement) _lastElement = std::exchange(_waitingElement, nullptr);
    if (_lastElement) _lastElement->GetObject().SetParent(nullptr, Keep::World);
    if (autoHide) _uiManager->HideUiElement(this);
    return _lastElement.Get();
}

void TutorScreen::HideUnlessClaimed() { StartSequence(WaitForClaim()); }

// A step that waits for the same load finds the screen within the next frame.
Task<> TutorScreen::WaitForClaim() {
    co_await NextFrame();
    co_await NextFrame();
    if (!_isClaimed) _uiManager->HideUiElement(this);
}

}  // namespace game
