/*
 * Stands in for the advert service and keeps an advert open until the test calls Finish(). Showing
 * one records its placement and stores the callbacks; finishing runs them. With hasAny set to
 * false it reports that there is no advert.
 */
#pragma once

#include <utility>
#include <vector>

#include "analytics/advertisement_service.h"

namespace Velmora {

// Always has an advert, and lets the test say how it ends.
struct WillingAdverts : IAdvertisementService {
    ItemInformation reward;
    bool hasAny = true;

    bool CanOffer(AdPlacements) override { return hasAny; }
    bool IsAdEnabled(AdPlacements) const override { return hasAny; }
    bool IsAdAvailable(AdPlacements) const override { return hasAny; }
    void RequestAd(AdPlacements, std::function<void(bool)> onStatus) override {
        if (onStatus) onStatus(hasAny);
    }
    void ShowAd(AdPlacements placement, std::function<void()> onWatched, End onEnd) override {
        shown.push_back(placement);
        m_onWatched = std::move(onWatched);
        m_onEnd = std::move(onEnd);
    }
    // The reward is read when the advert is finished, so a test can still change it after showing.
    void ShowRewardedAd(AdPlacements placement, Reward onReward, End onEnd) override {
        ShowAd(
            placement, [this, onReward = std::move(onReward)] { onReward(reward); }, std::move(onEnd));
    }
    // Needs a shown advert before it. The watched callback comes before the end callback, and each
    // is taken out of its member before it runs, so the end callback may show the next advert
    // without losing the new callbacks.
    void Finish(bool wasWatched) {
        if (wasWatched) std::exchange(m_onWatched, nullptr)();
        std::exchange(m_onEnd, nullptr)(wasWatched);
    }
    std::vector<AdPlacements> shown;

private:
    std::function<void()> m_onWatched;
    End m_onEnd;
};

}  // namespace Velmora
