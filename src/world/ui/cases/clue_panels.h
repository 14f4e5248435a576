/*
 * Lets the player go through the clues of a case and read what is known of one. A press on a clue
 * button raises Pressed with the button itself, which hands out the clue and content that the
 * content panel's SetContent takes. The notes are made of widgets that share one Initialize call,
 * with a template for each widget type. Case data is held here by plain pointers, so it has to
 * outlive the panels. The notification card at the end stands apart from the panels and is made
 * during a dialogue.
 */
#pragma once

#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "story/dialogue/story_text.h"
#include "ui/controls/slider_controller.h"
#include "ui/notifications/notifications_view_controller.h"
#include "ui/text/localised_text.h"
#include "world/ui/cases/case_overview_popup.h"

namespace Velmora {

// Named ahead because the panel with the buttons is declared first and keeps a Ref to it.
class CaseOverviewClueContentSubPanelController;

// A clue as a button: its picture when the player has found it, else a question mark.
class CaseOverviewClueButton : public engine::Component {
public:
    engine::Event<CaseOverviewClueButton&> Pressed;
    // The content may be null, unlike the clue, which comes as a reference. A button with null
    // content doesn't answer to presses.
    void Initialize(const CaseClueDataModel& clue, const ClueContent* content);
    void SetSelected(bool isSelected);
    // Without content the press goes nowhere, so whoever listens to Pressed can rely on Content()
    // not being null.
    void OnButtonPressed() {
        if (m_content) Pressed.Raise(*this);
    }
    // Needs m_clue to be set: it starts as null and is dereferenced without a test. Content()
    // hands out a pointer instead, because none is a normal answer there.
    const CaseClueDataModel& Clue() const { return *m_clue; }
    const ClueContent* Content() const { return m_content; }

private:
    engine::Ref<engine::Image> m_thumbnail;
    engine::Ref<engine::Object> m_questionMark;
    engine::Ref<engine::Animator> m_animator;
    const CaseClueDataModel* m_clue = nullptr;  // both belong to the case
    const ClueContent* m_content = nullptr;
    DESCRIBE(CaseOverviewClueButton, (engine::Component), m_thumbnail, m_questionMark, m_animator, OnButtonPressed)
};

// The clues of a case in two rows. The last one that was found is open at first.
class CaseOverviewClueButtonsSubPanelController : public CaseOverviewSubPanelController {
public:
    void Initialize(CaseOverviewPopup& overview) override;

private:
    void OnButtonPressed(CaseOverviewClueButton& button);
    const ClueContent* FindShownContent(const CaseClueDataModel& clue) const;

    std::vector<engine::Ref<engine::Object>> m_buttonRows;
    engine::TemplateLink m_button;
    engine::Ref<CaseOverviewClueContentSubPanelController> m_contentPanel;
    // State of the running panel, so it is left out of DESCRIBE, unlike the three fields before
    // it.
    engine::Ref<CaseOverviewClueButton> m_currentSelectedButton;
    DESCRIBE(CaseOverviewClueButtonsSubPanelController, (CaseOverviewSubPanelController), m_buttonRows, m_button,
             m_contentPanel)
};

// One piece of a clue's notes.
class CaseOverviewClueContentWidgetController : public engine::Component {
public:
    // The data comes as the common type, while the image and audio widgets keep a pointer to a
    // type of their own. The template picked for a widget therefore has to match the kind of data
    // passed in.
    virtual void Initialize(CaseOverviewPopup& overview, const ClueContentWidgetDataModel& data) = 0;
    DESCRIBE(CaseOverviewClueContentWidgetController, (engine::Component))
};

// What is known of the chosen clue, as a column that can be scrolled.
class CaseOverviewClueContentSubPanelController : public CaseOverviewSubPanelController {
public:
    void Initialize(CaseOverviewPopup& overview) override;
    // Takes the content by reference, so a clue whose content is null can't be passed in.
    void SetContent(const CaseClueDataModel& clue, const ClueContent& content);

private:
    void AddWidget(const ClueContentWidgetDataModel& data);
    void ClearContent();

    engine::Ref<UI::LocalisedText> m_clueName;
    engine::Ref<engine::ScrollView> m_scroll;
    engine::Ref<engine::Object> m_widgetContainer;
    // A new widget type needs an entry here besides its class, else there is no template to make
    // it from.
    engine::OrderedMap<ClueContentWidgetType, engine::TemplateLink> m_widgetTemplates;
    std::vector<engine::Ref<engine::Object>> m_widgets;
    DESCRIBE(CaseOverviewClueContentSubPanelController, (CaseOverviewSubPanelController), m_clueName, m_scroll,
             m_widgetContainer, m_widgetTemplates)
};

// Has no fields of its own, so whatever it needs from the data has to be used within Initialize.
class CaseOverviewClueContentTextWidgetController : public CaseOverviewClueContentWidgetController {
public:
    void Initialize(CaseOverviewPopup& overview, const ClueContentWidgetDataModel& data) override;
    DESCRIBE(CaseOverviewClueContentTextWidgetController, (CaseOverviewClueContentWidgetController))
};

class CaseOverviewClueContentSpacerWidgetController : public CaseOverviewClueContentWidgetController {
public:
    void Initialize(CaseOverviewPopup& overview, const ClueContentWidgetDataModel& data) override;
    DESCRIBE(CaseOverviewClueContentSpacerWidgetController, (CaseOverviewClueContentWidgetController))
};

// A small picture; a tap shows it large.
class CaseOverviewClueContentImageWidgetController : public CaseOverviewClueContentWidgetController {
public:
    void Initialize(CaseOverviewPopup& overview, const ClueContentWidgetDataModel& data) override;
    void OnThumbnailButtonPressed();

private:
    engine::Ref<engine::Image> m_thumbnail;
    // Kept after Initialize because the tap comes later and brings no overview with it.
    engine::Ref<CaseOverviewPopup> m_overview;
    const ClueContentImageWidgetDataModel* m_data = nullptr;
    DESCRIBE(CaseOverviewClueContentImageWidgetController, (CaseOverviewClueContentWidgetController), m_thumbnail,
             OnThumbnailButtonPressed)
};

// A recording with its button and a bar that runs along.
class CaseOverviewClueContentAudioWidgetController : public CaseOverviewClueContentWidgetController {
public:
    void Initialize(CaseOverviewPopup& overview, const ClueContentWidgetDataModel& data) override;
    // One handler for both directions: it gets no argument, so m_playing has to tell a start from
    // a stop.
    void OnPlayStopButtonPressed();

protected:
    void Update() override;
    void OnDisabled() override;

private:
    void SetPlaying(bool isPlaying);

    engine::Ref<UI::LocalisedText> m_audioTitle;
    engine::Ref<engine::Image> m_playStopIcon;
    engine::SpriteRef m_playButtonSprite, m_stopButtonSprite;
    engine::Ref<UI::SliderController> m_progressBar;
    engine::Ref<CaseOverviewPopup> m_overview;
    const ClueContentAudioWidgetDataModel* m_data = nullptr;
    bool m_playing = false;
    float m_secondsElapsed = 0;
    DESCRIBE(CaseOverviewClueContentAudioWidgetController, (CaseOverviewClueContentWidgetController), m_audioTitle,
             m_playStopIcon, m_playButtonSprite, m_stopButtonSprite, m_progressBar, OnPlayStopButtonPressed)
};

// The card that tells of a clue during a dialogue.
class ClueUpdatedViewController : public UI::NotificationViewController {
public:
    // Public because ConversationNews instantiates the card by this path.
    static constexpr const char* k_assetPath = "Prefabs/UI/Notifications/ClueUpdatedView";
    void Initialise(const std::string& picture);

private:
    engine::Ref<engine::Image> m_image;
    DESCRIBE(ClueUpdatedViewController, (UI::NotificationViewController), m_image)
};

}  // namespace Velmora
