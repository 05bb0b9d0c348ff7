/*
 * Keeps a level number for each configured sequence and the id of the selected one, and exchanges
 * both with the database. Initialize has to run first, since the other calls pass over a sequence
 * that isn't in _currentLevels. The number itself is never wrapped; only the lookup of its
 * LevelData does that.
 */
#include "game/ui/loading/levels_manager.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/services/saves/database_manager.h"

namespace game {

REGISTER(LevelData)
REGISTER(LevelsConfig)
REGISTER(LevelsManager)

void LevelData::Describe(Fields<LevelData>& fields) { FIELDS(_name, _loadingData); }
void LevelsConfig::Describe(Fields<LevelsConfig>& fields) {
    FIELDS(_levelsDatabaseKey, _sequenceDatabaseKey, _defaultSequenceId, _sequences);
}

std::vector<std::string> LevelsConfig::SequencesIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, levels] : _sequences) ids.push_back(id);
    return ids;
}

LevelData* LevelsConfig::GetLevelData(std::string_view sequenceId, int level) const {
    const auto* levels = _sequences.Find(sequenceId);
    if (!levels || levels->empty()) return nullptr;
    // The index counts from 0 and wraps: of 3 levels, level 5 gives 4 % 3 = 1, the second. A level
    // below 1 is taken as 1.
    return (*levels)[static_cast<size_t>(std::max(level, 1) - 1) % levels->size()].Get();
}

void LevelsManager::Initialize() {
    // The config decides which sequences exist. A saved level counts only if its id is among these
    // keys, and the rest are left out.
    for (const std::string& id : _levelsConfig->SequencesIds()) _currentLevels[id] = 1;
    if (const auto saved = _databaseManager->Find<Map<std::string, int>>(_levelsConfig->LevelsDatabaseKey()))
        for (const auto& [id, level] : *saved)
            if (int* current = _currentLevels.Find(id)) *current = level;

    const auto selected = _databaseManager->Find<std::string>(_levelsConfig->SequenceDatabaseKey());
    // A saved id that the config no longer has gives way to the default.
    _selectedSequenceId =
        selected && _currentLevels.Contains(*selected) ? *selected : _levelsConfig->DefaultSequenceId();
    // Both are provided even when nothing was saved, so the database gets the starting values too.
    _databaseManager->ProvideByQueue(_levelsConfig->LevelsDatabaseKey(), _currentLevels);
    _databaseManager->ProvideByQueue(_levelsConfig->SequenceDatabaseKey(), _selectedSequenceId);
}

void LevelsManager::SelectSequence(std::string_view sequenceId) {
    if (sequenceId == _selectedSequenceId || !_currentLevels.Contains(sequenceId)) return;
    _selectedSequenceId = sequenceId;
    _databaseManager->ProvideByQueue(_levelsConfig->SequenceDatabaseKey(), _selectedSequenceId);
}

int LevelsManager::GetCurrentLevel(std::string_view sequenceId) const {
    const int* level = _currentLevels.Find(sequenceId);
    return level ? *level : 1;
}

LevelData* LevelsManager::GetCurrentLevelData(std::string_view sequenceId) const {
    return GetLevelData(sequenceId, GetCurrentLevel(sequenceId));
}

LevelData* LevelsManager::SelectLevel(std::string_view sequenceId, int level) {
    // There is no upper limit, since the lookup wraps. An unknown sequence changes nothing and
    // gives null.
    if (int* current = _currentLevels.Find(sequenceId)) *current = std::max(level, 1);
    return GetCurrentLevelData(sequenceId);
}

void LevelsManager::ChangeLevel(std::string_view sequenceId, int by) {
    int* level = _currentLevels.Find(sequenceId);
    // The sum is made in double, where the largest int plus 1 doesn't overflow. An unknown
    // sequence gives 0 and so returns before the null pointer is used; a decrease at level 1 also
    // gives 0 and provides nothing.
    const int changed = level ? ToInteger(static_cast<double>(*level) + by) : 0;
    if (changed < 1) return;
    *level = changed;
    _databaseManager->ProvideByQueue(_levelsConfig->LevelsDatabaseKey(), _currentLevels);
}

}  // namespace game
