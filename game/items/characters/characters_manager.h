#pragma once
#include "engine/scene/container.h"
#include "game/core/ids/base_config_with_ids.h"

namespace game {

// A definition describes the look of a character by attributes, such as its mesh and its material.
class CharacterData : public AttributableScriptableData {
    REFLECTED(CharacterData, AttributableScriptableData)
};

class CharactersConfig : public BaseConfigWithIds<CharacterData> {
    REFLECTED(CharactersConfig, BaseConfigWithIds<CharacterData>)
    static void Describe(Fields<CharactersConfig>& fields);

public:
    // The game reads neither of these, because it saves no choice of a character.
    const std::string& CharactersDatabaseKey() const { return _charactersDatabaseKey; }
    const std::vector<UIDRef<CharactersConfig>>& StartingCharactersIds() const { return _startingCharactersIds; }

private:
    std::string _charactersDatabaseKey;
    std::vector<UIDRef<CharactersConfig>> _startingCharactersIds;
};

class CharactersManager : public Object, public IInitializable {
    REFLECTED(CharactersManager, Object, IInitializable)
public:
    // The role makes the container build the manager at the start, so that a mistake in the config shows at once.
    void Initialize() override {}
    // The result is none for the id 0 and for an unknown one.
    CharacterData* GetCharacterData(int32_t id) const;

private:
    void Construct(const CharactersConfig& charactersConfig);  // It throws when two definitions have one id.

    Map<int32_t, CharacterData*> _charactersDatas;
};

}  // namespace game
