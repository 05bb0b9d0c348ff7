/*
 * Keeps a pool of markers and pairs them with the registered targets that want one. The camera and
 * the controller itself go through the DataManager, so neither side needs a direct link to the
 * other. Registering or unregistering a target changes just the map by id; the next update with a
 * camera compares that map with the active markers and moves markers between the active and the
 * inactive list. The workshop is a client that hands its example targets to whichever controller
 * is published.
 */
#include "game/presentation/markers/markers_controller.h"

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

// ---- MarkersController

REGISTER(MarkersController)
void MarkersController::Describe(Fields<MarkersController>& fields) {
    FIELDS(_markerPrefab, _markersControllerDataManagerKey, _mainCameraDataManagerKey, _maxMarkersCount, _screenLimits);
}

void MarkersController::Construct(DataManager& dataManager) {
    // The camera comes first, because whoever waits for the controller registers targets as soon as it is published.
    _camera =
        dataManager.GetData<Camera>(_mainCameraDataManagerKey, [this](Camera* camera) { _camera = camera; }, _onCamera);
    dataManager.SetData(_markersControllerDataManagerKey, this);
}

void MarkersController::Register(MarkerTarget& target) {
    // The lookup makes an empty entry for a new id, and an entry that is filled already ends the
    // call before the handler is activated a second time.
    Ref<MarkerTarget>& entry = _targets[target.Id()];
    if (entry) return;
    target.GetVisibilityHandler().Activate(_camera.Get());
    entry = &target;
}

// The target's marker isn't touched here. The next Refresh no longer finds the id and puts the
// marker away.
void MarkersController::UnRegister(const MarkerTarget& target) {
    if (!_targets.Contains(target.Id())) return;
    target.GetVisibilityHandler().Deactivate();
    _targets.Remove(target.Id());
}

void MarkersController::OnUpdate() {
    if (_camera) Refresh();
}

// Markers are freed before new ones are given out, so a marker that one target loses can serve
// another in the same pass.
void MarkersController::Refresh() {
    // The predicate also fills _inactiveMarkers, which works because erase_if tests each element
    // exactly once.
    std::erase_if(_activeMarkers, [this](const Ref<Marker>& marker) {
        const Ref<MarkerTarget>* target = _targets.Find(marker->TargetId());
        if (target && *target && (*target)->MustConsider()) return false;
        marker->GetObject().SetActive(false);
        _inactiveMarkers.push_back(marker);
        return true;
    });
    for (const auto& [id, target] : _targets) {
        // The limit counts idle markers too, and stops only the making of new ones. With a limit
        // of 10 and 10 markers, 2 of them idle, two more targets are served before the loop ends.
        if (_inactiveMarkers.empty() && MarkersCount() >= _maxMarkersCount) return;
        const auto marksIt = [&id](const Ref<Marker>& marker) { return marker->TargetId() == id; };
        if (target && target->MustConsider() && std::ranges::none_of(_activeMarkers, marksIt)) ActivateMarker(*target);
    }
}

Marker& MarkersController::TakeMarker() {
    if (_inactiveMarkers.empty()) {
        Marker& marker = *SceneObject::Instantiate(*_markerPrefab, &GetObject()).GetComponent<Marker>();
        // Camera and limits are given once, when the marker is made; a marker from the pool keeps
        // them.
        marker.Initialize(_camera.Get(), _screenLimits);
        return marker;
    }
    Marker& marker = *_inactiveMarkers.front();
    _inactiveMarkers.erase(_inactiveMarkers.begin());
    marker.GetObject().SetActive(true);
    return marker;
}

void MarkersController::ActivateMarker(const MarkerTarget& target) {
    Marker& marker = TakeMarker();
    marker.SetVisibilityHandler(&target.GetVisibilityHandler());
    marker.SetMarkerColor(target.MarkerColor());
    marker.SetTargetId(target.Id());
    marker.SetIconActive(target.ShowIcon());
    if (target.ShowIcon()) {
        marker.SetIconColor(target.IconColor());
        marker.SetRotateIcon(target.RotateIcon());
        marker.SetIconSprite(target.IconSprite());
    }
    _activeMarkers.emplace_back(&marker);
}

// ---- MarkersWorkshop

REGISTER(MarkersWorkshop)
void MarkersWorkshop::Describe(Fields<MarkersWorkshop>& fields) { FIELDS(_markersControllerKey, _exampleTargets); }

void MarkersWorkshop::Construct(DataManager& dataManager) {
    WhileAlive(dataManager.SubscribeToDataUpdates<MarkersController>(
        _markersControllerKey, [this](MarkersController* controller) { RegisterWith(controller); }));
    // The subscription covers controllers published later, and this call one that is there
    // already. Null is accepted, and meeting the same controller twice does no harm, as Register
    // passes over known ids.
    RegisterWith(dataManager.GetData<MarkersController>(_markersControllerKey));
}

void MarkersWorkshop::RegisterWith(MarkersController* controller) {
    _markersController = controller;
    if (!controller) return;
    for (const Ref<MarkerTarget>& target : _exampleTargets) controller->Register(*target);
}

}  // namespace game
