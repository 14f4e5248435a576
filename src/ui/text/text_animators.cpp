/*
 * Works directly on the label's vertices: the teletype writes only their opacity and the jitter
 * only their positions, so both can act on the same letter. New characters come in through
 * OnTextChanged, and Animate then runs once a frame. A fresh layout of the same text needs
 * OnTextRebuilt, which hides the untyped letters again and renews the jitter's copy of the
 * vertices.
 */
#include "ui/text/text_animators.h"

#include <cmath>

#include "engine/base/frame_time.h"
#include "engine/base/random.h"

namespace Velmora::UI {

namespace {

constexpr int k_verticesPerCharacter = 4;
constexpr float k_charactersPerSecond = 60;
constexpr double k_jitterDelay = 0.1;         // seconds
constexpr float k_jitterTranslation = 0.02f;  // of the letter's size
constexpr float k_jitterDegrees = 5;

}  // namespace

void TeletypeTextAnimator::OnTextChanged(std::vector<int> characters) {
    TextAnimator::OnTextChanged(std::move(characters));
    m_typed = 0;
    // Hides the new letters at once, so that they don't show before the first Animate.
    ShowTyped();
}

void TeletypeTextAnimator::HideAllCharacters() {
    m_typed = 0;
    ShowTyped();
}

void TeletypeTextAnimator::Animate() {
    if (IsCompleted()) return;
    m_typed += engine::Time::Delta() * k_charactersPerSecond;
    ShowTyped();
}

void TeletypeTextAnimator::CompleteAnimation() {
    m_typed = static_cast<float>(m_characters.size());
    ShowTyped();
}

void TeletypeTextAnimator::ShowTyped() {
    if (!m_label) return;
    engine::TextLayout& layout = m_label->GetLayout();
    const auto& table = layout.Characters();
    auto& vertices = layout.Vertices();
    // Rounded, so at 2.5 typed characters the first three are visible. Characters that aren't
    // drawn are skipped below, but still take their turn in the count.
    const auto shown = static_cast<std::size_t>(std::lround(m_typed));
    for (std::size_t i = 0; i < m_characters.size(); ++i) {
        const engine::TextCharacter& character = table[m_characters[i]];
        if (!character.IsDrawn()) continue;
        for (int v = 0; v < k_verticesPerCharacter; ++v)
            vertices[character.firstVertex + v].color.a = i < shown ? 1 : 0;
    }
}

void JitterTextAnimator::OnTextChanged(std::vector<int> characters) {
    TextAnimator::OnTextChanged(std::move(characters));
    m_isCompleted = false;
    OnTextRebuilt();
}

void JitterTextAnimator::OnTextRebuilt() {
    // Shake and CompleteAnimation work from this copy, so it has to be renewed with each layout.
    // The time of 0 lets the next Animate shake without waiting.
    if (m_label) m_rest = m_label->GetLayout().Vertices();
    m_nextShake = 0;
}

void JitterTextAnimator::Animate() {
    if (IsCompleted() || !m_label || engine::Time::Now() < m_nextShake) return;
    m_nextShake = engine::Time::Now() + k_jitterDelay;
    Shake(m_label->GetLayout());
}

// Always away from where the letters belong, so that they never wander off.
void JitterTextAnimator::Shake(engine::TextLayout& layout) {
    const auto& table = layout.Characters();
    auto& vertices = layout.Vertices();
    for (const int index : m_characters) {
        const engine::TextCharacter& character = table[index];
        if (!character.IsDrawn()) continue;
        const int first = character.firstVertex;
        // Vertices 0 and 2 are taken as opposite corners, so their mean is the middle about which
        // the letter turns. A size of 50 gives a reach of 1 along each axis.
        const engine::Vec2 middle = (m_rest[first].position + m_rest[first + 2].position) / 2;
        const float reach = character.size * k_jitterTranslation;
        const engine::Vec2 offset{engine::Random::Range(-reach, reach), engine::Random::Range(-reach, reach)};
        const float degrees = engine::Random::Range(-k_jitterDegrees, k_jitterDegrees);
        const engine::Affine shaken = engine::Affine::From(middle + offset, degrees, {1, 1});
        for (int v = first; v < first + k_verticesPerCharacter; ++v) {
            vertices[v].position = shaken.Point(m_rest[v].position - middle);
        }
    }
}

void JitterTextAnimator::CompleteAnimation() {
    m_isCompleted = true;
    if (!m_label) return;
    auto& vertices = m_label->GetLayout().Vertices();
    // The copy and the present vertices may differ in number, so the shorter one sets the end.
    for (std::size_t v = 0; v < std::min(vertices.size(), m_rest.size()); ++v)
        vertices[v].position = m_rest[v].position;
}

}  // namespace Velmora::UI
