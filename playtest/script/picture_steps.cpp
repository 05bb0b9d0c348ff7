// The step with which the player picks a picture of his own.
#include "engine/application.h"
#include "engine/device/gallery.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"
#include "playtest/script/finger_script.h"

namespace playtest {
namespace {

Task<> DropFile(FingerScript&, Step step) {
    const Application& application = Application::Current();
    application.container->GetOrRegister<Gallery>().Drop(application.settings.content / step.text);
    co_await NextFrame();
}

const Verbs verbs{{"drop-file", "t", DropFile}};

}  // namespace
}  // namespace playtest
