/*
 * Passes log4cxx's entries on to the engine's log and defines the added verbose level. The macros
 * register both classes with the library so that a configuration document can name them.
 */
#include "core/log/engine_log_appender.h"

#include <log4cxx/helpers/transcoder.h>
#include <log4cxx/layout.h>
#include <log4cxx/spi/loggingevent.h>

#include "engine/base/log.h"

// The macros name the library's classes from outside.
using namespace log4cxx;
IMPLEMENT_LOG4CXX_LEVEL(VerboseLevel)
IMPLEMENT_LOG4CXX_OBJECT(EngineLogAppender)

namespace log4cxx {

LevelPtr VerboseLevel::Get() {
    static const LevelPtr level = std::make_shared<VerboseLevel>();
    return level;
}

void EngineLogAppender::append(const spi::LoggingEventPtr& event, helpers::Pool& pool) {
    const int level = event->getLevel()->toInt();
    // OFF is a threshold for silencing a log, not a level for entries.
    if (level >= Level::OFF_INT) return;
    LogString text = event->getRenderedMessage();
    // The layout's output replaces the bare message. It is appended to the text, hence the
    // clearing first.
    if (const LayoutPtr layout = getLayout()) {
        text.clear();
        layout->format(text, event, pool);
    }
    // Fatal entries become errors too, while info, debug and verbose all become Info.
    const auto engineLevel = level >= Level::ERROR_INT  ? engine::LogLevel::Error
                             : level >= Level::WARN_INT ? engine::LogLevel::Warning
                                                        : engine::LogLevel::Info;
    std::string plain;
    helpers::Transcoder::encode(text, plain);
    engine::Log::Write(engineLevel, plain);
}

}  // namespace log4cxx
