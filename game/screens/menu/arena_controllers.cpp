/*
 * Fills a card in the list of arenas. UpdatePanel takes the pictures from the arena with the given
 * id, while the lock, name, level and power come from the arena selected in the manager. Construct
 * must have run before it, since the managers are used without a check.
 */
#include "game/screens/menu/arena_controllers.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/items/equipments_manager.h"
#include "game/progression/arena_manager.h"
#include "game/services/localization/localization.h"

namespace game {

REGISTER(ArenaControllers)
void ArenaControllers::Describe(Fields<ArenaControllers>& fields) {
    fields("_arenaName", &ArenaControllers::_arenaName)("_arenaLevel", &ArenaControllers::_arenaLevel);
    fields("_recommendedPower", &ArenaControllers::_recommendedPower)("_lock", &ArenaControllers::_lock);
    fields("_completed", &ArenaControllers::_completed)("_icon", &ArenaControllers::_icon);
    fields("_back", &ArenaControllers::_back)("_activeBack", &ArenaControllers::_activeBack);
    fields("_pasiveBack", &ArenaControllers::_pasiveBack);
}

void ArenaControllers::Construct(ArenaManager& arenaManager, EquipmentsManager& equipmentsManager) {
    _arenaManager = &arenaManager;
    _equipmentsManager = &equipmentsManager;
}

Color ArenaControllers::GetPowerColor(int recommendedPower, int currentPower, float tolerance) {
    const auto recommended = float(recommendedPower), current = float(currentPower);
    // With 1000 recommended and a tolerance of 0.15, a power of 800 is red, 1200 is green, and
    // 1000 falls through to yellow. A recommended power of 0 makes any positive power green.
    if (current < recommended * (1 - tolerance)) return {1, 0, 0, 1};
    if (current > recommended * (1 + tolerance)) return {0, 1, 0, 1};
    return ColorBytes(255, 235, 4);
}

void ArenaControllers::UpdatePanel(int id) {
    // The id must belong to an existing arena, because the result is dereferenced at once.
    const ArenaInfo& info = *_arenaManager->GetArenaInfo(id);
    const int selected = _arenaManager->SelectedLeagueIndex();
    const ArenaDatabaseInfo* record = _arenaManager->GetArenaDatabaseInfo(selected);
    // An arena without a saved record counts as locked.
    const bool isUnlocked = record && record->IsUnlocked();
    _icon->SetSprite(isUnlocked ? info.Icon() : info.PassiveIcon());
    _lock->SetActive(!isUnlocked);
    _completed->SetActive(_arenaManager->IsCurrentArenaComplete());
    _back->SetSprite((selected == info.Id().Id() ? _activeBack : _pasiveBack).Get());

    _arenaName->SetText(Localization::GetTranslation(info.GetArenaName(selected, _arenaManager->GetArenaCount())));
    // The index counts from 0 and the label from 1, so index 0 reads "ARENA 1".
    _arenaLevel->SetText("ARENA " + std::to_string(selected + 1));
    const int power = _arenaManager->GetRecommendedPower();
    _recommendedPower->SetText(std::to_string(power));
    constexpr float Tolerance = 0.15f;
    _recommendedPower->SetColor(GetPowerColor(power, _equipmentsManager->GetPlayerPower(), Tolerance));
}

}  // namespace game
