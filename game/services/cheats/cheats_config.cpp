/*
 * Serves the cheats in menu order and runs actions over them. Cheats builds the runtime list from
 * the authored one and keeps it; ForEach walks that list under each cheat's Guard, and ResetData
 * is one such walk. The automatic reset is a stored setting, apart from the config's own data.
 */
#include "game/services/cheats/cheats_config.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/device/local_settings.h"

namespace game {

static constexpr std::string_view AutoResetKey = "CheatConfigState_AutoResetCheatsOnPlay";

REGISTER(CheatsConfig)
void CheatsConfig::Describe(Fields<CheatsConfig>& fields) { FIELDS(_cheats, EnabledByDefault); }

std::string CheatsConfig::CheatsPasscode() { return LocalSettings::Get("cheatsPasscode"); }

bool CheatsConfig::AutoReset() { return Application::Current().settingsStore->GetInt(AutoResetKey) == 1; }
void CheatsConfig::SetAutoReset(bool isOn) { Application::Current().settingsStore->SetInt(AutoResetKey, isOn); }

const std::vector<std::shared_ptr<CheatBase>>& CheatsConfig::Cheats() {
    // The runtime list is never shorter than the authored one once built, so later calls return it
    // unchanged.
    if (_runtimeCheats.size() >= _cheats.size()) return _runtimeCheats;
    _runtimeCheats = _cheats;
    for (size_t index = 0; index < _cheats.size(); ++index) {
        if (auto companion = _cheats[index] ? _cheats[index]->CreateCompanion() : nullptr) {
            // With three cheats and a companion from the second (index 1), the companion goes to
            // index 2 and the third cheat moves to index 3. The position is right only for a first
            // insertion, hence the break.
            _runtimeCheats.insert(_runtimeCheats.begin() + index + 1, std::move(companion));
            break;
        }
    }
    return _runtimeCheats;
}

// Null entries stay in the list and are skipped here.
void CheatsConfig::ForEach(const std::function<void(CheatBase&)>& action) {
    for (const auto& cheat : Cheats())
        if (cheat) cheat->Guard([&] { action(*cheat); });
}

void CheatsConfig::ResetData() { ForEach(&CheatBase::Reset); }

}  // namespace game
