#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/routine.h"
#include "engine/ui/button.h"
#include "story/dialogue/cut_scene_set.h"

namespace Velmora::DialogueSystem {

// What several commands need for waiting.
class DialogueCommandUtils {
public:
    static constexpr const char* k_fullScreenButtonPath = "Prefabs/CutScenes/UI/FullScreenButton";
};

// A button over the whole screen, behind the interface, for as long as a command waits for a tap. A set without a place
// for it gives none, and then nobody waits.
class FullScreenTap {
public:
    explicit FullScreenTap(ICutSceneSet& set);
    ~FullScreenTap();
    FullScreenTap(const FullScreenTap&) = delete;
    FullScreenTap& operator=(const FullScreenTap&) = delete;

    void OnTap(std::function<void()> handler);
    void StopListening();
    // Ends with the next tap.
    engine::Routine Next();

private:
    engine::Ref<engine::Button> m_button;
};

}  // namespace Velmora::DialogueSystem
