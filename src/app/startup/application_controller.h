#pragma once

#include "engine/base/describe.h"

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

// Sets the pace of the game.
class ApplicationController {
public:
    explicit ApplicationController(ApplicationDataProvider& applicationDataProvider);
};

}  // namespace Velmora
