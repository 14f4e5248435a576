#pragma once

#include <string>
#include <vector>

#include "economy/inventory/item_information.h"
#include "match3/levels/level_request.h"

namespace Velmora::MatchThree {

struct MatchThreeSessionModel;

// What a live event pays for each won level: each event that does has one of these.
class ILevelEventReward {
public:
    virtual ~ILevelEventReward() = default;
    // Nothing while the event isn't on, or has all that it needs. The difficulty is "Easy", "Medium" or "Hard".
    virtual std::vector<ItemInformation> GetRewards(LevelKind kind, const std::string& difficulty) const = 0;
    // Gives the player what was promised when the level began. The win is stored together with it.
    virtual void Credit(const std::vector<ItemInformation>& rewards) = 0;
    // Tells the accounts of an attempt what the player had of the promised things before, and how many it has brought:
    // all that was promised, which he has by then, or none.
    virtual void AddTo(MatchThreeSessionModel& attempt, const ItemInformation& promised, int won) const = 0;
    // Whether the player is warned before he gives up a level that would have paid it.
    virtual bool IsWorthAWarning() const { return true; }
};

// Says what the live events pay for a level, to the match that credits it and to everybody who shows it. Whoever
// registers a reward takes it back before it is destroyed.
class MatchCompleteEventRewardProvider {
public:
    struct Promise {
        ILevelEventReward* event;
        std::vector<ItemInformation> rewards;
    };

    void Register(ILevelEventReward& event);
    void UnRegister(const ILevelEventReward& event) { std::erase(m_events, &event); }
    bool IsRegistered(const ILevelEventReward& event) const;

    // One for each event that pays something, in the order in which they were registered.
    std::vector<Promise> GetPromises(LevelKind kind, const std::string& difficulty) const;

private:
    std::vector<ILevelEventReward*> m_events;
};

}  // namespace Velmora::MatchThree
