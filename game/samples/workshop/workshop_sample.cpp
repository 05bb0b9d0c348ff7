// These components belong to the sample `workshop`.
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/conditions/condition.h"
#include "game/figures/wardrobe/advanced_bone_stitcher.h"
#include "game/items/inventories/local_containers.h"
#include "game/items/prices/price.h"
#include "game/items/prices/price_attribute.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/widgets/numbers_format.h"

namespace game {

// The stitcher beside it puts these garments on.
class StitchedOutfit : public Component {
    REFLECTED(StitchedOutfit, Component)
    static void Describe(Fields<StitchedOutfit>& fields) { FIELDS(_garments); }

    void OnStart() override {
        for (const auto& garment : _garments) GetComponent<AdvancedBoneStitcher>()->AttachEquipment(*garment);
    }

    std::vector<Ref<SceneObject>> _garments;
};
REGISTER(StitchedOutfit)

// An override file that stands in the sample's own content.
struct OverrideText {
    std::string text;

    Json ToJson() const { return ParseJson(text); }
    void FromJson(const Json& json) { text = engine::ToText(json); }
};

// The player pays for each level of one thing. A master changes how far it can be improved, for as long as he is there.
class Workshop : public Component {
    REFLECTED(Workshop, Component)
    static void Describe(Fields<Workshop>& fields) {
        FIELDS(_config, _upgrade, _currency, _money, _master, _level, _purse, _price, _improve, _masterpiece, _medal);
        fields.Call<&Workshop::Improve>("Improve").Call<&Workshop::CallMaster>("CallMaster");
    }

protected:
    void OnStart() override {
        _coins.AddItem(_currency, _money);
        Show();
    }

private:
    void Construct(Needs needs, Container& container) {
        needs(_upgradeManager);
        container.Inject(_coins);
        container.Inject(*_masterpiece);
    }

    int32_t GetLevel() const { return _upgradeManager->GetUpgradeLevel(_upgrade); }
    int32_t GetPrice() const {
        const PriceAttribute* price = _upgradeManager->GetUpgradePrice(_upgrade, GetLevel());
        return Cast<ItemPrice>(price->Value().get())->Amount();
    }

    void Show() {
        const int32_t most = std::max(GetLevel(), _upgradeManager->GetMaxUpgradeLevel(_upgrade));
        const int32_t money = _coins.ContainsItem(_currency) ? _coins.GetItem(_currency)->Amount() : 0;
        _level->SetText(Format("Level {0} of {1}", GetLevel(), most));
        _purse->SetText(NumbersFormat::Format(money));
        _price->SetText(NumbersFormat::Format(GetPrice()));
        _improve->SetState(GetLevel() >= most   ? ButtonState::Lock
                           : money < GetPrice() ? ButtonState::NoCurrency
                                                : ButtonState::Active);
        _medal->SetActive(_masterpiece->IsSatisfying());
    }

    void Improve() {
        if (_improve->GetState() != ButtonState::Active) return;
        _coins.RemoveItem(_currency, GetPrice());
        _upgradeManager->TryUpgrade(_upgrade, false).Forget();
        Show();
    }

    // The values that his file replaces are kept as another such file, which is applied when he leaves.
    void CallMaster() {
        const std::string present = AttributableJSONOverridableConverter::Serialize(*_config);
        AttributableJSONOverridableConverter::Deserialize(*_config, std::exchange(_master.text, present));
        Show();
    }

    Ref<UpgradeConfig> _config;
    UIDRef<UpgradeConfig> _upgrade;
    UIDRef<ItemsConfig> _currency;
    int32_t _money = 0;  // that the player begins with, each time
    OverrideText _master;
    Ref<Label> _level, _purse, _price;
    Ref<Button> _improve;
    std::shared_ptr<Condition> _masterpiece;  // makes the thing worth a medal
    Ref<SceneObject> _medal;
    UpgradeManager* _upgradeManager = nullptr;
    ItemsContainer _coins;
};
REGISTER(Workshop)

}  // namespace game
