#pragma once

#include "story/dialogue/conversation_news.h"

namespace Velmora {

// Makes the cards that tell of new tasks and clues during a dialogue.
class ConversationNews : public DialogueSystem::IConversationNews {
public:
    UI::NotificationViewController* CreateTaskUnlockedView(const std::string& taskID) override;
    // The picture of the library that stands for the clue.
    UI::NotificationViewController* CreateClueUpdatedView(const std::string& picture) override;
};

}  // namespace Velmora
