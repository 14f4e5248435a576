#include "world/ui/cases/conversation_news.h"

#include "content/asset_resolution.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "ui/text/localised_text.h"
#include "world/ui/cases/clue_panels.h"

namespace Velmora {

namespace {

// Names the task and shows its picture.
class TaskUnlockedViewController : public UI::NotificationViewController {
public:
    static constexpr const char* k_assetPath = "Prefabs/UI/Notifications/TaskUnlockedView";

    void Initialise(const std::string& taskID) {
        const auto title = m_assetProvider->TryGetResolvedAsset<std::string>(taskID, "title");
        const auto picture = m_assetProvider->TryGetResolvedAsset<engine::SpriteRef>(taskID, "thumbnail");
        if (m_text && title) m_text->SetKey(*title);
        if (m_image && picture && *picture) m_image->SetSprite(*picture);
    }

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<UI::LocalisedText> m_text;
    engine::Inject<Content::ResolvedAssetProvider> m_assetProvider;
    DESCRIBE(TaskUnlockedViewController, (UI::NotificationViewController), m_image, m_text)
};
REGISTER_COMPONENT(TaskUnlockedViewController);

void BindConversationNews(engine::Container& container) {
    container.Single<ConversationNews>().As<DialogueSystem::IConversationNews>();
}
REGISTER_INSTALLER(WorldBuilder, BindConversationNews);

}  // namespace

UI::NotificationViewController* ConversationNews::CreateTaskUnlockedView(const std::string& taskID) {
    auto* view = engine::Instantiate<TaskUnlockedViewController>(TaskUnlockedViewController::k_assetPath);
    if (view && !taskID.empty()) view->Initialise(taskID);
    return view;
}

UI::NotificationViewController* ConversationNews::CreateClueUpdatedView(const std::string& picture) {
    auto* view = engine::Instantiate<ClueUpdatedViewController>(ClueUpdatedViewController::k_assetPath);
    if (view) view->Initialise(picture);
    return view;
}

}  // namespace Velmora
