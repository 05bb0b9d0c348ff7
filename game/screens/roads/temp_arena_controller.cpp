#include "game/screens/roads/temp_arena_controller.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/progression/arenas/arena_manager.h"

namespace game {

REGISTER(TempArenaController)
void TempArenaController::Describe(Fields<TempArenaController>& fields) {
    FIELDS(_arenaName, _arenaLevel, _recommendedPower, _bar, _arenaBG);
}

void TempArenaController::OnEnable() {
    UpdatePanel();
    WhileEnabled(_arenaManager->OnArenaSelected.Subscribe([this] { UpdatePanel(); }));
    WhileEnabled(Localization::languageChanged().Subscribe([this] { UpdatePanel(); }));
}

Color TempArenaController::GetPowerColor(float recommendedPower, float currentPower) {
    if (currentPower < recommendedPower * 0.8f) return {1, 0, 0, 1};
    if (currentPower > recommendedPower * 1.2f) return {0, 1, 0, 1};
    return ColorBytes(255, 235, 4);
}

void TempArenaController::UpdatePanel() {
    const int arena = _arenaManager->SelectedLeagueIndex();
    const ArenaInfo& info = *_arenaManager->GetCurrentArenaInfo();
    _arenaName->SetText(Localization::GetTranslation(info.GetArenaName(arena, _arenaManager->GetArenaCount())));
    _arenaLevel->SetText(Localization::GetTranslation("Meta.Arena") + " " + std::to_string(arena + 1));
    _arenaBG->SetSprite(info.SimpleIcon());
    const int power = _arenaManager->GetRecommendedPower();
    _recommendedPower->SetText(std::to_string(power));
    _recommendedPower->SetColor(GetPowerColor(float(power), float(_equipmentsManager->GetPlayerPower())));

    const int cups = std::max(_arenaManager->LastTrophy(), _arenaManager->CurrentTrophies());
    _bar->SetFillAmount(float(cups - _arenaManager->GetFirstCup(arena)) /
                        float(_arenaManager->GetRequiredCupsPerLevel(arena)));
}

}  // namespace game
