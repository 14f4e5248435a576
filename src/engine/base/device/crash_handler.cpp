/*
 * Writes a text record when the game dies of a signal or an exception, and reads such a record
 * back. Install prepares static buffers, a log listener, signal handlers and a terminate function,
 * so that OnCrash finds its data in place. An uncaught exception leaves its text and aborts, which
 * leads into OnCrash; one passed to Record is written at once, with the stack that __cxa_throw
 * saved below. A record consists of lines with a name, a space and a value, then the raw memory
 * map, and CrashRecord::Read depends on that form.
 */
#include "engine/base/device/crash_handler.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <charconv>
#include <csignal>
#include <cstring>
#include <ctime>
#include <exception>
#include <sstream>

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <ucontext.h>
#include <unistd.h>

#include "engine/base/log.h"

namespace engine {

namespace {

constexpr std::array k_signals{SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT, SIGSYS};
constexpr std::size_t k_stackSize = 256 * 1024;
constexpr unsigned k_longest = 5;  // seconds, then the game dies without the rest
constexpr int k_frames = 64;
constexpr std::size_t k_lines = 60;

// Everything that the handler needs lies here ready-made: it can't ask for memory.
template <std::size_t Size>
struct FixedText {
    std::array<char, Size> text{};

    // Cuts what does not fit: of a log line of 300 bytes the first 255 stay, and the closing 0
    // lets the text serve as a C string.
    void Set(std::string_view value) {
        const std::size_t length = std::min(value.size(), Size - 1);
        std::copy_n(value.data(), length, text.data());
        text[length] = 0;
    }
    std::string_view Get() const { return {text.data(), strnlen(text.data(), Size)}; }
};
FixedText<1024> s_file;
FixedText<64> s_version, s_program;
FixedText<512> s_message;
std::array<FixedText<256>, k_lines> s_log;
// Counts on past k_lines; the remainder picks the slot.
std::atomic<std::size_t> s_linesNoted = 0;
std::int64_t s_started = 0;
std::array<struct sigaction, k_signals.size()> s_previous;
std::atomic_flag s_isDying;
std::atomic<bool> s_isRecorded = false;

// Where this thread's last exception came from: when somebody catches it, that stack is gone.
struct LastThrow {
    const void* exception = nullptr;
    int count = 0;
    std::array<void*, k_frames> frames{};
};
thread_local LastThrow s_lastThrow;

// Only calls that are allowed when anything may be broken.
class RecordFile {
public:
    // A new record replaces the old one. If the file can't be opened, the descriptor is -1 and the
    // writes fail without stopping the handler.
    RecordFile() : m_file(::open(s_file.text.data(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)) {}
    ~RecordFile() { ::close(m_file); }

    void Write(std::string_view text) const {
        [[maybe_unused]] const auto written = ::write(m_file, text.data(), text.size());
    }
    void Line(std::string_view name, std::string_view value) const {
        Write(name);
        Write(" ");
        Write(value);
        Write("\n");
    }
    void Line(std::string_view name, std::int64_t value) const {
        // Enough for the longest value, a sign and 19 digits.
        std::array<char, 24> digits{};
        const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), value).ptr;
        Line(name, std::string_view(digits.data(), static_cast<std::size_t>(end - digits.data())));
    }
    void Copy(const char* path) const {
        const int source = ::open(path, O_RDONLY | O_CLOEXEC);
        std::array<char, 4096> bytes;
        for (ssize_t count; (count = ::read(source, bytes.data(), bytes.size())) > 0;)
            Write({bytes.data(), static_cast<std::size_t>(count)});
        ::close(source);
    }

private:
    int m_file;
};

void WriteHead(const RecordFile& record, int signal) {
    record.Line("signal", signal);
    record.Line("process", ::getpid());
    record.Line("started", s_started);
    record.Line("died", ::time(nullptr));
    record.Line("version", s_version.Get());
    record.Line("program", s_program.Get());
    record.Line("message", s_message.Get());
    // The log is a ring, read from oldest to newest: after 130 lines i runs from 70 to 129, so
    // slot 10 comes first and slot 9 last.
    const std::size_t noted = s_linesNoted;
    for (std::size_t i = noted > k_lines ? noted - k_lines : 0; i < noted; ++i)
        record.Line("log", s_log[i % k_lines].Get());
}

// The instruction that the signal interrupted, from the saved registers. Read needs it to tell the
// handler's own frames from the game's.
std::int64_t PlaceOfCrash(const void* context) {
#if defined(__x86_64__)
    return static_cast<const ucontext_t*>(context)->uc_mcontext.gregs[REG_RIP];
#elif defined(__aarch64__)
    return static_cast<std::int64_t>(static_cast<const ucontext_t*>(context)->uc_mcontext.pc);
#else
    return 0;
#endif
}

// The first thread to set s_isDying writes; others wait so that they don't end the process under
// it. After Record nothing is written, which keeps its file whole.
void OnCrash(int signal, siginfo_t* info, void* context) {
    // After an exception that ended the game what broke first is what counts.
    if (!s_isRecorded && s_isDying.test_and_set()) {
        ::sleep(k_longest);  // another thread is writing
    } else if (!s_isRecorded) {
        ::alarm(k_longest);
        const RecordFile record;
        WriteHead(record, signal);
        record.Line("frame", PlaceOfCrash(context));
        // What may fail comes last: the stack itself may be broken.
        std::array<void*, k_frames> frames{};
        const int count = ::backtrace(frames.data(), k_frames);
        for (int i = 0; i < count; ++i) record.Line("frame", reinterpret_cast<std::int64_t>(frames[i]));
        record.Write("map\n");
        record.Copy("/proc/self/maps");
        ::alarm(0);
    }
    // With the earlier handlers back, the repeated fault does not land here again. A code of 0 or
    // less means that the signal was sent, as by abort, and would not recur by itself, so it is
    // raised anew.
    for (std::size_t i = 0; i < k_signals.size(); ++i) ::sigaction(k_signals[i], &s_previous[i], nullptr);
    // A fault happens again as soon as this returns, in the place that the system's dump is to show.
    if (info->si_code <= 0) ::raise(signal);
}

// Rethrows to reach the exception's text. The abort then raises SIGABRT, and OnCrash writes the
// message noted here.
void NoteUncaughtException() {
    if (const auto error = std::current_exception()) {
        try {
            std::rethrow_exception(error);
        } catch (const std::exception& exception) { s_message.Set(exception.what()); } catch (...) {
            s_message.Set("an exception of unknown kind");
        }
    }
    std::abort();
}

// Goes with its thread.
struct SecondStack {
    // When a thread has overflowed its stack, a handler can run only on another one. The system
    // keeps this setting per thread.
    SecondStack() {
        stack_t present{};
        if (::sigaltstack(nullptr, &present) == 0 && !(present.ss_flags & SS_DISABLE))
            return;  // a checked build has one
        memory = ::mmap(nullptr, k_stackSize, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
        if (memory == MAP_FAILED) return;
        const stack_t stack{memory, 0, k_stackSize};
        ::sigaltstack(&stack, nullptr);
    }
    ~SecondStack() {
        // Still MAP_FAILED if the thread had a stack already or got no memory; then there is
        // nothing to give back.
        if (memory == MAP_FAILED) return;
        const stack_t none{nullptr, SS_DISABLE, 0};
        ::sigaltstack(&none, nullptr);
        ::munmap(memory, k_stackSize);
    }
    void* memory = MAP_FAILED;
};

}  // namespace

void CrashHandler::Install(const Path& file) {
    // A later call changes the file, program and start time only. Installing twice would note each
    // line twice and save OnCrash as its own predecessor in s_previous.
    const bool isFirst = s_file.Get().empty();
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    s_file.Set(file.string());
    s_program.Set(CrashRecord::CurrentProgram());
    s_started = ::time(nullptr);
    GuardThread();
    if (!isFirst) return;
    Log::AddListener([](LogLevel, const std::string& text) { NoteLine(text); });
    // The first call loads a library, which the handler must not do.
    std::array<void*, 1> frame{};
    ::backtrace(frame.data(), 1);
    std::set_terminate(NoteUncaughtException);
    struct sigaction action {};
    action.sa_sigaction = OnCrash;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    // Whatever goes wrong in the handler ends the game at once, with what was written.
    ::sigfillset(&action.sa_mask);
    ::sigdelset(&action.sa_mask, SIGALRM);
    for (std::size_t i = 0; i < k_signals.size(); ++i) ::sigaction(k_signals[i], &action, &s_previous[i]);
}

void CrashHandler::SetVersion(std::string_view version) { s_version.Set(version); }

void CrashHandler::NoteLine(std::string_view line) {
    // The atomic count gives each call a number of its own. Text after a line break is dropped,
    // since it would read as another entry of the record.
    s_log[s_linesNoted++ % k_lines].Set(line.substr(0, line.find('\n')));
}

// Made at a thread's first call and destroyed when the thread ends; further calls do nothing.
// Install covers just the thread it runs on.
void CrashHandler::GuardThread() { thread_local const SecondStack s_stack; }

void CrashHandler::Record(const std::exception& error) {
    if (s_file.Get().empty()) return;
    s_message.Set(error.what());
    const RecordFile record;
    WriteHead(record, 0);
    s_isRecorded = true;
    // The cast gives the address of the whole object, the same that __cxa_throw received. If it
    // differs, the saved stack belongs to another throw, and the record stays without frames and
    // map.
    if (s_lastThrow.exception != dynamic_cast<const void*>(&error)) return;
    // Frame 0 is __cxa_throw itself.
    for (int i = 1; i < s_lastThrow.count; ++i)
        record.Line("frame", reinterpret_cast<std::int64_t>(s_lastThrow.frames[static_cast<std::size_t>(i)]));
    record.Write("map\n");
    record.Copy("/proc/self/maps");
}

}  // namespace engine

// The language calls this for each throw; the real one comes behind it.
extern "C" void __cxa_throw(void* exception, std::type_info* type, void (*destroy)(void*)) {
    engine::s_lastThrow.exception = exception;
    engine::s_lastThrow.count = ::backtrace(engine::s_lastThrow.frames.data(), engine::k_frames);
    // Finds the next definition of the same name behind this one, looked up once.
    static const auto s_throw = reinterpret_cast<decltype(&__cxa_throw)>(::dlsym(RTLD_NEXT, "__cxa_throw"));
    s_throw(exception, type, destroy);
    std::abort();  // never reached
}

namespace engine {

// Size and time of change of the running executable, such as "1000-1700000000", so that frames can
// be matched to the program they came from.
std::string CrashRecord::CurrentProgram() {
    struct stat file {};
    ::stat("/proc/self/exe", &file);
    return fmt::format("{}-{}", file.st_size, file.st_mtim.tv_sec);
}

std::optional<CrashRecord> CrashRecord::Read(const Path& file) {
    const auto text = Files::Read(file);
    if (!text) return std::nullopt;
    CrashRecord record;
    std::istringstream lines(*text);
    for (std::string line; std::getline(lines, line);) {
        // "log door opened" splits at the first space into "log" and "door opened"; a line without
        // a space gets an empty value.
        const std::size_t end = std::min(line.find(' '), line.size());
        const std::string name = line.substr(0, end), value = line.substr(std::min(end + 1, line.size()));
        const std::int64_t number = std::strtoll(value.c_str(), nullptr, 10);
        if (name == "signal") record.signal = static_cast<int>(number);
        else if (name == "process") record.processId = static_cast<int>(number);
        else if (name == "started") record.started = number;
        else if (name == "died") record.died = number;
        else if (name == "version") record.version = value;
        else if (name == "program") record.program = value;
        else if (name == "message") record.message = value;
        else if (name == "log") record.log.push_back(value);
        else if (name == "frame") record.frames.push_back(static_cast<std::uint64_t>(number));
        else if (name == "map") {
            // The stream stands just behind the "map" line, and the rest is taken as it is.
            record.memoryMap = text->substr(static_cast<std::size_t>(lines.tellg()));
            break;
        }
    }
    // A record that broke off before its time of death counts as none.
    if (record.died == 0) return std::nullopt;
    // Before the place of a crash stand the calls of the handler itself.
    const auto first = record.frames.begin();
    if (record.signal == 0 || first == record.frames.end()) return record;
    // The place of the crash was written first and appears again in the stack walk: P, handler, P,
    // caller becomes P, caller. If it does not recur, all frames stay.
    const auto again = std::find(first + 1, record.frames.end(), *first);
    if (again != record.frames.end()) record.frames.erase(first, again);
    return record;
}

}  // namespace engine
