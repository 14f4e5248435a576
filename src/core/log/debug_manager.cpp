/*
 * Connects IDebug to log4cxx and keeps breadcrumbs until somebody listens. GetDebug wraps the
 * library's logger of a class name, and Initialise applies a configuration by way of a file in the
 * cache folder. Because the library keeps one logger for each name, new levels also reach wrappers
 * that were handed out before. Breadcrumbs go straight to the listener if there is one, and
 * otherwise into a short queue that SetBreadcrumbListener empties.
 */
#include "core/log/debug_manager.h"

#include <log4cxx/logger.h>
#include <log4cxx/xml/domconfigurator.h>

#include "core/log/engine_log_appender.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace Velmora {

namespace {

constexpr std::size_t k_mostUnsentBreadcrumbs = 10;

// Writes through the log library's logger of the class's name.
class StandardDebugProvider : public IDebug {
public:
    explicit StandardDebugProvider(const std::string& className) : m_logger(log4cxx::Logger::getLogger(className)) {}

    IAssertProvider& Assert() override { return m_assert; }
    // The library has no query of its own for this added level, so it is asked with the level
    // object.
    bool IsVerboseEnabled() const override { return m_logger->isEnabledFor(log4cxx::VerboseLevel::Get()); }
    bool IsErrorEnabled() const override { return m_logger->isErrorEnabled(); }

    void Verbose(const std::string& message) override { Write(log4cxx::VerboseLevel::Get(), message); }
    void Debug(const std::string& message) override { Write(log4cxx::Level::getDebug(), message); }
    void Info(const std::string& message, const std::exception* exception) override {
        Write(log4cxx::Level::getInfo(), message, exception);
    }
    void Warn(const std::string& message, const std::exception* exception) override {
        Write(log4cxx::Level::getWarn(), message, exception);
    }
    void Error(const std::string& message, const std::exception* exception) override {
        Write(log4cxx::Level::getError(), message, exception);
    }
    void Fatal(const std::string& message) override { Write(log4cxx::Level::getFatal(), message); }

private:
    // Entries of all levels pass through here. The level is checked first because forcedLog does
    // not check it, and an entry that is turned down takes its exception with it.
    void Write(const log4cxx::LevelPtr& level, const std::string& message, const std::exception* exception = nullptr) {
        if (!m_logger->isEnabledFor(level)) return;
        m_logger->forcedLog(level, message, log4cxx::spi::LocationInfo::getLocationUnavailable());
        // The library's entries can't carry exceptions.
        if (exception) engine::Log::Exception(m_logger->getName(), *exception);
    }

    log4cxx::LoggerPtr m_logger;
    EngineAssertProvider m_assert;
};

}  // namespace

// Each call makes a new wrapper, but wrappers of one name share the library's logger.
std::shared_ptr<IDebug> DebugManager::GetDebug(const std::string& className) {
    return std::make_shared<StandardDebugProvider>(className);
}

void DebugManager::Initialise(const std::string& configuration) {
    // The library reads its configuration from files only.
    const engine::Path file = engine::Folders::Cache() / "logging.xml";
    // Without the file there is nothing to apply, and the library stays configured as it was.
    if (!engine::Files::Write(file, configuration)) return;
    if (log4cxx::xml::DOMConfigurator::configure(file.string()) != log4cxx::spi::ConfigurationStatus::Configured) {
        engine::Log::Error("{}: the logs of the shared libraries could not be configured", file.string());
    }
}

void DebugManager::BreadcrumbLeft(const std::string& breadcrumb) {
    if (s_onBreadcrumbLeft) return s_onBreadcrumbLeft(breadcrumb);
    if (s_unsentBreadcrumbs.size() < k_mostUnsentBreadcrumbs) s_unsentBreadcrumbs.push_back(breadcrumb);
}

void DebugManager::SetBreadcrumbListener(BreadcrumbListener listener) {
    s_onBreadcrumbLeft = std::move(listener);
    // An empty listener only takes the old one away; breadcrumbs then gather in the queue again.
    if (!s_onBreadcrumbLeft) return;
    // The queue is emptied before the first call, so a later listener does not get the same
    // breadcrumbs again. They are delivered oldest first.
    for (const std::string& breadcrumb : std::exchange(s_unsentBreadcrumbs, {})) s_onBreadcrumbLeft(breadcrumb);
}

}  // namespace Velmora
