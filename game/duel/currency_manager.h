#pragma once
// The manager tells what can be picked up in a duel, and whether there are gems among it.
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "game/duel/currency_config.h"

namespace game {

class ArenaManager;
class DatabaseManager;

class CurrencySaveData : public Object {
    REFLECTED(CurrencySaveData, Object)
    static void Describe(Fields<CurrencySaveData>& fields);

public:
    int32_t MatchesCounter = 0;     // the victories since gems last became due
    bool HardSpawnAllowed = false;  // becomes true for good once the player has won often enough
};

class CurrencyManager : public Object, public IInitializable {
    REFLECTED(CurrencyManager, Object, IInitializable)
public:
    void Initialize() override;

    const game::CurrencySettings& CurrencySettings() const { return _config->Settings; }
    const game::SpawnCollectablesSettings& SpawnCollectablesSettings() const {
        return _config->SpawnCollectablesSettings;
    }
    bool CanSpawnHardCurrency() const { return _canSpawnHardCurrency; }  // whether the next duel has gems

private:
    void Construct(Needs needs) { needs(_config, _databaseManager, _arenaManager); }
    void OnMatchPlayed(bool isVictory);
    void CheckSpawnAvailability();

    const CurrencyConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    std::shared_ptr<CurrencySaveData> _record = std::make_shared<CurrencySaveData>();
    bool _canSpawnHardCurrency = false;
    Subscription _onMatchPlayed;
};

}  // namespace game
