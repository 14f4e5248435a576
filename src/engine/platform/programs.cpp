/*
 * Starts other programs with posix_spawnp and, where asked, collects what they write. Start leaves
 * the child to a small thread that waits for its end; Run reads the output through a pipe and then
 * takes the exit status. Either way somebody waits for the child, since it would stay behind as a
 * zombie otherwise.
 */
#include "engine/platform/programs.h"

#include <array>
#include <thread>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace engine {

namespace {

constexpr int k_firstOwnFile = 3;  // after input, output and errors

// None when there is no such program. `output` takes what it writes, unless that is -1.
std::optional<pid_t> Spawn(const std::vector<std::string>& command, int output) {
    // The list ends with a null pointer, as posix_spawnp expects. The pointers lead into
    // `command`, which has to hold at least the program's name.
    std::vector<char*> arguments;
    for (const std::string& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t files;
    posix_spawnattr_t attributes;
    posix_spawn_file_actions_init(&files);
    if (output != -1) {
        posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
        // Why it can't be done is said by the game, or not at all.
        posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    }
    // The actions run in order, so this comes last: it also closes `output`, whose copy is the
    // standard output by then.
    posix_spawn_file_actions_addclosefrom_np(&files, k_firstOwnFile);
    posix_spawnattr_init(&attributes);
    // In a session of its own the child doesn't get the signals of the game's terminal, such as
    // the one for Ctrl+C.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    pid_t child = 0;
    const int error = posix_spawnp(&child, arguments.front(), &files, &attributes, arguments.data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return error == 0 ? std::optional(child) : std::nullopt;
}

std::string ReadAll(int file) {
    std::string text;
    std::array<char, 1024> part;
    for (ssize_t size; (size = read(file, part.data(), part.size())) > 0;)
        text.append(part.data(), static_cast<std::size_t>(size));
    return text;
}

}  // namespace

bool Programs::Start(const std::vector<std::string>& command) {
    const auto child = Spawn(command, -1);
    if (child) std::thread([child] { waitpid(*child, nullptr, 0); }).detach();
    return child.has_value();
}

std::optional<std::string> Programs::Run(const std::vector<std::string>& command) {
    std::array<int, 2> pipe{};
    if (pipe2(pipe.data(), O_CLOEXEC) != 0) return std::nullopt;
    const auto child = Spawn(command, pipe[1]);
    // The end of the output shows when no writer is left, so the game's own writing end has to be
    // closed before ReadAll.
    close(pipe[1]);
    // Read before waiting: a child that has filled the pipe blocks until somebody reads, and would
    // never end.
    const std::string output = child ? ReadAll(pipe[0]) : "";
    close(pipe[0]);
    int status = 1;
    // The status is 0 just for a normal exit with code 0, so an end by a signal counts as a
    // failure, too.
    if (!child || waitpid(*child, &status, 0) != *child || status != 0) return std::nullopt;
    return output;
}

}  // namespace engine
