#pragma once
// The component shrinks loot away during the last moments before its timed release, so that it doesn't just vanish.
#include "engine/tween/tween.h"
#include "game/figures/loot/item_instance.h"

namespace game {

class LootFadeOut : public Component {
    REFLECTED(LootFadeOut, Component)
    static void Describe(Fields<LootFadeOut>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Task<> Shrink();

    Ref<ItemInstance> _itemInstance;
    Ref<Transform> _model;   // This parent of the item's model is scaled. The loot's colliders keep their size.
    float _duration = 0.5f;  // seconds
    Tween _shrinking;
};

}  // namespace game
