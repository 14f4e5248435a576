/*
 * Joins a list of segments, each with its own text, key and colour, into one marked-up title. The
 * setters store into segments first and then call Refresh, which builds the whole title anew. A
 * language change looks up the segments that have a key and leaves the others alone.
 */
#include "ui/text/formatted_title_controller.h"

#include "engine/base/log.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(FormattedTitleController);

void FormattedTitleController::OnCreated() {
    if (m_attemptToLocaliseOnAwake) LocaliseAll();
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &FormattedTitleController::LocaliseAll);
}

void FormattedTitleController::SetTitleAndSubtitleKeyAndLocalise(const std::string& titleKey,
                                                                 const std::string& subtitleKey) {
    LocaliseSegment(titleKey, 0);
    LocaliseSegment(subtitleKey, 1);
    Refresh();
}

void FormattedTitleController::SetTitleSegmentKeyAndLocalise(const std::string& key, int segment) {
    LocaliseSegment(key, segment);
    Refresh();
}

void FormattedTitleController::SetTitleAndSubtitleText(const std::string& titleText, const std::string& subtitleText) {
    // The empty key marks the text as ready, so LocaliseAll passes over it.
    UpdateSegment(titleText, {}, 0);
    UpdateSegment(subtitleText, {}, 1);
    Refresh();
}

void FormattedTitleController::SetTitleSegmentText(const std::string& text, int segment) {
    UpdateSegment(text, {}, segment);
    Refresh();
}

void FormattedTitleController::LocaliseAll() {
    for (int i = 0; i < SupportedTextSegments(); ++i) {
        const std::string key = m_titleSegments[i].key;
        if (!key.empty()) LocaliseSegment(key, i);
    }
    Refresh();
}

void FormattedTitleController::LocaliseSegment(const std::string& key, int segment) {
    std::string text;
    // A failed lookup is only logged. The text it left is stored with the key, so the next
    // language change tries again.
    if (!LocalisationUtils::TryGetLocalisedTextFromKey(key, text)) {
        engine::Log::Warning("Unable to localise text {} in formatted title", key);
    }
    UpdateSegment(text, key, segment);
}

void FormattedTitleController::UpdateSegment(const std::string& text, const std::string& key, int segment) {
    // With two segments, 0 and 1 are accepted, while -1 and 2 change nothing. A title with one
    // segment therefore still shows its title when a subtitle is set too.
    if (segment < 0 || segment >= SupportedTextSegments()) {
        engine::Log::Warning("Attempted to set the text of a title segment that hasn't been configured");
        return;
    }
    m_titleSegments[segment].text = text;
    m_titleSegments[segment].key = key;
}

void FormattedTitleController::Refresh() {
    std::string title;
    for (const FormattedSegment& segment : m_titleSegments) {
        // An empty segment is left out together with its line break, so it leaves no blank line.
        if (segment.text.empty()) continue;
        title += LocalisationTextFormattingUtils::GetColourMarkupText(segment.text, segment.textColor);
        if (segment.endWithNewLine) title += '\n';
    }
    if (m_titleText) m_titleText->SetText(title);
}

}  // namespace Velmora::UI
