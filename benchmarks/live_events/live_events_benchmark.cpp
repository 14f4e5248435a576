/*
 * Measures what a hundred live events cost, once when the services start and once for each update.
 * ManyEvents writes a catalogue to a temporary folder and has the offline client's offers take it
 * in; the benchmarks then build an EventService on top. The events are of the small type Regatta,
 * registered here, whose type string also goes into the catalogue so that entries and class match.
 */
#include <benchmark/benchmark.h>

#include "engine/app/frame.h"
#include "events/live/event_service.h"
#include "support/offline_client.h"

namespace Velmora {
namespace {

// The least an event needs: a type string, a name, and completion that depends on its goals alone.
class Regatta : public KZREvent {
public:
    static constexpr const char* k_typeAndVersion = "regatta.event.kz.v1.0";
    explicit Regatta(EventService& service) : KZREvent("Regatta", service) {}
    bool HasCompleted() override { return AreAllGoalsComplete(); }
};
REGISTER_EVENT(Regatta);

constexpr const char* k_goal = R"({"type": "goal-v3", "rel": "GOAL", "data": {"rules": [
    {"collectable-item-rel": "", "type": "Buoy", "comparator": ">=", "formula-type": "constant-type",
     "values": [{"value": 10}]}]}})";
constexpr const char* k_item =
    R"({"type": "collectable-item-v1", "rel": "buoys", "data": {"type": "Buoy", "item-group-rel": "", "view-rel": ""}})";

// A hundred events with ten goals each, as the operators might have them on.
struct ManyEvents : OfflineClient {
    // The base and the downloads are complete before this body runs, so the services can be used
    // in it.
    ManyEvents() : OfflineClient(std::filesystem::temp_directory_path() / "live_events_benchmark") {
        engine::JsonValue list = engine::JsonValue::array({engine::ParseJson(k_item, "item")}),
                          catalog = engine::JsonValue::object();
        for (int goal = 0; goal < 10; ++goal) {
            list.push_back(engine::ParseJson(k_goal, "goal"));
            // All ten goals come from the same text, so each gets a name of its own, "0" to "9",
            // in place of "GOAL".
            list.back()["rel"] = std::to_string(goal);
        }
        for (int event = 0; event < 100; ++event) {
            const std::string id = "https://api.example.test/contentengine/events/" + std::to_string(event);
            catalog[id] = {{"ContentId", id},
                           {"StartAt", "2020-01-01T00:00:00Z"},
                           {"EndAt", "2090-01-01T00:00:00Z"},
                           {"ContentType", EventFactory::AcceptHeaderOf(Regatta::k_typeAndVersion)},
                           {"Content", {{"component-views", list}, {"components", engine::JsonValue::object()}}}};
        }
        // Written before the content is requested below, so that the catalogue is on the disk by
        // then.
        engine::Files::Write(engine::Folders::Persistent() / "MockServerContentEngineData.json",
                             engine::FormatJson({{"ContentCatalogModel", {{"EventCatalog", {{"Catalog", catalog}}}}}}));
        offers.RequestRemoteContentData();
        offers.UpdateContentDataAndNotify();
    }
    ~ManyEvents() {
        // The frame's work ends before the folder is deleted, so that it doesn't lose files it may
        // still use.
        engine::Frame::EndAll();
        std::filesystem::remove_all(folder);
    }

    DLCService downloads{root, offers};
};

// What the start of the game pays: the catalogue lies on the disk, and its events begin.
void BM_StartingWithAHundredEvents(benchmark::State& state) {
    ManyEvents many;
    for (auto _ : state) {
        // Both services are new in each round, so neither keeps what an earlier one had loaded.
        // Their destruction is timed too, the events before the catalogue they refer to.
        ContentEngineService catalogue(many.root, many.connectivity, many.time);
        EventService events(many.root, catalogue, many.time, many.downloads);
        events.RefreshEventsFromContentEngine();
        // Guards the figure: a catalogue that failed to load would otherwise look like a very fast
        // start.
        if (events.GetAllEvents().size() != 100) state.SkipWithError("events are missing");
    }
}
BENCHMARK(BM_StartingWithAHundredEvents)->Unit(benchmark::kMillisecond);

// What one frame in every second pays.
void BM_AStepOfAHundredEvents(benchmark::State& state) {
    ManyEvents many;
    // Built and filled once, outside the loop, so that only the update is timed.
    EventService events(many.root, many.offers, many.time, many.downloads);
    events.RefreshEventsFromContentEngine();
    for (auto _ : state) events.UpdateEvents();
}
BENCHMARK(BM_AStepOfAHundredEvents)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Velmora
