#pragma once

#include <set>
#include <string>

#include "events/live/game/kzr_typed_event.h"

namespace Velmora {

enum class TokenAndShopEventState { NotVisible, Hype, Active, Ended, Terminated };
DESCRIBE_ENUM(TokenAndShopEventState, NotVisible, Hype, Active, Ended, Terminated)

class ITokenAndShopEventDelegate : public IKZREventControllerDelegate<TokenAndShopEventState> {
public:
    virtual bool HasEnded(const std::string& eventId) = 0;
    virtual bool CanShowHype(const std::string& eventId) = 0;
    virtual bool CanBecomeActive(const std::string& eventId) = 0;
    // Everything is bought.
    virtual bool CanComplete(const std::string& eventId) = 0;
    virtual bool CanTerminate(const std::string& eventId) = 0;
};

// A live event at which won levels bring tokens, and tokens buy things for the world. It announces itself, is on until
// its time is over or everything is bought, and ends once the player has got something for the tokens that are left.
class TokenAndShopEvent : public KZRTypedEvent<ITokenAndShopEventDelegate, TokenAndShopEventState> {
public:
    static constexpr const char* k_typeAndVersion = "token-collection-shop.event.kz.v1.1";

    explicit TokenAndShopEvent(EventService& service) : KZRTypedEvent("TokenAndShopEvent", service) {}
    bool HasCompleted() override { return IsDelegateReady() && EventDelegate()->CanComplete(Id()); }

protected:
    void RegisterStates() override;
};

// What the player has seen of one event.
struct TokenAndShopEventSavedData {
    static constexpr const char* k_name = "TokenAndShopEventSavedData";
    bool HasPlayerSeenActiveEvent = false;
    float SeenProgress = 0;  // of the shop, 1 is everything
    bool HasShownConclusionCeremony = false;
    bool HasComeBack = false;  // after its end, which only a clock that was ahead or the operators can bring about
    bool HasSeenTutorial = false;
    std::set<std::string> GivenRewards;  // of those for progress
    int RewardsGiven = 0;                // older saves only counted them

    DESCRIBE(TokenAndShopEventSavedData, (), HasPlayerSeenActiveEvent, SeenProgress, HasShownConclusionCeremony,
             HasComeBack, HasSeenTutorial, GivenRewards, RewardsGiven)
};

}  // namespace Velmora
