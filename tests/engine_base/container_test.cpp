/*
 * Checks how Container builds objects from the types of their constructor parameters and how
 * SignalBus hands signals to handlers. Small types stand for services and report what they were
 * given, while s_log records the order in which the container starts and disposes. A scene's
 * container or bus takes the project's as its parent.
 */
#include "engine/base/container.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/signal_bus.h"

namespace engine {
namespace {

std::string s_log;

struct IClock {
    virtual ~IClock() = default;
    virtual int Hour() const = 0;
};
struct Clock : IClock, IStartable, IDisposable {
    int Hour() const override { return 7; }
    void Start() override { s_log += "start "; }
    void Dispose() override { s_log += "dispose "; }
};
struct Missing {};
struct Bell {
    // The pointer makes Missing optional: nothing binds it, so null is expected here, whereas
    // Broken takes a reference and can't be made.
    Bell(IClock& clock, const Missing* missing) : hour(clock.Hour()), hasMissing(missing) {}
    int hour;
    bool hasMissing;
};
struct Ringer {
    Ringer(Bell& bell_, Factory<Bell>& bells_, int times_) : bell(bell_), bells(bells_), times(times_) {}
    Bell& bell;
    Factory<Bell>& bells;
    int times;
};
struct Broken {
    explicit Broken(Missing&) {}
};
struct NeedsBroken {
    explicit NeedsBroken(Broken&) {}
};
struct Left;
// Right and Left need each other. Right looks up its Left only when asked, so it can be finished
// before Left exists.
struct Right {
    Inject<Left> left;
};
struct Left {
    explicit Left(Right& r) : right(r) {}
    Right& right;
};

TEST(Container, SuppliesConstructorArgumentsByType) {
    s_log.clear();
    {
        Container project("the project");
        project.Single<Clock>().As<IClock>().AtStart();
        project.Single<Bell>();
        project.Start();
        Container scene("the scene", &project);
        // Ringer itself is not bound. The 3 fills times, and the rest comes from the project
        // through the scene's parent.
        const auto ringer = scene.Make<Ringer>(3);
        EXPECT_EQ(ringer->times, 3);
        EXPECT_EQ(ringer->bell.hour, 7);
        EXPECT_FALSE(ringer->bell.hasMissing);
        EXPECT_EQ(&ringer->bell, &project.Get<Bell>()) << "one for all";
        EXPECT_NE(ringer->bells.Create().get(), &ringer->bell);
        EXPECT_EQ(&project.Get<IClock>(), &project.Get<Clock>());
    }
    // Checked outside the block, since the containers dispose when they go out of scope.
    EXPECT_EQ(s_log, "start dispose ");
}

TEST(Container, WrongBindingsTellWhoAskedForWhat) {
    Container container("the project");
    container.Single<Broken>();
    container.Single<NeedsBroken>();
    try {
        container.Get<NeedsBroken>();
        FAIL();
    } catch (const BindingError& error) {
        const std::string text = error.what();
        EXPECT_NE(text.find("Missing"), std::string::npos) << text;
        EXPECT_LT(text.find("wanted by"), text.rfind("NeedsBroken")) << text;
    }
    EXPECT_THROW(container.Get<NeedsBroken>(), BindingError) << "a failure leaves nothing half made";
}

TEST(Container, InjectedMembersAllowServicesThatNeedEachOther) {
    Container container("the project");
    container.Single<Left>();
    container.Single<Right>();
    EXPECT_EQ(&container.Get<Left>().right.left.Get(), &container.Get<Left>());
}

struct Rang {
    int times;
};
struct Counter {
    void OnRang(const Rang& signal) { times += signal.times; }
    int times = 0;
};

TEST(SignalBus, ReachesHandlersOfSceneAndProject) {
    Container container("the project");
    container.Single<Counter>();
    SignalBus project;
    SignalBus scene(&project);
    project.Declare<Rang>();
    project.Handle<Rang>(container, &Counter::OnRang);
    Counter other;
    scene.Subscribe<Rang>(&other, &Counter::OnRang);
    scene.Fire(Rang{2});
    // Fired once in the scene, the 2 reaches the project's Counter as well as other, so 2 + 2.
    EXPECT_EQ(container.Get<Counter>().times + other.times, 4);
    LogCapture log;
    scene.Fire(7);
    EXPECT_TRUE(log.Has("never declared"));
}

}  // namespace
}  // namespace engine
