#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "world/view/world_entity_view.h"

namespace Velmora {

// One of several things that make up a look together.
struct NestedWorldEntityView {
    engine::Ref<WorldEntityView> NestedViewController;
    float DelayTime = 0;  // seconds
    DESCRIBE(NestedWorldEntityView, (), NestedViewController, DelayTime)
};

// Lets the things of one look come and go one after another instead of all at once.
class WorldEntityNestedAnimationComponent : public engine::Component {
public:
    using Callback = std::function<void()>;

    // A new one takes the place of one that runs, whose callback never comes. Reversed, the last thing goes first, at
    // the first one's time.
    void PlayNestedAnimation(const std::string& animationName, const std::string& trigger, Callback onComplete,
                             bool hideNonAnimating, bool reverseOrder);
    // Until the last of them has ended.
    float GetDuration(const std::string& animationName) const;

protected:
    void OnCreated() override;

private:
    using Sequence = std::vector<NestedWorldEntityView>;
    Sequence InOrder(bool isReversed) const;

    Sequence m_nestedWorldViews;
    engine::RoutineHandle m_currentAnimationRoutine;
    DESCRIBE(WorldEntityNestedAnimationComponent, (engine::Component), m_nestedWorldViews)
};

}  // namespace Velmora
