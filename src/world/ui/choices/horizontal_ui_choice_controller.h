#pragma once

#include <functional>
#include <string>
#include <vector>

#include "content/asset_resolution.h"
#include "content/cask.h"
#include "core/utils/event_notifier.h"
#include "engine/ui/scroll_view.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/items/item_icon_provider.h"
#include "world/ui/choices/choice_view.h"

namespace Velmora {

class WorldBuilderLockedChoiceAdvicePanelController;

// The strip with the looks of a place: the player tries one after the other on, and accepts one or leaves it.
//
//     auto* strip = HorizontalUIChoiceController::Create(parent);
//     for (const ChoiceSetUIData& choice : choices) strip->AddChoice(choice, onSelected, onProgressionRequested);
//     strip->Show();
class HorizontalUIChoiceController : public engine::Component {
public:
    using Callback = std::function<void()>;
    using ChoiceSelected = std::function<void(const ChoiceSetUIData&)>;

    static constexpr const char* k_template = "Prefabs/UI/WorldBuilder/WorldEntityChoiceUI";
    static constexpr const char* k_choiceTemplate = "Prefabs/UI/WorldBuilder/ChoiceThumbnail";
    // None, with an error in the log, when the template is missing.
    static HorizontalUIChoiceController* Create(engine::Object* parent);

    engine::Event<> OnActionButtonPressedEvent;
    engine::Event<> OnCancelButtonPressedEvent;

    // For other entries than the usual ones; before the first choice is added.
    void InitChoiceTemplate(const std::string& path) { m_choiceTemplate = engine::TemplateLink(path); }
    void AddChoice(const ChoiceSetUIData& data, ChoiceSelected onSelected,
                   ChoiceView::ProgressionRequested onProgressionRequested = {});
    // As if the player had pressed it; an empty id is the first choice.
    void SelectInitialChoiceView(const std::string& choiceID);

    void Show();
    // The object is gone when the callback comes.
    void Dismiss(Callback onComplete = {});
    void Hide() { GetObject().SetActive(false); }
    void SetCancelButtonActive(bool isActive);
    // Beside the choice itself, others may keep the player from accepting.
    void SetActionButtonActive(bool isActive);
    bool ExceedsScrollThresholdSize() const { return m_exceedsScrollThresholdSize; }

    // --- what the buttons call
    void OnAcceptButtonPressed();
    void OnCancelButtonPressed() { OnCancelButtonPressedEvent(); }

protected:
    void OnCreated() override;
    void LateUpdate() override;

private:
    void OnChoiceHighlighted(ChoiceView& view);
    void ShowLockedInformationForChoice(const ChoiceView& view);
    void OnUnlockActionButtonPressed();
    void UpdateActionButtonState();
    engine::SpriteRef FindBadge(const std::string& collectionID);

    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<engine::Object> m_choiceRoot;
    engine::Ref<AnimatedGameComponent> m_optionsAnimator;
    engine::Ref<UI::UIAnimatedGameComponent> m_actionButtonAnimator;
    engine::Ref<UI::UIAnimatedGameComponent> m_cancelButtonAnimator;
    engine::Ref<WorldBuilderLockedChoiceAdvicePanelController> m_lockedChoiceAdvicePanel;
    engine::TemplateLink m_choiceTemplate{k_choiceTemplate};

    engine::Inject<Content::ResolvedAssetProvider> m_resolvedAssetProvider;
    engine::Inject<Content::ContentAbstractionSystem> m_contentAbstractionSystem;
    engine::Inject<UI::ItemIconProvider> m_itemIconProvider;
    engine::Inject<EventNotifier> m_eventNotifier;

    std::unique_ptr<Content::CASK> m_CASK;
    std::vector<engine::Ref<ChoiceView>> m_choiceViews;
    engine::Ref<ChoiceView> m_activeChoiceView;
    bool m_allowActionButtonForHighlightedChoice = true;
    bool m_allowActionButtonExternal = true;
    bool m_exceedsScrollThresholdSize = false;
    bool m_isDismissing = false;
    DESCRIBE(HorizontalUIChoiceController, (engine::Component), m_scrollRect, m_choiceRoot, m_optionsAnimator,
             m_actionButtonAnimator, m_cancelButtonAnimator, m_lockedChoiceAdvicePanel, m_choiceTemplate,
             OnAcceptButtonPressed, OnCancelButtonPressed)
};

}  // namespace Velmora
