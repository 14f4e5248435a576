/*
 * Listens to popup events from its construction on and pairs each showing with its closing, so
 * that one signal carries both. Names, context and bus are held by reference and must outlive the
 * listener.
 */
#pragma once

#include "analytics/navigation_context.h"
#include "analytics/signals/player_signals.h"
#include "core/utils/event_notifier.h"
#include "engine/base/signal_bus.h"

namespace Velmora {

// Tells of each popup when it closes: why it came, and how the player left it.
class KZRPopupListener : public engine::Tracked {
public:
    KZRPopupListener(EventNotifier& eventNotifier, const Core::Context::NavigationContextNames& names,
                     const Core::Context::KZRContextListener& context, engine::SignalBus& signals)
        : m_names(names), m_context(context), m_signals(signals) {
        eventNotifier.AddListener(this, &KZRPopupListener::OnEvent);
    }

private:
    void OnEvent(const EventNotifierArgs& args);
    void OnShown(const AbstractPopupController& popup);
    void OnClosed(const AbstractPopupController& popup);

    const Core::Context::NavigationContextNames& m_names;
    const Core::Context::KZRContextListener& m_context;
    engine::SignalBus& m_signals;
    // Open popups with their half-filled signals. The key serves as an identity and is not
    // followed, as the popup may be gone.
    std::map<const AbstractPopupController*, PopupShownSignal> m_open;
};

}  // namespace Velmora
