#pragma once

namespace Velmora {

class PopupManager;

// Help for the player. Screens that lead there know only this; both open over the current popup.
class ICustomerSupport {
public:
    virtual ~ICustomerSupport() = default;
    // What is often asked, with the answers.
    virtual void ShowFAQs(PopupManager& popups) = 0;
    // A letter to the people who make the game.
    virtual void ShowConversation(PopupManager& popups) = 0;
};

}  // namespace Velmora
