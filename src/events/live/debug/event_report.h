#pragma once

#include <string>
#include <vector>

#include "events/live/event_service.h"

namespace Velmora {

// What testers see of live events, in plain English and ready to be shown. What they do to them, the events' own
// classes offer: collecting, claiming, seeing news.
class EventReport {
public:
    using Lines = std::vector<std::string>;

    // "regatta (ActiveState)"
    static std::string Label(const KZREvent& event);
    // Its times, its state and the ids that reports carry.
    static Lines Overview(const KZREvent& event, DateTime now);
    // "Ends In: 1.04:00:00"
    static std::string Timer(const KZREvent* event, DateTime now);
    static Lines Criteria(KZREvent& event);
    static Lines LevelGroups(KZREvent& event);

    struct Item {
        std::string id, text;
    };
    static std::vector<Item> CollectableItems(KZREvent& event);
    // With the rules, each on a line of its own below its goal.
    static Lines Goals(const KZREvent& event);
    static std::string Text(const Reward& reward);
    static std::string Text(const Notification& notification);
};

}  // namespace Velmora
