#include "game/screens/shell/menu_bars.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/walls/wall_feature.h"

namespace game {

REGISTER(TopLevelScreen)
REGISTER(TopScreen)
REGISTER(PlayerPowerLabel)

void TopScreen::Describe(Fields<TopScreen>& fields) { FIELDS(_brickPanel, _powerPanel); }
void TopScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _brickPanel->SetActive(WallFeature::IsEnabled());
    _powerPanel->SetActive(!WallFeature::IsEnabled());
}

void PlayerPowerLabel::Describe(Fields<PlayerPowerLabel>& fields) { FIELDS(_label); }
void PlayerPowerLabel::OnEnable() {
    Show();
    WhileEnabled(_equipmentsManager->OnEquipmentChanged.Subscribe([this](const EquipmentAttribute&, bool) { Show(); }));
}
void PlayerPowerLabel::Show() { _label->SetText(std::to_string(_equipmentsManager->GetPlayerPower())); }

}  // namespace game
