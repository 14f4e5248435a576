/*
 * Makes the notification cards for new tasks and clues, and binds their maker to the interface
 * that the dialogue system knows. A card that can't be instantiated comes back as null, so the
 * caller has to test the result.
 */
#include "world/ui/cases/conversation_news.h"

#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "world/ui/cases/clue_panels.h"
#include "world/ui/notifications/task_unlocked_view_controller.h"

namespace Velmora {

namespace {

constexpr const char* k_taskUnlockedView = "Prefabs/UI/Notifications/TaskUnlockedView";

void BindConversationNews(engine::Container& container) {
    container.Single<ConversationNews>().As<DialogueSystem::IConversationNews>();
}
REGISTER_INSTALLER(WorldBuilder, BindConversationNews);

}  // namespace

UI::NotificationViewController* ConversationNews::CreateTaskUnlockedView(const std::string& taskID) {
    auto* view = engine::Instantiate<TaskUnlockedViewController>(k_taskUnlockedView);
    // With an empty taskID the card stays as its template has it, and is returned all the same.
    if (view && !taskID.empty()) view->Initialise(taskID);
    return view;
}

UI::NotificationViewController* ConversationNews::CreateClueUpdatedView(const std::string& picture) {
    auto* view = engine::Instantiate<ClueUpdatedViewController>(ClueUpdatedViewController::k_assetPath);
    if (view) view->Initialise(picture);
    return view;
}

}  // namespace Velmora
