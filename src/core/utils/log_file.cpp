#include "core/utils/log_file.h"

#include <mutex>

#include "core/utils/date_time.h"
#include "core/utils/log_utils.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace Velmora {

namespace {

constexpr const char* k_name = "KZRLog.txt";  // LogUtils::LogToFile writes it
constexpr std::uintmax_t k_mostBytes = 256 * 1024;

std::mutex s_mutex;
engine::Path s_file;  // that was begun in this run

// Without the older half when it has grown too long: what stands last explains most.
void KeepWithinBounds() {
    std::error_code error;
    if (const auto size = std::filesystem::file_size(s_file, error); error || size < k_mostBytes) return;
    const std::string text = engine::Files::Read(s_file).value_or("");
    const std::size_t middle = text.find('\n', text.size() / 2);
    engine::Files::Write(s_file, middle == std::string::npos ? "" : std::string_view(text).substr(middle + 1));
}

void Keep(engine::LogLevel level, const std::string& text) {
    // What writing itself complains of, such as a full disk, would go round in circles.
    thread_local bool s_isWriting = false;
    if (level == engine::LogLevel::Info || std::exchange(s_isWriting, true)) return;
    try {
        const std::lock_guard lock(s_mutex);
        const char* kind = level == engine::LogLevel::Warning ? "Warning" : "Error";
        LogUtils::LogToFile(fmt::format("{} {}: {}", DateTime::UtcNow().ToText(), kind, text));
        KeepWithinBounds();
    } catch (const std::exception&) {}  // it has told the terminal, and the game goes on
    s_isWriting = false;
}

}  // namespace

void LogFile::Begin() {
    const std::lock_guard lock(s_mutex);
    const bool isFirst = s_file.empty();
    s_file = engine::Folders::Persistent() / k_name;
    std::error_code error;  // there may be none
    std::filesystem::rename(s_file, engine::Folders::Persistent() / "KZRLog.previous.txt", error);
    if (isFirst) engine::Log::AddListener(Keep);
}

}  // namespace Velmora
