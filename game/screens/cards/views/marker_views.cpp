/*
 * Chooses a card's look by the class of a marker attribute. The views hand their maps to FindLook,
 * which gives null when the class has no entry, and then leave that part of the look as it was;
 * the particle view instead ends with its effects off. Views with a text also lay out the label's
 * row again.
 */
#include "game/screens/cards/views/marker_views.h"

#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "game/core/attributes/tags.h"
#include "game/core/localization/localization.h"
#include "game/items/item_attributes.h"

namespace game {

namespace {

template <class TMarker, class TLook>
const TLook* FindLook(const Map<const Type*, TLook>& looks, const IAttributable& item) {
    const auto* marker = item.GetAttribute<StaticsTag, TMarker>();
    // GetType() gives the marker's exact class, so an item with an EpicRarityAttribute finds only
    // that entry and doesn't fall back to the one of RarityAttribute.
    return looks.Find(marker ? &marker->GetType() : &TypeOf<TMarker>());
}

}  // namespace

REGISTER(AttributableRarityNameView)
void AttributableRarityNameView::Describe(Fields<AttributableRarityNameView>& fields) {
    FIELDS(_value, _names, _colors);
}

void AttributableRarityNameView::Show(const IAttributable& item) {
    if (const auto* key = FindLook<RarityAttribute>(_names, item)) _value->SetText(Localization::GetTranslation(*key));
    if (const auto* color = FindLook<RarityAttribute>(_colors, item)) _value->SetColor(*color);
    // The row is laid out now and once more in the next frame, and Show doesn't wait for the
    // second pass.
    RebuildLayout(*_value);
    RebuildLayoutNextFrame(_value).Forget();
}

REGISTER(AttributableRaritySpriteView)
void AttributableRaritySpriteView::Describe(Fields<AttributableRaritySpriteView>& fields) { FIELDS(_image, _sprites); }

void AttributableRaritySpriteView::Show(const IAttributable& item) {
    if (const auto* sprite = FindLook<RarityAttribute>(_sprites, item)) _image->SetSprite(sprite->Get());
}

REGISTER(AttributableRarityVFXView)
void AttributableRarityVFXView::Describe(Fields<AttributableRarityVFXView>& fields) { FIELDS(_particles); }

void AttributableRarityVFXView::Show(const IAttributable& item) {
    // The effect of an earlier item would otherwise go on beside the new one.
    for (const auto& [rarity, effect] : _particles) effect->GetObject().SetActive(false);
    if (const auto* effect = FindLook<RarityAttribute>(_particles, item)) {
        (*effect)->GetObject().SetActive(true);
        (*effect)->Play();
    }
}

REGISTER(AttributableTypeView)
void AttributableTypeView::Describe(Fields<AttributableTypeView>& fields) { FIELDS(_image, _value, _sprites, _names); }

void AttributableTypeView::Show(const IAttributable& item) {
    // Picture and name are looked up apart, so a type may have an entry in just one map.
    if (const auto* sprite = FindLook<EquipmentTypeAttribute>(_sprites, item)) _image->SetSprite(sprite->Get());
    if (const auto* key = FindLook<EquipmentTypeAttribute>(_names, item))
        _value->SetText(Localization::GetTranslation(*key));
    RebuildLayout(*_value);
}

}  // namespace game
