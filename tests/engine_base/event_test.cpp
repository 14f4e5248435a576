/*
 * Checks that Event copes with handlers that add, remove or destroy things during a raise, and
 * that Event and Ref notice when a Tracked object is gone.
 */
#include "engine/base/event.h"

#include <string>

#include <gtest/gtest.h>

namespace engine {
namespace {

struct Listener : Tracked {
    explicit Listener(std::string& heard) : log(heard) {}
    void OnNews(int number) { log += std::to_string(number); }
    void OnAny() { log += "!"; }
    std::string& log;
};

TEST(Event, HandlersMayComeAndGoDuringARaise) {
    std::string log;
    Event<int> event;
    Listener late(log);
    int owner = 0;
    // Takes out both handlers and adds a new one. The second is then skipped in this raise, and
    // the new one is first called by the next, hence "a" and then "a7".
    event.Add(&owner, [&](int) {
        log += "a";
        event.RemoveAll(&owner);
        event.Add(&late, &Listener::OnNews);
    });
    event.Add(&owner, [&](int) { log += "removed before its turn"; });
    event.Raise(7);
    EXPECT_EQ(log, "a");
    event.Raise(7);
    EXPECT_EQ(log, "a7");
    event.Remove(&late, &Listener::OnNews);
    EXPECT_TRUE(event.IsEmpty());
}

TEST(Event, HandlersOfDestroyedObjectsFallSilent) {
    std::string log;
    Event<int> event;
    {
        Listener listener(log);
        event.Add(&listener, &Listener::OnAny);
        event.Raise(1);
    }
    event.Raise(2);
    EXPECT_EQ(log, "!");
}

TEST(Event, MayBeDestroyedByItsHandler) {
    auto event = std::make_unique<Event<>>();
    int calls = 0;
    event->Add(&calls, [&] {
        ++calls;
        event.reset();
    });
    event->Add(&calls, [&] { ++calls; });
    // The first handler destroys the event, yet the second is still called, so Raise can't rely on
    // the event itself afterwards.
    event->Raise();
    EXPECT_EQ(calls, 2);
}

TEST(Ref, ReadsAsNoneAfterDestruction) {
    std::string log;
    Ref<Listener> ref;
    EXPECT_FALSE(ref);
    auto listener = std::make_unique<Listener>(log);
    ref = listener.get();
    const Ref<Listener> copy = ref;
    EXPECT_EQ(copy.Get(), listener.get());
    listener.reset();
    EXPECT_FALSE(ref);
    EXPECT_FALSE(copy);
}

}  // namespace
}  // namespace engine
