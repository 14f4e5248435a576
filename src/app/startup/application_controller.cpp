#include "app/startup/application_controller.h"

#include <mutex>

#include "engine/app/main_loop.h"
#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "engine/scene/object.h"
#include "engine/scene/template.h"

namespace Velmora {

REGISTER_COMPONENT(ApplicationReadout);

ApplicationController::ApplicationController(ApplicationDataProvider& applicationDataProvider)
    : m_applicationDataProvider(applicationDataProvider) {
    engine::MainLoop::SetFrameRate(applicationDataProvider.FrameRate());
}

void ApplicationController::Update() {
    const bool isWanted = m_applicationDataProvider.ShowFPS() || m_applicationDataProvider.ShowConsole();
    if (!isWanted || m_readout) return;
    ApplicationReadout* readout = engine::Instantiate<ApplicationReadout>("Prefabs/UI/ApplicationReadout");
    if (!readout) return;
    readout->GetObject().KeepAcrossScenes();
    m_readout = readout;
}

struct ApplicationReadout::Entries {
    std::mutex mutex;
    std::deque<std::string> lines;
};

void ApplicationReadout::OnCreated() {
    m_entries = std::make_shared<Entries>();
    m_listener = engine::Log::AddListener([entries = m_entries](engine::LogLevel, const std::string& text) {
        const std::lock_guard guard(entries->mutex);
        entries->lines.push_back(text.substr(0, text.find('\n')));
        if (entries->lines.size() > k_lines) entries->lines.pop_front();
    });
}

void ApplicationReadout::OnDestroyed() { engine::Log::RemoveListener(m_listener); }

void ApplicationReadout::Update() {
    if (m_console) {
        std::string text;
        const std::lock_guard guard(m_entries->mutex);
        for (const std::string& line : m_entries->lines) text += line + "\n";
        m_console->SetText(m_applicationDataProvider->ShowConsole() ? text : "");
    }
    ++m_frames;
    const double now = engine::Time::RealNow(), seconds = now - m_countingSince;
    if (!m_frameRate || seconds < 0.5) return;
    m_frameRate->SetText(m_applicationDataProvider->ShowFPS() ? fmt::format("{:.0f}", m_frames / seconds) : "");
    m_frames = 0;
    m_countingSince = now;
}

}  // namespace Velmora
