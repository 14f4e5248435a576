#pragma once

#include <string>
#include <vector>

#include "ui/text/localised_text.h"

namespace Velmora::UI {

// Changes between several texts: "Loading", "Loading.", "Loading..". The last one should be the longest, since the
// label takes its width and keeps it.
class RichTextAnimator : public engine::Component {
protected:
    void OnCreated() override;
    void Update() override;

private:
    void FitWidth();

    engine::Ref<LocalisedText> m_text;  // none: the one on the same object
    std::vector<std::string> Keys;
    float UpdateRate = 0.5f;  // seconds for each
    std::size_t m_index = 0;
    float m_timer = 0;
    DESCRIBE(RichTextAnimator, (engine::Component), m_text, Keys, UpdateRate)
};

}  // namespace Velmora::UI
