/*
 * Shows messages through the desktop's notification service, either now or after the game has
 * ended. CommandFor builds the same busctl command for both ways: Show runs it on the worker pool
 * and keeps the id from the answer for CloseShown, while LeaveBehind writes it into a service and
 * a timer for systemd. TakeBack finds those files again by the numbers in their names, so both
 * have to count alike.
 */
#include "engine/platform/desktop_notices.h"

#include <cstdlib>

#include <fmt/chrono.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/worker_pool.h"
#include "engine/platform/programs.h"

namespace engine {

namespace {

// Asks the desktop's place for messages to do something. The program belongs to the same package as user timers, and
// they call it, too.
std::vector<std::string> CallTo(const std::string& method, const std::vector<std::string>& arguments) {
    const std::string service = "org.freedesktop.Notifications";
    // The two dashes end busctl's own options, since a later argument may begin with a dash, as
    // the "-1" of Notify does.
    std::vector<std::string> command{
        "busctl", "--user", "--timeout=5", "call", "--", service, "/org/freedesktop/Notifications", service, method};
    command.insert(command.end(), arguments.begin(), arguments.end());
    return command;
}

// Desktops read a few tags in these texts.
std::string WithoutMarkup(const std::string& text) {
    std::string plain;
    // Each character is looked at once, so an ampersand that a replacement brings in isn't
    // replaced again.
    for (const char c : text) plain += c == '<' ? "&lt;" : c == '>' ? "&gt;" : c == '&' ? "&amp;" : std::string(1, c);
    return plain;
}

// One word of a command in a timer's file, where quotes, backslashes and percent signs mean something.
std::string Quoted(const std::string& word) {
    std::string quoted = "\"";
    // A line break becomes a backslash and an n, because a setting in the file ends with its line.
    // A percent sign is doubled, so 50% is written as 50%%.
    for (const char c : word) {
        if (c == '"' || c == '\\') quoted += '\\';
        if (c == '%') quoted += '%';
        if (c == '\n') quoted += "\\n";
        else quoted += c;
    }
    return quoted + "\"";
}

// Where the player's own timers are described.
Path TimerFolder() {
    const char* settings = std::getenv("XDG_CONFIG_HOME");
    const char* home = std::getenv("HOME");
    // An empty XDG_CONFIG_HOME counts as one that isn't set.
    const Path folder = settings && *settings ? Path(settings) : Path(home ? home : "/tmp") / ".config";
    return folder / "systemd/user";
}

// The player's own systemd keeps a folder of this name while it runs, so without it nobody would
// read the timers.
bool HasTimers() {
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    return folder && std::filesystem::exists(Path(folder) / "systemd");
}

void TellTimers(std::vector<std::string> order, const std::vector<std::string>& timers) {
    // The order ends up between the two: "stop" with one timer gives systemctl --user --quiet stop
    // and the timer's name.
    order.insert(order.begin(), {"systemctl", "--user", "--quiet"});
    order.insert(order.end(), timers.begin(), timers.end());
    Programs::Start(order);
}

}  // namespace

std::vector<std::string> DesktopNotices::CommandFor(const DesktopNotice& notice) const {
    // The first word is the D-Bus signature, and the values follow in its order: the game's title,
    // 0 for replacing no earlier message, icon, title, text, and 0 for an empty list of actions.
    // In busctl's arguments a list begins with its length.
    std::vector<std::string> arguments{
        "susssasa{sv}i", m_title, "0", notice.icon, notice.title, WithoutMarkup(notice.text), "0"};
    // The table of hints has either one entry, given as name, type and value, or none.
    if (notice.isSilent) arguments.insert(arguments.end(), {"1", "suppress-sound", "b", "true"});
    else arguments.emplace_back("0");
    arguments.emplace_back("-1");  // for as long as the desktop finds right
    return CallTo("Notify", arguments);
}

void DesktopNotices::Show(const DesktopNotice& notice) const {
    // The work holds its own command and a share of m_shown, so it may end after this object is
    // gone.
    WorkerPool::Run([command = CommandFor(notice), shown = m_shown] {
        const auto answer = Programs::Run(command);  // "u 12"
        if (!answer || !answer->starts_with("u ")) return Log::Info("The desktop shows no messages");
        const std::lock_guard lock(shown->mutex);
        // "u 12" and a line break give "12"; without the line break, substr simply stops at the
        // end.
        shown->ids.push_back(answer->substr(2, answer->find('\n') - 2));
    });
}

void DesktopNotices::CloseShown() const {
    const std::lock_guard lock(m_shown->mutex);
    // The exchange empties the list, so a second call doesn't close the same messages again.
    for (const std::string& id : std::exchange(m_shown->ids, {}))
        WorkerPool::Run([command = CallTo("CloseNotification", {"u", id})] { Programs::Run(command); });
}

std::string DesktopNotices::TimerName(std::size_t index) const { return fmt::format("{}-message-{}", m_name, index); }

bool DesktopNotices::LeaveBehind(const std::vector<Timed>& notices) const {
    if (!HasTimers()) return false;
    std::vector<std::string> timers;
    for (const Timed& timed : notices) {
        // The number goes up only when both files were written. A message that fails passes its
        // number on to the next, so there is no gap at which TakeBack would stop early.
        const std::string name = TimerName(timers.size() + 1);
        std::string command;
        for (const std::string& word : CommandFor(timed.notice)) command += Quoted(word) + " ";
        const std::string about = fmt::format("[Unit]\nDescription=A message of {}\n\n", m_title);
        // With a finer time, %T would print a fraction of the second as well.
        const auto time = std::chrono::floor<std::chrono::seconds>(timed.time);
        const bool isWritten =
            // The colon keeps dollar signs as they are.
            Files::Write(TimerFolder() / (name + ".service"),
                         fmt::format("{}[Service]\nType=oneshot\nExecStart=:{}\n", about, command)) &&
            Files::Write(
                TimerFolder() / (name + ".timer"),
                fmt::format("{}[Timer]\nOnCalendar={:%F %T} UTC\n\n[Install]\nWantedBy=timers.target\n", about, time));
        if (isWritten) timers.push_back(name + ".timer");
    }
    // Enabling brings the timers back in later sessions, and --now starts them in this one.
    if (!timers.empty()) TellTimers({"enable", "--now"}, timers);
    return true;
}

void DesktopNotices::TakeBack() const {
    std::vector<std::string> timers;
    std::error_code error;
    // Removing tells by itself whether the file was there, so the first number without a timer
    // ends the loop.
    for (std::size_t i = 1; std::filesystem::remove(TimerFolder() / (TimerName(i) + ".timer"), error); ++i) {
        timers.push_back(TimerName(i) + ".timer");
        std::filesystem::remove(TimerFolder() / (TimerName(i) + ".service"), error);
        // This is the link that enabling has made; it would be left pointing at nothing.
        std::filesystem::remove(TimerFolder() / "timers.target.wants" / timers.back(), error);
    }
    // The files are gone, but timers that systemd has already loaded go on until they are stopped.
    if (!timers.empty()) TellTimers({"stop"}, timers);
}

}  // namespace engine
