#pragma once
// How far the player is in each sequence of levels. A sequence begins again after its last level: 4 of 3 is the first.
#include "engine/scene/container.h"
#include "game/ui/loading/loading_data.h"

namespace game {

class DatabaseManager;

class LevelData : public Asset {
    REFLECTED(LevelData, Asset)
    static void Describe(Fields<LevelData>& fields);

public:
    const std::string& Name() const { return _name; }
    LoadingData* GetLoadingData() const { return _loadingData.Get(); }

private:
    std::string _name;
    Ref<LoadingData> _loadingData;
};

class LevelsConfig : public Asset {
    REFLECTED(LevelsConfig, Asset)
    static void Describe(Fields<LevelsConfig>& fields);

public:
    const std::string& LevelsDatabaseKey() const { return _levelsDatabaseKey; }
    const std::string& SequenceDatabaseKey() const { return _sequenceDatabaseKey; }
    const std::string& DefaultSequenceId() const { return _defaultSequenceId; }
    std::vector<std::string> SequencesIds() const;
    // Levels count from 1; none for an unknown or empty sequence.
    LevelData* GetLevelData(std::string_view sequenceId, int level) const;

private:
    std::string _levelsDatabaseKey, _sequenceDatabaseKey, _defaultSequenceId;
    Map<std::string, std::vector<Ref<LevelData>>> _sequences;
};

// What a sequence is asked for is the selected one when none is named; one that isn't there has level 1 and no data.
class LevelsManager : public Object, public IInitializable {
    REFLECTED(LevelsManager, Object, IInitializable)
public:
    void Initialize() override;

    const std::string& SelectedSequenceId() const { return _selectedSequenceId; }
    void SelectSequence(std::string_view sequenceId);

    int CurrentLevel() const { return GetCurrentLevel(_selectedSequenceId); }
    LevelData* GetCurrentLevelData() const { return GetCurrentLevelData(_selectedSequenceId); }
    LevelData* GetCurrentLevelData(std::string_view sequenceId) const;
    LevelData* GetLevelData(std::string_view sequenceId, int level) const {
        return _levelsConfig->GetLevelData(sequenceId, level);
    }

    // Saved with the next increase or decrease.
    LevelData* SelectLevel(int level) { return SelectLevel(_selectedSequenceId, level); }
    LevelData* SelectLevel(std::string_view sequenceId, int level);
    void IncreaseLevel() { IncreaseLevel(_selectedSequenceId); }
    void IncreaseLevel(std::string_view sequenceId) { ChangeLevel(sequenceId, 1); }
    void DecreaseLevel() { DecreaseLevel(_selectedSequenceId); }
    void DecreaseLevel(std::string_view sequenceId) { ChangeLevel(sequenceId, -1); }  // not below 1

private:
    void Construct(Needs needs) { needs(_levelsConfig, _databaseManager); }
    int GetCurrentLevel(std::string_view sequenceId) const;
    void ChangeLevel(std::string_view sequenceId, int by);

    LevelsConfig* _levelsConfig = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    Map<std::string, int> _currentLevels;
    std::string _selectedSequenceId;
};

}  // namespace game
