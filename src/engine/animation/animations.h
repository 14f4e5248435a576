#pragma once

#include "engine/scene/component.h"

namespace engine {

// What moves by itself in every frame: animators, players of clips, particles.
// Such a component says so to Animations in its OnEnabled and OnDisabled.
class IAnimated {
public:
    virtual void Advance(float seconds) = 0;
    // Whether it moves so little at the moment that nobody sees it stand still in every second frame.
    virtual bool IsCalm() const { return false; }

protected:
    ~IAnimated() = default;
};

// Moves everything that is animated, in the order of coming to life. What is calm moves 30 times a second, all in the
// same frames: a screen where nothing else happens needn't be drawn in the others.
class Animations {
public:
    // For the main loop: behind the routines and before the late updates, which see this frame's values.
    static void Update();
    // The game's time when calm things last moved, for those that change by themselves when they are drawn.
    static double CalmNow();

    template <class T>
    static void Add(T& animated) {
        Add(animated, animated);
    }
    static void Remove(const Component& component);

private:
    static void Add(Component& component, IAnimated& animated);
};

}  // namespace engine
