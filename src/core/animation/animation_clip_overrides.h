#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/animation/animator.h"

namespace Velmora {

// Clips of a controller and what is played in their place, for characters that share one set of states.
class AnimationClipOverrides {
public:
    using ClipPointer = std::shared_ptr<const engine::Clip>;

    // Takes the controller's clip of this name as it is.
    void Add(std::string name, ClipPointer base) { m_pairs.push_back({std::move(name), std::move(base), nullptr}); }
    // None for an unknown clip, and for one that is played as it is.
    ClipPointer Get(std::string_view name) const {
        for (const Pair& pair : m_pairs) {
            if (pair.name == name) return pair.replacement;
        }
        return nullptr;
    }
    // Does nothing for an unknown clip.
    void Set(std::string_view name, ClipPointer replacement) {
        for (Pair& pair : m_pairs) {
            if (pair.name == name) return void(pair.replacement = std::move(replacement));
        }
    }
    void ApplyTo(engine::Animator& animator) const {
        for (const Pair& pair : m_pairs) animator.SetClip(pair.name, pair.replacement ? pair.replacement : pair.base);
    }

private:
    struct Pair {
        std::string name;
        ClipPointer base;
        ClipPointer replacement;
    };
    std::vector<Pair> m_pairs;
};

}  // namespace Velmora
