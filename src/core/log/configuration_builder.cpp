/*
 * Builds the XML text that configures log4cxx. The setters only collect appenders, references and
 * levels, and BuildXml turns them into a document without changing them, so it can be called
 * again. Each appender writes the inside of its own element, while the builder adds the element
 * around it.
 */
#include "core/log/configuration_builder.h"

#include "core/log/debug_manager.h"

namespace Velmora {

namespace {

// Looks at each input character once, so the ampersand of an entity it has just written is not
// escaped again. Apostrophes pass unchanged, which is enough because the attributes built here
// stand in double quotes.
std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        switch (c) {
            case '&': escaped += "&amp;"; break;
            case '<': escaped += "&lt;"; break;
            case '>': escaped += "&gt;"; break;
            case '"': escaped += "&quot;"; break;
            default: escaped += c;
        }
    }
    return escaped;
}

// The log library does not know the lowest level by itself, so its class is named beside it.
std::string LevelElement(LogLevel level) {
    // The class named here must match the one that engine_log_appender.cpp registers with the
    // library.
    return fmt::format("<level value=\"{}\"{}/>", ToConfigurationString(level),
                       level == LogLevel::Verbose ? " class=\"VerboseLevel\"" : "");
}

}  // namespace

std::string ToConfigurationString(LogLevel level) {
    switch (level) {
        case LogLevel::Verbose: return "VERBOSE";
        case LogLevel::Warn: return "WARN";
        case LogLevel::Error: return "ERROR";
        case LogLevel::Fatal: return "FATAL";
        // Info ends up here, as would a value outside the enumeration.
        default: return "INFO";
    }
}

// Pattern and threshold are independent of each other. With neither set the result is empty, and
// the appender's element has no content.
std::string AppenderDefinition::ToXml() const {
    std::string xml;
    if (m_layoutPattern) {
        xml += fmt::format("<layout class=\"PatternLayout\"><param name=\"ConversionPattern\" value=\"{}\"/></layout>",
                           Escaped(*m_layoutPattern));
    }
    if (m_logThreshold) {
        xml += fmt::format("<param name=\"Threshold\" value=\"{}\"/>", ToConfigurationString(*m_logThreshold));
    }
    return xml;
}

ConfigurationBuilder& ConfigurationBuilder::AddAppender(const std::string& appenderRef,
                                                        std::shared_ptr<AppenderDefinition> appender) {
    static const auto debug = DebugManager::GetDebug<ConfigurationBuilder>();
    debug->Assert().IsFalse(m_appenders.contains(appenderRef), "an appender of this name is there already");
    // Where the assert provider does not stop, a second appender of the same name replaces the
    // first.
    m_appenders[appenderRef] = std::move(appender);
    return *this;
}

ConfigurationBuilder& ConfigurationBuilder::AttachAppenderToRoot(const std::string& appenderRef) {
    static const auto debug = DebugManager::GetDebug<ConfigurationBuilder>();
    debug->Assert().IsTrue(m_appenders.contains(appenderRef), "there is no appender of this name");
    // Only the name is kept. Attaching the same name twice writes two references.
    m_rootAppenderRefs.push_back(appenderRef);
    return *this;
}

ConfigurationBuilder& ConfigurationBuilder::SetRootLogLevel(LogLevel level) {
    m_rootLogLevel = level;
    return *this;
}

ConfigurationBuilder& ConfigurationBuilder::SetLogLevelForType(const std::string& className, LogLevel level) {
    m_customLoggers[className] = level;
    return *this;
}

std::string ConfigurationBuilder::BuildXml() const {
    std::string xml =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
        "<log4j:configuration xmlns:log4j=\"http://jakarta.apache.org/log4j/\">\n";
    for (const auto& [name, appender] : m_appenders) {
        xml += fmt::format("<appender class=\"{}\" name=\"{}\">{}</appender>\n", Escaped(appender->Type()),
                           Escaped(name), appender->ToXml());
    }
    // Without a call to SetRootLogLevel this is Verbose, the lowest of the five levels.
    xml += "<root>" + LevelElement(m_rootLogLevel);
    for (const std::string& ref : m_rootAppenderRefs) xml += fmt::format("<appender-ref ref=\"{}\"/>", Escaped(ref));
    xml += "</root>\n";
    for (const auto& [name, level] : m_customLoggers) {
        // These loggers get a level but no appender. Their entries reach the root's appenders
        // because the library passes them up by default, and the level set here decides for its
        // class: with the root at Info, a class at Verbose still writes its verbose entries.
        xml += fmt::format("<logger name=\"{}\">{}</logger>\n", Escaped(name), LevelElement(level));
    }
    return xml + "</log4j:configuration>\n";
}

}  // namespace Velmora
