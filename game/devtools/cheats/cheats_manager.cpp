/*
 * Gets the cheats ready at the start and keeps their lists of snapshots current. Initialize
 * injects the cheats, resets them if the config asks for it, lists the snapshots and then loads at
 * most one of them, before the debugger receives the config. The template helpers walk all cheats
 * and pick out the loaders by type.
 */
#include "game/devtools/cheats/cheats_manager.h"

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "game/devtools/cheats/save_cheats.h"
#include "game/publisher_sdk/ostrel_custom_debugger.h"
#include "game/services/cheats/cheats_config.h"

namespace game {

static constexpr std::string_view RuntimeModeKey = "CheatConfigState_RuntimeMode";

REGISTER(CheatsManager)

bool CheatsManager::RuntimeModeActive() { return Application::Current().settingsStore->GetInt(RuntimeModeKey) == 1; }

void CheatsManager::SetRuntimeModeActive(bool isActive) {
    // The flag is stored as 1 or 0, and RuntimeModeActive accepts only 1.
    Application::Current().settingsStore->SetInt(RuntimeModeKey, isActive);
}

void CheatsManager::Initialize() {
    // Injection comes first, because the steps below already call methods of the cheats.
    _cheatsConfig->ForEach([this](CheatBase& cheat) { _container->Inject(cheat); });
    if (CheatsConfig::AutoReset()) _cheatsConfig->ResetData();
    if (_cheatsConfig->EnabledByDefault) SetRuntimeModeActive(true);
    // TryAutoload reads the lists that these two calls fill, so they must run before it.
    UpdateSaves<CheatLoadPersonalSave>();
    UpdateSaves<CheatLoadProjectSave>();
    // A personal snapshot wins: the project's are searched only when no personal one is marked.
    if (!TryAutoload<CheatLoadPersonalSave>("Autoloading personal save: "))
        TryAutoload<CheatLoadProjectSave>("Autoloading project save: ");
    OstrelCustomDebugger::SetCheats(_cheatsConfig);
}

void CheatsManager::UpdatePersonalSaves() {
    UpdateSaves<CheatLoadPersonalSave>();
    OnPersonalSaveCreated.Raise();
}

void CheatsManager::UpdateProjectSaves() { UpdateSaves<CheatLoadProjectSave>(); }

template <class LoadCheat>
void CheatsManager::UpdateSaves() {
    _cheatsConfig->ForEach([](CheatBase& cheat) {
        if (auto* loader = Cast<LoadCheat>(&cheat)) loader->UpdateSavesList();
    });
}

template <class LoadCheat>
bool CheatsManager::TryAutoload(std::string_view announcement) {
    for (const auto& cheat : _cheatsConfig->Cheats()) {
        const auto* loader = Cast<LoadCheat>(cheat.get());
        if (!loader) continue;
        for (const LoadContainer& snapshot : loader->Saves()) {
            if (!snapshot.Autoload()) continue;
            Log::Info(std::string(announcement) + snapshot.FileName);
            loader->Guard([&] { snapshot.LoadSaves(true); });
            // True means that a marked snapshot was found, not that it loaded well. Further marked
            // ones are ignored.
            return true;
        }
    }
    return false;
}

}  // namespace game
