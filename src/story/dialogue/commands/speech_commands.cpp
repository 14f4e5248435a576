/*
 * Carries out speech and news commands by handing their fields to the set. Those that wait return
 * a routine which the director steps until it ends; the others let the next command follow at
 * once. A routine goes on using its command and the set, so both must outlive it.
 */
#include "story/dialogue/commands/speech_commands.h"

#include "story/dialogue/commands/dialogue_command_utils.h"
#include "story/dialogue/dialogue_signals.h"

namespace Velmora::DialogueSystem {

engine::Routine ShowSpeechCommand::Invoke(ICutSceneSet& set) {
    m_signalBus.Fire(DialogueSegmentStartSignal{});
    // Shared with the set's callback, which may come after this routine is gone.
    const auto isTyped = std::make_shared<bool>(false);
    set.StartShowSpeech(CharacterId, BodyTextKey, OverrideNameKey, AnimationTrigger, NameTagOrientation,
                        [isTyped] { *isTyped = true; });
    FullScreenTap tap(set);
    tap.OnTap([&set] { set.EndCurrentSpeech(); });
    const auto typed = engine::Until([isTyped] { return *isTyped; });
    co_await typed;
    // Otherwise the tap that goes on would also call EndCurrentSpeech.
    tap.StopListening();
    if (WaitForTap) co_await tap.Next();
    m_signalBus.Fire(DialogueSegmentEndSignal{});
}

void ShowTextCommand::Invoke(ICutSceneSet& set) { set.ShowInstantText(BodyText); }

engine::Routine WaitForTapCommand::Invoke(ICutSceneSet& set) {
    co_await engine::Seconds(GracePeriod);
    // Made only after the grace period, so earlier taps have no button here to reach.
    FullScreenTap tap(set);
    co_await tap.Next();
    set.OnTapped();
}

engine::Routine HideSpeechCommand::Invoke(ICutSceneSet& set) {
    set.EndCurrentSpeech();
    co_await engine::NextFrame();
    set.HideSpeechBubble();
}

engine::Routine ShowSpeechBubbleCommand::Invoke(ICutSceneSet& set) {
    return engine::UntilDone([this, &set](auto done) { set.ShowSpeechBubble(ClearText, done); });
}

void UnlockTaskCommand::Invoke(ICutSceneSet& set) { set.ShowTaskUnlocked(TaskId); }

void UpdateClueCommand::Invoke(ICutSceneSet& set) {
    set.ShowClueUpdated(ClueId);
    set.PlayHapticEvent(HapticEvent);
}

}  // namespace Velmora::DialogueSystem
