#pragma once

#include <chrono>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace engine {

// A message that the desktop shows in a corner of the screen.
struct DesktopNotice {
    std::string title;
    std::string text;
    std::string icon;  // a name of the desktop's own, such as "applications-games"; may be empty
    bool isSilent = false;
};

// Messages for a player who isn't looking at the game, or has closed it. The desktop shows them by itself; one that has
// no place for them shows none.
class DesktopNotices {
public:
    struct Timed {
        std::chrono::system_clock::time_point time;
        DesktopNotice notice;
    };

    // The game's title, and a short name for the files that LeaveBehind makes.
    DesktopNotices(std::string title, std::string name) : m_title(std::move(title)), m_name(std::move(name)) {}

    void Show(const DesktopNotice& notice) const;
    // Takes away what is still to be seen of them.
    void CloseShown() const;

    // For when the game ends: the player's own timers show them, also after a restart of the machine. Those whose time
    // finds it switched off are never shown. False, and nothing is left, when the desktop has no such timers.
    bool LeaveBehind(const std::vector<Timed>& notices) const;
    // Whatever an earlier run has left and was not shown yet.
    void TakeBack() const;

private:
    struct Shown {
        std::mutex mutex;
        std::vector<std::string> ids;  // as the desktop gave them
    };
    std::vector<std::string> CommandFor(const DesktopNotice& notice) const;
    std::string TimerName(std::size_t index) const;

    std::string m_title;
    std::string m_name;
    std::shared_ptr<Shown> m_shown = std::make_shared<Shown>();
};

}  // namespace engine
