/*
 * Follows the character id in the store and gives the store the attributes of that definition.
 * Initialize does the copying, first on enabling and then at each change of the id. Mesh and
 * material take a second step: their own change events carry them from the store to the renderer.
 */
#include "game/items/characters/character_attribute.h"

#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/characters/characters_manager.h"

namespace game {

REGISTER(CharacterAttribute)
// ---- CharacterAttributeHandler

REGISTER(CharacterAttributeHandler)
void CharacterAttributeHandler::Describe(Fields<CharacterAttributeHandler>& fields) { FIELDS(_meshRenderer); }

void CharacterAttributeHandler::OnEnable() {
    AttributeHandler::OnEnable();
    // Once found, the attribute is kept for later enabling. If it is missing, nothing is
    // subscribed, and the next enabling looks again.
    if (!_characterAttribute) _characterAttribute = _attributable->GetAttribute<CharactersTag, CharacterAttribute>();
    if (!_characterAttribute) return;
    // The event tells only of later changes, so the id that is set already is applied here.
    Initialize();
    WhileEnabled(_characterAttribute->OnChanged.Subscribe(
        [this](const Attribute& attribute) { OnCharacterAttributeChangedHandler(attribute); }));
}

void CharacterAttributeHandler::OnDisable() {
    AttributeHandler::OnDisable();
    // These two are kept in fields instead of being handed to WhileEnabled, so they have to be
    // ended by hand.
    _onMeshChanged.Unsubscribe();
    _onMaterialChanged.Unsubscribe();
}

void CharacterAttributeHandler::Initialize() {
    if (!_characterAttribute) return;
    const CharacterData* data = _charactersManager->GetCharacterData(_characterAttribute->Value());
    // The renderer's subscriptions come before the copying below, so that a mesh or material
    // changed by the copy is passed on too.
    if (const auto* mesh = _attributable->GetAttribute<CharactersTag, MeshAttribute>())
        _onMeshChanged = mesh->OnChanged.Subscribe([this](const Attribute& changed) { OnMeshChangedHandler(changed); });
    if (const auto* material = _attributable->GetAttribute<CharactersTag, MaterialAttribute>())
        _onMaterialChanged =
            material->OnChanged.Subscribe([this](const Attribute& changed) { OnMaterialChangedHandler(changed); });
    // Without a definition the store keeps its present values, but later changes of mesh and
    // material still reach the renderer.
    if (!data) return;
    // Attributes are matched by tag and class. One that the store lacks is skipped, not added.
    for (const auto& [tag, group] : data->Attributes())
        for (const auto& attribute : group)
            if (Attribute* own = _attributable->GetAttribute(*tag, attribute->GetClass())) own->SetInstance(*attribute);
}

void CharacterAttributeHandler::OnMeshChangedHandler(const Attribute& attribute) const {
    if (const auto* mesh = Cast<MeshAttribute>(&attribute)) _meshRenderer->SetMesh(mesh->Value().Get());
}

void CharacterAttributeHandler::OnMaterialChangedHandler(const Attribute& attribute) const {
    if (const auto* material = Cast<MaterialAttribute>(&attribute))
        _meshRenderer->SetSharedMaterial(material->Value().Get());
}

}  // namespace game
