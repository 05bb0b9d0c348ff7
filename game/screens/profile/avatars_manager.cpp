/*
 * Takes a picture from the picker through cropping and saving to the avatar that views show.
 * SelectAvatar opens the picker, whose Completed event leads to the cropper, and its result is
 * saved and announced by OnImageChanged. _currentAvatar caches the sprite, so the file is read
 * only while there is none, or when LoadImage is called directly.
 */
#include "game/screens/profile/avatars_manager.h"

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/device/gallery.h"
#include "engine/render/texture.h"
#include "engine/tasks/waits.h"
#include "engine/ui/sprite.h"
#include "game/services/device/image_picker.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(AvatarsManager)

AvatarsManager::AvatarsManager() : _savePath(Application::Current().settings.data / _avatarName) {}

void AvatarsManager::Construct(DataManager& dataManager) {
    // The picker known now and those reported later go through the same handler.
    ImagePickerDataHandler(dataManager.GetData<ImagePicker>(
        ImagePicker::Id, [this](ImagePicker* picker) { ImagePickerDataHandler(picker); }, _onPickerChanged));
}

void AvatarsManager::ImagePickerDataHandler(ImagePicker* picker) {
    _imagePicker = picker;
    // The old subscription goes before the null check, so a picker that was removed or replaced
    // can't deliver a picture any more.
    _onPicked.Unsubscribe();
    if (!picker) return;
    _onPicked = picker->Completed.Subscribe(
        [this](const std::filesystem::path& path) { OnImageLoadCompleteHandler(path).Forget(); });
}

// This fills the cache early, if a saved avatar exists.
void AvatarsManager::Initialize() { GetImage().Forget(); }

Task<std::shared_ptr<Sprite>> AvatarsManager::GetImage() {
    if (_currentAvatar) co_return _currentAvatar;
    co_return co_await LoadImage(_savePath);
}

Task<std::shared_ptr<Sprite>> AvatarsManager::LoadImage(std::filesystem::path imagePath) {
    if (!std::filesystem::exists(imagePath)) co_return nullptr;
    // A missing file or a throwing load never reaches this assignment, so the former avatar stays
    // current.
    _currentAvatar = Make<Sprite>(Texture::FromFile(imagePath));
    co_return _currentAvatar;
}

void AvatarsManager::SelectAvatar() {
    constexpr int MaxSize = 2048;
    auto& gallery = Application::Current().container->GetOrRegister<Gallery>();
    if (gallery.permission != Gallery::Permission::Granted) gallery.RequestPermission().Forget();
    // Nothing comes back from this call; the chosen file arrives later through Completed.
    _imagePicker->Show("Select Image", _avatarName, MaxSize);
}

// The picked picture isn't the avatar until it is saved, so that a cancelled crop leaves the old one.
Task<> AvatarsManager::OnImageLoadCompleteHandler(std::filesystem::path path) {
    if (!AvatarEnabled) co_return;
    std::shared_ptr<Texture> picked = Texture::FromFile(path);
    auto& cropper = Application::Current().container->GetOrRegister<ImageCropper>();
    if (!cropper.IsOpen()) cropper.Hide();
    const auto onResult = [this](bool result, const auto& /*original*/, std::shared_ptr<Texture> cropped) {
        OnCropCompleteHandler(result, std::move(cropped)).Forget();
    };
    cropper.Show(std::move(picked), onResult, _cropSettings);
}

Task<> AvatarsManager::OnCropCompleteHandler(bool result, std::shared_ptr<Texture> cropped) {
    if (!result) co_return;
    co_await SaveImage(std::move(cropped));
    // SaveImage has already set the current avatar, so this returns it without reading the file.
    // The event comes last, so that listeners calling GetImage receive the new picture.
    co_await GetImage();
    OnImageChanged.Raise();
}

Task<> AvatarsManager::SaveImage(std::shared_ptr<Texture> imageToSave, std::filesystem::path path) {
    if (!imageToSave) co_return Log::Warning("No image to save.");
    // The texture must be encoded before the next line moves it into the sprite.
    const std::vector<uint8_t> png = imageToSave->EncodePng();
    // The picture becomes the current avatar whatever path it is saved to.
    _currentAvatar = Make<Sprite>(std::move(imageToSave));
    ReplaceFile(path, {reinterpret_cast<const char*>(png.data()), png.size()});
    co_await NextFrame();
}

}  // namespace game
