#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <utility>

#include "engine/base/ordered_map.h"

namespace Velmora::Tutorial {

// Remembers what tutorials have taken from the player or put before him, and how to give it back: blocked input, a
// locked board, a dark screen. All of it ends with the tutorial that did it, whether that came to its end, broke off or
// forgot, so that nobody is ever locked out.
class TutorialRestraints {
public:
    using Undo = std::function<void()>;

    static constexpr const char* k_dimScreen = "DimScreen";
    static constexpr const char* k_highlights = "Highlights";

    // What is held from now on belongs to this tutorial.
    void SetHolder(std::string tutorialID) { m_holder = std::move(tutorialID); }
    // The name stands for the thing itself: held twice, it is undone once.
    void Hold(const std::string& what, Undo undo) { m_restraints[what] = {m_holder, std::move(undo)}; }
    // A later step has undone it.
    void Forget(const std::string& what) { m_restraints.erase(what); }
    bool IsHeld(const std::string& what) const { return m_restraints.contains(what); }
    bool HoldsAnythingFor(const std::string& tutorialID) const {
        return std::ranges::any_of(m_restraints, [&](const auto& entry) { return entry.second.holder == tutorialID; });
    }

    // It has darkened the scene, all of it or around something.
    bool IsDarkFor(const std::string& tutorialID) const {
        return std::ranges::any_of(m_restraints, [&](const auto& entry) {
            return entry.second.holder == tutorialID && (entry.first == k_dimScreen || entry.first == k_highlights);
        });
    }

    void ReleaseAllOf(const std::string& tutorialID) {
        for (const auto& [what, restraint] : engine::OrderedMap<std::string, Restraint>(m_restraints)) {
            if (restraint.holder != tutorialID) continue;
            m_restraints.erase(what);
            restraint.undo();
        }
    }

private:
    struct Restraint {
        std::string holder;
        Undo undo;
    };
    std::string m_holder;
    engine::OrderedMap<std::string, Restraint> m_restraints;
};

}  // namespace Velmora::Tutorial
