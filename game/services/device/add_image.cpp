#include "game/services/device/add_image.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/device/gallery.h"
#include "engine/render/texture.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"

namespace game {

REGISTER(AddImage)
void AddImage::Describe(Fields<AddImage>& fields) {
    fields("ssImage", &AddImage::ssImage);
    fields.Call<&AddImage::OnPressShowPicker>("OnPressShowPicker");
}

void AddImage::OnStart() {
    if (!ssImage) ssImage = GetComponent<Image>();
}

int AddImage::TextureCompressionRatio(int width, int height) { return std::max(1, std::max(width, height) / 500); }

Task<> AddImage::PickImage() {
    Gallery& gallery = Application::Current().container->GetOrRegister<Gallery>();
    const std::filesystem::path file = co_await gallery.Pick("Select Image");
    if (!file.empty()) Show(file);
}

void AddImage::Show(const std::filesystem::path& file) {
    const std::shared_ptr<Texture> picture = Texture::FromFile(file);
    const int ratio = TextureCompressionRatio(picture->GetWidth(), picture->GetHeight());
    picture->ScaleTo(std::max(1, picture->GetWidth() / ratio), std::max(1, picture->GetHeight() / ratio));
    texture2 = Make<Sprite>(picture, Rect{{0, 0}, {picture->GetWidth(), picture->GetHeight()}},
                            Sprite::Shape{.pivot = {0, 0}});
    ssImage->SetSprite(texture2.get());
}

}  // namespace game
