/*
 * Dresses one part of a figure and adds the item's characteristics to the wearer's.
 * UpdateEquipment first exchanges the characteristics and then leaves the look to the base class,
 * which calls TakeOff and PutOn here once the new look is there. What was added, covered and hung
 * onto the figure is remembered in _stats, _wornItem and _bones, so that it can be undone exactly.
 * An empty slot shows the basic garment, whose characteristics don't count.
 */
#include "game/units/wardrobe/garment_attribute_handler.h"

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"
#include "game/core/tags.h"
#include "game/items/equipment_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/look_attributes.h"
#include "game/opponents/enemy_profile_manager.h"
#include "game/units/unit_attributes.h"
#include "game/units/wardrobe/advanced_bone_stitcher.h"
#include "game/units/wardrobe/head_attribute_handlers.h"
#include "game/units/wardrobe/mesh_triangle_groups.h"

namespace game {
REGISTER(GarmentAttributeHandler)
REGISTER(ChestAttributeHandler)
REGISTER(PantsAttributeHandler)
REGISTER(BootsAttributeHandler)

ChestAttributeHandler::ChestAttributeHandler() : GarmentAttributeHandler(TypeOf<ChestAttribute>(), "torso") {}
PantsAttributeHandler::PantsAttributeHandler() : GarmentAttributeHandler(TypeOf<PantsAttribute>(), "legs") {}
BootsAttributeHandler::BootsAttributeHandler() : GarmentAttributeHandler(TypeOf<BootsAttribute>(), "feet") {}

void GarmentAttributeHandler::Describe(Fields<GarmentAttributeHandler>& fields) {
    fields("_basicEquipmentData", &GarmentAttributeHandler::_basicEquipmentData);
    fields("_meshTriangleGroups", &GarmentAttributeHandler::_meshTriangleGroups);
    fields("_dyes", &GarmentAttributeHandler::_dyes);
}
void ChestAttributeHandler::Describe(Fields<ChestAttributeHandler>& fields) {
    fields("_hairAttributeHandler", &ChestAttributeHandler::_hairAttributeHandler);
}

const ItemData* GarmentAttributeHandler::GetShownItem() const {
    return _currentItemData ? _currentItemData : GetItems().GetItemData(_basicEquipmentData);
}

Task<> GarmentAttributeHandler::UpdateEquipment() {
    // Runs at once, even if the look takes some frames to load.
    if (_currentItemData != _lastItemData) ChangeStats();
    return LookAttributeHandler::UpdateEquipment();
}

// ---- characteristics

// Adds to a characteristic and its limit, in the order in which nothing is cut off.
template <class TNumber, class TAttribute>
static void Add(NumericAttribute<TAttribute, TNumber>& characteristic, float amount) {
    // From 100 of 100, adding 20 raises the limit to 120 first, then the value. Taking it back
    // lowers the value to 100 before the limit; the other way round the limit would cut it to 100
    // and the subtraction leave 80. For whole numbers the cast drops the fraction towards zero, so
    // 2.7 adds 2 and -2.7 takes 2.
    const auto difference = static_cast<TNumber>(amount);
    if (difference < 0) characteristic.IncreaseValue(difference);
    characteristic.SetMaxValue(characteristic.MaxValue() + difference);
    if (difference > 0) characteristic.IncreaseValue(difference);
}
static void Add(Attribute* characteristic, float amount) {
    if (auto* number = Cast<FloatAttribute>(characteristic)) Add(*number, amount);
    if (auto* count = Cast<IntAttribute>(characteristic)) Add(*count, amount);
}

void GarmentAttributeHandler::ChangeStats() {
    const Type& tag = TypeOf<CharacteristicsTag>();
    // Takes back the recorded amounts instead of computing them from the last item again, as its
    // context may give other values by now.
    for (const Stat& stat : std::exchange(_stats, {}))
        Add(_attributable->GetAttribute(tag, *stat.characteristic), -stat.value);
    if (!_currentItemData) return;
    const bool isOpponent = _attributable->ContainAttribute<ParametersTag, EnemyTypeAttribute>();
    const FormulaContext context =
        isOpponent ? _enemyProfileManager->GetItemContext(_currentItemData->Id()) : FormulaContext();
    // Goes through what the wearer has, so a characteristic that just the item has is ignored.
    for (const auto& characteristic : _attributable->GetAttributes(tag)) {
        const Attribute* own = _currentItemData->GetAttribute(tag, characteristic->GetType());
        float value = 0;
        if (const auto* number = Cast<FloatAttribute>(own)) value = number->GetValueWithContext(context);
        if (const auto* count = Cast<IntAttribute>(own))
            value = static_cast<float>(count->GetValueWithContext(context));
        if (value == 0) continue;
        Add(characteristic.get(), value);
        _stats.push_back({&characteristic->GetType(), value});
    }
}

// ---- the look

void GarmentAttributeHandler::CoverBody(bool isCovered) const {
    if (!_wornItem || !_meshTriangleGroups) return;
    // The first groups are hidden under the garment, the override groups are shown with it.
    _meshTriangleGroups->SetGroupVisibility(_wornItem->GetValue<StaticsTag, MeshGroupIdsAttribute>(), !isCovered);
    _meshTriangleGroups->SetOverrideGroupVisibility(_wornItem->GetValue<StaticsTag, OverrideMeshGroupIdsAttribute>(),
                                                    isCovered);
}

void GarmentAttributeHandler::TakeOff() {
    // Has to come while _wornItem is still the old item, since PutOn replaces it. The bones hang
    // on the figure by now and wouldn't go with the look, so they are destroyed one by one.
    CoverBody(false);
    for (const Ref<SceneObject>& bone : std::exchange(_bones, {}))
        if (bone) bone->DestroyNow();
    LookAttributeHandler::TakeOff();
}

void GarmentAttributeHandler::PutOn() {
    _wornItem = GetShownItem();
    CoverBody(true);
    if (!_look) return;
    SceneObject& garment = _look->GetObject();
    if (const auto* stitcher = GetObject().GetComponentInParents<AdvancedBoneStitcher>())
        _bones = stitcher->AttachEquipment(garment);
    // Drawn once and then kept for later garments. Without dyes it stays -1 and no color is set.
    if (_dye < 0 && !_dyes.empty()) _dye = Random::Current().looks.Range(0, static_cast<int>(_dyes.size()));
    for (auto* mesh : garment.GetComponentsInChildren<SkinnedMeshRenderer>(Inactive::Include)) {
        // A mesh whose name ends in "torso" is seen through the chest slot and hidden by the legs
        // and feet slots.
        mesh->isHidden = !mesh->GetObject().GetName().ends_with(_bodyPart);
        if (_dye >= 0) mesh->GetValues().SetColor("_Dye", _dyes[_dye]);
    }
}

void ChestAttributeHandler::PutOn() {
    GarmentAttributeHandler::PutOn();
    // The shown item counts, so a basic garment shapes the hair as well.
    if (_hairAttributeHandler && GetShownItem())
        _hairAttributeHandler->SetBlandShape(GetShownItem()->GetValue<StaticsTag, BlendShapeAttribute>());
}

}  // namespace game
