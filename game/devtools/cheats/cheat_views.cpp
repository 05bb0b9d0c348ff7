// The menu's entries for the general kinds of cheats. Their templates are in content/devtools/cheats.
#include <array>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/list_box.h"
#include "engine/ui/sprite.h"
#include "engine/ui/text_input.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/devtools/cheats/cheat_league_time.h"
#include "game/ui/buttons/button.h"

namespace game {

namespace {

// The text is parsed as 64 bits and then checked against the range of 32, so 3000000000 gives
// nullopt instead of wrapping round to a negative number.
std::optional<int32_t> ParseInt32(std::string_view text) {
    const std::optional<int64_t> number = ParseInteger(text);
    if (!number || !std::in_range<int32_t>(*number)) return std::nullopt;
    return static_cast<int32_t>(*number);
}

class OneShotCheatView : public BaseCheatView {
    REFLECTED(OneShotCheatView, BaseCheatView)
    static void Describe(Fields<OneShotCheatView>& fields) { FIELDS(_button, _image); }

public:
    void Initialize(CheatBase& base) override {
        // GetCheat takes no argument, so the base has to be handed the cheat before the next line
        // asks for it. The other views here keep the same order.
        BaseCheatView::Initialize(base);
        auto& cheat = GetCheat<OneShotCheat>();
        WhileAlive(_button->OnButtonClick.Subscribe([this, &cheat](Button&) {
            cheat.Guard([&] { cheat.Use(); });
            // The name is read again after each press, because a cheat can build its name from
            // state that Use changes.
            RefreshName();
        }));
        _image->SetSprite(cheat.Icon.Get());
        // A cheat without an icon hides the whole image object, so no empty picture is left on the
        // button.
        _image->GetObject().SetActive(static_cast<bool>(cheat.Icon));
    }

private:
    Ref<Button> _button;
    Ref<Image> _image;
};
REGISTER(OneShotCheatView)

class ToggleCheatView : public BaseCheatView {
    REFLECTED(ToggleCheatView, BaseCheatView)
    static void Describe(Fields<ToggleCheatView>& fields) { FIELDS(_toggle); }

public:
    void Initialize(CheatBase& base) override {
        BaseCheatView::Initialize(base);
        auto& cheat = GetCheat<ToggleCheat>();
        // The stored state is only shown here. Applying it is the job of OnInitialize, so the
        // switch is set silently and before the subscription below.
        _toggle->SetOn(cheat.BoolValue(), Notify::No);
        WhileAlive(_toggle->OnChanged.Subscribe([&cheat](bool isOn) { cheat.Guard([&] { cheat.SetActive(isOn); }); }));
        // A move of the switch goes to SetActive, which announces the state through OnToggled and
        // so comes back here. Notify::No ends the circle. The same path moves the switch when
        // other code calls SetActive.
        WhileAlive(cheat.OnToggled.Subscribe([this](bool isOn) { _toggle->SetOn(isOn, Notify::No); }));
    }

private:
    Ref<Toggle> _toggle;
};
REGISTER(ToggleCheatView)

class CheatMultiToggleView : public BaseCheatView {
    REFLECTED(CheatMultiToggleView, BaseCheatView)
    static void Describe(Fields<CheatMultiToggleView>& fields) { FIELDS(_button); }

public:
    void Initialize(CheatBase& base) override {
        BaseCheatView::Initialize(base);
        auto& cheat = GetCheat<CheatMultiToggle>();
        // The button has no display of its own for the current option, so a cheat that wants to
        // show it puts it in its name, which is refreshed after each step.
        WhileAlive(_button->OnButtonClick.Subscribe([this, &cheat](Button&) {
            cheat.Guard([&] { cheat.ToggleNext(); });
            RefreshName();
        }));
    }

private:
    Ref<Button> _button;
};
REGISTER(CheatMultiToggleView)

class CameraZoomCheatView : public BaseCheatView {
    REFLECTED(CameraZoomCheatView, BaseCheatView)
    static void Describe(Fields<CameraZoomCheatView>& fields) { FIELDS(_slider, _resetButton); }

public:
    void Initialize(CheatBase& base) override {
        BaseCheatView::Initialize(base);
        // Any CheatSlider fits this view; nothing in it depends on a camera.
        auto& cheat = GetCheat<CheatSlider>();
        // The Reset inherited from CheatSavable only stores 0. The slider follows a reset only if
        // the cheat's own Reset raises OnValueChanged.
        WhileAlive(_resetButton->OnButtonClick.Subscribe([&cheat](Button&) { cheat.Guard([&] { cheat.Reset(); }); }));
        // The limits are read once, and before the value is set, so the value is placed on the
        // cheat's own scale.
        _slider->SetRange(cheat.GetMin(), cheat.GetMax());
        _slider->SetValue(cheat.FloatValue(), Notify::No);
        WhileAlive(
            _slider->OnChanged.Subscribe([&cheat](float value) { cheat.Guard([&] { cheat.SetValue(value); }); }));
        WhileAlive(cheat.OnValueChanged.Subscribe([this](float value) { _slider->SetValue(value, Notify::No); }));
    }

private:
    Ref<Slider> _slider;
    Ref<Button> _resetButton;
};
REGISTER(CameraZoomCheatView)

class DropdownWithNumberCheatView : public BaseCheatView {
    REFLECTED(DropdownWithNumberCheatView, BaseCheatView)
    static void Describe(Fields<DropdownWithNumberCheatView>& fields) { FIELDS(_dropdown, _useButton, _inputField); }

public:
    void Initialize(CheatBase& base) override {
        BaseCheatView::Initialize(base);
        auto& cheat = GetCheat<CheatDropdownWithNumber>();
        WhileAlive(_useButton->OnButtonClick.Subscribe([&cheat](Button&) { cheat.Guard([&] { cheat.Use(); }); }));

        // The list box reports only an index, so the options are kept in the same order as the
        // names shown. Both must come from the same call of Options.
        _options = cheat.Options();
        std::vector<std::string> names;
        for (const UIDInfo& option : _options) names.push_back(option.Id.Name());
        _dropdown->SetChoices(std::move(names));
        // The cheat takes the first option without waiting for a choice, which replaces an id set
        // by content. An empty list leaves that id alone.
        if (!_options.empty()) Choose(0);
        WhileAlive(_dropdown->OnChanged.Subscribe([this](int index) { Choose(index); }));

        _inputField->SetText(std::to_string(cheat.Amount), Notify::No);
        WhileAlive(_inputField->OnChanged.Subscribe([this, &cheat](const std::string& text) {
            // Text that can't be read keeps the last good amount: with Amount at 50, typing
            // 3000000000 leaves 50.
            cheat.Amount = ParseInt32(text).value_or(cheat.Amount);
            RefreshName();
        }));
    }

private:
    void Choose(int index) {
        // at throws on an index outside the list, so a wrong index never picks a wrong id.
        GetCheat<CheatDropdownWithNumber>().SetId(_options.at(index).Id);
        RefreshName();
    }

    Ref<ListBox> _dropdown;
    Ref<Button> _useButton;
    Ref<TextInput> _inputField;
    std::vector<UIDInfo> _options;
};
REGISTER(DropdownWithNumberCheatView)

// The date is read when the switch is moved, so editing a field switches it off.
class LeagueCheatView : public BaseCheatView {
    REFLECTED(LeagueCheatView, BaseCheatView)
    static void Describe(Fields<LeagueCheatView>& fields) {
        FIELDS(_toggle, _button, _yearInput, _monthInput, _dayInput, _hourInput);
    }

public:
    void Initialize(CheatBase& base) override {
        BaseCheatView::Initialize(base);
        auto& cheat = GetCheat<CheatLeagueTime>();
        _toggle->SetOn(false, Notify::No);
        WhileAlive(_button->OnButtonClick.Subscribe([&cheat](Button&) { cheat.Guard([&] { cheat.Use(); }); }));
        // Moving the switch only fills the cheat. The leagues get the date when the button calls
        // Use.
        WhileAlive(_toggle->OnChanged.Subscribe([this, &cheat](bool isOn) {
            cheat.IsDebugMode = isOn;
            ReadDate(cheat.CheatDate);
        }));
        for (TextInput* input : GetInputs())
            WhileAlive(input->OnStarted.Subscribe([this, &cheat] {
                _toggle->SetOn(false);
                // The flag is cleared here too, so it doesn't depend on whether SetOn reports a
                // change.
                cheat.IsDebugMode = false;
            }));
    }

private:
    std::array<TextInput*, 4> GetInputs() const {
        // ReadDate takes the numbers by position, so this order must match the parameters of
        // SetTime.
        return {_yearInput.Get(), _monthInput.Get(), _dayInput.Get(), _hourInput.Get()};
    }

    void ReadDate(CheatDate& date) const {
        // The numbers are collected first, so the date changes only when all four fields can be
        // read: 2024, 5, an empty day and 12 leave the old date whole. Whether the day exists is
        // not checked here; 31 February fails later, in CheatDate::Value.
        std::vector<int32_t> numbers;
        for (const TextInput* input : GetInputs()) {
            const std::optional<int32_t> number = ParseInt32(input->GetText());
            if (!number)
                return Log::Warning(Format("The league's date needs a number, not \"{0}\".", input->GetText()));
            numbers.push_back(*number);
        }
        date.SetTime(numbers[0], numbers[1], numbers[2], numbers[3]);
    }

    Ref<Toggle> _toggle;
    Ref<Button> _button;
    Ref<TextInput> _yearInput, _monthInput, _dayInput, _hourInput;
};
REGISTER(LeagueCheatView)

}  // namespace

}  // namespace game
