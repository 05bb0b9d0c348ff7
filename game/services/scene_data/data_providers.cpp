/*
 * Registers the providers by class, so that scene data can name them.
 */
#include "game/services/scene_data/data_providers.h"

namespace game {
REGISTER(CameraProvider)
REGISTER(TransformProvider)
REGISTER(ObjectProvider)
}  // namespace game
