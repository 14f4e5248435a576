#pragma once

#include "engine/base/container.h"
#include "engine/scene/component.h"

namespace Velmora {

class HomeGifts;
class PopupManager;
class WorldBuilderUIController;

// The gift of the day beside the world, for who has put it off. It is there while the gift waits.
class DailyRewardTransientIcon : public engine::Component {
public:
    void OnPressed();

protected:
    void OnStart() override;

private:
    void ShowWhetherItWaits();

    engine::Ref<engine::Object> m_icon;
    engine::Inject<HomeGifts> m_gifts;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<WorldBuilderUIController> m_ui;
    DESCRIBE(DailyRewardTransientIcon, (engine::Component), m_icon, OnPressed)
};

}  // namespace Velmora
