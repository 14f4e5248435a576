/*
 * Defines two test events and the catalogue entry they can run on. The ContentType in RegattaEntry
 * contains Regatta's k_typeAndVersion, which links the entry to its class, so the two texts have
 * to change together. Within the entry the parts name each other by rel: the reward 'boat' needs
 * the goal 'ten-buoys', whose rule counts the item 'buoys'. GrandRegatta inherits the goal logic
 * and adds modules; an entry for it needs its own content type.
 */
#pragma once

#include "events/live/boards/competitive_clan_leaderboard_module.h"
#include "events/live/boards/giveaway_module.h"
#include "events/live/event_service.h"

namespace Velmora {

// A small live event for the tests: who passes ten buoys, gets a boat.
class Regatta : public KZREvent {
public:
    static constexpr const char* k_typeAndVersion = "regatta.event.kz.v1.0";

    explicit Regatta(EventService& service) : KZREvent("Regatta", service) {}
    // The entry's rule is '>=' 10, so nine buoys aren't enough and the tenth is.
    bool HasCompleted() override { return AreAllGoalsComplete(); }
};

// The same with a league, clans and a prize draw.
class GrandRegatta : public Regatta {
public:
    static constexpr const char* k_typeAndVersion = "grand-regatta.event.kz.v1.0";
    using Regatta::Regatta;

protected:
    void RegisterModules() override {
        // The event takes over the modules by unique_ptr, while they get a reference back to the
        // event that holds them.
        AddModule(std::make_unique<CompetitiveClanLeaderboardModule>(*this, Service().Backend(), "buoys"));
        AddModule(std::make_unique<GiveawayModule>(*this, Service().Backend()));
    }
};

// As the catalogue has it.
inline engine::JsonValue RegattaEntry(DateTime start, DateTime end) {
    engine::JsonValue entry = engine::ParseJson(R"({
        "ContentType": "application/vnd.velmora.events.regatta.event.kz.v1.0+json",
        "Content": {"component-views": [], "components": {
            "items": [{"type": "collectable-item-v1", "rel": "buoys",
                       "data": {"type": "Buoy", "item-group-rel": "", "view-rel": ""}}],
            "goals": [{"type": "goal-v3", "rel": "ten-buoys", "data": {"rules": [
                          {"collectable-item-rel": "buoys", "type": "Buoy", "comparator": ">=",
                           "formula-type": "constant-type", "values": [{"value": 10}]}]}}],
            "rewards": [{"type": "reward-v2", "rel": "boat", "data": {
                            "rules": [{"comparator": "isGoalComplete", "goal-rel": "ten-buoys"}],
                            "credits": [{"currency": "Coin", "credit-type": "item", "quantity": 50}],
                            "type": "", "reward-view-rel": ""}}]}},
        "LocaleText": [{"rel": "title", "text": "Regatta"}]})",
                                                "regatta");
    // The times are set after parsing because they differ with each call. The result is a fresh
    // value that the caller may change.
    entry["StartAt"] = start.ToText();
    entry["EndAt"] = end.ToText();
    return entry;
}

}  // namespace Velmora
