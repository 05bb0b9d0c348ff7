#pragma once
// The manager owns the picture from the gallery that the player may use as his avatar. It has him pick and crop one,
// saves it, and loads it again at the start.
#include <filesystem>

#include "engine/base/event.h"
#include "engine/device/image_cropper.h"
#include "engine/scene/container.h"
#include "game/names.h"

namespace engine {
class Sprite;
}

namespace game {

class DataManager;
class ImagePicker;

class AvatarsManager : public Object, public IInitializable {
    REFLECTED(AvatarsManager, Object, IInitializable)
public:
    AvatarsManager();
    void Initialize() override;

    Event<> OnImageChanged;  // It is raised after a new avatar has been saved.
    // While this is false, a picked picture is ignored. Only the sample samples/custom_avatar sets it.
    bool AvatarEnabled = false;

    const std::shared_ptr<Sprite>& CurrentAvatar() const { return _currentAvatar; }  // It may be null.
    // Returns the current avatar or else the saved one, and null when there is neither.
    Task<std::shared_ptr<Sprite>> GetImage();
    // Makes this file the current avatar. It returns null for a missing file, and throws for a broken or huge one.
    Task<std::shared_ptr<Sprite>> LoadImage(std::filesystem::path imagePath);

    void SelectAvatar();
    Task<> SaveImage(std::shared_ptr<Texture> imageToSave) { return SaveImage(std::move(imageToSave), _savePath); }
    Task<> SaveImage(std::shared_ptr<Texture> imageToSave, std::filesystem::path path);

private:
    static constexpr const char* _avatarName = "avatar.png";

    void Construct(DataManager& dataManager);
    void ImagePickerDataHandler(ImagePicker* picker);
    Task<> OnImageLoadCompleteHandler(std::filesystem::path path);
    Task<> OnCropCompleteHandler(bool result, std::shared_ptr<Texture> cropped);

    std::filesystem::path _savePath;
    Ref<ImagePicker> _imagePicker;
    std::shared_ptr<Sprite> _currentAvatar;
    ImageCropper::Settings _cropSettings{.zoomsAutomatically = true,
                                         .hasOvalFrame = true,
                                         .background = {0.5f, 0.5f, 0.5f, 1},
                                         .minAspectRatio = 1,
                                         .maxAspectRatio = 1};
    Subscription _onPickerChanged, _onPicked;
};

}  // namespace game
