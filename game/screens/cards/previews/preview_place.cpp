/*
 * Keeps previews apart by giving each place its own number and a matching distance along x.
 */
#include "game/screens/cards/previews/preview_place.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/services/scene_data/data_manager.h"

namespace game {
namespace {
constexpr float MetresBetweenPlaces = 50;
}

REGISTER(PreviewPlace)

void PreviewPlace::OnCreate() {
    // The first free number is taken; with 0 and 1 in use, place becomes 2 and the object moves by
    // 100.
    int place = 0;
    while (_dataManager->GetData<PreviewPlace>(std::to_string(place))) ++place;
    _dataManager->SetData(std::to_string(place), this);
    GetTransform().SetPosition(GetTransform().GetPosition() + vec3(MetresBetweenPlaces * place, 0, 0));
}

}  // namespace game
