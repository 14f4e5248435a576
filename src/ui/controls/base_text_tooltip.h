#pragma once

#include <string>

#include "engine/animation/animator.h"
#include "ui/text/localised_text.h"

namespace Velmora::UI {

// A hint that pops up, can be read, and goes by itself. Subclasses know what it says at first.
class BaseTextTooltip : public engine::Component {
public:
    void SetLocalistionKey(const std::string& key);
    void ShowTooltip();
    void ShowTooltip(const std::string& key);

protected:
    void OnStart() override;
    virtual std::string DefaultKey() const { return {}; }

private:
    engine::Ref<engine::Animator> m_tooltipAnimator;  // with the trigger "Show"
    engine::Ref<LocalisedText> m_tooltipText;
    bool m_hasText = false;
    DESCRIBE(BaseTextTooltip, (engine::Component), m_tooltipAnimator, m_tooltipText, SetLocalistionKey,
             (void(const std::string&))ShowTooltip)
};

}  // namespace Velmora::UI
