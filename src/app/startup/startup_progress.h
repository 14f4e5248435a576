/*
 * Lets the loading screen follow the start-up through an interface, without knowing the controller
 * or its task sequencer.
 */
#pragma once

#include "app/startup/initialisation_controller.h"
#include "ui/loading/initialisation_loading_screen_controller.h"

namespace Velmora::Core::Initialisation {

// Tells the loading screen how far the start-up has come.
class StartupProgress : public UI::IStartupProgress {
public:
    explicit StartupProgress(InitialisationController& controller) : m_controller(controller) {}

    // The owner is the key: StopFollowing must get the same pointer to remove the handler again.
    void Follow(const engine::Tracked* owner, std::function<void(int, int)> handler) override {
        m_controller.TaskSequencer().AddProgressHandler(owner, std::move(handler));
    }
    void StopFollowing(const engine::Tracked* owner) override {
        m_controller.TaskSequencer().RemoveProgressHandlers(owner);
    }
    // This is the controller's own event, not a copy, so subscribers hang directly on the
    // controller.
    engine::Event<>& StartedEvent() override { return m_controller.OnInitStartedEvent; }

private:
    InitialisationController& m_controller;
};

}  // namespace Velmora::Core::Initialisation
