/*
 * Shows the record of the opponent's plans as text, refreshed in each late update. A BotScreen
 * enters itself in BS when it is enabled, and BS::S() hands it to whoever writes.
 */
#include "game/duel/opponents/bot_screen.h"

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"

namespace game::Legacy {
REGISTER(BotScreen)
REGISTER(BS)

namespace {
template <class Enum>
std::string_view GetName(Enum value) {
    // The value serves as an index, so the enum must count up from 0 without gaps.
    return ValueTypeOf<Enum>()->names[static_cast<size_t>(value)];
}
}  // namespace

void BotScreen::Describe(Fields<BotScreen>& fields) { FIELDS(_label, _outlastsScenes); }

// The screen enabled last replaces an earlier one.
void BotScreen::OnEnable() { BS::Current()._screen = this; }

void BotScreen::OnStart() {
    if (!_outlastsScenes) return;
    // Detached first, so that it no longer hangs on a parent from its scene.
    GetObject().SetParent(nullptr);
    GetObject().KeepAcrossScenes();
}

void BotScreen::OnLateUpdate() {
    if (!_label) return;
    _label->SetText(Format("{0} ({1} cells)\nReason: {2}{3}\nWhen seen: {4}\nCover in {5:F1} m, runs to {6:F1}",
                           GetName(Visible), ViziblePoints, GetName(ActionReason), WantToChangeBlock ? ", blocked" : "",
                           GetName(ExpStrategy), DistanceToZone, nextRunPose));
}

// The first call registers the BS, so no order of start-up is needed.
BS& BS::Current() { return Application::Current().container->GetOrRegister<BS>(); }

BotScreen* BS::S() { return Current()._screen.Get(); }

}  // namespace game::Legacy
