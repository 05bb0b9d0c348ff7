#pragma once
// In this form the player describes a problem and may attach a picture. It hands a complete report to the support
// service and tells him what became of it. The home screen and the loading screen open it.
#include <filesystem>

#include "engine/base/map.h"
#include "engine/ui/image.h"
#include "game/services/support_report.h"
#include "game/ui/buttons/button.h"

namespace engine {
class TextInput;
class Toggle;
}  // namespace engine

namespace game {

class SendReportScreen : public AbstractScreen {
    REFLECTED(SendReportScreen, AbstractScreen)
    static void Describe(Fields<SendReportScreen>& fields);

public:
    static bool IsValid(std::string_view email);

protected:
    void OnEnable() override;

private:
    using Markers = std::vector<Ref<SceneObject>>;

    void Construct(Needs needs) { needs(_supportReport); }

    void CheckSendAvailable();
    void RequiredHighlight();
    void SendReportButtonClick();
    Task<> Send(SupportReportData report);
    void ShowOutcome(std::optional<ReportOutcome> outcome);  // none while the report is on its way
    void BackToForm() { _requestSentPopup->SetActive(false); }

    void AttachScreenButtonClick() { StartSequence(SelectScreenshot()); }
    void ChangeScreenButtonClick() { StartSequence(SelectScreenshot()); }
    void RemoveScreenButtonClick();
    Task<> SelectScreenshot();
    void OnImageLoadCompleteHandler(const std::filesystem::path& path);
    Sprite* LoadImage(const std::filesystem::path& path);  // It returns null for a file that is no usable picture.

    Ref<Button> _sendReportButton, _attachScreenButton, _removeScreenButton, _changeScreenButton;
    Ref<Toggle> _consentToggle;
    // The popup covers the form from the tap on. It shows the sending notice first, and then that of the outcome.
    Ref<SceneObject> _requestSentPopup, _sendingNotice;
    Map<ReportOutcome, Ref<SceneObject>> _outcomeNotices;
    Ref<TextInput> _nameInputField, _emailInputField, _descriptionInputField;
    Ref<Image> _screenshotImage;
    Ref<SceneObject> _screenshotContainer, _pictureRefused;
    Markers _nameRequired, _emailRequired, _descriptionRequired, _consentRequired;

    std::shared_ptr<Sprite> _screenshot;
    std::string _imagePath;  // It is empty while no picture is attached.
    bool _sendAvailable = false;

    ISupportReport* _supportReport = nullptr;
};

}  // namespace game
