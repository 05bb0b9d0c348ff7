#include "game/duel/view/time_light_control.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"
#include "game/services/scene_data/data_manager.h"

namespace game::Legacy {

namespace {
constexpr const char* Id = "TimeLightControl";
constexpr float Slowest = 0.0001f;  // time never stands still
}  // namespace

REGISTER(TimeLightControl)
void TimeLightControl::Describe(Fields<TimeLightControl>& fields) {
    fields("_timeCurve", &TimeLightControl::_timeCurve);
}

void TimeLightControl::Construct(DataManager& dataManager) { dataManager.SetData(Id, this); }

TimeLightControl* TimeLightControl::Instance() {
    DataManager* dataManager = Application::Current().container->Find<DataManager>();
    return dataManager ? dataManager->GetData<TimeLightControl>(Id) : nullptr;
}

void TimeLightControl::HeadShot() {
    EnemyHeadShot = true;
    StopSequences();
    RestoreTime();
    StartSequence(PlayTime());
}

Task<> TimeLightControl::PlayTime() {
    Clock& clock = Clock::Current();
    _isSlow = true;
    _fixedStep = clock.GetFixedStep();
    for (float time = 0; time < _timeCurve.End(); time += clock.GetDelta()) {
        const float scale = std::max(_timeCurve.At(time), Slowest);
        clock.SetTimeScale(scale);
        clock.SetFixedStep(_fixedStep * scale);
        co_await NextFrame();
    }
    RestoreTime();
}

void TimeLightControl::RestoreTime() {
    if (!std::exchange(_isSlow, false)) return;
    Clock::Current().SetTimeScale(1);
    Clock::Current().SetFixedStep(_fixedStep);
}

}  // namespace game::Legacy
