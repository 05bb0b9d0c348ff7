#include "engine/debug_gui/debug_panel.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/debug_gui/debug_gui.h"

namespace engine {

REGISTER(DebugPanel)

DebugPanel::DebugPanel() = default;
DebugPanel::~DebugPanel() = default;

void DebugPanel::OnLateUpdate() {
    if (!_gui) _gui = std::make_unique<DebugGui>(*this);
    const auto runPass = [this] {
        _gui->RunPass(GetGuiScale(Application::Current().screen.size), [this] { OnGui(*_gui); });
    };
    runPass();
    // A press changes controls that the pass has made already, so a second pass shows the result in the same frame.
    if (_gui->WasPressed() && IsActiveAndEnabled()) runPass();
}

}  // namespace engine
