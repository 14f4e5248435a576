#pragma once

#include <string>

#include "ui/notifications/notifications_view_controller.h"

namespace Velmora::DialogueSystem {

// Makes the cards for what a dialogue brings about. The scene that knows tasks and clues binds one; without it a
// dialogue shows none.
class IConversationNews {
public:
    virtual ~IConversationNews() = default;
    // Both may be null.
    virtual UI::NotificationViewController* CreateTaskUnlockedView(const std::string& taskID) = 0;
    // With the picture at this path of the game's content.
    virtual UI::NotificationViewController* CreateClueUpdatedView(const std::string& clueID) = 0;
};

}  // namespace Velmora::DialogueSystem
