#pragma once

#include "core/audio/audio_dispatcher.h"
#include "engine/animation/curve.h"
#include "match3/view/objectives_display.h"

namespace Velmora::MatchThree {

// The picture of a goal on its way from the popup that told of it into the panel where the player finds it again. The
// panel may still be coming in.
class FlyingGoal : public engine::Component {
public:
    // One after the other, as children of the layer. Each goal shows in its panel when its picture has arrived.
    static void SendAll(const ObjectivesDisplay& from, const ObjectivesDisplay& to, engine::Object& layer);

protected:
    void Update() override;
    void OnDestroyed() override { Land(); }

private:
    void Land();
    void Begin(ObjectiveView& from, ObjectiveView& to, int number);

    float m_duration = 0.5f;
    float m_interval = 0.07f;  // from one to the next
    engine::Curve m_way;       // from 0 to 1 both ways
    engine::Vec2 m_pull;       // bends it, at its beginning
    engine::Ref<ObjectiveView> m_goal;
    engine::Vec2 m_start;
    float m_startSize = 0;
    float m_time = 0;
    engine::Inject<AudioDispatcher> m_audio;
    DESCRIBE(FlyingGoal, (engine::Component), m_duration, m_interval, m_way, m_pull)
};

}  // namespace Velmora::MatchThree
