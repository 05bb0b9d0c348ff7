// These components belong to the sample `digging`.
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/unit_attributes.h"
#include "game/figures/effects.h"
#include "game/items/inventories/inventory.h"
#include "game/items/item_attributes.h"
#include "game/items/items_config.h"
#include "game/items/prices/interplay_price_data.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/samples/framework/interplay/discovery_space.h"
#include "game/samples/framework/shapes/interactive_shape_controller.h"
#include "game/samples/framework/shapes/shape_attributes.h"

namespace game {

// The handler slows a unit by the SpeedMultiplierAttribute that shapes set.
class SpeedMultiplierHandler : public AttributeHandler {
    REFLECTED(SpeedMultiplierHandler, AttributeHandler)
    static void Describe(Fields<SpeedMultiplierHandler>& fields) { FIELDS(_leastMultiplier); }

protected:
    void OnStart() override {
        auto& speed = *RequireAttribute<CharacteristicsTag, MovementSpeedAttribute>(*_attributable);
        const auto& multiplier = *RequireAttribute<VariablesTag, SpeedMultiplierAttribute>(*_attributable);
        WhileAlive(multiplier.OnValueChanged.Subscribe([this, &speed, fullSpeed = speed.MaxValue()](float value) {
            speed.SetMaxValue(fullSpeed * std::max(value, _leastMultiplier));
        }));
    }

private:
    float _leastMultiplier = 0.1f;  // With 0 a unit would never get out of a full pile again.
};
REGISTER(SpeedMultiplierHandler)

// The component shows how much of a shape is absorbed, and puts items into a backpack for it. What doesn't fit waits
// until there is room. `_yielded` holds as many items as the backpack has got so far. Both are saved together, so that
// the shape yields each item once, even when its own file is older or newer.
class ShapeYield : public Component {
    REFLECTED(ShapeYield, Component)
    static void Describe(Fields<ShapeYield>& fields) { FIELDS(_itemId, _amount, _backpack, _yielded, _bar, _percent); }

protected:
    void OnEnable() override {
        const auto& shape = *GetComponent<InteractiveShapeController>();
        WhileEnabled(shape.OnShapeAbsorptionRelatedValue.Subscribe(
            [this, &shape](float share) { Follow(shape.IsComplete() ? 1 : share); }));
    }

private:
    void Follow(float share) {
        _bar->SetValue(share);
        _percent->SetText(Format("{0}%", ToInteger(share * 100)));
        const int32_t earned = ToInteger(share * static_cast<float>(_amount));
        if (_yielded->GetItemAmount(_itemId) >= earned || !_backpack->CanAdd(1)) return;
        _yielded->AddItem(_itemId, 1, "shape_yield");
        _backpack->AddItem(_itemId, 1, "shape_yield");
        Legacy::AudioManager::Play("UI_ItemCount");
    }

    UIDRef<ItemsConfig> _itemId;
    int32_t _amount = 0;  // for the whole shape
    Ref<Inventory> _backpack, _yielded;
    Ref<Slider> _bar;
    Ref<Label> _percent;
};
REGISTER(ShapeYield)

// The label shows how much an inventory holds of one item, or else how full it is.
class InventoryLabel : public Component {
    REFLECTED(InventoryLabel, Component)
    static void Describe(Fields<InventoryLabel>& fields) { FIELDS(_inventory, _itemId, _label); }

protected:
    void OnUpdate() override {
        const int32_t capacity = _inventory->GetValue<DynamicsTag, CapacityAttribute>();
        _label->SetText(_itemId.Id() != 0 ? std::to_string(_inventory->GetItemAmount(_itemId))
                                          : Format("{0} / {1}", _inventory->GetItemsAmount(), capacity));
    }

private:
    Ref<Inventory> _inventory;
    UIDRef<ItemsConfig> _itemId;
    Ref<Label> _label;
};
REGISTER(InventoryLabel)

// The view shows the picture of the item that a zone asks for.
class InterplayPriceIconView : public AbstractDataView {
    REFLECTED(InterplayPriceIconView, AbstractDataView)
    static void Describe(Fields<InterplayPriceIconView>& fields) { FIELDS(_image, _icons); }

public:
    DataRef LastData() const override { return _lastData; }
    void Initialize(DataRef data) override {
        const auto* priceData = data.As<InterplayPriceData>();
        const auto* price = priceData ? Cast<ItemPrice>(priceData->ItemsPrice.get()) : nullptr;
        const Ref<Sprite>* icon = price ? _icons.Find(price->ItemId()) : nullptr;
        if (!icon) return;
        _image->SetSprite(icon->Get());
        _lastData = std::move(data);
    }

private:
    Ref<Image> _image;
    Map<UIDRef<ItemsConfig>, Ref<Sprite>> _icons;
    DataRef _lastData;
};
REGISTER(InterplayPriceIconView)

// An unlocked zone raises a unit's absorption level, and lights up the shape that is now within its reach.
class StrengthReward : public Component {
    REFLECTED(StrengthReward, Component)
    static void Describe(Fields<StrengthReward>& fields) { FIELDS(_unit, _level, _shape); }

protected:
    void OnStart() override {
        const auto& zone = *GetComponent<DiscoverySpace>();
        WhileAlive(zone.OnBecomeActive.Subscribe([this](DiscoverySpace&) { Grant(); }));
        if (zone.IsActive()) Grant();
    }

private:
    void Grant() const {
        _unit->SetValue<CharacteristicsTag, AbsorptionLevelAttribute>(_level);
        _shape->ShowCutout();
    }

    Ref<IAttributable> _unit;
    int32_t _level = 0;
    Ref<InteractiveShapeController> _shape;
};
REGISTER(StrengthReward)

// The zone asks for one item more, some time after each unlocking.
class RisingPrice : public Component {
    REFLECTED(RisingPrice, Component)
    static void Describe(Fields<RisingPrice>& fields) { FIELDS(_itemId, _amount, _pauseSeconds); }

protected:
    void OnEnable() override {
        WhileEnabled(GetComponent<DiscoverySpace>()->OnBecomeActive.Subscribe(
            [this](DiscoverySpace&) { StartSequence(AskAgain()); }));
    }

private:
    Task<> AskAgain() {
        co_await Seconds(_pauseSeconds);
        GetComponent<DiscoverySpace>()->Reuse(Make<ItemPrice>(_itemId, ++_amount));
    }

    UIDRef<ItemsConfig> _itemId;
    int32_t _amount = 1;  // of the present price
    float _pauseSeconds = 3;
};
REGISTER(RisingPrice)

}  // namespace game
