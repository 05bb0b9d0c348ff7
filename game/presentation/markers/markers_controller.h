#pragma once
// The controller shows a marker for each registered target that wants one. It stands on a canvas, makes markers when it
// needs them, up to a limit, and uses them again. Others find it in the scene-object registry:
//
//     dataManager.GetData<MarkersController>("Markers")->Register(target);

#include "engine/base/map.h"
#include "game/presentation/markers/marker.h"

namespace game {

class DataManager;

class MarkersController : public Component {
    REFLECTED(MarkersController, Component)
    static void Describe(Fields<MarkersController>& fields);

public:
    // A target whose id is registered already is passed over.
    void Register(MarkerTarget& target);
    void UnRegister(const MarkerTarget& target);

    int MarkersCount() const { return static_cast<int>(_activeMarkers.size() + _inactiveMarkers.size()); }

protected:
    void OnUpdate() override;

private:
    void Construct(DataManager& dataManager);
    void Refresh();
    void ActivateMarker(const MarkerTarget& target);
    Marker& TakeMarker();

    Ref<SceneObject> _markerPrefab;  // Its root has a Marker.
    std::string _markersControllerDataManagerKey, _mainCameraDataManagerKey;
    int _maxMarkersCount = 10;
    std::shared_ptr<IScreenLimits> _screenLimits;
    Map<std::string, Ref<MarkerTarget>> _targets;  // by id
    std::vector<Ref<Marker>> _activeMarkers, _inactiveMarkers;
    Ref<Camera> _camera;
    Subscription _onCamera;
};

// The workshop is an example: it registers a fixed list of targets with each controller that is published under its key.
class MarkersWorkshop : public Component {
    REFLECTED(MarkersWorkshop, Component)
    static void Describe(Fields<MarkersWorkshop>& fields);

    void Construct(DataManager& dataManager);
    void RegisterWith(MarkersController* controller);

    std::string _markersControllerKey;
    std::vector<Ref<MarkerTarget>> _exampleTargets;
    Ref<MarkersController> _markersController;
};

}  // namespace game
