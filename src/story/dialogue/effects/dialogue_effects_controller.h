#pragma once

#include <memory>
#include <set>

#include "engine/scene/component.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "story/dialogue/effects/dialogue_effects.h"
#include "ui/effects/sprite_effects.h"

namespace Velmora::DialogueSystem {

// Has the effects of a set, and switches the canvas they lie on off while none of them is seen.
class DialogueEffectsController : public engine::Component {
public:
    ITintEffect& TintEffect() { return *m_tintEffect; }
    IFadeEffect& FadeEffect() { return *m_fadeEffect; }
    ITextEffect& TextEffect() { return *m_textEffect; }

protected:
    void OnCreated() override;

private:
    void Follow(IDialogueEffect& effect);
    void EnableEffect(IDialogueEffect& effect, bool value);
    void CheckCanvasActivenessNeeded();

    engine::Ref<engine::Object> m_canvas;
    engine::Ref<engine::Image> m_tintImage;  // lies over the picture while there is a tint
    engine::Ref<UI::TintEffectComponent> m_tinted;
    engine::Ref<engine::Image> m_fadeImage;
    engine::Ref<engine::Label> m_text;

    std::unique_ptr<ITintEffect> m_tintEffect;
    std::unique_ptr<IFadeEffect> m_fadeEffect;
    std::unique_ptr<ITextEffect> m_textEffect;
    std::set<const IDialogueEffect*> m_activeEffects;
    DESCRIBE(DialogueEffectsController, (engine::Component), m_canvas, m_tintImage, m_tinted, m_fadeImage, m_text)
};

}  // namespace Velmora::DialogueSystem
