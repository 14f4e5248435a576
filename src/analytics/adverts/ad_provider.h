#pragma once

#include <string>

#include "engine/base/event.h"

namespace Velmora {

// A network that has adverts: it fetches one for a place in the game, and shows it. A real one takes the practice
// adverts' place behind this interface. Main thread only; places go by their names in the settings.
class IAdProvider {
public:
    virtual ~IAdProvider() = default;

    virtual void Initialise() = 0;
    // Adverts may be chosen by what is known of the player.
    virtual void SetGdprConsent(bool isGiven) = 0;
    virtual void RequestAd(const std::string& placement) = 0;
    virtual bool IsAvailable(const std::string& placement) const = 0;
    virtual void ShowAd(const std::string& placement) = 0;

    // The answers to a request.
    engine::Event<const std::string&> OnAvailable;
    engine::Event<const std::string&> OnUnavailable;
    // What becomes of an advert: it begins, or can't; it ends, watched or not; and it leaves the screen.
    engine::Event<const std::string&> OnShow;
    engine::Event<const std::string&> OnShowFailure;
    engine::Event<const std::string&, bool> OnCompletion;
    engine::Event<const std::string&> OnHide;
    engine::Event<const std::string&> OnClick;
};

}  // namespace Velmora
