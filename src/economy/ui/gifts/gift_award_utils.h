#pragma once

#include <functional>
#include <string>
#include <vector>

#include "economy/ui/gifts/gift_award_controller.h"

namespace Velmora {

// Where things fly that no counter shows: the places where the player will find them. The home scene binds it.
class GiftAwardSettings {
public:
    virtual ~GiftAwardSettings() = default;
    virtual engine::Object* BottomRightTarget() const = 0;  // boosts
    virtual engine::Object* BottomLeftTarget() const = 0;   // things for the world
};

// What a gift is given with.
struct GiftAward {
    std::vector<ItemInformation> rewards;
    std::string textKey;         // what it is for
    std::string descriptionKey;  // perhaps more about what is in it
    GiftAwardPopupType type = GiftAwardPopupType::Default;
    bool isCredited = false;  // the player has it already
    // Where the box comes from, in the world; from beside the screen when nobody says.
    std::optional<engine::Vec3> startPosition = {};
    // The occasion, as ItemReceivedSignal names it; empty when nobody counts it.
    std::string occasion = {};
    // More, which is locked until the player has watched an advert.
    std::vector<ItemInformation> adLockedRewards = {};
    bool isForAdvert = false;  // he has watched one to get it at all
};

class GiftAwardUtils {
public:
    // Gives the player everything, then shows the ceremony. `onComplete` comes in any case.
    //
    //     GiftAwardUtils::Award({.rewards = {{"Coin", 200}}, .textKey = "T[DAILY_GIFT]"}, [this] { GoOn(); });
    static void Award(GiftAward gift, std::function<void()> onComplete = {});

    // Counted things fly to their counter in the top menu, boosts and things for the world to their place at home.
    static void SetEscapeAnimationInfo(GiftAwardController& ceremony, const ItemInformation& reward,
                                       const UI::TopMenuView& topMenu, const GiftAwardSettings* settings);
};

}  // namespace Velmora
