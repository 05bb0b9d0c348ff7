/*
 * Reads and writes small typed values in the application's settings store. Booleans are kept there
 * as integers, and lists as JSON text inside a wrapper object. Loading falls back on the key's
 * default, and trouble with a list is logged instead of thrown.
 */
#include "game/services/game_data.h"

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/serializer.h"
#include "engine/base/settings_store.h"
#include "game/names.h"

namespace game {

namespace {

SettingsStore& GetStore() { return *Application::Current().settingsStore; }

template <class T>
struct ListWrapper {
    // The name "items" is part of the saved text: under another name, lists already on a device
    // would no longer be found.
    std::vector<T> items;
    static void Describe(Fields<ListWrapper>& fields) { fields("items", &ListWrapper::items); }
};

}  // namespace

std::string GameData::Load(const StringKey& key) { return GetStore().GetText(key.Key, key.DefaultValue); }
int GameData::Load(const IntKey& key) { return GetStore().GetInt(key.Key, key.DefaultValue); }
float GameData::Load(const FloatKey& key) { return GetStore().GetFloat(key.Key, key.DefaultValue); }
// Only a stored 1 counts as true; the default is passed on as 0 or 1.
bool GameData::Load(const BoolKey& key) { return GetStore().GetInt(key.Key, key.DefaultValue) == 1; }

template <class T>
std::vector<T> GameData::Load(const ListKey<T>& key) {
    try {
        // The wrapper starts with the default, which therefore stays when no text is saved.
        ListWrapper<T> wrapper{key.DefaultValue};
        if (const std::string text = GetStore().GetText(key.Key); !text.empty()) ReadJson(text, wrapper);
        return wrapper.items;
    } catch (const std::exception& error) {
        Log::Error("Ошибка при загрузке списка '" + key.Key + "': " + error.what());
        // Taken from the key, as a failed read may have left the wrapper half filled.
        return key.DefaultValue;
    }
}
// The template's body is in this file, so a list of another element type needs its own such line
// here and for Save, or it won't link.
template std::vector<int> GameData::Load(const ListKey<int>&);
template std::vector<std::string> GameData::Load(const ListKey<std::string>&);

void GameData::Save(const StringKey& key, std::string_view value) { GetStore().SetText(key.Key, value); }
void GameData::Save(const IntKey& key, int value) { GetStore().SetInt(key.Key, value); }
void GameData::Save(const FloatKey& key, float value) { GetStore().SetFloat(key.Key, value); }
void GameData::Save(const BoolKey& key, bool value) { GetStore().SetInt(key.Key, value); }

template <class T>
void GameData::Save(const ListKey<T>& key, const std::vector<T>& list) {
    try {
        Save(StringKey{key.Key}, ToJson(ListWrapper<T>{list}, {TypeTags::None}));
    } catch (const std::exception& error) {
        // If the conversion to JSON fails, Save isn't reached and the earlier text stays.
        Log::Error("error list '" + key.Key + "': " + error.what());
    }
}
template void GameData::Save(const ListKey<int>&, const std::vector<int>&);
template void GameData::Save(const ListKey<std::string>&, const std::vector<std::string>&);

int GameData::Increment(const IntKey& key, int amount) {
    // A missing value counts from its default: PlayerLevel, with default 1, becomes 2 when 1 is
    // added.
    const int value = Load(key) + amount;
    Save(key, value);
    return value;
}

bool GameData::HasKey(std::string_view key) { return GetStore().Contains(key); }
void GameData::Delete(std::string_view key) { GetStore().Remove(key); }
void GameData::DeleteAllData() { GetStore().Clear(); }

}  // namespace game
