/*
 * Shows the clues of an opened case as buttons and the selected clue's notes as a column of
 * widgets. The button panel finds which version of each clue the player has reached and passes it
 * to the notes panel, which builds one widget per entry from a template chosen by type. Image and
 * audio widgets send their requests to the popup, which owns the large view and the playback.
 * Widgets keep pointers into the case's data, so that data has to outlive them.
 */
#include "world/ui/cases/clue_panels.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"
#include "engine/graphics/picture_library.h"
#include "engine/ui/layout_element.h"

namespace Velmora {

REGISTER_COMPONENT(CaseOverviewClueButton);
REGISTER_COMPONENT(CaseOverviewClueButtonsSubPanelController);
REGISTER_COMPONENT(CaseOverviewClueContentSubPanelController);
REGISTER_COMPONENT(CaseOverviewClueContentTextWidgetController);
REGISTER_COMPONENT(CaseOverviewClueContentSpacerWidgetController);
REGISTER_COMPONENT(CaseOverviewClueContentImageWidgetController);
REGISTER_COMPONENT(CaseOverviewClueContentAudioWidgetController);
REGISTER_COMPONENT(ClueUpdatedViewController);

// --- the buttons

void CaseOverviewClueButton::Initialize(const CaseClueDataModel& clue, const ClueContent* content) {
    // Both pointers refer to data held elsewhere. Null content means that the clue is not found
    // yet, and the question mark then takes the thumbnail's place.
    m_clue = &clue;
    m_content = content;
    if (m_thumbnail) {
        m_thumbnail->GetObject().SetActive(content != nullptr);
        if (content) m_thumbnail->SetSprite(engine::PictureLibrary::Find(clue.ButtonImageID));
    }
    if (m_questionMark) m_questionMark->SetActive(content == nullptr);
}

void CaseOverviewClueButton::SetSelected(bool isSelected) {
    if (m_animator) m_animator->SetBool("Selected", isSelected);
}

void CaseOverviewClueButtonsSubPanelController::Initialize(CaseOverviewPopup& overview) {
    CaseOverviewSubPanelController::Initialize(overview);
    const std::vector<CaseClueDataModel>& clues = Case().Data.Clues;
    engine::Ref<CaseOverviewClueButton> lastFound;
    for (std::size_t i = 0; i < clues.size(); ++i) {
        // The first row takes the larger half.
        const std::size_t row = i < (clues.size() + 1) / 2 ? 0 : m_buttonRows.size() - 1;
        const engine::Ref<CaseOverviewClueButton> button =
            m_button.Instantiate(m_buttonRows.at(row)).Get<CaseOverviewClueButton>();
        // A template without the button component ends the whole setup, including the selection
        // below.
        if (!button) return;
        button->Initialize(clues[i], FindShownContent(clues[i]));
        button->Pressed.Add(this, &CaseOverviewClueButtonsSubPanelController::OnButtonPressed);
        if (button->Content()) lastFound = button;
    }
    // Selecting after the loop builds the notes just once, for the last found clue in list order.
    // If none is found, the notes panel keeps its placeholder.
    if (lastFound) OnButtonPressed(*lastFound);
}

const ClueContent* CaseOverviewClueButtonsSubPanelController::FindShownContent(const CaseClueDataModel& clue) const {
    // Two lookups: the shown frame names the task that last changed this clue, and that task's ID
    // picks the version of the content. If either fails the clue counts as not found. The result
    // points into the clue itself.
    const std::string* task = Case().Shown().ClueTask.Find(clue.ID);
    if (!task) return nullptr;
    const auto version = std::ranges::find(clue.ContentForTaskID, *task, &ClueContentForTask::TaskID);
    return version == clue.ContentForTaskID.end() ? nullptr : &version->Content;
}

void CaseOverviewClueButtonsSubPanelController::OnButtonPressed(CaseOverviewClueButton& button) {
    // The old button is released before the new one is marked, so pressing the selected button
    // again leaves it selected and rebuilds its notes.
    if (m_currentSelectedButton) m_currentSelectedButton->SetSelected(false);
    m_currentSelectedButton = &button;
    button.SetSelected(true);
    // Needs a button with content, which holds for the one that Initialize selects.
    if (m_contentPanel) m_contentPanel->SetContent(button.Clue(), *button.Content());
}

// --- the notes

void CaseOverviewClueContentSubPanelController::Initialize(CaseOverviewPopup& overview) {
    CaseOverviewSubPanelController::Initialize(overview);
    ClearContent();
    if (m_clueName) m_clueName->SetText("");
    // This data lives only until the end of the method. That works because the text widget reads
    // its key at once; a widget that keeps a pointer to its data could not be used here.
    ClueContentTextWidgetDataModel nothingYet;
    nothingYet.TextID = "I[NO_CASE_NOTES]";
    AddWidget(nothingYet);
}

void CaseOverviewClueContentSubPanelController::SetContent(const CaseClueDataModel& clue, const ClueContent& content) {
    ClearContent();
    if (m_clueName) m_clueName->SetKey(clue.Name);
    for (const auto& widget : content.Widgets) AddWidget(*widget);
    if (!m_scroll) return;
    // Remaining scroll movement is stopped first, or it could carry the new notes away from the
    // position set next.
    m_scroll->StopMovement();
    m_scroll->SetNormalizedPosition({0, 1});
}

void CaseOverviewClueContentSubPanelController::AddWidget(const ClueContentWidgetDataModel& data) {
    const engine::TemplateLink* kind = m_widgetTemplates.Find(data.WidgetType());
    // An entry with no template is logged and left out, while the rest of the notes still appear.
    if (!kind)
        return LogUtils::ErrorLog(
            fmt::format("No widget prefab path found for type {}", engine::EnumName(data.WidgetType())));
    engine::Object& widget = kind->Instantiate(m_widgetContainer);
    // Remembered before the controller is looked up, so that ClearContent also removes a widget
    // that has none.
    m_widgets.emplace_back(&widget);
    if (auto* controller = widget.Get<CaseOverviewClueContentWidgetController>())
        controller->Initialize(*m_overview, data);
}

void CaseOverviewClueContentSubPanelController::ClearContent() {
    // The list is emptied before anything is destroyed, and references to widgets that are already
    // gone are skipped.
    for (const auto& widget : std::exchange(m_widgets, {})) {
        if (widget) widget->Destroy();
    }
}

void CaseOverviewClueContentTextWidgetController::Initialize(CaseOverviewPopup&,
                                                             const ClueContentWidgetDataModel& data) {
    // The cast is unchecked, here and in the widgets below: the template map has to pair each
    // widget type with a prefab whose controller expects that type's data.
    if (auto* text = Get<StoryText>()) text->SetKey(static_cast<const ClueContentTextWidgetDataModel&>(data).TextID);
}

void CaseOverviewClueContentSpacerWidgetController::Initialize(CaseOverviewPopup&,
                                                               const ClueContentWidgetDataModel& data) {
    const float size = static_cast<const ClueContentSpacerWidgetDataModel&>(data).Size;
    if (auto* element = Get<engine::LayoutElement>()) element->SetPreferred({-1, size});
}

void CaseOverviewClueContentImageWidgetController::Initialize(CaseOverviewPopup& overview,
                                                              const ClueContentWidgetDataModel& data) {
    m_overview = &overview;
    // Set before the check for a thumbnail, because the tap handler uses both pointers unchecked.
    m_data = &static_cast<const ClueContentImageWidgetDataModel&>(data);
    if (!m_thumbnail) return;
    m_thumbnail->SetSprite(engine::PictureLibrary::Find(m_data->ThumbnailImageID));
    m_thumbnail->GetObject().SetRotation(m_data->ThumbnailRotation);
    if (auto* element = Get<engine::LayoutElement>())
        element->SetPreferred({-1, GetObject().Size().y * m_data->ThumbnailScale});
}

void CaseOverviewClueContentImageWidgetController::OnThumbnailButtonPressed() {
    m_overview->ViewImage(m_data->LargeImageID, m_data->LargeImageScale, m_data->LargeImageRotation);
}

// --- a recording

void CaseOverviewClueContentAudioWidgetController::Initialize(CaseOverviewPopup& overview,
                                                              const ClueContentWidgetDataModel& data) {
    m_overview = &overview;
    m_data = &static_cast<const ClueContentAudioWidgetDataModel&>(data);
    if (m_audioTitle) m_audioTitle->SetKey(m_data->AudioName);
    SetPlaying(false);
}

void CaseOverviewClueContentAudioWidgetController::OnPlayStopButtonPressed() {
    if (m_playing) {
        if (m_overview->RequestStopAudio(m_data->AudioID)) SetPlaying(false);
        return;
    }
    // The popup keeps the callback while the recording plays, so it holds a checked reference in
    // case this widget is destroyed first.
    const engine::Ref<CaseOverviewClueContentAudioWidgetController> self = this;
    const auto onFinished = [self] {
        if (self) self->SetPlaying(false);
    };
    // The icon changes only if the popup accepts the request; it refuses an empty ID.
    if (m_overview->RequestStartAudio(m_data->AudioID, onFinished)) SetPlaying(true);
}

void CaseOverviewClueContentAudioWidgetController::SetPlaying(bool isPlaying) {
    m_playing = isPlaying;
    // Time and bar go back to zero on starting as well as on stopping, so a replay never continues
    // from an old position.
    m_secondsElapsed = 0;
    if (m_progressBar) m_progressBar->SetValue(0);
    const engine::SpriteRef& icon = isPlaying ? m_stopButtonSprite : m_playButtonSprite;
    if (m_playStopIcon && icon) m_playStopIcon->SetSprite(icon);
}

void CaseOverviewClueContentAudioWidgetController::Update() {
    // A clip without a positive length leaves the bar at zero, which also avoids dividing by zero
    // below.
    if (!m_playing || m_data->ClipLengthSeconds <= 0) return;
    m_secondsElapsed += engine::Time::Delta();
    // The bar is estimated from frame time, not read from the sound: 3 seconds of a 12-second clip
    // give 0.25. It is capped at 1 and waits there, since the end itself is reported by the
    // popup's callback.
    if (m_progressBar) m_progressBar->SetValue(std::min(m_secondsElapsed / m_data->ClipLengthSeconds, 1.0f));
}

void CaseOverviewClueContentAudioWidgetController::OnDisabled() {
    // Keeps a recording from playing on once its widget is off screen. The popup ignores the
    // request if a different recording is playing, and the check covers a widget that was never
    // initialized or whose popup is gone.
    if (m_overview && m_data) m_overview->RequestStopAudio(m_data->AudioID);
}

// --- news of a clue

void ClueUpdatedViewController::Initialise(const std::string& picture) {
    // Without a valid picture a warning is logged and the image stays as it was.
    if (!engine::PictureLibrary::Exists(picture))
        return LogUtils::WarningLog("Clue had no icon or icon could not be found at path:\r\n\t" + picture);
    if (m_image) m_image->SetSprite(engine::PictureLibrary::Find(picture));
}

}  // namespace Velmora
