/*
 * Stands between the game and the IAdProvider it is given. The provider's events, hooked up in the
 * constructor, keep two flags up to date, one for a running request and one for an advert on
 * screen, and the Try methods refuse by them. TryRequestAndShow either shows at once or stores the
 * placement in m_awaited; Update then looks for the advert from time to time until it is there,
 * the network says no, or the longest wait is over.
 */
#include "analytics/adverts/ad_service.h"

#include "core/log/debug_manager.h"
#include "engine/base/frame_time.h"

namespace Velmora {

AdService::AdService(IAdProvider& provider) : m_provider(provider) {
    provider.OnAvailable.Add(this, [this](const std::string&) { m_isRequesting = false; });
    provider.OnUnavailable.Add(this, [this](const std::string& placement) {
        m_isRequesting = false;
        // An answer for another placement clears the flag but leaves the wait alone.
        if (placement == m_awaited) GiveUpWaiting(AdFailure::PlacementUnavailable);
    });
    provider.OnShow.Add(this, [this](const std::string&) { m_isShowing = true; });
    // Not every network tells of both.
    provider.OnCompletion.Add(this, [this](const std::string&, bool) { m_isShowing = false; });
    provider.OnHide.Add(this, [this](const std::string&) { m_isShowing = false; });
    provider.OnShowFailure.Add(this, [this](const std::string& placement) {
        m_isShowing = false;
        Refuse(AdFailure::PlacementShowFailure, placement);
        OnShowFailure.Raise(placement, AdFailure::PlacementShowFailure);
    });
}

AdFailure AdService::Initialise() {
    if (m_isInitialised) return Refuse(AdFailure::InitialisingWhenInitialised);
    m_provider.Initialise();
    m_isInitialised = true;
    return AdFailure::None;
}

// --- asking

void AdService::RequestAd(const std::string& placement) {
    m_isRequesting = true;
    m_provider.RequestAd(placement);
}

AdFailure AdService::TryRequest(const std::string& placement) {
    if (IsAvailable(placement)) return Refuse(AdFailure::RequestWhenAvailable, placement);
    if (m_isRequesting) return Refuse(AdFailure::RequestWhenAlreadyRequesting, placement);
    RequestAd(placement);
    return AdFailure::None;
}

AdFailure AdService::TryShow(const std::string& placement) {
    if (!IsAvailable(placement)) return Refuse(AdFailure::ShowWhenUnavailable, placement);
    if (m_isShowing) return Refuse(AdFailure::ShowWhenAlreadyShowing, placement);
    ShowAd(placement);
    return AdFailure::None;
}

AdFailure AdService::TryRequestAndShow(const std::string& placement) {
    // Another place's request is no reason to keep the player from an advert that is there.
    if (m_isShowing || !m_awaited.empty()) return Refuse(AdFailure::RequestAndShowWrongState, placement);
    if (IsAvailable(placement)) {
        ShowAd(placement);
        return AdFailure::None;
    }
    m_awaited = placement;
    // Both clocks start at zero, so the first look comes a full AvailabilityCheckTimestep after
    // the request.
    m_secondsWaited = m_secondsSinceLook = 0;
    RequestAd(placement);
    return AdFailure::None;
}

void AdService::ShowAd(const std::string& placement) {
    m_isShowing = true;
    m_provider.ShowAd(placement);
}

// --- waiting

void AdService::Update() {
    if (m_awaited.empty()) return;
    m_secondsWaited += engine::Time::UnscaledDelta();
    m_secondsSinceLook += engine::Time::UnscaledDelta();
    if (m_secondsSinceLook > AvailabilityCheckTimestep) {
        m_secondsSinceLook = 0;
        // m_awaited is emptied before the provider is called, so the next Update returns at once
        // and doesn't show the advert a second time. In a frame where a look and the time limit
        // are both due, an advert that is there still wins.
        if (IsAvailable(m_awaited)) return ShowAd(std::exchange(m_awaited, {}));
    }
    if (m_secondsWaited > k_longestWait) GiveUpWaiting(AdFailure::PlacementUnavailable);
}

void AdService::GiveUpWaiting(AdFailure failure) {
    // Emptied before the event is raised, so that a listener may call TryRequestAndShow again
    // without being refused for a wait that has ended.
    const std::string placement = std::exchange(m_awaited, {});
    Refuse(failure, placement);
    OnShowFailure.Raise(placement, failure);
}

AdFailure AdService::Refuse(AdFailure failure, const std::string& placement) const {
    if (!EnableDebug) return AdFailure::Unknown;
    static const auto debug = DebugManager::GetDebug<AdService>();
    debug->WarnFormat("[AdService] {} {}", engine::EnumName(failure), placement);
    return failure;
}

}  // namespace Velmora
