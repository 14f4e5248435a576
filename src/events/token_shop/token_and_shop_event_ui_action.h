#pragma once

#include "core/scenes/world_builder_session_state.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "events/token_shop/token_and_shop_event_controller.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"
#include "world/scene/world_builder_ui.h"
#include "world/ui/gifts/world_object_reward_ceremony.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/world_builder_scene_controller.h"

namespace Velmora {

class TokenAndShopEventPopup;

// Leads the player at home through a token-and-shop event: from its icon, or from a locked thing that it sells, to its
// stall, from there into the world and back, to levels when he lacks tokens, and to what he gets at the end.
class TokenAndShopEventUIAction : public engine::Tracked {
public:
    TokenAndShopEventUIAction(TokenAndShopEventController& events, TransientIconManager& icons,
                              SceneEntrySequencer& sequencer, IWorldBuilderUI& ui, WorldBuilderSceneController& scene,
                              LevelPopupLauncher& levelPopups, WorldBuilderSessionState& session,
                              WorldBuilderChoiceDataProvider& choices, WorldObjectRewardCeremony& worldObjects);

    // False when there is nothing to show now.
    bool TryOpenRelevantPopup(TokenAndShopEventInstance* event, const std::string& focusedChoiceID = {});

private:
    using Instance = TokenAndShopEventInstance;

    void PlanSteps(SceneEntryPlan& plan);
    void RefreshTransientIcon(const Instance& event);
    bool TryOpenTokenAndShopEvent(Instance& event, const std::string& focusedChoiceID);
    void ShowInWorld(Instance& event, const std::string& choiceID);
    void ShowProgress(Instance& event);
    void ShowNotEnoughTokens(const Instance& event);
    void PreviewAllWorldItems(const Instance& event);
    std::vector<std::string> GetChoicesInUnlockOrder(const Instance& event) const;
    void Conclude(Instance& event);

    TokenAndShopEventController& m_events;
    TransientIconManager& m_icons;
    IWorldBuilderUI& m_ui;
    LevelPopupLauncher& m_levelPopups;
    WorldBuilderSessionState& m_session;
    WorldBuilderChoiceDataProvider& m_choices;
    WorldObjectRewardCeremony& m_worldObjects;
    engine::Ref<TokenAndShopEventPopup> m_shop;  // while it is open
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_pendingChoices;
};

// The icon of such an event: what it waits for, or how long it is on.
class TokenAndShopEventTransientIcon : public engine::Component {
public:
    void Refresh();

protected:
    void OnStart() override;

private:
    engine::Routine ShowTimeLeft();

    engine::Inject<TokenAndShopEventController> m_events;
    engine::Inject<TokenAndShopEventUIAction> m_popups;
    engine::Inject<UI::ItemIconProvider> m_itemIcons;
    DESCRIBE(TokenAndShopEventTransientIcon, (engine::Component))
};

}  // namespace Velmora
