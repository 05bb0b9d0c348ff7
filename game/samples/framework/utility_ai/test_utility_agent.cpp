// This agent is for developers who tune the utility curves. It chases like any other, but its four attacks only write
// their ratings, their beginnings and their ends into the log.
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"
#include "game/samples/framework/unit.h"
#include "game/samples/framework/utility_ai/utility_actions.h"
#include "game/samples/framework/utility_ai/utility_calculator.h"

namespace game {

using namespace UtilityCalculator;

// Enter starts a coroutine that keeps the action active for five seconds, so the agent can't
// change to another one in that time. The derived classes supply the texts and a Rate that passes
// its result through Logged.
class TestAttackAction : public CombatAction {
    REFLECTED(TestAttackAction, CombatAction)
public:
    struct Texts {
        // These are plain pointers. The derived classes pass string literals, which live as long
        // as the program.
        const char *rating, *start, *end;
    };

    TestAttackAction(Unit& unit, const Texts& texts) : CombatAction(unit), _texts(texts) {}

    void Enter() override {
        CombatAction::Enter();
        // The base Enter has to run first, because it makes the cancel source from which this
        // token is taken.
        Attack(_cancellationTokenSource.GetToken()).Forget();
    }

protected:
    // The rating comes back unchanged, so a Rate can log and return it in one expression.
    float Logged(float rating) const {
        Log::Info(Format(_texts.rating, rating));
        return rating;
    }

private:
    Task<> Attack(CancelToken exited) {
        constexpr float Duration = 5;  // seconds
        Log::Info(_texts.start);
        co_await Seconds(Duration, exited);
        Log::Info(_texts.end);
        // From here on the agent may choose another action. It doesn't rate the current one, so
        // this attack can't start again until another action has been entered in between.
        _isActive = false;
    }

    Texts _texts;
};
REGISTER(TestAttackAction)

class TestRangeAttackAction : public TestAttackAction {
    REFLECTED(TestRangeAttackAction, TestAttackAction)
public:
    explicit TestRangeAttackAction(Unit& unit)
        : TestAttackAction(unit, {"AttackAction {0}", "<color=yellow>Обычная атака на цель</color>",
                                  "<color=yellow>Обычная атака завершена</color>"}) {}

protected:
    // The rating falls with the distance: at 1.5 metres it is 1 - 1.5 / 3 = 0.5, and from 3 metres
    // on it is 0.
    float Rate(const vec3& target) override { return Logged(CalculateDistanceWeight(GetPosition(), target, 0, 3)); }
};
REGISTER(TestRangeAttackAction)

class TestJumpAttackAction : public TestAttackAction {
    REFLECTED(TestJumpAttackAction, TestAttackAction)
public:
    explicit TestJumpAttackAction(Unit& unit)
        : TestAttackAction(unit, {"JumpAttackAction {0}", "<color=cyan>Атакую прыжком на цель</color>",
                                  "<color=cyan>Атака прыжком завершена</color>"}) {}

protected:
    float Rate(const vec3& target) override {
        // The rating grows with the distance: at 5 metres it is (5 - 3) / (7 - 3) = 0.5. From 7
        // metres on it is 0.
        return Logged(CalculateInverseDistanceWeight(GetPosition(), target, 3, 7));
    }
};
REGISTER(TestJumpAttackAction)

class TestGroundAttackAction : public TestAttackAction {
    REFLECTED(TestGroundAttackAction, TestAttackAction)
public:
    explicit TestGroundAttackAction(Unit& unit)
        : TestAttackAction(unit, {"GroundAttackAction {0}", "<color=green>Атака из-по земли на цель</color>",
                                  "<color=green>Атака из-по земли завершена</color>"}) {}

protected:
    // The longer reach puts this rating above that of the range attack wherever either is above 0:
    // at 1.5 metres it is 0.75 against 0.5. So the range attack can win against it only while this
    // one is the current action.
    float Rate(const vec3& target) override { return Logged(CalculateDistanceWeight(GetPosition(), target, 0, 6)); }
};
REGISTER(TestGroundAttackAction)

// The unit turns to this attack when it has lost more than half of its health.
class TestLaserAttackAction : public TestAttackAction {
    REFLECTED(TestLaserAttackAction, TestAttackAction)
public:
    explicit TestLaserAttackAction(Unit& unit)
        : TestAttackAction(unit, {"LaserAttackAction {0}", "<color=red>Атакую лазерами цель</color>",
                                  "<color=red>Атака лазерами завершена</color>"}),
          _healthAttribute(RequireAttribute<CharacteristicsTag, HealthAttribute>(unit)) {}

protected:
    float Rate(const vec3& target) override {
        constexpr float ThresholdPercent = 50;
        const float hurt = CalculateHealthWeight(*_healthAttribute, ThresholdPercent);
        // With 20 of 100 health left, hurt is 1 - 20 / 50 = 0.6. A target at 6 metres adds (6 - 2)
        // / (10 - 2) = 0.5, and the rating is 1.1 * 0.5 = 0.55. With half of its health or more,
        // the unit rates this attack 0 and logs nothing.
        return hurt == 0 ? 0 : Logged((hurt + CalculateInverseDistanceWeight(GetPosition(), target, 2, 10)) * 0.5f);
    }

private:
    Ref<HealthAttribute> _healthAttribute;
};
REGISTER(TestLaserAttackAction)

class TestUtilityAIAgent : public BasicUtilityAIAgent {
    REFLECTED(TestUtilityAIAgent, BasicUtilityAIAgent)
protected:
    Task<> SetupActions() override {
        constexpr float IdleWeight = 0.5f;
        constexpr float NearestChase = 3, FarthestChase = 10;  // metres
        // ChasingAction reads the device's attack distance in its constructor, so the device must
        // be there first. Until then the list of actions is empty and the agent does nothing.
        _device = co_await WaitForDevice();
        // Idling rates 0 with a target and the other actions rate 0 without one, so they never
        // compete. The weight only has to be above 0.
        AddAction(Make<IdleAction>(*_unit, IdleWeight));
        AddAction(Make<TestRangeAttackAction>(*_unit));
        AddAction(Make<TestJumpAttackAction>(*_unit));
        AddAction(Make<TestGroundAttackAction>(*_unit));
        AddAction(Make<TestLaserAttackAction>(*_unit));
        // Between 3 and 7 metres the jump outranks the chase: at 5 metres it is 0.5 against 2 / 7,
        // about 0.29.
        AddAction(Make<ChasingAction>(*_unit, *_device, NearestChase, FarthestChase));
    }

private:
    Ref<Device> _device;
};
REGISTER(TestUtilityAIAgent)

}  // namespace game
