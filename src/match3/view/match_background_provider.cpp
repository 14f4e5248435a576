#include "match3/view/match_background_provider.h"

#include <algorithm>

#include "match3/levels/match_three_transition_defs.h"
#include "match3/settings/match_three_game_settings_model.h"

namespace Velmora::MatchThree {

engine::SpriteRef MatchBackgroundProvider::RequestBackgroundSprite() const {
    if (IsStoryLevel()) return StoryBackground();
    const std::string path = GetFallbackBackgroundPath();
    const auto sprite = m_contentAbstractionSystem.GetVirtualResourceInfo(path)
                            ? m_contentAbstractionSystem.LoadAsset<const engine::Sprite>(path)
                            : nullptr;
    return sprite ? engine::SpriteRef(sprite) : StoryBackground();
}

std::string MatchBackgroundProvider::GetFallbackBackgroundPath() const {
    return "MATCH/BG/" + m_remoteSettings.GetSettingsData<MatchThreeGameSettingsModel>()->fallbackBackgroundName;
}

bool MatchBackgroundProvider::IsStoryLevel() const {
    namespace Defs = MatchThreeTransitionDefs;
    const auto& parameters = m_transitionService.SceneParameters;
    const auto source =
        parameters ? parameters->TryGetParameterOfType<std::string>(Defs::MatchBackgroundSource) : std::nullopt;
    return source.value_or(Defs::Standard) == Defs::Standard;
}

engine::SpriteRef MatchBackgroundProvider::StoryBackground() const {
    if (m_settings.backgrounds.empty()) return {};
    const int turn = std::max(m_levelConfiguration.LevelIndex() - 1, 0) / std::max(m_settings.levelsForEach, 1);
    return m_settings.backgrounds[static_cast<std::size_t>(turn) % m_settings.backgrounds.size()];
}

}  // namespace Velmora::MatchThree
