#pragma once

#include <log4cxx/appenderskeleton.h>
#include <log4cxx/level.h>

// The log library finds these classes by their plain names, which its macros take from classes in its own namespace.
namespace log4cxx {

// The level below debug, for logs of every request and answer.
class VerboseLevel : public Level {
    DECLARE_LOG4CXX_LEVEL(VerboseLevel)

public:
    static constexpr int k_value = TRACE_INT;

    VerboseLevel() : Level(k_value, LOG4CXX_STR("VERBOSE"), 7) {}
    static LevelPtr Get();
    static LevelPtr toLevelLS(const LogString&) { return Get(); }
    static LevelPtr toLevel(int) { return Get(); }
};

// Hands the entries of the shared libraries to the engine's log.
class EngineLogAppender : public AppenderSkeleton {
public:
    DECLARE_LOG4CXX_OBJECT(EngineLogAppender)
    BEGIN_LOG4CXX_CAST_MAP()
    LOG4CXX_CAST_ENTRY(EngineLogAppender)
    LOG4CXX_CAST_ENTRY_CHAIN(AppenderSkeleton)
    END_LOG4CXX_CAST_MAP()

    void append(const spi::LoggingEventPtr& event, helpers::Pool& pool) override;
    void close() override {}
    bool requiresLayout() const override { return false; }
};

}  // namespace log4cxx
