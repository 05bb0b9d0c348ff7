#pragma once
// What can be picked up in a duel, and whether there are gems among it.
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
    int32_t MatchesCounter = 0;     // victories since there were gems
    bool HardSpawnAllowed = false;  // the player has won often enough, for good
};

class CurrencyManager : public Object, public IInitializable {
    REFLECTED(CurrencyManager, Object, IInitializable)
public:
    void Initialize() override;

    const game::CurrencySettings& CurrencySettings() const { return _config->Settings; }
    const game::SpawnCollectablesSettings& SpawnCollectablesSettings() const {
        return _config->SpawnCollectablesSettings;
    }
    bool CanSpawnHardCurrency() const { return _canSpawnHardCurrency; }  // in the next duel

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
