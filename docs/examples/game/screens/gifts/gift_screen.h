#pragma once
#include "engine/ui/label.h"
#include "game/ui/buttons/button.h"

namespace game {

class GiftManager;

// This popup shows the free gift and lets the player take it.
class GiftScreen : public AbstractScreen {
    REFLECTED(GiftScreen, AbstractScreen)
    static void Describe(Fields<GiftScreen>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_giftManager); }
    Task<> Take();

    Ref<Label> _amount;
    Ref<Button> _takeButton;
    GiftManager* _giftManager = nullptr;
};

}  // namespace game
