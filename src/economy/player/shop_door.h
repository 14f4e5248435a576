#pragma once

#include <functional>

namespace Velmora {

// The way to the shop for a player who can't pay. Whoever runs a shop binds it; without one the player only learns that
// he has too little.
class IShopDoor {
public:
    virtual ~IShopDoor() = default;
    // Opens the shop over the scene; who can't pay for something finds no more in it than what helps him there.
    // `onReturn` comes when it has closed, or when it could not open.
    virtual void LaunchShop(bool cantAffordCoinPurchase, std::function<void()> onReturn) = 0;
};

}  // namespace Velmora
