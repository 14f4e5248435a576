/*
 * Fills one record per dialogue, from its start through its segments, and fires it at the end.
 * Segment signals outside a dialogue are ignored. A new start replaces a record that is still
 * open.
 */
#include "analytics/reports/trackers/dialogue_analytics_helper.h"

namespace Velmora {

using namespace DialogueSystem;

void DialogueAnalyticsHelper::OnDialogueStarted(const DialogueStartedSignal& signal) {
    m_dialogue = DialogueLogInfoSignal{signal.EpisodeID, signal.ChapterID, signal.TaskID};
}

void DialogueAnalyticsHelper::OnDialogueSegmentStarted(const DialogueSegmentStartSignal&) {
    if (!m_dialogue) return;
    ++m_dialogue->SegmentPlayed;
    m_segmentStartTime = DateTime::UtcNow();
}

void DialogueAnalyticsHelper::OnDialogueSegmentEnded(const DialogueSegmentEndSignal&) {
    if (m_dialogue)
        m_dialogue->SegmentDurations.push_back(
            static_cast<std::int64_t>(TotalSeconds(DateTime::UtcNow() - m_segmentStartTime)));
}

void DialogueAnalyticsHelper::OnDialogueEnded(const DialogueEndedSignal& signal) {
    if (!m_dialogue) return;
    // Emptied before firing, so that a handler which starts another dialogue does not lose its
    // record.
    DialogueLogInfoSignal dialogue = *std::exchange(m_dialogue, std::nullopt);
    // Ended segments of 4 and 6 seconds and then a skip give 4, 6, -1, with the count kept. A
    // dialogue played through reports a count of 0.
    if (signal.Skipped) dialogue.SegmentDurations.push_back(k_skipped);
    else dialogue.SegmentPlayed = 0;
    m_signals.Fire(dialogue);
}

}  // namespace Velmora
