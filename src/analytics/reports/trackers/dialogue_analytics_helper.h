#pragma once

#include "analytics/signals/play_signals.h"
#include "core/utils/date_time.h"
#include "engine/base/signal_bus.h"
#include "story/dialogue/dialogue_signals.h"

namespace Velmora {

// Takes the time that the player gives each line of a dialogue, and tells of all when it is over.
class DialogueAnalyticsHelper {
public:
    explicit DialogueAnalyticsHelper(engine::SignalBus& signals) : m_signals(signals) {}

    void OnDialogueStarted(const DialogueSystem::DialogueStartedSignal& signal);
    void OnDialogueSegmentStarted(const DialogueSystem::DialogueSegmentStartSignal&);
    void OnDialogueSegmentEnded(const DialogueSystem::DialogueSegmentEndSignal&);
    void OnDialogueEnded(const DialogueSystem::DialogueEndedSignal& signal);

private:
    static constexpr std::int64_t k_skipped = -1;

    engine::SignalBus& m_signals;
    std::optional<DialogueLogInfoSignal> m_dialogue;  // none between dialogues
    DateTime m_segmentStartTime;
};

}  // namespace Velmora
