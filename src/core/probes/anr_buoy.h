#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/utils/date_time.h"
#include "engine/scene/component.h"

namespace Velmora {

// Something that can tell what it is doing, for the report on a stall.
class IANRSource {
public:
    virtual ~IANRSource() = default;
    virtual std::string GetActivityString() = 0;
};

// Notices when the game stood still between two frames, and tells what was going on.
class ANRBuoy : public engine::Component {
public:
    void AddANRSource(IANRSource& source) { m_activitySources.push_back(&source); }
    void RemoveANRSource(IANRSource& source) { std::erase(m_activitySources, &source); }

    // The highest level that a gap reaches; none for a short one.
    std::optional<int> GetAlertLevel(int milliseconds) const;
    std::string GetAlertLog(int level, int milliseconds) const;

protected:
    void Update() override;

private:
    std::string GetAlertLevelName(int level) const;
    engine::Color GetAlertLevelColor(int level) const;
    std::string GetActivityString() const;

    std::vector<int> m_alertMS{100, 500, 1000, 5000};  // one gap for each level
    std::vector<engine::Color> m_alertColors;
    std::vector<std::string> m_alertNames;
    std::optional<double> m_lastUpdate;
    std::vector<std::string> m_previousActivity;
    std::vector<std::string> m_currentActivity;
    std::vector<IANRSource*> m_activitySources;
    DESCRIBE(ANRBuoy, (engine::Component), m_alertMS, m_alertColors, m_alertNames)
};

}  // namespace Velmora
