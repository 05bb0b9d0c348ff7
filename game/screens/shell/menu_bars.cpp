/*
 * Shows one of two panels in the upper bar, bricks while the wall feature is enabled and power
 * otherwise, chosen anew at each enabling.
 */
#include "game/screens/shell/menu_bars.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/wall_meta/wall_feature.h"

namespace game {

REGISTER(TopLevelScreen)
REGISTER(TopScreen)

void TopScreen::Describe(Fields<TopScreen>& fields) { FIELDS(_brickPanel, _powerPanel); }
void TopScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _brickPanel->SetActive(WallFeatureData::IsEnabled());
    _powerPanel->SetActive(!WallFeatureData::IsEnabled());
}

}  // namespace game
