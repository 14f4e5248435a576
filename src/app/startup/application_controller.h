#pragma once

#include <deque>
#include <string>

#include "engine/base/container.h"
#include "engine/scene/component.h"
#include "engine/ui/label.h"

namespace Velmora {

// What applies to the whole application, from "Settings/Application". Changes last until the game ends.
class ApplicationDataProvider {
public:
    struct Settings {
        int frameRate = 60;
        bool showFPS = false;
        bool showConsole = false;
        DESCRIBE(Settings, (), frameRate, showFPS, showConsole)
    };

    explicit ApplicationDataProvider(Settings& settings) : m_settings(settings) {}

    int FrameRate() const { return m_settings.frameRate; }
    bool ShowFPS() const { return m_settings.showFPS; }
    void SetShowFPS(bool shows) { m_settings.showFPS = shows; }
    bool ShowConsole() const { return m_settings.showConsole; }
    void SetShowConsole(bool shows) { m_settings.showConsole = shows; }

private:
    Settings& m_settings;
};

// Sets the pace of the game, and puts up what fault finders read over the picture as soon as the settings ask for it.
class ApplicationController : public engine::IUpdatable {
public:
    explicit ApplicationController(ApplicationDataProvider& applicationDataProvider);
    void Update() override;

private:
    ApplicationDataProvider& m_applicationDataProvider;
    engine::Ref<engine::Component> m_readout;
};

// The frame rate and the last entries of the log, over everything else.
class ApplicationReadout : public engine::Component {
protected:
    void OnCreated() override;
    void Update() override;
    void OnDestroyed() override;

private:
    static constexpr std::size_t k_lines = 14;
    struct Entries;  // written from any thread

    engine::Ref<engine::Label> m_frameRate;
    engine::Ref<engine::Label> m_console;
    engine::Inject<ApplicationDataProvider> m_applicationDataProvider;
    std::shared_ptr<Entries> m_entries;
    int m_listener = 0;
    int m_frames = 0;
    double m_countingSince = 0;
    DESCRIBE(ApplicationReadout, (engine::Component), m_frameRate, m_console)
};

}  // namespace Velmora
