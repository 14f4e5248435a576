/*
 * Draws a dark screen with lit rectangles out of objects that are used again. Rebuild has the
 * screen cut into pieces and hands them to mask objects, which switch their images and place them
 * by anchors. A dark piece uses strips and inner corners, a cut-out one just outer corners.
 * Enabling and disabling the mask registers it with the masking system and takes it off again, if
 * there is one.
 */
#include "ui/masks/ui_screen_mask.h"

namespace Velmora::UI {

REGISTER_COMPONENT(UIScreenMaskObject);
REGISTER_COMPONENT(UIScreenMask);

namespace {

void Place(const engine::Ref<engine::Image>& part, bool isShown, engine::Vec2 min = {}, engine::Vec2 max = {}) {
    if (!part) return;
    part->GetObject().SetActive(isShown);
    if (isShown) part->GetObject().SetAnchors(min, max);
}

}  // namespace

void UIScreenMaskObject::Arrange(const LinkedRect& piece) {
    GetObject().SetAnchors(piece.Rect.Min(), piece.Rect.Max());
    GetObject().SetActive(true);
    // Anchors of the images count within the piece: a corner 0.05 wide in a piece 0.2 wide takes
    // 0.25 of it.
    const engine::Vec2 corner = piece.CornerSize / piece.Rect.Size();
    ArrangeStrips(piece, corner);
    const auto placeCorner = [&](const Part& inner, const Part& outer, bool isShown, engine::Vec2 min) {
        // Both images are set, since the object may have stood for a piece of the other kind
        // before.
        Place(inner, isShown && piece.Mask, min, min + corner);
        Place(outer, isShown && !piece.Mask, min, min + corner);
    };
    placeCorner(NWInner, NWOuter, piece.ShowNWCorner, {0, 1 - corner.y});
    placeCorner(NEInner, NEOuter, piece.ShowNECorner, {1 - corner.x, 1 - corner.y});
    placeCorner(SWInner, SWOuter, piece.ShowSWCorner, {0, 0});
    placeCorner(SEInner, SEOuter, piece.ShowSECorner, {1 - corner.x, 0});
}

void UIScreenMaskObject::ArrangeStrips(const LinkedRect& piece, engine::Vec2 corner) {
    const bool west = piece.ShowNWCorner || piece.ShowSWCorner, east = piece.ShowNECorner || piece.ShowSECorner;
    // With just the north-west corner round and a corner of (0.25, 0.1), the centre runs from 0.25
    // to 1, and the west strip fills the height from 0 to 0.9 below the corner.
    Place(CenterStrip, piece.Mask, {west ? corner.x : 0, 0}, {east ? 1 - corner.x : 1, 1});
    Place(WStrip, piece.Mask && west, {0, piece.ShowSWCorner ? corner.y : 0},
          {corner.x, piece.ShowNWCorner ? 1 - corner.y : 1});
    Place(EStrip, piece.Mask && east, {1 - corner.x, piece.ShowSECorner ? corner.y : 0},
          {1, piece.ShowNECorner ? 1 - corner.y : 1});
}

void UIScreenMask::Rebuild(const std::vector<RectDefinition>& cutOuts) {
    RectangleSubdivider subdivider;
    // The darkness goes in first, as later rectangles win. One cut-out amid the screen then gives
    // five pieces: one on either side and three in the column between.
    subdivider.AddRectangle({{0, 0, 1, 1}, true});
    for (RectDefinition cutOut : cutOuts) {
        cutOut.Mask = false;
        subdivider.AddRectangle(cutOut);
    }
    subdivider.PopulateRectList(m_pieces);
    while (m_maskObjects.size() < m_pieces.size()) {
        m_maskObjects.emplace_back(engine::Instantiate<UIScreenMaskObject>(m_maskObjectTemplate.Path(), m_container));
    }
    for (std::size_t i = 0; i < m_maskObjects.size(); ++i) {
        if (!m_maskObjects[i]) continue;
        // Objects beyond the number of pieces are switched off and kept for a later call.
        if (i < m_pieces.size()) m_maskObjects[i]->Arrange(m_pieces[i]);
        else m_maskObjects[i]->GetObject().SetActive(false);
    }
}

void UIScreenMask::SetAlpha(float alpha) {
    if (auto* group = m_container->Get<engine::CanvasGroup>()) group->SetAlpha(alpha);
}

void UIScreenMask::OnEnabled() {
    if (auto* system = m_screenMaskingSystem.Find()) system->RegisterUIScreenMask(*this);
}

void UIScreenMask::OnDisabled() {
    if (auto* system = m_screenMaskingSystem.Find()) system->DeregisterUIScreenMask(*this);
}

}  // namespace Velmora::UI
