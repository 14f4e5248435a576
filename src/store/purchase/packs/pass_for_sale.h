#pragma once

#include <string>

namespace Velmora {

// The pass of an event that is on. The shop has a place for it, and leaves it to the event to explain and to sell it.
class IPassForSale {
public:
    virtual ~IPassForSale() = default;
    // As the purchase settings name it. Empty while there is none, or when the player has it.
    virtual std::string GetPurchasableID() const = 0;
    // At home, as soon as the shop has closed.
    virtual void PresentBehindShop() = 0;
};

}  // namespace Velmora
