#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "ui/text/localised_text.h"
#include "ui/text/text_formatting.h"

namespace Velmora::UI {

// A title made of coloured pieces, such as title and subtitle, that follows the language.
class FormattedTitleController : public engine::Component {
public:
    int SupportedTextSegments() const { return static_cast<int>(m_titleSegments.size()); }

    void SetTitleAndSubtitleKeyAndLocalise(const std::string& titleKey, const std::string& subtitleKey);
    void SetTitleSegmentKeyAndLocalise(const std::string& key, int segment);
    // Ready texts stay as they are when the language changes.
    void SetTitleAndSubtitleText(const std::string& titleText, const std::string& subtitleText);
    void SetTitleSegmentText(const std::string& text, int segment);

protected:
    void OnCreated() override;

private:
    void LocaliseAll();
    void LocaliseSegment(const std::string& key, int segment);
    void UpdateSegment(const std::string& text, const std::string& key, int segment);
    void Refresh();

    engine::Ref<LocalisedText> m_titleText;
    bool m_attemptToLocaliseOnAwake = false;
    std::vector<FormattedSegment> m_titleSegments;
    DESCRIBE(FormattedTitleController, (engine::Component), m_titleText, m_attemptToLocaliseOnAwake, m_titleSegments)
};

}  // namespace Velmora::UI
