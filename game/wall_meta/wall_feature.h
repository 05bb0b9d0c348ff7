#pragma once
#include <optional>
#include <string>

#include "game/services/ab_tests/ab_test_manager.h"
#include "game/wall_meta/wall_settings.h"

namespace game {

// The publisher switches the wall on and tunes it with this remote item (content/publisher_sdk/remote_items.json).
class WallFeatureData : public IABTestData, public IBoolABTest {
    REFLECTED(WallFeatureData, IABTestData, IBoolABTest)
    static void Describe(Fields<WallFeatureData>& fields);

public:
    // The item in force. It says "off" until the publisher's kit has answered.
    static WallFeatureData& Current();
    static bool IsEnabled();

    void Init() override;
    bool Value() const override { return _value; }
    void SetValue(bool value) override { _value = value; }
    const IBoolABTest& GetBoolData() const override { return Current(); }

    bool wallEnabled = false;
    std::string json;           // The text of a WallSettings object.
    WallSettings wallSettings;  // What that text says, with defaults for the rest.

private:
    static void TakeRemoteItem();
    // Fills wallSettings, and returns only what the text names.
    WallSettings ReadSettings();

    bool _value = false;
};

// The feature's switch decides whether walls of blocks stand in place of the barricades, and all that goes with them.
class WallFeature : public Object {
    REFLECTED(WallFeature, Object)
public:
    static constexpr std::string_view CheatKey = "Cheat_WallFeature";

    static bool IsEnabled();
    // A tester's choice is 1 for on, 0 for off and -1 for none.
    static void SetCheat(int value);
    static int GetCheat();

    // Puts the settings on top of the WallConfig's values.
    static void ApplyRemote(const WallSettings& settings);
    static const WallSettings* LastRemote();  // Returns null when none were applied.

private:
    std::optional<WallSettings> _lastRemote;
};

}  // namespace game
