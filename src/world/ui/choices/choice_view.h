#pragma once

#include <functional>

#include "core/finder/object_identifier.h"
#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "ui/text/localised_text.h"
#include "world/choices/choice_set_ui_data.h"

namespace Velmora {

// One choice in the strip over the world: its picture, name and price, and a lock while it can't be taken.
class ChoiceView : public engine::Component {
public:
    using ProgressionRequested = std::function<bool(const PrerequisiteAdviceList&, bool)>;

    struct Look {
        std::string label;  // a text's key
        engine::SpriteRef thumbnail;
        engine::SpriteRef collectionBadge;
    };
    void Initialise(const ChoiceSetUIData& data, const Look& look);
    void AddCostAndCurrency(int cost, const std::string& currencyID);

    engine::Event<ChoiceView&> OnButtonPressedEvent;
    std::function<void()> OnChoiceSelected;
    ProgressionRequested OnPrerequisiteProgressionRequested;

    const std::string& ChoiceID() const { return m_data.Choice.ChoiceID; }
    bool ShowLocked() const { return m_data.Visibility == WorldBuilderChoiceVisibility::VisibleLocked; }
    const PrerequisiteAdviceList& UnlockAdvice() const { return m_data.UnlockAdvice; }
    void SetHighlight() { SetActiveFlag(true); }
    void ClearHighlight() { SetActiveFlag(false); }

    void OnButtonPressed() { OnButtonPressedEvent(*this); }
    // Whether something leads to what unlocks it, and the way there.
    bool TestPrerequisiteActionability() const;
    void InvokePrerequisiteProgression() const;

private:
    void SetActiveFlag(bool isActive);

    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Image> m_thumbnailImage;
    engine::Ref<UI::LocalisedText> m_label;
    engine::Ref<engine::Object> m_itemCostContainer;
    engine::Ref<engine::Object> m_lockIcon;
    engine::Ref<engine::Image> m_collectionIcon;
    engine::Ref<ObjectIdentifier> m_objectIdentifier;  // by which tutorials find it: "WBChoiceButton" and its choice
    ChoiceSetUIData m_data;
    DESCRIBE(ChoiceView, (engine::Component), m_animator, m_thumbnailImage, m_label, m_itemCostContainer, m_lockIcon,
             m_collectionIcon, m_objectIdentifier, OnButtonPressed)
};

}  // namespace Velmora
