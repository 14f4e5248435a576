/*
 * Controls one thing in the picture from its placement to its flight into the list. Setup dresses
 * the hidden, found and shadow sprites and shapes the touch area. ShowItemFound stores the target
 * and callback, then either plays a clip, which is to call MoveToUIPosition, or starts the flight
 * directly. The found flag keeps later starts and flashes from disturbing a thing that was lifted.
 */
#include "hidden_object/view/hidden_object_item_view.h"

#include "engine/base/frame_time.h"
#include "engine/scene/camera.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HiddenObjectItemView);

void HiddenObjectItemView::Setup(const SceneItem& item, const std::string& folder, const engine::Color& light,
                                 std::vector<engine::Vec2> touchShape) {
    GetObject().SetName(item.id);
    GetObject().SetAnchoredPosition(item.at);
    m_touchMargin = item.touch;
    const std::string picture = folder + "/" + (item.picture.empty() ? item.id : item.picture);
    for (engine::SpriteRenderer* renderer : {m_hiddenSprite.Get(), m_foundSprite.Get(), m_shadowSprite.Get()}) {
        if (!renderer) continue;
        renderer->SetSprite(picture);
        renderer->SetFlip(item.flip, false);
    }
    // The thing is turned and scaled, but not the place that flies.
    for (engine::Object* view : {m_hiddenView.Get(), m_touchView.Get(), m_foundView.Get()}) {
        if (!view) continue;
        view->SetRotation(item.rotation);
        view->SetScale(item.scale);
    }
    if (m_hiddenSprite) m_hiddenSprite->SetColor(item.color * light);
    // Must follow the loop above, which gave all three sprites the normal picture.
    if (m_foundSprite && !item.found.empty()) m_foundSprite->SetSprite(folder + "/" + item.found);
    if (m_shadowSprite) {
        // The shadow gets its own turn and scale, and its offset is not turned with the thing.
        engine::Object& shadow = m_shadowSprite->GetObject();
        shadow.SetActive(item.shadow);
        shadow.SetRotation(item.rotation);
        shadow.SetScale(item.scale);
        shadow.SetAnchoredPosition(m_shadowOffset);
    }
    if (m_glow && m_foundSprite && m_foundSprite->GetSprite()) {
        const engine::Vec2 size = m_foundSprite->GetSprite()->size;
        // Scales the glow to the longer side: a picture of 300 by 200 with a glow 150 wide gives
        // 2. The lower bound of 1 avoids dividing by zero.
        m_glow->SetScale(std::max(size.x, size.y) / std::max(m_glow->Size().x, 1.0f));
    }
    if (!m_touchCollider) return;
    if (item.flip) {
        // The sprite is mirrored by its renderer, so the outline has to be mirrored here to match.
        for (engine::Vec2& point : touchShape) point.x = -point.x;
    }
    m_touchCollider->SetPoints(std::move(touchShape));
}

void HiddenObjectItemView::OnStart() {
    // A thing found before its start keeps its views as they are.
    if (m_isFound) return;
    if (m_foundView) m_foundView->SetActive(false);
    if (m_hiddenView) m_hiddenView->SetActive(true);
}

bool HiddenObjectItemView::IntersectsPoint(engine::Vec2 worldPoint, float tolerance) const {
    const float reach = tolerance + m_touchMargin;
    // Compares squares, which spares a root: a tolerance of 10 and a margin of 5 accept squared
    // distances up to 225.
    return m_touchCollider && m_touchCollider->SquaredDistanceTo(worldPoint) <= reach * reach;
}

void HiddenObjectItemView::ShowItemFound(bool isClue, Place flightTarget, std::function<void()> onLanded) {
    // Target and callback are set before the animator or the flight starts, as both rely on them.
    m_flightTarget = std::move(flightTarget);
    m_onLanded = std::move(onLanded);
    m_isFound = true;
    // From now on it lies over everything else.
    GetObject().SetAsLastSibling();
    if (m_animator) m_animator->Play(isClue ? "FoundClue" : "Found");
    else MoveToUIPosition();
}

void HiddenObjectItemView::ShowHiddenFlash() {
    if (m_animator && !m_isFound) m_animator->Play("HiddenFlash");
}

void HiddenObjectItemView::MoveToUIPosition() { StartRoutine(Fly()); }

float HiddenObjectItemView::LandingScale() const {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || !m_foundSprite || !m_foundSprite->GetSprite()) return 1;
    const engine::Vec2 size = m_foundSprite->GetSprite()->size * m_foundSprite->GetObject().WorldScale();
    // World units per unit of the interface, so the landing size holds at any camera zoom.
    const float unit = camera->WorldView().height / engine::Canvas::k_referenceSize.y;
    // Only shrinks: at one world unit per interface unit, a thing 300 wide gets 90 / 300 = 0.3,
    // while one 60 wide would get 1.5 and stays at 1.
    return std::min(m_landingSize * unit / std::max({std::abs(size.x), std::abs(size.y), 1.0f}), 1.0f);
}

// The list moves with the camera, so its place is asked for anew in every frame.
engine::Routine HiddenObjectItemView::Fly() {
    const engine::Vec3 start = GetObject().WorldPosition();
    const float endScale = LandingScale();
    // With a duration of zero or less the loop is skipped and the thing lands without moving.
    for (float elapsed = 0; elapsed < m_moveToUIDuration;) {
        elapsed += engine::Time::Delta();
        const float part =
            engine::Clamp01(engine::Eased(m_easeMethodType, std::min(elapsed / m_moveToUIDuration, 1.0f)));
        // Only x and y follow the target; the depth stays that of the start.
        GetObject().SetWorldPosition({engine::Lerp(start, m_flightTarget.Now(), part).XY(), start.z});
        // Squaring delays the shrinking: halfway to an end scale of 0.3 the thing is still at
        // 0.825. It starts from 1 because Setup scales the child views, not this object.
        GetObject().SetScale(engine::Lerp(1.0f, endScale, part * part));
        co_await engine::NextFrame();
    }
    if (m_foundView) m_foundView->SetActive(false);
    // Empties the callback before calling it, so a second flight cannot report the same landing
    // again.
    if (m_onLanded) std::exchange(m_onLanded, nullptr)();
}

}  // namespace Velmora::HiddenObject
