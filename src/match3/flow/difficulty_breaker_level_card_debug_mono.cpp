#include "core/persistence/settings/global_remote_settings_provider.h"
#include "engine/scene/scene.h"
#include "match3/game/match_level_difficulty_breaker_debugger.h"
#include "match3/settings/match_level_difficulty_breaker_settings_model.h"
#include "ui/text/localised_text.h"

namespace Velmora::MatchThree {

// A tester's button on the card of a level: says which help he has forced, and takes the next one. Nobody else sees it.
class DifficultyBreakerLevelCardDebugMono : public engine::Component {
public:
    void OnButtonPressed() {
        const auto settings = m_settings->GetDataModelCopy<MatchLevelDifficultyBreakerSettingsModel>();
        if (settings)
            MatchLevelDifficultyBreakerDebugger::IncrementForceTierLevel(
                static_cast<int>(settings->Config.Tiers.size()));
        UpdateLabel();
    }

protected:
    void OnCreated() override { GetObject().SetActive(MatchLevelDifficultyBreakerDebugger::IsForcingTierLevel()); }
    void OnStart() override { UpdateLabel(); }

private:
    void UpdateLabel() { m_label->SetText(std::to_string(MatchLevelDifficultyBreakerDebugger::ForceTierLevel())); }

    engine::Ref<UI::LocalisedText> m_label;
    engine::Inject<GlobalRemoteSettingsProvider> m_settings;
    DESCRIBE(DifficultyBreakerLevelCardDebugMono, (engine::Component), m_label, OnButtonPressed)
};
REGISTER_COMPONENT(DifficultyBreakerLevelCardDebugMono);

}  // namespace Velmora::MatchThree
