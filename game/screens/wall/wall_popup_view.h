#pragma once
// The popup of one slot shows its level before and after a job, with the price or the time that is left. It only holds
// the widgets: the WallPopupController fills them and answers the buttons.
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/screens/wall/kit/wall_widgets.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/animations/floating_label.h"
#include "game/ui/buttons/button.h"

namespace game {

class AssetsManager;

class WallPopupView : public AbstractScreen {
    REFLECTED(WallPopupView, AbstractScreen)
    static void Describe(Fields<WallPopupView>& fields);

public:
    // A card shows one level. The two models stand in for a level that has no icon.
    class Card {
    public:
        static void Describe(Fields<Card>& fields);

        Label& Level() const { return *_level; }
        Image& Art() const { return *_art; }
        WallMaterialArt& ModelLower() const { return *_modelLower; }
        WallMaterialArt& ModelUpper() const { return *_modelUpper; }
        Label& Name() const { return *_name; }
        Label& Damage() const { return *_damage; }

    private:
        Ref<RectTransform> _root;
        Ref<Label> _level, _name, _damage;
        Ref<Image> _art;
        Ref<WallMaterialArt> _modelLower, _modelUpper;
    };

    // A row shows a time, and the amounts that it has labels for.
    class Row {
    public:
        static void Describe(Fields<Row>& fields);

        SceneObject& Root() const { return *_root; }
        SceneObject& DurationGroup() const { return *_durationGroup; }
        Label& DurationCaption() const { return *_durationCaption; }
        Label& Duration() const { return *_duration; }
        RectTransform* DurationFill() const { return _durationFill.Get(); }
        Label* BrickAmount() const { return _brickAmount.Get(); }
        Label* SoftAmount() const { return _softAmount.Get(); }

    private:
        Ref<SceneObject> _root, _durationGroup;
        Ref<Label> _durationCaption, _duration, _brickAmount, _softAmount;
        Ref<RectTransform> _durationFill;
    };

    Button& Dimmer() const { return *_dimmer; }
    Label& Title() const { return *_title; }
    AlphaGroup* Details() const { return _details.Get(); }
    const Card& Before() const { return _before; }
    const Card& After() const { return _after; }
    SceneObject& Arrow() const { return *_arrow; }
    const Row& BricksRow() const { return _bricksRow; }
    const Row& CashRow() const { return _cashRow; }
    const Row& JobRow() const { return _jobRow; }
    Button& Confirm() const { return *_confirm; }
    Button& Instant() const { return *_instant; }
    Label& InstantCost() const { return *_instantCost; }
    RectTransform& InstantLabel() const { return *_instantLabel; }
    Button& Rv() const { return *_rv; }
    Button& Claim() const { return *_claim; }
    bool IsShown() const { return GetContainer(); }

    Task<> ShowNotEnoughGems();

private:
    void Construct(Needs needs) { needs(_assetsManager); }

    Ref<Button> _dimmer;
    Ref<Label> _title;
    Ref<AlphaGroup> _details;
    Card _before, _after;
    Ref<SceneObject> _arrow;
    Row _bricksRow, _cashRow, _jobRow;  // One of them is shown: a price without coins, one with coins, or a job.
    Ref<Button> _confirm, _instant, _rv, _claim;
    Ref<Label> _instantCost;
    Ref<RectTransform> _instantLabel;
    AddressableInstantiateContract<NotEnoughCurrencyFloatingAnimation> _notEnoughGemsContract;

    AssetsManager* _assetsManager = nullptr;
};

// Gives a button of the popup another sprite and a paler caption while it can't be pressed.
class WallPopupButtonState : public Component {
    REFLECTED(WallPopupButtonState, Component)
    static void Describe(Fields<WallPopupButtonState>& fields);

public:
    Sprite* DisabledSprite() const { return _disabledSprite.Get(); }
    // Without an active sprite the button keeps the one that it had.
    void SetInteractable(bool isInteractable, Sprite* activeSprite);

private:
    Ref<Sprite> _disabledSprite;

    Ref<Button> _button;
    Ref<Image> _image;
    Ref<Label> _label;
    Ref<WallPressScale> _press;
    Ref<Sprite> _active;
};

}  // namespace game
