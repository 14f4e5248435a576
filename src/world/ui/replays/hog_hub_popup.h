#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "core/utils/event_notifier.h"
#include "world/ui/replays/hog_list_view_controller.h"

namespace Velmora {

// The popup in which the player chooses a hidden-object scene to play again.
class HOGHubPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/WorldBuilder/HOGBrowser/HOGHub";

    // Before it opens: the level that the player shall see first.
    void SetFocusedLevel(std::string levelId) { m_focusedLevel = std::move(levelId); }

    void Launch() override;
    void Show(AnimationCallback onViewShown = {}) override;
    bool IsPossibleToClosePopup() const override;
    // What the player presses.
    void OnInfoPressed();

protected:
    void OnBeginDismissing() override;

private:
    engine::TemplateLink m_listTemplate;
    engine::Ref<engine::Object> m_listRoot;
    engine::Ref<HOGListViewController> m_list;
    std::string m_focusedLevel;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(HOGHubPopup, (AbstractPopupController), m_listTemplate, m_listRoot, OnInfoPressed)
};

}  // namespace Velmora
