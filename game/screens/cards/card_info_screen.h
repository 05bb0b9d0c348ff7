#pragma once
// The popup tells about an item that the player may not own yet. Nothing can be done with the item here.
#include "game/ui/framework/data_view.h"

namespace game {

class CardInfoScreen : public AbstractScreen, public IDataScreen {
    REFLECTED(CardInfoScreen, AbstractScreen, IDataScreen)
    static void Describe(Fields<CardInfoScreen>& fields);

public:
    // It takes the item's definition.
    void Initialize(DataRef data) override { _baseDataContainer->Initialize(std::move(data)); }

protected:
    void OnEnable() override;

private:
    Ref<BaseDataContainer> _baseDataContainer;
    std::string _soundOpenID;
};

// Weapons have a template of their own.
class CardWeaponInfoScreen : public CardInfoScreen {
    REFLECTED(CardWeaponInfoScreen, CardInfoScreen)
};

}  // namespace game
