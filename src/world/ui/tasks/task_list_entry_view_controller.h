#pragma once

#include "content/asset_resolution.h"
#include "core/animation/animated_game_component.h"
#include "core/audio/audio_dispatcher.h"
#include "core/finder/object_identifier.h"
#include "core/utils/event_notifier.h"
#include "economy/player/player.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

class PopupManager;
class TaskManager;
class WorldBuilderTaskController;
enum class TaskState;

// A task in the list: its picture, what there is to do, and what it costs. When the player buys it, the stars fly from
// his purse into the card. A task that is bought already only waits to be played.
// Its animator knows the triggers "Enter", "Complete" and "Exit", which report their ends.
class TaskListEntryViewController : public AnimatedGameComponent {
public:
    // The price is paid, and its stars are on their way.
    engine::Event<> OnActionStarted;
    // The task can begin.
    engine::Event<> OnActionComplete;

    void ShowTask(const std::string& taskID);
    const std::string& TaskID() const { return m_taskID; }
    engine::Routine PlayCompleteAnimation();

    // --- what the player presses
    void Buy();
    void Play();

private:
    void ShowButton(TaskState state);
    engine::Routine PlaySpendCeremony();
    // False when there is nowhere to fly from.
    bool FlyStars(std::function<void()> onLanded);
    void ShowBurst(const engine::Vec3& place) const;
    void ShowSpentAmount() const;

    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::Image> m_taskTypeImage;  // whether there is something to build, to look for or to talk about
    engine::Ref<UI::LocalisedText> m_title;
    engine::Ref<UI::LocalisedText> m_costText;
    engine::Ref<engine::Button> m_actionButton;
    engine::Ref<engine::Button> m_purchasedActionButton;
    engine::Ref<ObjectIdentifier> m_objectIdentifier;
    engine::Ref<ObjectIdentifier> m_buttonIdentifier;
    engine::Ref<ObjectIdentifier> m_purchasedButtonIdentifier;
    engine::Ref<engine::Object> m_currencyTarget;
    engine::TemplateLink m_currencyTemplate;
    engine::TemplateLink m_landEffect;
    engine::TemplateLink m_starSpendIndicator;
    engine::Vec3 m_purchaseWithStar1Offset;  // where the stars' arc is pulled to, from the purse and from the card
    engine::Vec3 m_purchaseWithStar2Offset;
    float m_travelDuration = 0.6f;
    float m_ceremonyDelay = 0.4f;

    std::string m_taskID;
    int m_cost = 0;
    bool m_isChosen = false;  // once is enough
    engine::Inject<TaskManager> m_taskManager;
    engine::Inject<WorldBuilderTaskController> m_taskController;
    engine::Inject<Content::ResolvedAssetProvider> m_assetProvider;
    engine::Inject<UI::TopMenuController> m_topMenuController;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(TaskListEntryViewController, (AnimatedGameComponent), m_icon, m_taskTypeImage, m_title, m_costText,
             m_actionButton, m_purchasedActionButton, m_objectIdentifier, m_buttonIdentifier,
             m_purchasedButtonIdentifier, m_currencyTarget, m_currencyTemplate, m_landEffect, m_starSpendIndicator,
             m_purchaseWithStar1Offset, m_purchaseWithStar2Offset, m_travelDuration, m_ceremonyDelay, Buy, Play)
};

}  // namespace Velmora
