#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "core/audio/audio_dispatcher.h"
#include "engine/scene/component.h"
#include "ui/text/text_animators.h"

namespace Velmora::UI {

// Animates the text of the label beside it, as the text's own links ask: <link="Teletype"> types a part of it letter by
// letter with a sound, <link="Jitter"> lets a part shiver.
class TextAnimatorController : public engine::Component {
public:
    // Once for every text: all of it is typed, and nothing shivers any more.
    engine::Event<> OnAnimationsCompletedEvent;

    // Begins with the first letter again. Whoever fills in a line calls this too, since it may be the same as the last.
    void StartAnimating() { m_cachedText.reset(); }
    // What the player does who can't wait.
    void CompleteAnimations();
    void HideAllCharacters();

protected:
    void OnCreated() override;
    void OnDisabled() override { SetTypingSound(false); }
    void Update() override;

private:
    void OnTextRebuilt(engine::Label& label);
    void ReadText();
    void SetTypingSound(bool isTyping);

    engine::Ref<engine::Label> m_label;
    std::unique_ptr<TeletypeTextAnimator> m_teletype;
    std::unique_ptr<JitterTextAnimator> m_jitter;
    std::array<TextAnimator*, 2> m_animators{};
    std::optional<std::string> m_cachedText;  // none: whatever the label shows is new
    bool m_isCompleted = false;
    bool m_isSounding = false;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(TextAnimatorController, (engine::Component), StartAnimating, CompleteAnimations, HideAllCharacters)
};

}  // namespace Velmora::UI
