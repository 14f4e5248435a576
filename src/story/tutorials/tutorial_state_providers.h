#pragma once

#include <optional>
#include <string>

#include "core/utils/event_notifier.h"

// What tutorials have to know of the rest of the game. They learn it from the notice board, and none of it is saved.
namespace Velmora {

// Where the player is in a match-three level.
class TutorialMatchThreeStateProvider : public engine::Tracked {
public:
    explicit TutorialMatchThreeStateProvider(EventNotifier& eventNotifier) {
        eventNotifier.AddListener(this, &TutorialMatchThreeStateProvider::OnEvent);
    }
    bool IsInMatchThreeScene = false;
    bool IsPlayingMatchThreeLevel = false;
    // From the level's end until the scene is left or entered again.
    bool HasFinishedMatchThreeLevel = false;

private:
    void OnEvent(const EventNotifierArgs& args);
};

// Which task is being played at home; empty when none is.
class TutorialTaskStateProvider : public engine::Tracked {
public:
    explicit TutorialTaskStateProvider(EventNotifier& eventNotifier) {
        eventNotifier.AddListener(this, &TutorialTaskStateProvider::OnEvent);
    }
    std::string CurrentTaskID;

private:
    void OnEvent(const EventNotifierArgs& args);
};

// Named states of the whole game, which data can ask for.
class GlobalFlags {
public:
    enum class Flags {
        None = 0,
        SafeForTransientIconTutorial = 1,  // at home, everything is in place and the player has the screen
        PlayingMatchThreeLevel = 2,        // from the first sight of the board to the level's end
    };
    DESCRIBE_NESTED_ENUM(Flags, None, SafeForTransientIconTutorial, PlayingMatchThreeLevel)

    void SetFlag(Flags flag, bool isSet);
    bool HasFlag(Flags flag) const { return (m_currentFlags & static_cast<int>(flag)) == static_cast<int>(flag); }
    static std::optional<Flags> TryConvertIdentifierToFlag(const std::string& name) {
        return engine::EnumFromName<Flags>(name);
    }

private:
    int m_currentFlags = 0;
};

class GlobalFlagsListener : public engine::Tracked {
public:
    GlobalFlagsListener(EventNotifier& eventNotifier, GlobalFlags& flags) : m_flags(flags) {
        eventNotifier.AddListener(this, &GlobalFlagsListener::OnEvent);
    }

private:
    void OnEvent(const EventNotifierArgs& args);

    GlobalFlags& m_flags;
};

}  // namespace Velmora
