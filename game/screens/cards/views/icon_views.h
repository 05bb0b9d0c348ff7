#pragma once
// Views that show one of an item's pictures. A missing attribute gives an image without a sprite.
#include "game/screens/cards/views/item_view.h"

namespace game {

class AttributableBigIconView : public RememberFirstView {
    REFLECTED(AttributableBigIconView, RememberFirstView)
    static void Describe(Fields<AttributableBigIconView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Image> _image;
};

class AttributableSpriteView : public RememberFirstView {
    REFLECTED(AttributableSpriteView, RememberFirstView)
    static void Describe(Fields<AttributableSpriteView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Image> _image;
    // The exact class of the attribute to show. Without it, the view takes the item's first sprite.
    const Type* _typeSpriteAttribute = nullptr;
};

}  // namespace game
