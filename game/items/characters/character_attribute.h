#pragma once
// A character of a scene names its definition by an attribute, and a handler gives it the look of that definition.
#include "game/core/attributes/attribute_handler.h"
#include "game/core/ids/uid.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace game {

class CharactersConfig;
class CharactersManager;

// The attribute stands in CharactersTag.
class CharacterAttribute : public ValueHolderAttribute<CharacterAttribute, UIDRef<CharactersConfig>> {
    REFLECTED(CharacterAttribute, Attribute)
public:
    // Raises the events also for the id that it has already, unless that is 0.
    void SetValue(UIDRef<CharactersConfig> character) override {
        if (character.Id() != 0 || _value.Id() != 0) ValueHolderAttribute::SetValue(character.Id());
    }
    void UpdateValue(int32_t id) { SetValue(id); }
};

// The handler copies the values of the definition into those attributes that the store has, and passes a new mesh or
// material on to the renderer.
class CharacterAttributeHandler : public AttributeHandler {
    REFLECTED(CharacterAttributeHandler, AttributeHandler)
    static void Describe(Fields<CharacterAttributeHandler>& fields);

public:
    void Initialize();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_charactersManager); }
    void OnCharacterAttributeChangedHandler(const Attribute&) { Initialize(); }
    void OnMeshChangedHandler(const Attribute& attribute) const;
    void OnMaterialChangedHandler(const Attribute& attribute) const;

    Ref<SkinnedMeshRenderer> _meshRenderer;
    const CharactersManager* _charactersManager = nullptr;
    Ref<CharacterAttribute> _characterAttribute;
    Subscription _onMeshChanged, _onMaterialChanged;
};

}  // namespace game
