#pragma once
// Lets the player show one of his pictures on an image.
#include <filesystem>
#include <memory>

#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Image;
class Sprite;
class Texture;
}  // namespace engine

namespace game {

class ImagePicker;

namespace TextureCompressionRate {

// Returns by how much a picture is made smaller: those of 1000 pixels and more come down to 500 to 749.
int TextureCompressionRatio(int width, int height);

}  // namespace TextureCompressionRate

class AddImage : public Component {
    REFLECTED(AddImage, Component)
    static void Describe(Fields<AddImage>& fields);

public:
    void OnPressShowPicker();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void Show(const std::filesystem::path& file);

    Ref<ImagePicker> imagePicker;  // none: the one on the same object
    Ref<Image> ssImage;            // none: the one on the same object
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Sprite> texture2;
    Subscription _onPicked;
};

}  // namespace game
