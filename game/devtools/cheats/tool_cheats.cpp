// Cheats that change the scene, what is shown, or what the phone does.
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/groups.h"
#include "game/core/ids/constants.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/devtools/debug_console.h"
#include "game/samples/framework/movement/joystick.h"
#include "game/services/device/notifications_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/loading/loading_manager.h"

namespace game {

namespace {

// Loads the scene described by `_loadingData`, so each scene in the menu can be an entry of this
// one class with its own data.
class CheatGoToScene : public OneShotCheat {
    REFLECTED(CheatGoToScene, OneShotCheat)
    static void Describe(Fields<CheatGoToScene>& fields) { FIELDS(_loadingData); }
    // The container is kept, and LoadingManager is fetched from it at each use and not when the
    // cheat is constructed.
    void Construct(Needs needs) { needs(_container); }
    void Use() override { _container->Get<LoadingManager>().Load(_loadingData.Get(), CheatLoadingSeconds).Forget(); }

    Ref<LoadingData> _loadingData;
    Container* _container = nullptr;
};
REGISTER(CheatGoToScene)

// The hidden joystick still takes input.
class CheatHideJoystick : public ToggleCheat {
    REFLECTED(CheatHideJoystick, ToggleCheat)
    void Construct(Needs needs) { needs(_dataManager); }

    void Toggle(bool isOn) override {
        // The joystick belongs to a scene and may be absent, as may its alpha group. In either
        // case nothing is changed and nothing is logged.
        const Joystick* joystick = _dataManager->GetData<Joystick>("Joystick");
        // The transparency is changed and the object stays active, unlike the counter in
        // CheatToggleAFPS.
        if (auto* group = joystick ? joystick->GetComponent<AlphaGroup>() : nullptr) group->SetAlpha(isOn ? 0 : 1);
    }

    DataManager* _dataManager = nullptr;
};
REGISTER(CheatHideJoystick)

class CheatToggleAFPS : public ToggleCheat {
    REFLECTED(CheatToggleAFPS, ToggleCheat)
    void Construct(Needs needs) { needs(_dataManager); }

    void Toggle(bool isOn) override {
        // Switches the whole object of the counter on or off. With no counter published, the call
        // has no effect.
        if (auto* counter = _dataManager->GetData<FrameCounter>(FrameCounter::Id)) counter->GetObject().SetActive(isOn);
    }

    DataManager* _dataManager = nullptr;
};
REGISTER(CheatToggleAFPS)

// It sends the league's first reminder in five minutes, in place of the one that is pending.
class CheatTestPush : public OneShotCheat {
    REFLECTED(CheatTestPush, OneShotCheat)
    void Construct(Needs needs) { needs(_notificationsManager); }

    void Use() override {
        constexpr int32_t id = NotificationsConstants::LeagueLosePosNotificationId;
        // The test uses the reminder's own id, so the pending one is cancelled before the new one
        // is created under it.
        _notificationsManager->CancelNotification(id);
        // The time is the local one: used at 14:58, the reminder is due at 15:03.
        _notificationsManager->CreateNotification(id, Clock::Current().GetLocalNow() + TimeSpan::FromMinutes(5));
    }

    NotificationsManager* _notificationsManager = nullptr;
};
REGISTER(CheatTestPush)

// ---- These three keep and show their value, and nothing in the game reads it.

class CheatDisableUI : public ToggleCheat {
    REFLECTED(CheatDisableUI, ToggleCheat)
    void Toggle(bool) override {}
};
REGISTER(CheatDisableUI)

class CheatCameraZoom : public CheatSlider {
    REFLECTED(CheatCameraZoom, CheatSlider)
    static void Describe(Fields<CheatCameraZoom>& fields) { FIELDS(_minZoom, _maxZoom); }
    // The bounds come from the described fields, so the range can be changed in data.
    float GetMin() const override { return _minZoom; }
    float GetMax() const override { return _maxZoom; }
    void ValueChange(float) override {}
    // A constant that is the middle of the default range of 0 to 1. It isn't worked out from the
    // two bounds.
    void Reset() override { SetValue(0.5f); }

    float _minZoom = 0, _maxZoom = 1;
};
REGISTER(CheatCameraZoom)

class CheatTimeSpeedToggle : public CheatMultiToggle {
    REFLECTED(CheatTimeSpeedToggle, CheatMultiToggle)
    static void Describe(Fields<CheatTimeSpeedToggle>& fields) { FIELDS(Options); }
    // Shows the multiplier itself and not its index, so the second default option reads as 3.
    std::string CheatName() const override { return Format("{0}x{1}", Base::CheatName(), GetOption()); }
    void IndexChage(int) override {}

    void ToggleNext() override {
        // Steps round the list: with 1, 3 and 5 the index goes 0, 1, 2 and back to 0. A stored
        // index outside the list starts again at 0. An empty list is left alone, as no index would
        // be valid for it.
        if (!Options.empty()) SetCurrentIndex(HasOption() ? (CurrentIndex() + 1) % std::ssize(Options) : 0);
    }

    // The index is stored while the options come from data, so a shortened list can leave an index
    // that no longer fits. Both ends are checked before it is used on the vector.
    bool HasOption() const { return CurrentIndex() >= 0 && CurrentIndex() < std::ssize(Options); }
    // Falls back to normal speed, 1, when the index fits no option. An empty list does so without
    // a warning, since there is nothing to choose from.
    float GetOption() const {
        if (HasOption()) return Options[CurrentIndex()];
        if (!Options.empty()) Log::Warning(Format("The stored time speed {0} is none of the options.", CurrentIndex()));
        return 1;
    }

    std::vector<float> Options{1, 3, 5};
};
REGISTER(CheatTimeSpeedToggle)

}  // namespace

}  // namespace game
