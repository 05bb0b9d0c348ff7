#pragma once
// Small values of the older parts of the game, in the settings store. Newer ones keep records in the DatabaseManager.
//
//     if (GameData::Load(GameDataKeys::FirstLaunch)) GameData::Save(GameDataKeys::Nickname, "Player");
//
// What is saved is on the device when the call returns.
#include <string>
#include <string_view>
#include <vector>

#include "game/services/game_data_keys.h"

namespace game {

class GameData {
public:
    // The key's default when nothing is saved.
    static std::string Load(const StringKey& key);
    static int Load(const IntKey& key);
    static float Load(const FloatKey& key);
    static bool Load(const BoolKey& key);
    template <class T>
    static std::vector<T> Load(const ListKey<T>& key);  // of int or std::string

    static void Save(const StringKey& key, std::string_view value);
    static void Save(const IntKey& key, int value);
    static void Save(const FloatKey& key, float value);
    static void Save(const BoolKey& key, bool value);
    template <class T>
    static void Save(const ListKey<T>& key, const std::vector<T>& list);

    // The new value.
    static int Increment(const IntKey& key, int amount);

    template <class T>
    static bool HasKey(const GameDataKey<T>& key) {
        return HasKey(key.Key);
    }
    template <class T>
    static void Delete(const GameDataKey<T>& key) {
        Delete(key.Key);
    }
    // Deletes everything in the settings store, whoever keeps it there.
    static void DeleteAllData();

private:
    static bool HasKey(std::string_view key);
    static void Delete(std::string_view key);
};

}  // namespace game
