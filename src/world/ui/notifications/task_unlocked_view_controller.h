#pragma once

#include <string>

#include "content/asset_resolution.h"
#include "engine/ui/image.h"
#include "ui/notifications/notifications_view_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Names a new task and shows its picture, on the cards during a dialogue as well as on those that fly at home.
class TaskUnlockedViewController : public UI::NotificationViewController {
public:
    void Initialise(const std::string& taskID);

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<UI::LocalisedText> m_text;
    engine::Inject<Content::ResolvedAssetProvider> m_assetProvider;
    DESCRIBE(TaskUnlockedViewController, (UI::NotificationViewController), m_image, m_text)
};

}  // namespace Velmora
