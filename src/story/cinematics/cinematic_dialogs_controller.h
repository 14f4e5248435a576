#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "story/cinematics/cinematic_bars_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora::CinematicEngine {

enum class FlowEvents : std::uint8_t { Present, Dismiss };

// Beside an animator with the states "present" and "dismiss": tells when one of them is left.
class FlowEventStateExitTrigger : public engine::Component {
public:
    engine::Event<FlowEvents> OnExit;

protected:
    void OnCreated() override;

private:
    void OnStateLeft(int stateHash, int pathHash);
    DESCRIBE(FlowEventStateExitTrigger, (engine::Component))
};

// The subtitles of a cinematic. Each line leaves before the next one comes.
class CinematicDialogsController : public engine::Component {
public:
    using Callback = std::function<void()>;

    void NextDialog(const std::string& key);
    void PresentText(Callback callback = {}) { Fire(FlowEvents::Present, "present", std::move(callback)); }
    void DismissText(Callback callback = {}) { Fire(FlowEvents::Dismiss, "dismiss", std::move(callback)); }
    void SetText(const std::string& key);
    void SetEmptyText() { SetText({}); }

protected:
    void OnCreated() override;

private:
    void Fire(FlowEvents event, const char* trigger, Callback callback);
    void OnAnimatorStateExit(FlowEvents event);
    void ShowNextText();
    void PositionText();

    engine::Ref<UI::LocalisedText> m_dialogText;
    engine::Ref<engine::Animator> m_dialogAnimator;
    engine::Ref<CinematicBarsController> m_barsController;
    std::string m_nextKey;
    std::array<std::vector<Callback>, 2> m_eventFlowCallbacks;
    DESCRIBE(CinematicDialogsController, (engine::Component), m_dialogText, m_dialogAnimator, m_barsController)
};

// What the clips of a cinematic call to have something read.
class CinematicDialogue : public engine::Component {
public:
    void ShowDialogue(const std::string& key);
    void DismissDialogue();

protected:
    void OnCreated() override;

private:
    engine::Ref<CinematicDialogsController> m_dialogueController;
    DESCRIBE(CinematicDialogue, (engine::Component), ShowDialogue, DismissDialogue)
};

}  // namespace Velmora::CinematicEngine
