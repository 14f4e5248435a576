#pragma once

#include <string>

#include "content/asset_resolution.h"
#include "core/popups/abstract_popup_controller.h"
#include "engine/ui/image.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Keeps the screen free while things that were bought elsewhere find their place in the world.
class WorldBuilderChoicesApplyPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/WorldBuilderChoicesApplyPopUp";
    DESCRIBE(WorldBuilderChoicesApplyPopup, (AbstractPopupController))
};

// Lies over the world while it shows what could be bought: a caption, and the way back.
class WorldBuilderChoicesPreviewPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/WorldBuilderChoicesPreviewPopUp";

    // The key's text, or the literal one.
    void Setup(const std::string& messageKey, const std::string& message);
    // Not before there is something to see; who wanted to go back earlier goes then.
    void AllowBack();
    void OnCloseButtonPressed() override;

private:
    engine::Ref<UI::LocalisedText> m_message;
    engine::Ref<engine::Object> m_backButton;
    bool m_mayGoBack = false;
    bool m_wantsToGoBack = false;
    DESCRIBE(WorldBuilderChoicesPreviewPopup, (AbstractPopupController), m_message, m_backButton)
};

// Tells that something has no place yet.
class WorldBuilderUnavailableChoicePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/WorldBuilderUnavailableChoicePopup";

    void Init(const std::string& choiceID);

private:
    engine::Ref<engine::Image> m_choiceImage;
    engine::Inject<Content::ResolvedAssetProvider> m_RAP;
    DESCRIBE(WorldBuilderUnavailableChoicePopup, (AbstractPopupController), m_choiceImage)
};

}  // namespace Velmora
