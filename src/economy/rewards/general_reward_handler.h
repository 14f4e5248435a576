#pragma once

#include <memory>
#include <vector>

#include "economy/inventory/item_information.h"
#include "engine/base/container.h"

namespace Velmora {

// One kind of reward and how it is granted. Its services are looked up when the first such reward comes.
class IRewardHandlingStrategy {
public:
    virtual ~IRewardHandlingStrategy() = default;
    virtual bool CanHandleID(const std::string& itemId) const = 0;
    // False when the item could not be granted after all. silent: no counter moves yet.
    virtual bool Handle(const ItemInformation& item, bool silent) = 0;
    bool TryHandle(const ItemInformation& item, bool silent) {
        return CanHandleID(item.ItemID) && Handle(item, silent);
    }
};

// Takes the boosts that were won by watching an advert and serve in the next level only.
class IAdRewardReceiver {
public:
    virtual ~IAdRewardReceiver() = default;
    virtual void AddAdReward(const ItemInformation& item) = 0;
};

// Grants everything that the game gives away: each reward goes to the first strategy that takes its id. Parts of the
// game add theirs where they bind their services; what none of them takes goes into the inventory, if that knows it.
//
//     container.Get<GeneralRewardHandler>().Add<TideRewardHandlingStrategy>();
class GeneralRewardHandler {
public:
    explicit GeneralRewardHandler(engine::Container& container);

    template <class Strategy>
    void Add() {
        m_strategies.push_back(m_container.Make<Strategy>());
    }

    // For gifts that are given whole or not at all.
    bool CanHandle(const ItemInformation& item) const;
    // False, with a warning, when no strategy could grant it.
    bool TryHandleReward(const ItemInformation& item, bool silent);
    // Those that were granted, in their order.
    std::vector<ItemInformation> TryHandleRewards(const std::vector<ItemInformation>& items, bool silent);

private:
    bool TryStrategy(IRewardHandlingStrategy& strategy, const ItemInformation& item, bool silent) const;

    engine::Container& m_container;
    std::vector<std::unique_ptr<IRewardHandlingStrategy>> m_strategies;
    std::unique_ptr<IRewardHandlingStrategy> m_lastStrategy;
};

}  // namespace Velmora
