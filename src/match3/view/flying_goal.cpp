/*
 * Flies a picture of each goal's icon from one objectives display to another. SendAll pairs the
 * views by id, Begin copies the icon and calls Await on both views, Update moves and scales the
 * picture until its time is up, and Land calls Arrive on the target.
 */
#include "match3/view/flying_goal.h"

#include "engine/base/frame_time.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(FlyingGoal);

void FlyingGoal::SendAll(const ObjectivesDisplay& from, const ObjectivesDisplay& to, engine::Object& layer) {
    int number = 0;
    for (const auto& [id, shown] : from.Views()) {
        ObjectiveView* goal = to.Find(id);
        auto* flight = shown && goal ? engine::Instantiate<FlyingGoal>("Prefabs/UI/FlyingGoal", &layer) : nullptr;
        if (flight) flight->Begin(*shown, *goal, number++);
    }
}

void FlyingGoal::Begin(ObjectiveView& from, ObjectiveView& to, int number) {
    const engine::Rect bounds = from.Icon().GetObject().WorldBounds();
    m_goal = &to;
    m_start = bounds.Center();
    m_startSize = bounds.height;
    // A negative time is the delay: with an interval of 0.07 the third picture starts at -0.14,
    // and the clamp in Update holds it at its start until zero.
    m_time = -m_interval * static_cast<float>(number);
    Get<engine::Image>()->SetSprite(from.Icon().GetSprite());
    from.Await();
    to.Await();
    Update();
}

void FlyingGoal::Update() {
    if (!m_goal) return GetObject().Destroy();
    if (m_time >= m_duration) {
        m_audio->Play("token_collect");
        Land();
        return GetObject().Destroy();
    }
    const float progress = m_way.At(engine::Clamp01(m_time / m_duration));
    m_time += engine::Time::Delta();
    const engine::Rect target = m_goal->Icon().GetObject().WorldBounds();
    const engine::Vec2 end = target.Center();
    GetObject().SetWorldPosition(engine::Vec3(engine::CubicBezier(m_start, m_start + m_pull, end, end, progress)));
    GetObject().SetScale(engine::Lerp(m_startSize, target.height, progress) / GetObject().Size().y);
}

// Destruction lands too, so a flight cut short still delivers its goal. Clearing m_goal prevents a
// second arrival.
void FlyingGoal::Land() {
    if (m_goal) m_goal->Arrive();
    m_goal = nullptr;
}

}  // namespace Velmora::MatchThree
