#pragma once
// The kinds of cheats. A new cheat derives from one of them, and gets a line in content/configs/cheats.json with the
// view of its kind.
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/ids/uid.h"
#include "game/services/cheats/cheat_base.h"

namespace engine {
class Sprite;
}

namespace game {

// The inventories tell of a cheat's changes with this placement.
inline constexpr const char* CheatPlacement = "cheat";
// The loading screen stays for so long after a cheat has changed the scenes.
inline constexpr float CheatLoadingSeconds = 1.5f;

// A button that does something once.
class OneShotCheat : public CheatBase {
    REFLECTED(OneShotCheat, CheatBase)
    static void Describe(Fields<OneShotCheat>& fields);

public:
    virtual void Use() = 0;
    void CreateKelvaraDebugView(Screen& screen) override;

    Ref<Sprite> Icon;
};

// A cheat that keeps one number in the settings store. Cheats with the same key share their number.
class CheatSavable : public CheatBase {
    REFLECTED(CheatSavable, CheatBase)
    static void Describe(Fields<CheatSavable>& fields);

public:
    static constexpr std::string_view PrefsPrefix = "CheatState_";

    float FloatValue() const;
    int IntValue() const;
    bool BoolValue() const { return FloatValue() > 0; }
    void Reset() override { Store(0); }  // It neither applies nor announces the value.

protected:
    void Store(float value);

private:
    std::string _cheatSaveKey;
};

// A switch. Its stored state is applied again after each start.
class ToggleCheat : public CheatSavable {
    REFLECTED(ToggleCheat, CheatSavable)
public:
    Event<bool> OnToggled;

    bool IsActive() const { return BoolValue(); }
    void SetActive(bool isOn);           // Stores, applies and announces the state.
    virtual void Toggle(bool isOn) = 0;  // Only applies it.

    void OnInitialize() override { Toggle(BoolValue()); }
    void CreateKelvaraDebugView(Screen& screen) override;
};

// A number between two limits.
class CheatSlider : public CheatSavable {
    REFLECTED(CheatSlider, CheatSavable)
public:
    Event<float> OnValueChanged;

    float Value() const { return FloatValue(); }
    void SetValue(float value);
    virtual float GetMin() const = 0;
    virtual float GetMax() const = 0;

protected:
    virtual void ValueChange(float value) = 0;
};

// A button that steps through a few options.
class CheatMultiToggle : public CheatSavable {
    REFLECTED(CheatMultiToggle, CheatSavable)
public:
    Event<int> OnValueChanged;

    int CurrentIndex() const { return IntValue(); }
    void SetCurrentIndex(int index);
    virtual void ToggleNext() = 0;

protected:
    virtual void IndexChage(int index) = 0;
};

// An action on one id from a list.
class CheatDropdown : public OneShotCheat {
    REFLECTED(CheatDropdown, OneShotCheat)
public:
    virtual int32_t Id() const = 0;
    virtual void SetId(int32_t id) = 0;
    virtual std::vector<UIDInfo> Options() const = 0;
};

// An action on one id from a list and an amount. The debug page has no control for it.
class CheatDropdownWithNumber : public OneShotCheat {
    REFLECTED(CheatDropdownWithNumber, OneShotCheat)
    static void Describe(Fields<CheatDropdownWithNumber>& fields);

public:
    virtual int32_t Id() const = 0;
    virtual void SetId(int32_t id) = 0;
    virtual std::vector<UIDInfo> Options() const = 0;
    void CreateKelvaraDebugView(Screen&) override {}

    int32_t Amount = 0;
};

// The same with a second id, which the menu doesn't offer: content sets it.
class CheatDoubleDropdownWithNumber : public CheatDropdownWithNumber {
    REFLECTED(CheatDoubleDropdownWithNumber, CheatDropdownWithNumber)
public:
    virtual int32_t SecondaryId() const = 0;
    virtual void SetSecondaryId(int32_t id) = 0;
    virtual std::vector<UIDInfo> SecondaryOptions() const = 0;
};

// An entry that only shows its view, such as a heading.
class GroupCheat : public CheatBase {
    REFLECTED(GroupCheat, CheatBase)
};

}  // namespace game
