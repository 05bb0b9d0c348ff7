/*
 * Decides after each match whether the next duel has gems. The saved record holds the count of
 * victories and the lasting permission; the flag that others ask for is not saved, but derived
 * from the record at start and after each match.
 */
#include "game/duel/currency_manager.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/saves/database_manager.h"

namespace game {
REGISTER(CurrencySaveData)
REGISTER(CurrencyManager)

void CurrencySaveData::Describe(Fields<CurrencySaveData>& fields) {
    fields("MatchesCounter", &CurrencySaveData::MatchesCounter);
    fields("HardSpawnAllowed", &CurrencySaveData::HardSpawnAllowed);
}

void CurrencyManager::Initialize() {
    _onMatchPlayed = _arenaManager->OnMatchPlayed.Subscribe([this](bool isVictory) { OnMatchPlayed(isVictory); });
    if (auto saved = _databaseManager->Find<CurrencySaveData>(_config->CurrencyManagerDatabaseKey))
        _record = std::move(saved);
    CheckSpawnAvailability();
}

void CurrencyManager::OnMatchPlayed(bool isVictory) {
    if (isVictory) _record->MatchesCounter = ToInteger(_record->MatchesCounter + 1.0);
    CheckSpawnAvailability();
    // Saved after the check, so that the record already contains a counter set back to 0.
    _databaseManager->ProvideByQueue(_config->CurrencyManagerDatabaseKey, _record);
}

void CurrencyManager::CheckSpawnAvailability() {
    int32_t& victories = _record->MatchesCounter;
    // The |= keeps the permission once it is given, although the counter starts again from 0
    // below.
    _record->HardSpawnAllowed |= victories >= _config->Settings.MinWinsRequired;
    // With MinWinsRequired 3 and MatchInterval 2, the third victory gives permission and resets
    // the counter, so gems are due. The next victory makes it 1 and ends them, and the one after
    // makes it 2, then 0, so they are due again. A defeat leaves the counter alone.
    if (_record->HardSpawnAllowed && victories >= _config->Settings.MatchInterval) victories = 0;
    _canSpawnHardCurrency = _record->HardSpawnAllowed && victories == 0;
    Log::Info(Format("CanSpawnHardCurrency: {0}, MatchesCounter: {1}, HardSpawnAllowed: {2}", _canSpawnHardCurrency,
                     victories, _record->HardSpawnAllowed));
}

}  // namespace game
