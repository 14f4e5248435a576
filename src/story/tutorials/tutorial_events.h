#pragma once

#include <optional>
#include <string>

namespace Velmora::Tutorial {

// What tutorials have to know of live events. Whoever runs events binds it; without it there are none.
class ITutorialEvents {
public:
    virtual ~ITutorialEvents() = default;
    // Of the first event of that type. None when there is none.
    virtual std::optional<std::string> GetState(const std::string& eventType) const = 0;
    // What the token-and-shop event that is on says under this key, in the player's language. Empty when none is on.
    virtual std::string GetTokenAndShopText(const std::string& textID) const = 0;
};

}  // namespace Velmora::Tutorial
