#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"
#include "match3/flow/are_you_sure_panel.h"
#include "match3/levels/level_request.h"
#include "match3/view/objectives_display.h"
#include "ui/controls/checkout.h"

// The small popups of a level that show its goals.
namespace Velmora::MatchThree {

// Tells before the first move what the level asks for. It goes by itself, or when it is touched.
class ObjectiveInfoPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/ObjectiveInfoPopup";
    void Setup(const LevelRequest& request, const GameObjectiveModel& objectives);
    const ObjectivesDisplay& Objectives() const { return *m_objectivesDisplay; }

private:
    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<ObjectivesDisplay> m_objectivesDisplay;
    DESCRIBE(ObjectiveInfoPopup, (AbstractPopupController), m_titleText, m_objectivesDisplay)
};

// The moves are used up: the player sees how little is missing, and may buy some more or give up.
class LevelLostPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/LevelLostPopup";
    void Setup(const GameObjectiveModel& objectives, int coinsPerContinue);
    LevelLostPopup& SetPrimaryButtonAction(std::function<void()> playOn);
    LevelLostPopup& SetSecondaryButtonAction(std::function<void()> giveUp);

    bool HasEnoughCoinsToContinue() const { return Get<UI::Checkout>()->CanPay(); }
    void PrimaryButtonCallback();
    void OnCloseButtonPressed() override;

private:
    // A finger that was still at play must not buy anything, nor may the popup close behind the shop.
    bool CanActionButtons() const { return m_isIntroComplete && !IsDismissing() && IsClosableByUser(); }
    void OnIntroComplete() override { m_isIntroComplete = true; }

    engine::Ref<ObjectivesDisplay> m_objectivesDisplay;
    engine::Ref<UI::LocalisedText> m_missingText;
    engine::Ref<AreYouSurePanel> m_areYouSurePanel;
    std::function<void()> m_primaryAction;
    std::function<void()> m_secondaryAction;
    bool m_isIntroComplete = false;
    DESCRIBE(LevelLostPopup, (AbstractPopupController), m_objectivesDisplay, m_missingText, m_areYouSurePanel,
             PrimaryButtonCallback)
};

// Asks whether the player really wants to leave a level that he has begun.
class QuitLevelPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/QuitLevelPopup";
    void Setup(const GameObjectiveModel& objectives) { m_objectivesDisplay->SetUpObjectives(objectives); }
    QuitLevelPopup& SetQuitButtonAction(std::function<void()> quit);
    void QuitActionCallback();

private:
    engine::Ref<ObjectivesDisplay> m_objectivesDisplay;
    engine::Ref<AreYouSurePanel> m_areYouSurePanel;
    std::function<void()> m_quitAction;
    DESCRIBE(QuitLevelPopup, (AbstractPopupController), m_objectivesDisplay, m_areYouSurePanel, QuitActionCallback)
};

}  // namespace Velmora::MatchThree
