/*
 * Fills a task's card from the resolved assets; without a title the id serves as text, and without
 * a picture the image stays as it was.
 */
#include "world/ui/notifications/task_unlocked_view_controller.h"

namespace Velmora {

REGISTER_COMPONENT(TaskUnlockedViewController);

void TaskUnlockedViewController::Initialise(const std::string& taskID) {
    if (m_text) m_text->Populate(m_assetProvider->TryGetResolvedAsset<std::string>(taskID, "title").value_or(taskID));
    const auto picture = m_assetProvider->TryGetResolvedAsset<engine::SpriteRef>(taskID, "thumbnail");
    if (m_image && picture && *picture) m_image->SetSprite(*picture);
}

}  // namespace Velmora
