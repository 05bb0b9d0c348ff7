#pragma once
// Views that dress a card by its rarity or its equipment type. Their maps have the exact classes of the markers as keys:
//
//     "_sprites": { "EpicRarityAttribute": "cards/epic", "RarityAttribute": "cards/common" }
//
// The base class stands for items without a marker, such as coins. A marker without an entry changes nothing.
#include "engine/base/map.h"
#include "engine/space/color.h"
#include "game/screens/cards/views/item_view.h"

namespace engine {
class ParticleEffect;
}

namespace game {

class AttributableRarityNameView : public RememberFirstView {
    REFLECTED(AttributableRarityNameView, RememberFirstView)
    static void Describe(Fields<AttributableRarityNameView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Label> _value;
    Map<const Type*, std::string> _names;  // Keys of translations.
    Map<const Type*, Color> _colors;
};

class AttributableRaritySpriteView : public RememberFirstView {
    REFLECTED(AttributableRaritySpriteView, RememberFirstView)
    static void Describe(Fields<AttributableRaritySpriteView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Image> _image;
    Map<const Type*, Ref<Sprite>> _sprites;
};

// Plays the effect of the item's rarity and switches all others off.
class AttributableRarityVFXView : public RememberFirstView {
    REFLECTED(AttributableRarityVFXView, RememberFirstView)
    static void Describe(Fields<AttributableRarityVFXView>& fields);

    void Show(const IAttributable& item) override;

    Map<const Type*, Ref<ParticleEffect>> _particles;
};

class AttributableTypeView : public RememberFirstView {
    REFLECTED(AttributableTypeView, RememberFirstView)
    static void Describe(Fields<AttributableTypeView>& fields);

    void Show(const IAttributable& item) override;

    Ref<Image> _image;
    Ref<Label> _value;
    Map<const Type*, Ref<Sprite>> _sprites;
    Map<const Type*, std::string> _names;  // Keys of translations.
};

}  // namespace game
