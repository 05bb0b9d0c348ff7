#pragma once
// Lets the player show one of his pictures on an image.
#include <filesystem>
#include <memory>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class Image;
class Sprite;
class Texture;
}  // namespace engine

namespace game {

class AddImage : public Component {
    REFLECTED(AddImage, Component)
    static void Describe(Fields<AddImage>& fields);

public:
    void OnPressShowPicker() { PickImage().Forget(); }

    // By how much a picture is made smaller: those of 1000 pixels and more come down to 500 to 749.
    static int TextureCompressionRatio(int width, int height);

protected:
    void OnStart() override;

private:
    Task<> PickImage();
    void Show(const std::filesystem::path& file);

    Ref<Image> ssImage;  // none: the one on the same object
    std::shared_ptr<Sprite> texture2;
};

}  // namespace game
