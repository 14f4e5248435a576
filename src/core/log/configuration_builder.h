#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/base/type_info.h"

namespace Velmora {

enum class LogLevel { Verbose, Info, Warn, Error, Fatal };

// "VERBOSE", "INFO", "WARN", "ERROR", "FATAL"
std::string ToConfigurationString(LogLevel level);

// Describes where log entries go.
class AppenderDefinition {
public:
    virtual ~AppenderDefinition() = default;
    // The class that writes the entries.
    virtual std::string Type() const = 0;
    // What stands inside the appender's element.
    virtual std::string ToXml() const;

    void SetLayoutPattern(std::string pattern) { m_layoutPattern = std::move(pattern); }
    void SetLogThreshold(LogLevel threshold) { m_logThreshold = threshold; }

private:
    std::optional<std::string> m_layoutPattern;
    std::optional<LogLevel> m_logThreshold;
};

// Entries go to the engine's log, as they are.
class EngineAppenderDefinition : public AppenderDefinition {
public:
    std::string Type() const override { return "EngineLogAppender"; }
    std::string ToXml() const override { return {}; }
};

// Writes the document that sets up the logs of the shared libraries.
//
//     DebugManager::Initialise(ConfigurationBuilder()
//         .AddAppender("EngineAppender", std::make_shared<EngineAppenderDefinition>())
//         .SetRootLogLevel(LogLevel::Info)
//         .SetLogLevelForType<ConnectivityService>(LogLevel::Verbose)
//         .AttachAppenderToRoot("EngineAppender")
//         .BuildXml());
class ConfigurationBuilder {
public:
    ConfigurationBuilder& AddAppender(const std::string& appenderRef, std::shared_ptr<AppenderDefinition> appender);
    ConfigurationBuilder& AttachAppenderToRoot(const std::string& appenderRef);
    ConfigurationBuilder& SetRootLogLevel(LogLevel level);
    template <class T>
    ConfigurationBuilder& SetLogLevelForType(LogLevel level) {
        return SetLogLevelForType(engine::TypeName<T>(), level);
    }
    ConfigurationBuilder& SetLogLevelForType(const std::string& className, LogLevel level);
    std::string BuildXml() const;

private:
    engine::OrderedMap<std::string, std::shared_ptr<AppenderDefinition>> m_appenders;
    engine::OrderedMap<std::string, LogLevel> m_customLoggers;
    std::vector<std::string> m_rootAppenderRefs;
    LogLevel m_rootLogLevel = LogLevel::Verbose;
};

}  // namespace Velmora
