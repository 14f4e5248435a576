#pragma once

#include <optional>

#include "analytics/advertisement_service.h"
#include "core/popups/popup_manager.h"
#include "economy/player/player.h"

namespace Velmora {

// Hangs beside the tasks while there is an advert to watch, and pays for it.
class TaskListAdEntryViewController : public engine::Component {
public:
    void OnPressed();

protected:
    void OnCreated() override;

private:
    void Offer();
    void OnAdEnded(bool wasWatched);
    void SetListInteractive(bool isInteractive);

    bool m_isWatching = false;
    std::optional<ItemInformation> m_won;
    engine::Inject<IAdvertisementService> m_adverts;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<PopupManager> m_popupManager;
    DESCRIBE(TaskListAdEntryViewController, (engine::Component), OnPressed)
};

}  // namespace Velmora
