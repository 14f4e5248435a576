#pragma once

#include <string>

#include "core/animation/animated_game_component.h"
#include "ui/layout/tutorial_widgets.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// A short caption that fades in. Other views use it by itself, too.
class TutorialScreenText : public AnimatedGameComponent {
public:
    void SetKey(const std::string& key) { m_textComponent->Populate(key); }
    void SetText(const std::string& text) { m_textComponent->SetText(text); }
    void Present();
    // The callback comes when it is out of sight; never when it wasn't shown.
    void Dismiss(AnimationCallback onComplete = {});
    bool IsShowing() const { return m_isShowing; }

protected:
    void OnStart() override {
        if (m_presentOnStart) Present();
    }

private:
    bool m_presentOnStart = false;
    engine::Ref<UI::LocalisedText> m_textComponent;
    bool m_isShowing = false;
    DESCRIBE(TutorialScreenText, (AnimatedGameComponent), m_presentOnStart, m_textComponent)
};

// Shows a tutorial's caption at one of the nine places of the screen. It ends with its scene.
class TutorialScreenTextService {
public:
    // A caption that is there only changes its words and its place.
    void ShowText(const std::string& key, UI::WidgetPosition position);
    void HideText();

private:
    engine::Ref<engine::Object> m_canvas;
    engine::Ref<TutorialScreenText> m_text;
};

}  // namespace Velmora
