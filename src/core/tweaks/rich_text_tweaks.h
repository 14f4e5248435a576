#pragma once

#include <optional>
#include <string>

#include "core/tweaks/property_tweak.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/label.h"

namespace Velmora {

struct TweakColour {
    float R = 0, G = 0, B = 0, A = 0;
    engine::Color Colour() const { return {R, G, B, A}; }
    DESCRIBE(TweakColour, (), R, G, B, A)
};

using RichTextComponentPropertyTweak = TypedComponentPropertyTweak<engine::Label>;

// Colours a text; relative ones multiply the colour it has.
class RichTextColourTweak : public RichTextComponentPropertyTweak {
public:
    float R = 0, G = 0, B = 0, A = 0;
    bool Relative = false;
    using RichTextComponentPropertyTweak::Apply;
    void Apply(engine::Label& label) const override;
    DESCRIBE(RichTextColourTweak, (), R, G, B, A, Relative)
};

// Colours the four corners of every letter. For a corner the first that is given counts: its upper or lower edge, its
// left or right edge, the corner itself; one for which nothing is given stays.
class RichTextColourGradientTweak : public RichTextComponentPropertyTweak {
public:
    bool Enabled = false;
    std::optional<TweakColour> TopLeft, TopRight, BottomLeft, BottomRight, Top, Bottom, Left, Right;
    bool Relative = false;
    using RichTextComponentPropertyTweak::Apply;
    void Apply(engine::Label& label) const override;
    DESCRIBE(RichTextColourGradientTweak, (), Enabled, TopLeft, TopRight, BottomLeft, BottomRight, Top, Bottom, Left,
             Right, Relative)
};

// Colours what else a text is drawn with: "color", which multiplies the letters' own, and "outlineColor".
class RichTextMaterialTweak : public RichTextComponentPropertyTweak {
public:
    engine::OrderedMap<std::string, TweakColour> Colours;
    using RichTextComponentPropertyTweak::Apply;
    void Apply(engine::Label& label) const override;
    DESCRIBE(RichTextMaterialTweak, (), Colours)
};

}  // namespace Velmora
