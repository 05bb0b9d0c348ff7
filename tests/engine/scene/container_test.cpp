/*
 * Exercises a service container that makes registered services on demand, hands each Construct
 * what its parameters ask for, then initializes, ticks and disposes them. The small services here
 * append to one shared trace, so a single string shows the order in which they are made and
 * called.
 */
#include "engine/scene/container.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/register.h"

namespace game {

using namespace engine;

static std::string trace;

struct IGreeter {
    virtual ~IGreeter() = default;
    virtual std::string Greet() = 0;
};

class BellConfig : public Object {
    REFLECTED(BellConfig, Object)
public:
    std::string text;
};

class Bell : public Object, public IGreeter {
    REFLECTED(Bell, Object, IGreeter)
public:
    std::string Greet() override { return "ding " + _config->text; }

private:
    // Keeps a pointer, so a config given through With must outlive the container.
    void Construct(BellConfig& config) { _config = &config; }
    BellConfig* _config = nullptr;
};

class Host : public Object, public IInitializable, public ITickable, public IDisposable {
    REFLECTED(Host, Object, IInitializable, ITickable, IDisposable)
public:
    void Initialize() override {
        trace += "host-init ";
        throw std::runtime_error("no guests");
    }
    void Tick() override { trace += "tick "; }
    void Dispose() override { trace += "host-gone "; }

    std::vector<IGreeter*> greeters;
    BellConfig* config = nullptr;

private:
    // The vector receives the registered greeters; a pointer parameter stays null when nothing of
    // its type is registered, where a reference would throw.
    void Construct(std::vector<IGreeter*> all, BellConfig* none) {
        greeters = std::move(all);
        config = none;
        trace += "host ";
    }
};

class Guest : public Object, public IInitializable {
    REFLECTED(Guest, Object, IInitializable)
public:
    void Initialize() override { trace += "guest-init "; }

private:
    void Construct(Host&) { trace += "guest "; }
};

class VeryLateGuest : public Guest {
    REFLECTED(VeryLateGuest, Guest)
private:
    // Guest's own Construct has run before this one. A single reference gets the greeter
    // registered first, here the quiet bell.
    void Construct(IGreeter& greeter) { trace += greeter.Greet() + " "; }
};

class Caller : public Object, public IGreeter {
    REFLECTED(Caller, Object, IGreeter)
public:
    std::string Greet() override { return "hey"; }

private:
    // Registers a service while the host's greeters are being gathered, so the container may grow
    // during its own walk.
    void Construct(Container& container) { container.GetOrRegister<BellConfig>(); }
};

REGISTER(Caller)
REGISTER(BellConfig)
REGISTER(Bell)
REGISTER(Host)
REGISTER(Guest)
REGISTER(VeryLateGuest)

TEST(Container, ServicesAreMadeOnceGivenTheirOwnAndRunInOrder) {
    trace.clear();
    Application application{{}};
    BellConfig loud, quiet;
    loud.text = "loud";
    quiet.text = "quiet";
    {
        Container container;
        container.Register<VeryLateGuest>();
        container.Register<Host>();
        container.Register<Bell>().With(quiet);
        container.Register<Bell>().With(loud);
        // VeryLateGuest is registered first but needs Host, so "host" is traced before "guest".
        // Initialize then follows registration order: guest-init, host-init.
        container.Build();
        // A failing Initialize is logged and the others go on.
        EXPECT_EQ(trace, "host guest ding quiet guest-init host-init ");
        Host& host = container.Get<Host>();
        ASSERT_EQ(host.greeters.size(), 2u);
        EXPECT_EQ(host.greeters[1]->Greet(), "ding loud");
        // A config given through With belongs to that bell alone and is not a registered service.
        EXPECT_EQ(host.config, nullptr);
        trace.clear();
        container.Tick();
        Container child(&container);
        EXPECT_EQ(&child.Get<Host>(), &host);
    }
    // The child is destroyed first and leaves its parent's host alone, so "host-gone" comes once.
    EXPECT_EQ(trace, "tick host-gone ");
}

TEST(Container, ServicesMayRegisterOthersWhileTheyAreMade) {
    Container container;
    container.Register<Host>();
    for (int i = 0; i < 20; ++i) container.Register<Caller>();
    for (IGreeter* greeter : container.Get<Host>().greeters) EXPECT_EQ(greeter->Greet(), "hey");
    EXPECT_EQ(container.Get<Host>().greeters.size(), 20u);
}

TEST(Container, AMissingServiceIsNamedWithItsAsker) {
    Container container;
    container.Register<Bell>();
    try {
        // The container picks Bell for the interface and fails on Bell's reference parameter, so
        // the message names Bell and not IGreeter.
        container.Get<IGreeter>();
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "Bell asks for a BellConfig, but none is registered");
    }
}

}  // namespace game
