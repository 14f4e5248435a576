#pragma once

#include <string>

#include "analytics/adverts/ad_provider.h"
#include "engine/base/container.h"
#include "engine/base/json_mapping.h"
#include "engine/base/ref.h"

namespace Velmora {

// Why an advert was refused. Only with EnableDebug the reason is told; Unknown otherwise.
enum class AdFailure {
    None,
    PlacementShowFailure,
    PlacementUnavailable,
    InitialisingWhenInitialised,
    RequestWhenAvailable,
    RequestWhenAlreadyRequesting,
    ShowWhenUnavailable,
    ShowWhenAlreadyShowing,
    RequestAndShowWrongState,
    Unknown
};
DESCRIBE_ENUM(AdFailure, None, PlacementShowFailure, PlacementUnavailable, InitialisingWhenInitialised,
              RequestWhenAvailable, RequestWhenAlreadyRequesting, ShowWhenUnavailable, ShowWhenAlreadyShowing,
              RequestAndShowWrongState, Unknown)

// Keeps order between the game and a network of adverts: one is fetched and shown at a time, and one that has to be
// fetched first is shown as soon as it is there. Who waits for one that never comes is told.
class AdService : public engine::IUpdatable, public engine::Tracked {
public:
    explicit AdService(IAdProvider& provider);

    bool EnableDebug = false;             // tells the log what was refused
    float AvailabilityCheckTimestep = 2;  // seconds between two looks for an advert that is waited for
    static constexpr float k_longestWait = 20;

    // An advert that was to be shown doesn't come.
    engine::Event<const std::string&, AdFailure> OnShowFailure;

    AdFailure Initialise();
    bool Initialised() const { return m_isInitialised; }
    void SetGdprConsent(bool isGiven) { m_provider.SetGdprConsent(isGiven); }

    bool IsAvailable(const std::string& placement) const { return m_provider.IsAvailable(placement); }
    bool IsRequesting() const { return m_isRequesting; }
    bool IsShowing() const { return m_isShowing; }
    void RequestAd(const std::string& placement);
    AdFailure TryRequest(const std::string& placement);
    AdFailure TryShow(const std::string& placement);
    // Shows one at once, or when it has come.
    AdFailure TryRequestAndShow(const std::string& placement);

    void Update() override;

private:
    AdFailure Refuse(AdFailure failure, const std::string& placement = {}) const;
    void ShowAd(const std::string& placement);
    void GiveUpWaiting(AdFailure failure);

    IAdProvider& m_provider;
    bool m_isInitialised = false;
    bool m_isRequesting = false;
    bool m_isShowing = false;
    std::string m_awaited;  // is shown as soon as there is one
    float m_secondsWaited = 0, m_secondsSinceLook = 0;
};

}  // namespace Velmora
