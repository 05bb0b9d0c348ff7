/*
 * Runs the support form from the first keystroke to the outcome of the report. Changes to the
 * fields or the consent lead to CheckSendAvailable, whose result a tap on the send button consults
 * before it starts Send. The picture takes its own path: permission, choice, loading and preview,
 * and then its file path is kept for the report. Sending and picking are sequences, and the popup
 * that covers the form also keeps a second report from starting.
 */
#include "game/ui/support/send_report_screen.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/device/gallery.h"
#include "engine/render/texture.h"
#include "engine/scene/container.h"
#include "engine/ui/text_input.h"
#include "game/services/device/image_picker.h"
#include "game/ui/support/form_rules.h"

namespace game {

static void ShowMarkers(const std::vector<Ref<SceneObject>>& markers, bool areShown) {
    for (const auto& marker : markers) marker->SetActive(areShown);
}

REGISTER(SendReportScreen)
void SendReportScreen::Describe(Fields<SendReportScreen>& fields) {
    FIELDS(_sendReportButton, _attachScreenButton, _removeScreenButton, _changeScreenButton, _consentToggle);
    FIELDS(_requestSentPopup, _sendingNotice, _outcomeNotices);
    FIELDS(_nameInputField, _emailInputField, _descriptionInputField);
    FIELDS(_screenshotImage, _screenshotContainer, _pictureRefused);
    FIELDS(_nameRequired, _emailRequired, _descriptionRequired, _consentRequired);
    fields.Call<&SendReportScreen::BackToForm>("BackToForm");
}

// The name and the e-mail address keep what was typed the last time.
void SendReportScreen::OnEnable() {
    AbstractScreen::OnEnable();
    // The texts are read again from the fields in the check, so the handler ignores the value it
    // is given.
    for (const auto& field : {_nameInputField, _emailInputField, _descriptionInputField})
        WhileEnabled(field->OnChanged.Subscribe([this](const std::string&) { CheckSendAvailable(); }));
    WhileEnabled(_consentToggle->OnChanged.Subscribe([this](bool) { CheckSendAvailable(); }));
    OnClick(_attachScreenButton, &SendReportScreen::AttachScreenButtonClick);
    OnClick(_changeScreenButton, &SendReportScreen::ChangeScreenButtonClick);
    OnClick(_removeScreenButton, &SendReportScreen::RemoveScreenButtonClick);
    OnClick(_sendReportButton, &SendReportScreen::SendReportButtonClick);

    _requestSentPopup->SetActive(false);
    CheckSendAvailable();
    // The form opens without reproaches; the markers wait for the first tap on the send button.
    for (const Markers* markers : {&_nameRequired, &_emailRequired, &_descriptionRequired, &_consentRequired})
        ShowMarkers(*markers, false);

    // This clears the path as well, so the picture of an earlier report isn't sent with the next
    // one.
    RemoveScreenButtonClick();
    _descriptionInputField->SetText("");
    // The container that showed the sprite is hidden by now, so the sprite can go.
    _screenshot = nullptr;
    // Consent counts for one visit to the form and has to be given again.
    _consentToggle->SetOn(false);
}

// ---- Sending.

bool SendReportScreen::IsValid(std::string_view email) { return IsFilledIn(email) && MatchesEmailPattern(email); }

void SendReportScreen::CheckSendAvailable() {
    // These are the same four conditions that RequiredHighlight marks one by one. A new required
    // field belongs in both, or the form would refuse to send without showing why.
    _sendAvailable = IsFilledIn(_nameInputField->GetText()) && IsValid(_emailInputField->GetText()) &&
                     IsFilledIn(_descriptionInputField->GetText()) && _consentToggle->IsOn();
    _sendReportButton->SetState(_sendAvailable ? ButtonState::Active : ButtonState::Passive);
}

// Runs on a tap and not while typing, so a marker stays until the next tap even if its field has
// been filled in since. A name of nothing but spaces is marked like an empty one.
void SendReportScreen::RequiredHighlight() {
    ShowMarkers(_nameRequired, !IsFilledIn(_nameInputField->GetText()));
    ShowMarkers(_emailRequired, !IsValid(_emailInputField->GetText()));
    ShowMarkers(_descriptionRequired, !IsFilledIn(_descriptionInputField->GetText()));
    ShowMarkers(_consentRequired, !_consentToggle->IsOn());
}

void SendReportScreen::SendReportButtonClick() {
    // The markers come before the check, so that a tap which can't send still shows what is
    // lacking.
    RequiredHighlight();
    // While the popup is up, a report is on its way or its outcome is being read, and a further
    // tap must not send it twice.
    if (!_sendAvailable || _requestSentPopup->IsActive()) return;
    // The report takes the texts as they are at the tap. An empty path means that no picture goes
    // along.
    StartSequence(Send({.UserName = _nameInputField->GetText(),
                        .UserEmail = _emailInputField->GetText(),
                        .UserDescription = _descriptionInputField->GetText(),
                        .UserScreenshotPath = _imagePath}));
}

// When the player closes the form meanwhile, this sequence ends and the report goes on.
Task<> SendReportScreen::Send(SupportReportData report) {
    // The sending notice has to be up before the wait starts, because the active popup is what
    // blocks another tap.
    ShowOutcome(std::nullopt);
    ShowOutcome(co_await _supportReport->SubmitReport(std::move(report)));
}

void SendReportScreen::ShowOutcome(std::optional<ReportOutcome> outcome) {
    _sendingNotice->SetActive(!outcome);
    // An empty optional equals none of the keys, so all outcome notices are hidden while the
    // report is under way. Later just the notice whose key matches is shown.
    for (const auto& [told, notice] : _outcomeNotices) notice->SetActive(told == outcome);
    _requestSentPopup->SetActive(true);
}

// ---- The picture.

// This is a sequence, so a picture that is picked after the form has closed doesn't end up in the next report.
Task<> SendReportScreen::SelectScreenshot() {
    using enum Gallery::Permission;
    auto& gallery = Application::Current().container->GetOrRegister<Gallery>();
    const Gallery::Permission answer = co_await gallery.RequestPermission();
    Log::Info(std::string("[Gallery] The permission is ") + (answer == Granted  ? "granted."
                                                             : answer == Denied ? "denied."
                                                                                : "not decided yet."));
    // After a denial the player is sent to the settings. This sequence doesn't wait for his
    // return, so he has to tap the button again.
    if (answer == Denied) {
        Log::Warning("[Gallery] The permission was denied, so the app's settings are being opened.");
        gallery.OpenAppSettings();
    }
    // An undecided permission ends here too, without a trip to the settings.
    if (answer != Granted) co_return;

    const std::filesystem::path path = co_await gallery.Pick("Select Image", "image/*");
    // An empty path leaves the form as it was, including a picture attached before.
    if (path.empty()) co_return Log::Warning("[Gallery] The selection was cancelled.");
    Log::Info("[Gallery] The chosen picture is " + path.string());
    OnImageLoadCompleteHandler(path);
}

// Only a picture that the form shows is attached. After a refusal that is the earlier one, if there was one.
void SendReportScreen::OnImageLoadCompleteHandler(const std::filesystem::path& path) {
    // On failure LoadImage leaves _screenshot alone, so the earlier preview keeps its sprite.
    Sprite* const picture = LoadImage(path);
    _pictureRefused->SetActive(!picture);
    if (!picture) return Log::Error("Something wrong with image!");
    // The path changes only once the picture has loaded, which keeps the attached file and the
    // preview the same.
    _imagePath = path.string();
    _attachScreenButton->SetActive(false);
    _screenshotImage->SetSprite(picture);
    _screenshotContainer->SetActive(true);
}

Sprite* SendReportScreen::LoadImage(const std::filesystem::path& path) {
    constexpr int PreviewSize = 512;
    // With an error code, exists doesn't throw. A path that can't be examined counts as not found.
    if (std::error_code error; !std::filesystem::exists(path, error)) {
        Log::Error("Image file not found at: " + path.string());
        return nullptr;
    }
    // The size concerns the preview; the report gets the path of the chosen file itself.
    std::shared_ptr<Texture> picture = ReadPlayersPicture(path, PreviewSize);
    if (!picture) return nullptr;
    _screenshot = Make<Sprite>(std::move(picture));
    return _screenshot.get();
}

// Serves both the remove button and the opening of the form. The sprite stays in _screenshot, out
// of sight, until another replaces it or the form is opened again.
void SendReportScreen::RemoveScreenButtonClick() {
    _imagePath.clear();
    _screenshotContainer->SetActive(false);
    _pictureRefused->SetActive(false);
    _attachScreenButton->SetActive(true);
}

}  // namespace game
