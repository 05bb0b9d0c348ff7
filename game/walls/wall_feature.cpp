/*
 * Looks up the setting in the application's container at each question, so a change to its
 * wallEnabled counts from the next call.
 */
#include "game/walls/wall_feature.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(WallFeatureData)
void WallFeatureData::Describe(Fields<WallFeatureData>& fields) { FIELDS(wallEnabled); }

bool WallFeatureData::IsEnabled() {
    const auto* data = Application::Current().container->Find<WallFeatureData>();
    return data && data->wallEnabled;
}

}  // namespace game
