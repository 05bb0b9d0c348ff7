#pragma once
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// Lets skinned garments follow the bones of a figure, by their names.
class AdvancedBoneStitcher : public Component {
    REFLECTED(AdvancedBoneStitcher, Component)
    static void Describe(Fields<AdvancedBoneStitcher>& fields);

public:
    // Bones that the figure lacks (straps, tails) move to the bone of the figure that has the name of their parent.
    // Answers these: they are to go with the garment.
    std::vector<Ref<SceneObject>> AttachEquipment(SceneObject& garment) const;

private:
    Ref<Transform> characterRoot;  // above the bones; none: its own
};

}  // namespace game
