/*
 * Dresses one slot of a figure by swapping the meshes, the body triangles they cover and the
 * characteristics they give. An update first makes the current item the last one, then uses that
 * pair to undo the old garment and bring on the new. A new garment is copied, stripped of meshes
 * for other body parts and tied to the character's own bones. A slot that has been emptied brings
 * back the garment built into the figure. The meshes and the amounts put on are remembered, so
 * that the next change can take off just those.
 */
#include "game/figures/wardrobe/garment_attribute_handler.h"

#include <algorithm>
#include <cctype>

#include "engine/animation/cloth.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/tasks/waits.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/view/xray_controller.h"
#include "game/figures/wardrobe/head_attribute_handlers.h"
#include "game/figures/wardrobe/mesh_triangle_groups.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/look_attributes.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"

namespace game {
REGISTER(GarmentAttributeHandler)
REGISTER(ChestAttributeHandler)
REGISTER(PantsAttributeHandler)
REGISTER(BootsAttributeHandler)

ChestAttributeHandler::ChestAttributeHandler() : GarmentAttributeHandler(TypeOf<ChestAttribute>()) {}
// The constructor fixes the slot alone. The body part is a described field that starts as Chest,
// so content has to set Legs here.
PantsAttributeHandler::PantsAttributeHandler() : GarmentAttributeHandler(TypeOf<PantsAttribute>()) {}
BootsAttributeHandler::BootsAttributeHandler() : GarmentAttributeHandler(TypeOf<BootsAttribute>()) {}

void GarmentAttributeHandler::Describe(Fields<GarmentAttributeHandler>& fields) {
    FIELDS(_basicEquipment, _basicEquipmentData, _animatorTransform, _meshTriangleGroups, _bodyPart, _xrayController);
    FIELDS(_hairAttributeHandler, _dyes);
}

Task<> GarmentAttributeHandler::UpdateEquipment() {
    co_await EquipmentAttributeHandler::UpdateEquipment();
    if (!_xrayController) _xrayController = GetCharacterComponent<Legacy::XrayController>();
    // Runs until a first update has reached its end. The dye picked here stays for later garments.
    if (!_isInitialized && _basicEquipment)
        for (auto* renderer : _basicEquipment->GetComponentsInChildren<SkinnedMeshRenderer>(Inactive::Include))
            DyeAndAddToXray(*renderer);

    const ItemData* basic = GetItems().GetItemData(_basicEquipmentData);
    // Uncovering the last item may show triangles that the built-in garment hides too, so
    // ShowBasicEquipment covers them once more. The groups of a new item are covered in
    // AttachEquipment, after both others have been undone.
    CoverBody(basic, true);
    ChangeStats();
    CoverBody(_lastItemData, false);
    if (_currentItemData) {
        CoverBody(basic, false);
        // Not awaited, because the hair may still be loading and the garment need not wait for it.
        if (IsChest() && _hairAttributeHandler) HairBlendShape().Forget();
        AttachEquipment(_currentItemData->GetValue<StaticsTag, SceneObjectAttribute>().Get());
    } else if (_lastItemData) {
        ShowBasicEquipment();
    }
    _isInitialized = true;
}

// ---- characteristics

// Adds to a characteristic and its limit, in the order in which nothing is cut off.
template <class TNumber, class TAttribute>
static void Add(NumericAttribute<TAttribute, TNumber>& characteristic, float amount) {
    // For a whole number the cast cuts towards zero, so 2.7 adds 2 and -2.7 takes the same 2 off
    // again.
    const auto difference = static_cast<TNumber>(amount);
    // From 100 of 100, adding 20 gives 100 of 120 and then 120 of 120; with the value first it
    // would be cut off at 100. Taking 20 off gives 100 of 120 and then 100 of 100; with the limit
    // first, 80 would be left.
    if (difference > 0) {
        characteristic.IncreaseMaxValue(difference);
        characteristic.IncreaseValue(difference);
    } else {
        characteristic.DecreaseValue(-difference);
        characteristic.DecreaseMaxValue(-difference);
    }
}
// A characteristic that holds neither kind of number stays as it is.
static void Add(Attribute* characteristic, float amount) {
    if (auto* number = Cast<FloatAttribute>(characteristic)) Add(*number, amount);
    if (auto* count = Cast<IntAttribute>(characteristic)) Add(*count, amount);
}

void GarmentAttributeHandler::UpdateContext(FormulaContext& context, const ItemData& item) const {
    // An item without an entry counts as level 0.
    const int32_t* level = _enemyProfileManager->EnemyEquipmentsUpgrades().Find(item.Id());
    context.Set<SelfUpgradeLevel>(level ? *level : 0);
}

// Goes by the characteristics of the character, so one that the character lacks is passed over.
// The results keep the character's order, which lets ChangeStats compare two lists place by place.
std::vector<GarmentAttributeHandler::Stat> GarmentAttributeHandler::GetStats(const ItemData& item) const {
    FormulaContext context;
    if (_attributable->GetValue<ParametersTag, UnitAttribute>().Id() == Constants::EnemyUID)
        UpdateContext(context, item);
    std::vector<Stat> stats;
    for (const auto& characteristic : _attributable->GetAttributes<CharacteristicsTag>()) {
        const Type& type = characteristic->GetType();
        const Attribute* own = item.GetAttribute(TypeOf<CharacteristicsTag>(), type);
        if (const auto* number = Cast<FloatAttribute>(own))
            stats.push_back({&type, number->GetValueWithContext(context)});
        if (const auto* count = Cast<IntAttribute>(own))
            stats.push_back({&type, static_cast<float>(count->GetValueWithContext(context))});
    }
    return stats;
}

// Takes off the remembered amounts instead of asking the item again, whose formulas may give
// others by now. The list is emptied first, so a second call takes nothing.
void GarmentAttributeHandler::RemoveStats() {
    for (const Stat& stat : std::exchange(_stats, {}))
        Add(_attributable->GetAttribute(TypeOf<CharacteristicsTag>(), *stat.characteristic), -stat.value);
}

void GarmentAttributeHandler::ChangeStats() {
    // The same item can give other amounts once its upgrade level has changed, so the amounts are
    // compared as well as the item.
    const std::vector<Stat> stats = _currentItemData ? GetStats(*_currentItemData) : std::vector<Stat>();
    // Taking the same garment off and putting it on again could take the last health of a wounded fighter.
    if (_currentItemData == _lastItemData && stats == _stats) return;
    RemoveStats();
    // Must follow RemoveStats, which empties the list.
    _stats = stats;
    for (const Stat& stat : stats)
        Add(_attributable->GetAttribute(TypeOf<CharacteristicsTag>(), *stat.characteristic), stat.value);
}

// ---- the look

void GarmentAttributeHandler::CoverBody(const ItemData* item, bool isCovered) const {
    // The two lists work in opposite ways: covering hides the groups of the first and shows those
    // of the second, and uncovering reverses both.
    if (!item || !_meshTriangleGroups) return;
    if (const auto groups = item->GetValue<StaticsTag, MeshGroupIdsAttribute>(); !groups.empty())
        _meshTriangleGroups->SetGroupVisibility(groups, !isCovered);
    if (const auto groups = item->GetValue<StaticsTag, OverrideMeshGroupIdsAttribute>(); !groups.empty())
        _meshTriangleGroups->SetOverrideGroupVisibility(groups, isCovered);
}

Task<> GarmentAttributeHandler::HairBlendShape() {
    // The garment may change during the wait, so the item is read after it. An empty slot gives
    // the weight 0.
    if (!_hairAttributeHandler->HairObject()) co_await Until([this] { return _hairAttributeHandler->HairObject(); });
    _hairAttributeHandler->HairObject()->SetBlandShape(
        _currentItemData ? _currentItemData->GetValue<StaticsTag, BlendShapeAttribute>() : 0);
}

void GarmentAttributeHandler::ShowBasicEquipment() {
    DestroyActiveRenderers();
    CoverBody(GetItems().GetItemData(_basicEquipmentData), true);
    if (_basicEquipment) _basicEquipment->SetActive(true);
    if (IsChest() && _hairAttributeHandler) HairBlendShape().Forget();
}

void GarmentAttributeHandler::DestroyActiveRenderers() {
    for (const Ref<SceneObject>& renderer : std::exchange(_activeRenderers, {}))
        if (renderer) renderer->DestroyNow();
}

void GarmentAttributeHandler::RebuildBoneCache() {
    // The old meshes have to be gone at once, or Rebuild could take their objects for bones of the
    // same name.
    DestroyActiveRenderers();
    _characterBoneCache.Rebuild(_animatorTransform->GetObject());
}

void GarmentAttributeHandler::AttachEquipment(const SceneObject* equipment) {
    if (!equipment) return;
    RebuildBoneCache();
    CoverBody(_currentItemData, true);
    SceneObject& instance = BoneCache::Instantiate(*equipment, *_animatorTransform);
    const auto renderers = instance.GetComponentsInChildren<SkinnedMeshRenderer>(Inactive::Include);
    const auto retained = EnableRequiredRenderer(renderers);

    SceneObject& garmentRoot = BoneCache::FindGarmentRoot(instance, renderers);
    // Aligned first, the parent of a strap stands like the character's bone of that name when
    // Graft moves the strap over. The meshes are bound last, because they may follow grafted bones
    // too.
    _characterBoneCache.AlignBones(garmentRoot);
    _characterBoneCache.Graft(garmentRoot);
    for (SkinnedMeshRenderer* renderer : retained) {
        _characterBoneCache.Rebind(*renderer, GetObject());
        for (Cloth* cloth : renderer->GetObject().GetComponentsInChildren<Cloth>(Inactive::Include)) {
            cloth->colliders = _attributable->GetValue<ParametersTag, ClothCollidersAttribute>();
            _characterBoneCache.Rebind(*cloth);
        }
    }
    // The instance may be one of the retained meshes itself.
    if (!instance.GetParent()) instance.DestroyNow();
    // Nothing is awaited in this method, so the built-in garment goes in the same step in which
    // the new one comes.
    if (_basicEquipment) _basicEquipment->SetActive(false);
}

static bool IsFor(BodyParts bodyPart, std::string name) {
    // The value of BodyParts is the index, so both must keep one order. "Jacket_Torso" becomes
    // "jacket_torso" and fits Chest, which is 0.
    constexpr std::string_view Suffixes[] = {"torso", "legs", "feet"};
    // std::tolower is undefined for a negative char, hence the detour through unsigned char.
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return name.ends_with(Suffixes[static_cast<size_t>(bodyPart)]);
}

std::vector<SkinnedMeshRenderer*> GarmentAttributeHandler::EnableRequiredRenderer(
    const std::vector<SkinnedMeshRenderer*>& renderers) {
    std::vector<SkinnedMeshRenderer*> retained;
    for (SkinnedMeshRenderer* renderer : renderers) {
        if (!IsFor(_bodyPart, renderer->GetObject().GetName())) {
            // Not DestroyNow, because AttachEquipment still hands the full list to
            // FindGarmentRoot.
            renderer->GetObject().Destroy();
            continue;
        }
        retained.push_back(renderer);
        // DestroyActiveRenderers finds the worn meshes here at the next change.
        _activeRenderers.emplace_back(&renderer->GetObject());
        DyeAndAddToXray(*renderer);
    }
    return retained;
}

// The mesh then shines with the rest of the figure.
void GarmentAttributeHandler::DyeAndAddToXray(SkinnedMeshRenderer& renderer) {
    // Picked once, while the index is still -1, so that later meshes of this handler get the same
    // dye.
    if (_dye < 0 && !_dyes.empty()) _dye = Random::Current().looks.Range(0, static_cast<int>(_dyes.size()));
    // A mesh without cloth gets no value, so that it is drawn in one call with the other plain parts of the figure.
    const auto isCloth = [](const Ref<Material>& material) { return material && material->IsOn("DYED"); };
    if (_dye >= 0 && std::ranges::any_of(renderer.GetSharedMaterials(), isCloth))
        renderer.GetValues().SetColor("_Dye", _dyes[_dye]);
    if (_xrayController) _xrayController->AddSkinnedMeshRenderer(renderer);
}

}  // namespace game
