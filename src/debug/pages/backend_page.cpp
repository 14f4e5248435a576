/*
 * Sends banned-words requests or logins to the backend, singly or as a load with a chosen total,
 * concurrency and interval. The load calls back into the page for each request, and the page wraps
 * it in a task that logs its start, result and duration. The texts read the load's counters and
 * its failure.
 */
#include "backend/client/game_manager_service.h"
#include "backend/services/community/gm_moderation_service.h"
#include "backend/transport/responses.h"
#include "core/utils/log_utils.h"
#include "debug/diagnostics/request_load.h"
#include "debug/framework/debug_menu_items.h"
#include "engine/base/frame_time.h"
#include "engine/platform/desktop.h"

namespace Velmora {

namespace {

// Name and request are taken by value so that they live in the coroutine's frame. A reference to a
// caller's temporary would dangle after the first suspension.
engine::Task<> TellHowLong(std::string name, int number, engine::Task<std::string> request) {
    LogUtils::DebugLog(fmt::format("{}: Started request {}", name, number));
    // In seconds, hence the factor below: a difference of 0.25 is logged as 250mS.
    const double start = engine::Time::RealNow();
    const std::string result = co_await request;
    LogUtils::DebugLog(fmt::format("{}: Completed request {} - result = {} - elapsed time={:.0f}mS", name, number,
                                   result, (engine::Time::RealNow() - start) * 1000));
}

// Asks the backend for something, once or under load, and measures how it answers.
class EndpointTestPage : public DebugPage {
public:
    explicit EndpointTestPage(GameManagerService& backend) : m_backend(backend) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText([this] {
            return m_backend.IsOffline() ? std::string("The client works offline") : "Logged in as " + m_backend.Id();
        });
        items.AddDropDown({"BWF Get", "Login"}, m_kind, [this](int kind) { m_kind = kind; });
        // Only the total is given, so the other fields have the defaults of the struct and not
        // what was set on this page.
        items.AddButton("One request", [this] { Start({.total = 1}); });
        items.AddButton("All of them", [this] { Start(m_settings); });
        items.AddButton("Stop", [this] { m_load.Stop(); });
        items.BeginRow();
        // The total never falls below 1: a step of -100 at 50 requests leaves 1.
        items.AddMultiStepItem(
            "requests", {1, 10, 100}, [this] { return m_settings.total; },
            [this](int step) { m_settings.total = std::max(1, m_settings.total + step); });
        items.BeginRow();
        items.AddMultiStepItem(
            "at the same time", {1, 5}, [this] { return m_settings.concurrent; },
            [this](int step) { m_settings.concurrent = std::max(1, m_settings.concurrent + step); });
        items.BeginRow();
        // Kept in seconds but shown and stepped in milliseconds: 0.25 shows as 250, and a step of
        // 100 makes it 0.35. Rounding is needed because such fractions are seldom exact in binary,
        // and cutting off could show one too few.
        items.AddMultiStepItem(
            "mS between two starts", {10, 100, 1000}, [this] { return std::lround(m_settings.interval * 1000); },
            [this](int step) { m_settings.interval = std::max(0.0, m_settings.interval + step / 1000.0); });
        items.BeginRow();
        items.AddText([this] {
            return fmt::format("{} requests sent - {} responses received", m_load.RequestCount(),
                               m_load.ResponseCount());
        });
        items.AddText([this] { return "Active Requests - " + m_load.ActiveRequests(); });
        items.AddButton("Copy the failure", [this] { engine::Desktop::CopyText(m_load.Failure()); });
        items.AddLongText([this] { return m_load.Failure(); });
    }

private:
    void Start(const RequestLoad::Settings& settings) {
        // The kind is read when a request is made, not when the load starts. Changing the
        // drop-down during a run changes the requests that are still to come.
        m_load.Start([this](int number) { return m_kind == 0 ? GetBannedWords(number) : LogIn(number); }, settings);
    }

    engine::Task<> GetBannedWords(int number) {
        // This lambda is a coroutine, so it captures nothing and gets the backend as a parameter.
        // Captures would live in the temporary closure, which is gone when this statement ends,
        // while the parameters stay in the coroutine's frame.
        return TellHowLong("exerciseBWF", number, [](GameManagerService& backend) -> engine::Task<std::string> {
            const auto asking = backend.ModerationService->GetBannedWordsAsync();
            const BannedWordsResponse answer = co_await asking;
            co_return fmt::format("status code {}", answer.StatusCode);
        }(m_backend));
    }

    // As a device that was never here.
    engine::Task<> LogIn(int number) {
        return TellHowLong("exerciseLogin", number, [](GameManagerService& backend) -> engine::Task<std::string> {
            backend.Reset();
            const auto connecting = backend.Connect();
            const ResponseType result = co_await connecting;
            co_return std::string(engine::EnumName(result));
        }(m_backend));
    }

    GameManagerService& m_backend;
    RequestLoad m_load;
    RequestLoad::Settings m_settings;
    // The index in the drop-down: 0 asks for the banned words, the other entry logs in.
    int m_kind = 0;
};
REGISTER_DEBUG_PAGE(EndpointTestPage);

}  // namespace

}  // namespace Velmora
