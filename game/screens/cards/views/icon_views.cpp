/*
 * Puts one of an item's static pictures on an image. Both views write the image on each Show, even
 * without a picture to show.
 */
#include "game/screens/cards/views/icon_views.h"

#include "engine/base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite.h"
#include "game/core/attributes/tags.h"
#include "game/items/sprite_attributes.h"

namespace game {

REGISTER(AttributableBigIconView)
void AttributableBigIconView::Describe(Fields<AttributableBigIconView>& fields) { FIELDS(_image); }

void AttributableBigIconView::Show(const IAttributable& item) {
    _image->SetSprite(item.GetValue<StaticsTag, BigIconAttribute>().Get());
}

REGISTER(AttributableSpriteView)
void AttributableSpriteView::Describe(Fields<AttributableSpriteView>& fields) { FIELDS(_image, _typeSpriteAttribute); }

void AttributableSpriteView::Show(const IAttributable& item) {
    // With a class given, the lookup returns the attribute under a general type, hence the cast.
    // The pointer may be null on either path, which then clears the image.
    const auto* sprite = _typeSpriteAttribute
                             ? Cast<SpriteAttribute>(item.GetAttribute(TypeOf<StaticsTag>(), *_typeSpriteAttribute))
                             : item.GetAttribute<StaticsTag, SpriteAttribute>();
    _image->SetSprite(sprite ? sprite->Value().Get() : nullptr);
}

}  // namespace game
