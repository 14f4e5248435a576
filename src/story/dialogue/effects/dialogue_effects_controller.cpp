/*
 * Makes the tint, fade and text effects of a set and keeps their canvas on while one of them is
 * active. Each effect reports through ActivenessChanged to EnableEffect, which updates the set of
 * active ones and then switches the canvas. The effects belong to the controller and work on the
 * graphics it was given.
 */
#include "story/dialogue/effects/dialogue_effects_controller.h"

#include "engine/base/resources.h"
#include "story/dialogue/effects/base_fader_effect.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(DialogueEffectsController);

namespace {

class TextEffectStrategy : public BaseFaderEffect<engine::Label, ITextEffect> {
public:
    using BaseFaderEffect::BaseFaderEffect;
    void SetText(const std::string& text, const TextFormattingOptions& options) override {
        if (!m_fadeImage) return;
        // The text is a key and is looked up before it is shown.
        m_fadeImage->SetText(LocalisationUtils::GetLocalisedTextFromKey(text));
        if (options.TextSize != 0) m_fadeImage->SetSize(options.TextSize);
        m_fadeImage->SetAlignment(options.Alignment);
    }
};

class TintEffectStrategy : public ITintEffect {
public:
    TintEffectStrategy(engine::Image* image, UI::TintEffectComponent* tinted)
        : m_effectImage(image), m_tintEffectComponent(tinted) {}

    bool IsEnabled() const override { return m_enabled; }
    void SetEnabled(bool isEnabled) override {
        m_enabled = isEnabled;
        if (m_effectImage) m_effectImage->GetObject().SetActive(isEnabled);
        if (m_tintEffectComponent) {
            // A default preset takes the old tint back before the component is switched off.
            if (!isEnabled) m_tintEffectComponent->LoadFromPreset({});
            m_tintEffectComponent->SetEnabled(isEnabled);
        }
        if (ActivenessChanged) ActivenessChanged(isEnabled);
    }
    void SetTintPreset(const std::string& presetPath) override {
        const auto preset = engine::Resources::Record<UI::TintEffectPreset>(presetPath);
        if (m_tintEffectComponent) m_tintEffectComponent->LoadFromPreset(*preset);
    }

private:
    bool m_enabled = false;
    engine::Ref<engine::Image> m_effectImage;
    engine::Ref<UI::TintEffectComponent> m_tintEffectComponent;
};

}  // namespace

void DialogueEffectsController::OnCreated() {
    m_tintEffect = std::make_unique<TintEffectStrategy>(m_tintImage.Get(), m_tinted.Get());
    m_fadeEffect = std::make_unique<FadeEffectStrategy>(m_fadeImage.Get());
    m_textEffect = std::make_unique<TextEffectStrategy>(m_text.Get());
    Follow(*m_tintEffect);
    Follow(*m_fadeEffect);
    Follow(*m_textEffect);
    // No effect has reported yet, so this switches the canvas off at the start.
    CheckCanvasActivenessNeeded();
}

void DialogueEffectsController::Follow(IDialogueEffect& effect) {
    // The handler is stored in the very effect that it refers to, so the reference can't outlive
    // its target.
    effect.ActivenessChanged = [this, &effect](bool isActive) { EnableEffect(effect, isActive); };
}

void DialogueEffectsController::EnableEffect(IDialogueEffect& effect, bool value) {
    // Kept by address in a set, so an effect that reports true twice counts once, and a single
    // false removes it.
    if (value) m_activeEffects.insert(&effect);
    else m_activeEffects.erase(&effect);
    CheckCanvasActivenessNeeded();
}

void DialogueEffectsController::CheckCanvasActivenessNeeded() {
    if (m_canvas) m_canvas->SetActive(!m_activeEffects.empty());
}

}  // namespace Velmora::DialogueSystem
