/*
 * Bends a label's text by moving the four vertices of each drawn letter. A copy of the unbent
 * vertices is taken at creation and again when the label rebuilds its text; each pass starts from
 * that copy, so passes don't add up. The centre of a letter gives its part of the curve, and the
 * part gives its height or place, its angle and its size.
 */
#include "ui/text/curved_rich_text.h"

#include <cmath>

#include "core/utils/math_utils.h"
#include "engine/base/log.h"

namespace Velmora::UI {

REGISTER_COMPONENT(CurvedRichText);

namespace {

constexpr int k_verticesPerCharacter = 4;  // bottom left, top left, top right, bottom right

// Taking the pivot off before the transform puts it back keeps that point still while the rest
// turns and scales around it.
void Transform(engine::TextVertex* quad, engine::Vec2 pivot, float degrees, float scale) {
    const engine::Affine transform = engine::Affine::From(pivot, degrees, {scale, scale});
    for (int v = 0; v < k_verticesPerCharacter; ++v) quad[v].position = transform.Point(quad[v].position - pivot);
}

}  // namespace

void CurvedRichText::OnCreated() {
    if (!Text) Text = Get<engine::Label>();
    if (!Text || !Curve) return engine::Log::Error("{}: a curved text needs a label and a curve", GetObject().Path());
    // Must come before the first update, which overwrites the layout's vertices and reads the
    // resting places from this copy.
    m_rest = Text->GetLayout().Vertices();
    engine::Label::RegeneratedEvent().Add(this, &CurvedRichText::OnTextRebuilt);
    UpdateCharsPositions();
}

void CurvedRichText::OnTextRebuilt(engine::Label& label) {
    // The event isn't tied to one label, so those of other labels are dropped here.
    if (Text.Get() != &label) return;
    // Copied even when no update follows, because a later pass indexes the copy with the new
    // layout's vertex numbers.
    m_rest = label.GetLayout().Vertices();
    if (UpdateOnTextChanged) UpdateCharsPositions();
}

void CurvedRichText::LateUpdate() {
    if (AlwaysUpdate) UpdateCharsPositions();
}

void CurvedRichText::UpdateCharsPositions() {
    if (!Text || !Curve) return;
    Curve->BakeCurvePoints();
    if (ScaleCurve) ScaleCurve->BakeCurvePoints();
    engine::TextLayout& layout = Text->GetLayout();
    const engine::Rect bounds = layout.Bounds();
    auto& vertices = layout.Vertices();
    for (const engine::TextCharacter& character : layout.Characters()) {
        if (!character.IsDrawn()) continue;
        engine::TextVertex* const quad = &vertices[character.firstVertex];
        for (int v = 0; v < k_verticesPerCharacter; ++v) quad[v].position = m_rest[character.firstVertex + v].position;
        const float part = PartOfCurve((character.bottomLeft.x + character.topRight.x) / 2, bounds);
        if (replaceLegacyCalculation) BendQuad(character, part, quad);
        else PlaceQuad(character, part, quad);
    }
}

float CurvedRichText::PartOfCurve(float x, const engine::Rect& textBounds) const {
    // With bounds that start at -50 and are 200 wide, a letter centred on 0 gets (0 + 50) / 200 =
    // 0.25.
    if (FitInCurve) return (x - textBounds.x) * MathExtensions::Reciprocal(textBounds.width);
    const float width = replaceLegacyCalculation ? (Curve->PointD.x - Curve->PointA.x) * Curve->GetObject().Scale().x
                                                 : Text->GetObject().Size().x;
    // Here x = 0 is the middle of the curve: with a width of 400, x = -100 gives 0.25 and x = 100
    // gives 0.75. Text wider than that runs past 0 and 1.
    return x * MathExtensions::Reciprocal(width) + 0.5f;
}

float CurvedRichText::ScaleAt(float part) const {
    if (!UseScaleCurve || !ScaleCurve) return 1;
    // At a curve height of 50 and a maximum of 100 the letter is halfway between the smallest and
    // largest scale.
    const float height =
        ScaleCurve->GetBakedBalancedApproximateCoordinates(part).y * MathExtensions::Reciprocal(MaxCurveYPosition);
    return engine::Lerp(MinScaleValue, MaxScaleValue, height);
}

float CurvedRichText::DegreesAt(float part) const {
    if (!RotateChars) return 0;
    const engine::Vec2 direction = Curve->GetBakedApproximateLineNormal(part);
    return MathUtils::RadianToDegree(std::atan2(direction.y, direction.x));
}

void CurvedRichText::BendQuad(const engine::TextCharacter&, float part, engine::TextVertex* quad) const {
    const float rise = Curve->GetBakedBalancedApproximateCoordinates(part).y * Curve->GetObject().Scale().y;
    for (int v = 0; v < k_verticesPerCharacter; ++v) quad[v].position.y += rise;
    // The pivot is the middle of the top edge, read after the rise so that it has moved along with
    // the letter.
    Transform(quad, (quad[1].position + quad[2].position) / 2, DegreesAt(part), ScaleAt(part));
}

void CurvedRichText::PlaceQuad(const engine::TextCharacter& character, float part, engine::TextVertex* quad) const {
    const engine::Vec2 middle = (character.bottomLeft + character.topRight) / 2;
    // Half the gap between the letter's top and the ascender: a top at 30 under an ascender at 40
    // gives -5. It is added before the transform, so it turns and scales with the letter.
    const float shift = (character.topRight.y - character.ascender) / 2;
    const engine::Affine place = engine::Affine::From(Curve->GetBakedBalancedApproximateCoordinates(part),
                                                      DegreesAt(part), engine::Vec2{1, 1} * ScaleAt(part));
    for (int v = 0; v < k_verticesPerCharacter; ++v) {
        quad[v].position = place.Point(quad[v].position - middle + engine::Vec2{0, shift});
    }
}

}  // namespace Velmora::UI
