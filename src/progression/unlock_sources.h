#pragma once

#include <optional>
#include <string>

// What the store and the live events tell about the things that they unlock. Each binds its own; without it nothing of
// that kind is on offer.

namespace Velmora {

class ISpecialOffers {
public:
    virtual ~ISpecialOffers() = default;
    // The key of the offer's own advice, empty when it has none to give. None for offers that can't be bought.
    virtual std::optional<std::string> GetAdviceLocalisationKey(const std::string& offerID) const = 0;
};

class ITokenAndShopEvents {
public:
    virtual ~ITokenAndShopEvents() = default;
    // The event's own text in the player's language. None for events that nobody knows now.
    virtual std::optional<std::string> GetEditModeAdvice(const std::string& instanceID) const = 0;
};

class ISeasonPassEvents {
public:
    virtual ~ISeasonPassEvents() = default;
    virtual bool HasEvent(const std::string& instanceID) const = 0;
    // Also of an event that is archived; false for tiers that it doesn't have.
    virtual bool IsTierRewardCollected(const std::string& instanceID, int tierIndex, bool isFreeReward) const = 0;
};

}  // namespace Velmora
