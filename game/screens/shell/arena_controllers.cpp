/*
 * Fills one card in a single pass and lays it out twice, a frame apart. The given id picks the
 * picture and the background, while the lock, the name, the number and the power come from the
 * selected arena.
 */
#include "game/screens/shell/arena_controllers.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "game/core/localization/localization.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/progression/arenas/arena_manager.h"

namespace game {

REGISTER(ArenaControllers)
void ArenaControllers::Describe(Fields<ArenaControllers>& fields) {
    FIELDS(_arenaName, _arenaLevel, _recommendedPower, _lock, _completed, _icon, _back, _activeBack, _pasiveBack);
}

// With a recommended power of 1000, 840 is red, 1000 is yellow and 1160 is green.
Color ArenaControllers::GetPowerColor(float recommendedPower, float currentPower) {
    if (currentPower < recommendedPower * 0.85f) return {1, 0, 0, 1};
    if (currentPower > recommendedPower * 1.15f) return {0, 1, 0, 1};
    return ColorBytes(255, 235, 4);
}

Task<> ArenaControllers::UpdatePanel(int id) {
    // The result is used without a test, so the id must be one that the manager knows.
    const ArenaInfo& info = *_arenaManager->GetArenaInfo(id);
    const int selected = _arenaManager->SelectedLeagueIndex();
    const ArenaDatabaseInfo* record = _arenaManager->GetArenaDatabaseInfo(selected);
    // A selected arena without a record counts as locked.
    const bool isUnlocked = record && record->IsUnlocked();
    _icon->SetSprite(isUnlocked ? info.Icon() : info.PassiveIcon());
    _lock->SetActive(!isUnlocked);
    _completed->SetActive(_arenaManager->IsCurrentArenaComplete());
    // Just a card whose own id is that of the selected arena gets the active background.
    _back->SetSprite((selected == info.Id().Id() ? _activeBack : _pasiveBack).Get());

    _arenaName->SetText(Localization::GetTranslation(info.GetArenaName(selected, _arenaManager->GetArenaCount())));
    // The translated text is itself the format that takes the number. The index counts from zero,
    // so 1 is added.
    _arenaLevel->SetText(Format(Localization::GetTranslation("Road.ArenaNumber"), selected + 1));
    const int power = _arenaManager->GetRecommendedPower();
    _recommendedPower->SetText(std::to_string(power));
    _recommendedPower->SetColor(GetPowerColor(float(power), float(_equipmentsManager->GetPlayerPower())));

    Ui::Current().layout.Rebuild(*_recommendedPower->GetRect().GetParentRect());
    co_await NextFrame();
    Ui::Current().layout.Rebuild(*_recommendedPower->GetRect().GetParentRect());
}

}  // namespace game
