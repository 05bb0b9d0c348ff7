#pragma once
// The tile of a hairstyle, a face or an emoji. Until the look is unlocked, the tile shows how to unlock it. A tap opens
// the look's screen.
#include "game/ui/framework/data_view.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace game {

class ItemsManager;
class UnlockItemCondition;

class CastomizationContainer : public BaseDataContainer {
    REFLECTED(CastomizationContainer, BaseDataContainer)
    static void Describe(Fields<CastomizationContainer>& fields);

public:
    // It takes a stack, and throws when the item has no unlock condition.
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_itemsManager); }
    void UpdateView();
    Task<> HandleButtonClick();

    Ref<Button> _button;  // optional
    Ref<Label> _amount;
    Ref<Image> _amountBar;
    Ref<SceneObject> _amountObject, _adObject, _priceObject;  // one for each way of unlocking
    Ref<SceneObject> _lock;

    std::shared_ptr<UnlockItemCondition> _unlockItemCondition;
    Subscription _onSatisfied;

    const ItemsManager* _itemsManager = nullptr;
};

// The grid of looks asks for this class for emojis, which have a template of their own.
class EmojiContainer : public CastomizationContainer {
    REFLECTED(EmojiContainer, CastomizationContainer)
};

}  // namespace game
