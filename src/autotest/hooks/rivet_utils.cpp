/*
 * Helpers for the test framework: log lines with a common mark, exceptions and time spans as text,
 * and a checksum of a text.
 */
#include "autotest/hooks/rivet_utils.h"

#include "autotest/hooks/rivet_exceptions.h"
#include "engine/base/log.h"

namespace Velmora::Rivet {

namespace {

// Whole hours are dropped, so 61 minutes give 1.
std::int64_t Minutes(TimeSpan span) { return std::chrono::duration_cast<std::chrono::minutes>(span).count() % 60; }
std::int64_t Seconds(TimeSpan span) { return std::chrono::duration_cast<std::chrono::seconds>(span).count() % 60; }

}  // namespace

void RivetUtils::Log(std::string_view message) { engine::Log::Info("[RIVET] {}", message); }
void RivetUtils::LogVerbose(std::string_view message) { engine::Log::Info("+[RIVET] {}", message); }
void RivetUtils::LogError(std::string_view message) { engine::Log::Error("[RIVET] {}", message); }
void RivetUtils::LogException(const std::exception_ptr& error) {
    engine::Log::Write(engine::LogLevel::Exception, TextOf(error));
}

std::string RivetUtils::TextOf(const std::exception_ptr& error) {
    if (!error) return {};
    try {
        // What an exception_ptr holds can only be looked at by throwing and catching it again.
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        std::string text = fmt::format("{}: {}", engine::TypeNameOf(typeid(exception)), exception.what());
        const auto* own = dynamic_cast<const RivetException*>(&exception);
        // Calls itself for each cause, so a chain of failures reads from the outermost to the
        // first, one below the other. It ends at an exception that carries no cause.
        if (own && own->Cause()) text += "\n  because of " + TextOf(own->Cause());
        return text;
    } catch (...) { return "something that is no exception"; }
}

std::string RivetUtils::ElapsedFromTimeSpan(TimeSpan span) {
    // Only the part below a second: 65250 ms become "1 min 5 secs 250 ms".
    const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(span).count() % 1000;
    return fmt::format("{} min {} secs {} ms", Minutes(span), Seconds(span), milliseconds);
}

std::string RivetUtils::ElapsedFromTimeSpanShort(TimeSpan span) {
    return fmt::format("{}m {}s", Minutes(span), Seconds(span));
}

std::int32_t RivetUtils::GetChecksum(std::string_view text) {
    std::uint32_t sum = 2166136261u;
    // Unsigned arithmetic lets the product wrap around at 32 bits. The cast keeps letters above
    // 127 from being extended with their sign, so the sum doesn't depend on whether char is
    // signed.
    for (const char letter : text) sum = (sum ^ static_cast<unsigned char>(letter)) * 16777619u;
    return static_cast<std::int32_t>(sum);
}

}  // namespace Velmora::Rivet
