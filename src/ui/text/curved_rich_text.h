#pragma once

#include <vector>

#include "engine/ui/label.h"
#include "ui/text/bezier_curve.h"

namespace Velmora::UI {

// Bends the text of a label along a curve, as banners want it: letters rise and turn with it, and may grow towards its
// middle.
class CurvedRichText : public engine::Component {
public:
    // Moves every letter to its place on the curve as it is now.
    void UpdateCharsPositions();
    // For curves that an animation moves.
    void SetAlwaysUpdate(bool updates) { AlwaysUpdate = updates; }

protected:
    void OnCreated() override;
    void LateUpdate() override;

private:
    void OnTextRebuilt(engine::Label& label);
    // Which part of the curve belongs to a place in the text.
    float PartOfCurve(float x, const engine::Rect& textBounds) const;
    float ScaleAt(float part) const;
    float DegreesAt(float part) const;
    void BendQuad(const engine::TextCharacter& character, float part, engine::TextVertex* quad) const;
    void PlaceQuad(const engine::TextCharacter& character, float part, engine::TextVertex* quad) const;

    engine::Ref<engine::Label> Text;  // none: the label on the same object
    engine::Ref<BezierCurve> Curve;
    engine::Ref<BezierCurve> ScaleCurve;  // its height gives the size of the letters
    // Letters keep their places from left to right and follow only the curve's height. Otherwise they sit on the curve
    // itself, wherever it runs.
    bool replaceLegacyCalculation = true;
    bool FitInCurve = false;  // the text fills the curve from end to end, however long it is
    bool RotateChars = true;
    bool UseScaleCurve = false;
    bool AlwaysUpdate = false;
    bool UpdateOnTextChanged = true;
    float MinScaleValue = 0;
    float MaxScaleValue = 1;
    float MaxCurveYPosition = 100;  // the scale curve's height for the largest letters

    std::vector<engine::TextVertex> m_rest;  // the text as it is set, unbent
    DESCRIBE(CurvedRichText, (engine::Component), Text, Curve, ScaleCurve, replaceLegacyCalculation, FitInCurve,
             RotateChars, UseScaleCurve, AlwaysUpdate, UpdateOnTextChanged, MinScaleValue, MaxScaleValue,
             MaxCurveYPosition, UpdateCharsPositions, SetAlwaysUpdate)
};

}  // namespace Velmora::UI
