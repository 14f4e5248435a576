#pragma once

#include <string>

#include "engine/base/signal_bus.h"
#include "story/dialogue/commands/dialogue_command.h"

// What is said and shown in the bubble, and the news beside it.
namespace Velmora::DialogueSystem {

// One line of somebody on the stage. A tap while it is typed shows the rest at once; with WaitForTap the next one goes
// on.
struct ShowSpeechCommand : BlockingCommand<ShowSpeechCommand, DialogueCommandType::ShowSpeech> {
    std::string CharacterId;
    std::string BodyTextKey;
    std::string OverrideNameKey;  // instead of the character's own name
    std::string AnimationTrigger;
    DialogueSystem::NameTagOrientation NameTagOrientation = DialogueSystem::NameTagOrientation::Left;
    bool WaitForTap = false;

    explicit ShowSpeechCommand(engine::SignalBus& signalBus) : m_signalBus(signalBus) {}
    engine::Routine Invoke(ICutSceneSet& set) override;

private:
    engine::SignalBus& m_signalBus;
    DESCRIBE(ShowSpeechCommand, (), CharacterId, BodyTextKey, OverrideNameKey, AnimationTrigger, NameTagOrientation,
             WaitForTap)
};

// A text that nobody says.
struct ShowTextCommand : DialogueCommand<ShowTextCommand, DialogueCommandType::ShowText> {
    std::string BodyText;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(ShowTextCommand, (), BodyText)
};

struct WaitForTapCommand : BlockingCommand<WaitForTapCommand, DialogueCommandType::WaitForTap> {
    float GracePeriod = 0;  // seconds in which taps don't count yet
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(WaitForTapCommand, (), GracePeriod)
};

struct HideSpeechCommand : BlockingCommand<HideSpeechCommand, DialogueCommandType::HideSpeech> {
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(HideSpeechCommand, ())
};

struct ShowSpeechBubbleCommand : BlockingCommand<ShowSpeechBubbleCommand, DialogueCommandType::ShowSpeechBubble> {
    bool ClearText = false;
    engine::Routine Invoke(ICutSceneSet& set) override;
    DESCRIBE(ShowSpeechBubbleCommand, (), ClearText)
};

// Only tells the news; the task itself is unlocked by the story's progress.
struct UnlockTaskCommand : DialogueCommand<UnlockTaskCommand, DialogueCommandType::UnlockTask> {
    std::string TaskId;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(UnlockTaskCommand, (), TaskId)
};

struct UpdateClueCommand : DialogueCommand<UpdateClueCommand, DialogueCommandType::UpdateClue> {
    std::string ClueId;  // the content path of its picture
    std::string HapticEvent;
    void Invoke(ICutSceneSet& set) override;
    DESCRIBE(UpdateClueCommand, (), ClueId, HapticEvent)
};

}  // namespace Velmora::DialogueSystem
