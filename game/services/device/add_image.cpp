/*
 * Opens the picker on a press and shows the picked file on an image. The picker answers through
 * its Completed event, to which OnCreate subscribes; Show then loads the file, shrinks it and
 * builds the sprite.
 */
#include "game/services/device/add_image.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "game/services/device/image_picker.h"

namespace game {

REGISTER(AddImage)
void AddImage::Describe(Fields<AddImage>& fields) {
    FIELDS(imagePicker, ssImage);
    fields.Call<&AddImage::OnPressShowPicker>("OnPressShowPicker");
}

void AddImage::OnCreate() {
    if (!imagePicker) imagePicker = GetComponent<ImagePicker>();
    _onPicked = imagePicker->Completed.Subscribe([this](const std::filesystem::path& file) { Show(file); });
}

void AddImage::OnStart() {
    if (!ssImage) ssImage = GetComponent<Image>();
}

void AddImage::OnPressShowPicker() {
    constexpr int MaxSize = 512;
    imagePicker->Show("Select Image", "added_image.png", MaxSize);
}

int TextureCompressionRate::TextureCompressionRatio(int width, int height) {
    // Whole division: 1999 / 500 gives 3, so that side becomes 666 pixels, while 999 / 500 gives 1
    // and leaves the size alone. Below 500 it gives 0, which the outer max raises to 1, as the
    // result is used as a divisor.
    return std::max(1, std::max(width, height) / 500);
}

void AddImage::Show(const std::filesystem::path& file) {
    texture = Texture::FromFile(file);
    const int ratio = TextureCompressionRate::TextureCompressionRatio(texture->GetWidth(), texture->GetHeight());
    // A very narrow picture keeps at least one pixel: 3000 by 4 has ratio 6, and 4 / 6 would be 0.
    texture->ScaleTo(std::max(1, texture->GetWidth() / ratio), std::max(1, texture->GetHeight() / ratio));
    // Made after the scaling, because the rectangle must cover the final size.
    texture2 = Make<Sprite>(texture, Rect{{0, 0}, {texture->GetWidth(), texture->GetHeight()}},
                            Sprite::Shape{.pivot = {0, 0}});
    ssImage->SetSprite(texture2.get());
}

}  // namespace game
