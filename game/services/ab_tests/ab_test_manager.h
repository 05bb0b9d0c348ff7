#pragma once
// Values and variants that the publisher tries out on a part of the players. Each class of them is listed in
// content/configs/ab_tests.json:
//
//     const auto* pace = _abTests->GetABTest<InterstitialTimerData>();
//     if (pace) Wait(pace->delayInSecondsBetweenInterstitialAds);
#include <memory>
#include <vector>

#include "engine/content/asset.h"
#include "engine/scene/container.h"
#include "game/names.h"

namespace game {

class IABTestData : public Object {
    REFLECTED(IABTestData, Object)
public:
    // The manager calls it once, at the start, after Construct. The publisher's kit needn't be ready.
    virtual void Init() {}
};

// One that is on or off for this player.
class IBoolABTest {
public:
    virtual ~IBoolABTest() = default;
    virtual bool Value() const = 0;
    virtual void SetValue(bool value) = 0;
    // The object whose value is in force. A class that the publisher tunes returns the publisher's item.
    virtual const IBoolABTest& GetBoolData() const { return *this; }
};

// One that gives this player a list of numbers.
class IFloatsABTest {
public:
    virtual ~IFloatsABTest() = default;
    virtual const std::vector<float>& Values() const = 0;
    virtual void SetValues(std::vector<float> values) = 0;
    // The object whose values are in force.
    virtual const IFloatsABTest& GetFloatsData() const { return *this; }
};

// A designer's note on what a test overrides (ab_test_overrides.h). The game doesn't act on it.
class IOverrideInfo : public Object {
    REFLECTED(IOverrideInfo, Object)
};

class ABTestConfig : public Asset {
    REFLECTED(ABTestConfig, Asset)
    static void Describe(Fields<ABTestConfig>& fields);

public:
    const std::vector<std::shared_ptr<IABTestData>>& ABTests() const { return _abTests; }

private:
    std::vector<std::shared_ptr<IABTestData>> _abTests;  // one of each class
    std::vector<std::shared_ptr<IOverrideInfo>> _overridesInfos;
};

class ABTestManager : public Object, public IInitializable {
    REFLECTED(ABTestManager, Object, IInitializable)
public:
    // The one of exactly this class, or none.
    IABTestData* GetABTest(const Type& type) const;
    template <class T>
    T* GetABTest() const {
        return static_cast<T*>(GetABTest(TypeOf<T>()));
    }

    // Whether the IBoolABTest of this class is on for this player. None is never on.
    bool IsOn(const Type* boolTest) const;

    void Initialize() override;

private:
    void Construct(Needs needs) { needs(_config, _container); }

    const ABTestConfig* _config = nullptr;
    Container* _container = nullptr;
};

}  // namespace game
