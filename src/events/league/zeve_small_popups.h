#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "engine/base/container.h"

namespace Velmora {

class ZeVEWorldBuilderUIController;

// Explains the league, and leads back to it.
class ZeVEInfoPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/ZeVEInfoPopup";

protected:
    void BeginDismissing() override;

private:
    engine::Inject<ZeVEWorldBuilderUIController> m_ui;
    DESCRIBE(ZeVEInfoPopup, (AbstractPopupController))
};

// The story's levels are won, and the league invites the player.
class ZeVEEndOfMatchContentPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/ZeVEOutOfMatchContentPopup";
    void OnGoToZeVEEventButtonPressed();

private:
    engine::Inject<ZeVEWorldBuilderUIController> m_ui;
    DESCRIBE(ZeVEEndOfMatchContentPopup, (AbstractPopupController), OnGoToZeVEEventButtonPressed)
};

}  // namespace Velmora
