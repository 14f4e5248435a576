/*
 * Keeps passing facts about play up to date from named events, for tutorials to read. The two
 * providers hold theirs in public fields, while the listener writes bits into a GlobalFlags object
 * that it only refers to and that must outlive it. The handlers share no state and may judge the
 * same event differently.
 */
#include "story/tutorials/tutorial_state_providers.h"

namespace Velmora {

namespace {

constexpr const char* k_matchScene = "MatchGameScene";

const std::string* TextOf(const EventNotifierArgs& args, const char* key) {
    const std::any* value = args.Parameters.Find(key);
    // The pointer form of any_cast gives null for a value of another type instead of throwing, so
    // one null check covers both a missing and a mistyped parameter.
    return value ? std::any_cast<std::string>(value) : nullptr;
}

bool IsMatchScene(const std::string* name) { return name && *name == k_matchScene; }

}  // namespace

void TutorialMatchThreeStateProvider::OnEvent(const EventNotifierArgs& args) {
    const std::string& id = args.EventID;
    // A quit counts as finished too, but only if it names a match-three level; GlobalFlagsListener
    // reacts to every quit.
    if (id == "OnMatchThreeLevelWon" || (id == "OnLevelQuit" && args.Parameters.Find("Match3LevelID"))) {
        IsPlayingMatchThreeLevel = false;
        HasFinishedMatchThreeLevel = true;
    } else if (id == "OnMatchGameGameplayBegan") {
        IsPlayingMatchThreeLevel = true;
    } else if (id == "OnSceneChanged") {
        const bool isEntered = IsMatchScene(TextOf(args, "NewScene"));
        // A change between two other scenes leaves the state alone, while going from the match
        // scene to itself counts as entering and resets it.
        if (!isEntered && !IsMatchScene(TextOf(args, "OldScene"))) return;
        IsInMatchThreeScene = isEntered;
        IsPlayingMatchThreeLevel = HasFinishedMatchThreeLevel = false;
    }
}

void TutorialTaskStateProvider::OnEvent(const EventNotifierArgs& args) {
    const std::string* taskID = TextOf(args, "TaskID");
    if (!taskID) return;
    if (args.EventID == "OnTaskStarted") CurrentTaskID = *taskID;
    else if (args.EventID == "OnTaskComplete") CurrentTaskID.clear();
}

void GlobalFlags::SetFlag(Flags flag, bool isSet) {
    // Each flag is a bit of its own: with both set the value is 3, and clearing
    // PlayingMatchThreeLevel gives 3 & ~2 = 1.
    if (isSet) m_currentFlags |= static_cast<int>(flag);
    else m_currentFlags &= ~static_cast<int>(flag);
}

void GlobalFlagsListener::OnEvent(const EventNotifierArgs& args) {
    using enum GlobalFlags::Flags;
    const std::string& id = args.EventID;
    if (id == "OnSafeForTransientIconTutorial") m_flags.SetFlag(SafeForTransientIconTutorial, true);
    else if (id == "OnBecomesUnsafeForTransientIconTutorial") m_flags.SetFlag(SafeForTransientIconTutorial, false);
    else if (id == "OnMatchGameGameplayBegan") m_flags.SetFlag(PlayingMatchThreeLevel, true);
    else if (id == "OnMatchThreeLevelWon" || id == "OnLevelQuit" || id == "OnSceneChanged")
        m_flags.SetFlag(PlayingMatchThreeLevel, false);
}

}  // namespace Velmora
