#pragma once
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "game/names.h"

namespace game {

class CheatsConfig;

// The manager prepares the cheats at the start. It is initialised before the save store, because it may replace all
// saves by the snapshot that a tester has chosen for every start.
class CheatsManager : public Object, public IInitializable {
    REFLECTED(CheatsManager, Object, IInitializable)
public:
    // Tells whether the cheat menu is unlocked on this device.
    static bool RuntimeModeActive();
    static void SetRuntimeModeActive(bool isActive);

    Event<> OnPersonalSaveCreated;

    void Initialize() override;
    // These list the snapshots anew.
    void UpdatePersonalSaves();
    void UpdateProjectSaves();

private:
    void Construct(Needs needs) { needs(_cheatsConfig, _container); }
    template <class LoadCheat>
    void UpdateSaves();
    template <class LoadCheat>
    bool TryAutoload(std::string_view announcement);

    CheatsConfig* _cheatsConfig = nullptr;
    Container* _container = nullptr;
};

}  // namespace game
