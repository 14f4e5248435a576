/*
 * Turns a text and its style into set letters, which layouts measure and the renderer draws.
 * FullStyle merges the named style with the label's own values, and Prepare hands the result, the
 * text and the box to one cached layout. Measuring, drawing and GetLayout all go through Prepare
 * first, so they work with the current values.
 */
#include "engine/ui/label.h"

#include <cmath>

#include "engine/graphics/renderer.h"
#include "engine/scene/object.h"
#include "engine/ui/look.h"

namespace engine {

REGISTER_COMPONENT(Label);

Event<Label&>& Label::RegeneratedEvent() {
    static Event<Label&> event;
    return event;
}

void Label::OnCreated() {
    // The layout's own event is passed on with the label it belongs to, so one listener can follow
    // all labels.
    m_layout.RebuiltEvent().Add(this, [this] { RegeneratedEvent().Raise(*this); });
}

void Label::SetText(const std::string& text) {
    if (m_text == text) return;
    m_text = text;
    GetObject().MarkLayoutDirty();
}

void Label::SetFont(const std::string& font) {
    m_font = font;
    GetObject().MarkLayoutDirty();
}

void Label::SetSize(float size) {
    m_size = size;
    GetObject().MarkLayoutDirty();
}

TextStyle Label::FullStyle() const {
    // A copy, so the label's own values don't leak into the style that other labels share.
    TextStyle style = Look::FindTextStyle(m_style);
    const auto take = [](auto& value, const auto& own) {
        if (own) value = *own;
    };
    take(style.font, m_font);
    take(style.size, m_size);
    take(style.smallestSize, m_smallestSize);
    take(style.color, m_color);
    take(style.material.outlineColor, m_outlineColor);
    take(style.wraps, m_wraps);
    take(style.hasMarkup, m_hasMarkup);
    take(style.hasEllipsis, m_hasEllipsis);
    if (m_gradient) style.gradient = m_gradient;
    if (m_alignment) {
        // Alignments are counted row by row, three to a row: place 5 gives column 5 % 3 = 2 and
        // row 5 / 3 = 1. The order of all three enums must fit this.
        const int place = static_cast<int>(*m_alignment);
        style.horizontal = static_cast<HorizontalAlign>(place % 3);
        style.vertical = static_cast<VerticalAlign>(place / 3);
    }
    return style;
}

// Told in every frame, since clips and tweaks set fields behind our back; the layout works only when something is new.
void Label::Prepare() const {
    m_layout.SetStyle(FullStyle());
    m_layout.SetText(m_text);
    m_layout.SetBox(GetObject().LocalRect());
}

float Label::PreferredSize(Axis axis) const {
    Prepare();
    // Rounded up, so that the last word is not pushed into a new line by a hair's breadth.
    if (axis == Axis::X) return std::ceil(m_layout.PreferredSize().x);
    // A wrapped height depends on the width the object has now, so widths must be settled before
    // heights are asked for. Without a width the text is measured unwrapped.
    const float width = GetObject().Size().x;
    const bool isWrapped = m_layout.Style().wraps && width > 0;
    return std::ceil(isWrapped ? m_layout.PreferredSize(width).y : m_layout.PreferredSize().y);
}

TextLayout& Label::GetLayout() {
    Prepare();
    return m_layout;
}

void Label::Draw(Renderer& renderer, const Color& tint) {
    constexpr float k_dimmedAlpha = 0.6f;
    const Color color = m_tint * tint * Color{1, 1, 1, IsDimmed() ? k_dimmedAlpha : 1};
    if (m_text.empty() || color.a <= 0) return;
    Prepare();
    renderer.DrawText(m_layout, GetObject().ToWorld(), color);
}

}  // namespace engine
