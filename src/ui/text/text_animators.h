#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/label.h"

namespace Velmora::UI {

// Moves or colours letters that a text marks for it: "I <link=\"Jitter\">told</link> you!"
// Works on the letters as they are set, and begins anew with every text.
class TextAnimator {
public:
    explicit TextAnimator(engine::Label& label) : m_label(&label) {}
    virtual ~TextAnimator() = default;

    virtual std::string_view GetLinkID() const = 0;
    // The characters of a new text, in the order in which they are animated.
    virtual void OnTextChanged(std::vector<int> characters) { m_characters = std::move(characters); }
    // The same text was set anew, in another size perhaps: all letters are back where they belong.
    virtual void OnTextRebuilt() = 0;
    // One frame.
    virtual void Animate() = 0;
    virtual void CompleteAnimation() = 0;
    virtual bool IsCompleted() const = 0;

protected:
    engine::Ref<engine::Label> m_label;
    std::vector<int> m_characters;
};

// Types a text letter by letter.
class TeletypeTextAnimator : public TextAnimator {
public:
    using TextAnimator::TextAnimator;
    bool IsTyping() const { return m_typed > 0 && !IsCompleted(); }
    void HideAllCharacters();

    std::string_view GetLinkID() const override { return "Teletype"; }
    void OnTextChanged(std::vector<int> characters) override;
    void OnTextRebuilt() override { ShowTyped(); }
    void Animate() override;
    void CompleteAnimation() override;
    bool IsCompleted() const override { return m_typed >= static_cast<float>(m_characters.size()); }

private:
    void ShowTyped();

    float m_typed = 0;  // characters so far
};

// Lets letters shiver until it is completed.
class JitterTextAnimator : public TextAnimator {
public:
    using TextAnimator::TextAnimator;
    std::string_view GetLinkID() const override { return "Jitter"; }
    void OnTextChanged(std::vector<int> characters) override;
    void OnTextRebuilt() override;
    void Animate() override;
    void CompleteAnimation() override;
    bool IsCompleted() const override { return m_isCompleted || m_characters.empty(); }

private:
    void Shake(engine::TextLayout& layout);

    std::vector<engine::TextVertex> m_rest;  // where the letters belong
    double m_nextShake = 0;
    bool m_isCompleted = false;
};

}  // namespace Velmora::UI
