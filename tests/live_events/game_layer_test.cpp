/*
 * Tests what lies between live events and the game: controllers, state machines and event texts. A
 * Fair moves through its states when their conditions hold, and leaves the first one when it has a
 * delegate, which FairController provides by setting itself in ParseEventData. From then on the
 * fair asks the controller through CanOpen and reports new states through OnStateChanged. The
 * fixture offers a fair beside a regatta, while FSMModule is also driven on its own, without an
 * event.
 */
#include "engine/scene/scene.h"
#include "events/live/game/kzr_event_controller.h"
#include "events/live/game/kzr_typed_event.h"
#include "events/live/texts/kzr_event_localisation_key.h"
#include "events/live/texts/kzr_event_localisation_provider.h"
#include "live_events_game.h"
#include "ui/text/localised_text.h"

namespace Velmora {
namespace {

enum class FairState { Closed, Open, Over };
// The names count: a transition gives its target as text, such as "Open", and a state added as
// FairState::Open is known by that name.
DESCRIBE_ENUM(FairState, Closed, Open, Over)

class IFairDelegate : public IKZREventControllerDelegate<FairState> {
public:
    virtual bool CanOpen(const std::string& eventId) = 0;
};

// An event that asks a controller when to open.
class Fair : public KZRTypedEvent<IFairDelegate, FairState> {
public:
    static constexpr const char* k_typeAndVersion = "fair.event.kz.v1.0";
    explicit Fair(EventService& service) : KZRTypedEvent("Fair", service) {}
    bool HasCompleted() override { return false; }

protected:
    void RegisterStates() override {
        // Each transition pairs a condition with the name of the next state. Without a controller
        // the fair stays in this first state, because IsDelegateReady doesn't hold; Over has no
        // transition and ends the course.
        AddInitialState("LoadingState", EventStateCategory::Loading,
                        {{[this] { return IsDelegateReady(); }, "Closed"}});
        AddState(FairState::Closed, EventStateCategory::Announcement, {{Ask(&IFairDelegate::CanOpen), "Open"}});
        AddState(FairState::Open, EventStateCategory::Active, {{[this] { return IsDefaultEventEnded(); }, "Over"}});
        AddState(FairState::Over, EventStateCategory::Ending, {});
    }
};
REGISTER_EVENT(Fair);

class FairController : public KZREventController<Fair>, public IFairDelegate {
public:
    // Begin is called in this body because the overrides and members of FairController are in
    // place by now. From a base constructor, a virtual call would not reach ParseEventData below.
    FairController(KZREventService& events, EventNotifier& notifier) : KZREventController(events, notifier) { Begin(); }
    bool IsInitialized() const override { return KZREventController::IsInitialized(); }
    void OnStateChanged(const std::string& id, FairState state) override {
        course += id + " " + std::string(engine::EnumName(state)) + ", ";
    }
    bool CanOpen(const std::string&) override { return isOpen; }

    bool isOpen = false;
    int parsed = 0;
    std::string course;

protected:
    void ParseEventData(Fair& fair) override {
        // Counts how often the controller has been handed a fair, which is what the tests on start
        // and scene changes compare.
        ++parsed;
        fair.SetEventDelegate(this);
    }
};

class GameLayer : public LiveEventsTest {
protected:
    GameLayer() {
        engine::JsonValue fair = regatta;
        // The content type decides which class is made from an entry, so the regatta's entry
        // becomes a Fair by this change.
        fair["ContentType"] = EventFactory::AcceptHeaderOf(Fair::k_typeAndVersion);
        // Three cases for the test on texts: {What} has a text in the same list, {Where} has none,
        // and 'hint' is there but empty.
        fair["LocaleText"] = {{{"rel", "title"}, {"text", "The {What} on the {Where}"}},
                              {{"rel", "What"}, {"text", "fair"}},
                              {{"rel", "hint"}, {"text", ""}}};
        Offer({{"fair", fair}, {"regatta", regatta}});
    }
    // As many seconds as the game needs to notice.
    void Second(KZREventService& events) {
        for (int i = 0; i < 21; ++i) {
            Step();
            events.Update();
        }
    }
};

TEST_F(GameLayer, AControllerMeetsItsEventsWhenTheyAreReadyAndAtHome) {
    Game game(*this);
    KZREventService events(game.events);
    EventNotifier notifier;
    FairController early(events, notifier);
    Refresh(game);
    EXPECT_EQ(early.parsed, 0) << "the save isn't loaded yet";
    events.Initialize();
    // The second call must change nothing; if it started over, the fair would be parsed twice.
    events.Initialize();
    EXPECT_EQ(early.parsed, 1);
    EXPECT_EQ(game.State("fair"), "Closed");
    EXPECT_FALSE(game.Find("fair")->Inbox().HasPendingNotifications());
    EXPECT_EQ(events.GetAllEventsByType().size(), 2u);

    // This changes just the controller's answer. The fair moves when an update asks CanOpen again,
    // and it reports Open once although Second updates many times.
    early.isOpen = true;
    Second(events);
    EXPECT_EQ(early.course, "fair Closed, fair Open, ");
    EXPECT_EQ(game.State("fair"), "Open");

    notifier.NotifyListeners({"OnSceneChanged", {{"NewScene", std::string("MatchGameScene")}}});
    EXPECT_EQ(early.parsed, 1);
    // Of these two scenes this one makes the controller go through its events again; the match
    // scene has left the count at 1.
    notifier.NotifyListeners({"OnSceneChanged", {{"NewScene", std::string("WorldBuilderScene")}}});
    EXPECT_EQ(early.parsed, 2);
    EXPECT_EQ(FairController(events, notifier).parsed, 1) << "one that comes late sees them at once";
}

TEST_F(GameLayer, ABrokenCourseStopsOnlyItsOwnEvent) {
    const engine::LogCapture errors;
    std::vector<std::string> course;
    SavedDataNotificationInbox saved;
    // The inbox reaches its record through a getter and has an empty callback, so the state
    // machine needs neither an event nor a service.
    const InboxModule inbox([&saved]() -> SavedDataNotificationInbox& { return saved; }, [] {});
    FSMModule states("test", inbox);
    const auto note = [&course](const char* what) { return [&course, what] { course.emplace_back(what); }; };
    const auto yes = [] { return true; };
    states.AddInitialState("a", EventStateCategory::Loading, {{yes, "b"}});
    // A second initial state is refused with a log line, as is the second 'b' below, and the first
    // of each stays in force.
    states.AddInitialState("z", EventStateCategory::Loading, {});
    // The callbacks stand for entering, being in and leaving the state. Both ways out hold at
    // once, and the first in the list wins: the course goes on to 'c' and not back to 'a'.
    states.AddState("b", EventStateCategory::Active, {note("into b"), note("in b"), note("out of b")},
                    {{yes, "c"}, {yes, "a"}});
    states.AddState("b", EventStateCategory::Ending, {}, {});
    bool isLost = false;
    states.AddState("c", EventStateCategory::Active, {note("into c"), note("in c"), note("out of c")},
                    {{[&isLost] { return isLost; }, "nowhere"}});
    states.Initialise();
    // States whose condition holds already are passed through in one go. 'b' is left as soon as it
    // is entered, so "in b" never appears, while 'c', where the machine comes to rest, runs its
    // middle callback.
    states.Update();
    EXPECT_EQ(course, (std::vector<std::string>{"into b", "out of b", "into c", "in c"}));
    EXPECT_EQ(saved.PendingNotifications.size(), 2u) << "two states that amount to the same are one piece of news";
    EXPECT_TRUE(errors.Has("it begins in 'a'"));
    EXPECT_TRUE(errors.Has("a state 'b' already"));
    isLost = true;
    // No state 'nowhere' was added, so going there throws. The next Update must be quiet, or one
    // broken event would disturb the rest again and again.
    EXPECT_THROW(states.Update(), std::logic_error);
    EXPECT_NO_THROW(states.Update());
}

TEST_F(GameLayer, TextsOfAnEventSpeakOfEachOther) {
    Game game(*this);
    Refresh(game);
    KZREventLocalisationProvider texts;
    texts.Init(*game.Find("fair"), {"title", "What", "hint"});
    // {What} is filled from the event's own texts. {Where} finds none and stays as written, until
    // the tokens below bring a value for it.
    EXPECT_EQ(texts.GetLocalisation("title"), "The fair on the {Where}");
    ParameterProvider tokens;
    tokens.TryAddStringParameter("Where", "jetty");
    EXPECT_EQ(texts.GetLocalisation("title", &tokens), "The fair on the jetty");
    EXPECT_EQ(texts.GetLocalisation("hint"), "EMPTY: hint");
    // The two flags after the tokens turn off the MISSING and the EMPTY mark, in this order; the
    // answer is then an empty string.
    EXPECT_EQ(texts.GetLocalisation("hint", nullptr, true, false), "");
    EXPECT_EQ(texts.GetLocalisation("end"), "MISSING: end");
    EXPECT_EQ(texts.GetLocalisation("end", nullptr, false), "");

    // Both calls must fail: there is a 'title' already, and no 'end' that could be renamed.
    EXPECT_FALSE(texts.DuplicateValue("What", "title"));
    EXPECT_FALSE(texts.ReplaceKey("end", "start"));
    EXPECT_EQ(texts.GetLocalisation("What"), "fair") << "what didn't work changes nothing";
    // After the renaming 'fair' is found under 'Where', so the other placeholder of the title is
    // filled and {What} is left open.
    EXPECT_TRUE(texts.ReplaceKey("What", "Where"));
    EXPECT_EQ(texts.GetLocalisation("title"), "The {What} on the fair");
}

}  // namespace
}  // namespace Velmora
