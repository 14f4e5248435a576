#pragma once

#include <functional>

#include "economy/inventory/item_information.h"
#include "engine/base/event.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

// Where in the game an advert may be watched: among the tasks, before a level and before another try, for a heart, for
// the gift of the day, and for the locked part of a chapter's gift. Settings and save know the places by these names.
enum class AdPlacements { TaskUi, LevelStart, LevelRetry, Lives, GiftPost, TaskBar };
DESCRIBE_ENUM(AdPlacements, TaskUi, LevelStart, LevelRetry, Lives, GiftPost, TaskBar)

// The adverts that the player may watch, and what he gets for it. Screens ask for it as `engine::Inject`, which stays
// empty in a game without adverts.
//
//     m_watchButton->SetActive(m_adverts && m_adverts->CanOffer(AdPlacements::Lives));
//     m_adverts->ShowRewardedAd(AdPlacements::Lives, [&player](const ItemInformation& reward) { Give(player, reward);
//     },
//                               [self = engine::Ref(this)](bool wasWatched) { if (self) self->GoOn(wasWatched); });
class IAdvertisementService {
public:
    // What the player has earned is given here and nowhere else: the gift, and that he has had it, are stored as one.
    // The screen may be gone by then.
    using Reward = std::function<void(const ItemInformation&)>;
    // Comes once for each advert that was asked for, whatever became of it.
    using End = std::function<void(bool wasWatched)>;

    virtual ~IAdvertisementService() = default;

    // One that was missing has come: screens that are open may offer it now.
    engine::Event<> OnAdArrived;

    // What screens ask before they offer one: the player has come far enough, the place is open, and an advert is at
    // hand. One that is missing is fetched.
    virtual bool CanOffer(AdPlacements placement) = 0;
    // Whether the place is open: switched on, rested, and not used up for today.
    virtual bool IsAdEnabled(AdPlacements placement) const = 0;
    virtual bool IsAdAvailable(AdPlacements placement) const = 0;
    // Fetches one, and says whether it has come. Only the last who asked for a place is told.
    virtual void RequestAd(AdPlacements placement, std::function<void(bool isThere)> onStatus = {}) = 0;

    // For screens that know themselves what the player gets.
    virtual void ShowAd(AdPlacements placement, std::function<void()> onWatched, End onEnd) = 0;
    // The settings say what it brings.
    virtual void ShowRewardedAd(AdPlacements placement, Reward onReward, End onEnd) = 0;
};

}  // namespace Velmora
