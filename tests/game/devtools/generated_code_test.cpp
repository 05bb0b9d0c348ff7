// The build writes these classes with tools/generate (tests/tests.cmake).
#include "death_attribute_handler.h"
#include "device_attribute_handler.h"
#include "engine/device/device.h"
#include "engine/scene/scene_object.h"
#include "game/core/attributes/tags.h"
#include "gun_heat_attribute_handler.h"
#include "offer_attribute_handler.h"
#include "sprite_attribute_handler.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"
#include "uidattribute_handler.h"
#include "wind_speed_attribute.h"

namespace game {

using Experimental::GunHeatAttribute;

// Appends each value it is handed to a list, so a test can check which changes arrived, in what
// order, and that no others did.
class HeatWatcher : public Experimental::GunHeatAttributeHandler {
    REFLECTED(HeatWatcher, Experimental::GunHeatAttributeHandler)
public:
    void OnValueChangedHandler(const float& value) override { values.push_back(value); }
    std::vector<float> values;
};
REGISTER(HeatWatcher)

// Its attribute tells of a new value by OnChanged alone.
class IdWatcher : public Generated::UIDAttributeHandler {
    REFLECTED(IdWatcher, Generated::UIDAttributeHandler)
public:
    void OnValueChangedHandler(const UID& value) override { last = value; }
    // Starts at 0, which differs from both ids the test stores, 1 and 2, so a 2 here must have
    // come through the handler.
    int32_t last = 0;
};
REGISTER(IdWatcher)

struct GeneratedCodeTest : GameTest {};

// The attribute is made from its type name in JSON and held by a base pointer, so copying,
// comparing and hashing have to find the generated class by themselves.
TEST_F(GeneratedCodeTest, AttributesAreKnownByNameAndCopyAndCompareThemselves) {
    const auto wind = FromJson<std::shared_ptr<Attribute>>(R"({ "$type": "WindSpeedAttribute" })");
    Cast<WindSpeedAttribute>(wind.get())->SetValue(7);
    const std::shared_ptr<Attribute> copy = wind->CopyInstance();
    EXPECT_EQ(Cast<WindSpeedAttribute>(copy.get())->Value(), 7);
    EXPECT_TRUE(wind->Equals(*copy));
    EXPECT_FALSE(wind->Equals(GunHeatAttribute()));
    EXPECT_NE(wind->GetHashCode(), GunHeatAttribute().GetHashCode());
}

// The object stays inactive until the first pass of the loop, so both watchers have read their tag
// before they are enabled.
TEST_F(GeneratedCodeTest, AHandlerFollowsItsAttributeWhileItIsEnabled) {
    SceneObject& gun = SceneObject::Create("Gun");
    gun.SetActive(false);
    auto& store = gun.AddComponent<AttributableComponent>();
    store.AddAttribute<DynamicsTag, GunHeatAttribute>();
    auto& watcher = gun.AddComponent<HeatWatcher>();
    ReadAuthored(R"({ "_tag": "DynamicsTag" })", watcher);
    gun.AddComponent<Generated::SpriteAttributeHandler>();
    gun.AddComponent<Generated::DeathAttributeHandler>();
    gun.AddComponent<Generated::OfferAttributeHandler>();
    gun.AddComponent<Experimental::Generated::DeviceAttributeHandler>();
    store.AddAttribute<DynamicsTag, UIDAttribute>(1);
    auto& idWatcher = gun.AddComponent<IdWatcher>();
    ReadAuthored(R"({ "_tag": "DynamicsTag" })", idWatcher);

    // The state is set before the value: 1 arrives, 2 is set while the object is inactive and is
    // missed, 3 arrives. The exact list also shows that enabling again doesn't hand over the
    // missed 2.
    for (const float heat : {1.f, 2.f, 3.f}) {
        gun.SetActive(heat != 2);
        store.GetAttribute<DynamicsTag, GunHeatAttribute>()->SetValue(heat);
    }
    EXPECT_EQ(watcher.values, (std::vector{1.f, 3.f}));
    // Adding the attribute once more under the same tag must reach the watcher like any change of
    // value.
    store.AddAttribute<DynamicsTag, UIDAttribute>(2);
    EXPECT_EQ(idWatcher.last, 2);
}

}  // namespace game
