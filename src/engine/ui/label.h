#pragma once

#include <optional>
#include <string>

#include "engine/graphics/text_layout.h"
#include "engine/scene/drawable.h"
#include "engine/scene/layout.h"
#include "engine/ui/alignment.h"

namespace engine {

// A text in the rectangle of its object. It looks as its named style says (see Look), unless more is given here.
// For the markup in texts see TextLayout.
class Label : public Drawable, public IPreferredSize {
public:
    const std::string& Text() const { return m_text; }
    void SetText(const std::string& text);

    void SetFont(const std::string& font);
    void SetSize(float size);
    void SetColor(const Color& color) { m_color = color; }
    // Four colours, one for each corner of a letter; none for a plain colour.
    void SetGradient(std::optional<TextGradient> gradient) { m_gradient = gradient; }
    void SetOutline(const Color& color) { m_outlineColor = color; }
    void SetAlignment(Alignment alignment) { m_alignment = alignment; }
    // Multiplies all colours of the text; animations and fades change this one.
    void SetTint(const Color& tint) { m_tint = tint; }
    // The style with everything that is given here.
    TextStyle FullStyle() const;

    using IPreferredSize::PreferredSize;
    float PreferredSize(Axis axis) const override;
    // The text as it is set now: its lines, links and letters, whose corners text animators may move and colour.
    TextLayout& GetLayout();

    // Raised whenever the letters of any text were set anew.
    static Event<Label&>& RegeneratedEvent();

    void Draw(Renderer& renderer, const Color& tint) override;

protected:
    void OnCreated() override;

private:
    void Prepare() const;

    std::string m_text;
    std::string m_style = "body";
    std::optional<std::string> m_font;
    std::optional<float> m_size;
    std::optional<float> m_smallestSize;
    std::optional<Color> m_color;
    std::optional<TextGradient> m_gradient;
    std::optional<Color> m_outlineColor;
    std::optional<Alignment> m_alignment;
    std::optional<bool> m_wraps;
    std::optional<bool> m_hasMarkup;
    std::optional<bool> m_hasEllipsis;
    Color m_tint;

    mutable TextLayout m_layout;
    DESCRIBE(Label, (Drawable), m_text, m_style, m_font, m_size, m_smallestSize, m_color, m_gradient, m_outlineColor,
             m_alignment, m_wraps, m_hasMarkup, m_hasEllipsis, m_tint, SetText)
};

}  // namespace engine
