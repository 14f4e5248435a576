#pragma once

#include <vector>

#include "core/input/input_service.h"
#include "core/popups/popup_manager.h"
#include "economy/player/player.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "match3/levels/level_menu.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Where the start-up ends until the story's hub is built: a button for the next level, and all levels in a list.
class StartSceneController : public engine::Component {
public:
    void OnPlayPressed();
    void OnSettingsPressed();

protected:
    void OnStart() override;
    void OnDestroyed() override { m_inputService->OnBackButtonPressedEvent.RemoveAll(this); }

private:
    void FillList(ILevelMenu& levels);
    void Play(int level);
    void OnBackButtonPressed();

    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<engine::Object> m_levelList;
    engine::TemplateLink m_levelButton;
    engine::Ref<UI::LocalisedText> m_playText;
    engine::Inject<ILevelMenu> m_levels;
    engine::Inject<InputService> m_inputService;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<UI::TopMenuController> m_topMenu;
    DESCRIBE(StartSceneController, (engine::Component), m_popupManager, m_levelList, m_levelButton, m_playText,
             OnPlayPressed, OnSettingsPressed)
};

}  // namespace Velmora
