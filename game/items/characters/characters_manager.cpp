/*
 * Indexes the definitions of the config by id once, at construction, and answers lookups from that
 * index.
 */
#include "game/items/characters/characters_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(CharacterData)
REGISTER(CharactersConfig)
REGISTER(CharactersManager)

void CharactersConfig::Describe(Fields<CharactersConfig>& fields) {
    FIELDS(_charactersDatabaseKey, _startingCharactersIds);
}

void CharactersManager::Construct(const CharactersConfig& charactersConfig) {
    for (const auto& data : charactersConfig.Datas()) {
        // Entries without an id are left out before the test for duplicates, so several of them
        // raise no error.
        if (!data || data->Id().IsEmpty()) continue;
        // The map holds plain pointers and owns nothing, so the definitions must outlive the
        // manager.
        if (!_charactersDatas.Add(data->Id(), data.get()))
            throw std::runtime_error("two characters have the id " + data->Id().ToString());
    }
}

CharacterData* CharactersManager::GetCharacterData(int32_t id) const {
    CharacterData* const* data = _charactersDatas.Find(id);
    return data ? *data : nullptr;
}

}  // namespace game
