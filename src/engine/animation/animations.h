#pragma once

#include "engine/scene/component.h"

namespace engine {

// What moves by itself in every frame: animators, players of clips, particles.
// Such a component says so to Animations in its OnEnabled and OnDisabled.
class IAnimated {
public:
    virtual void Advance(float seconds) = 0;

protected:
    ~IAnimated() = default;
};

// Moves everything that is animated, in the order of coming to life.
class Animations {
public:
    // For the main loop: behind the routines and before the late updates, which see this frame's values.
    static void Update();

    template <class T>
    static void Add(T& animated) {
        Add(animated, animated);
    }
    static void Remove(const Component& component);

private:
    static void Add(Component& component, IAnimated& animated);
};

}  // namespace engine
