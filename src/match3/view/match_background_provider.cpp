/*
 * Picks the picture behind the board and the music that belongs to it. The source of the level
 * decides which path is tried: the story's choice, or for other sources the fallback named in the
 * settings. If that yields no picture that has come, the configured pictures take turns by level.
 */
#include "match3/view/match_background_provider.h"

#include <algorithm>

#include "engine/graphics/picture_folders.h"
#include "match3/levels/match_three_transition_defs.h"
#include "match3/settings/match_three_game_settings_model.h"

namespace Velmora::MatchThree {

namespace Defs = MatchThreeTransitionDefs;

namespace {

// An empty reference counts as not come, so a failed Load also leads to NextInTurn.
bool HasCome(const engine::SpriteRef& sprite) { return sprite && engine::PictureFolders::HasCome(*sprite); }

}  // namespace

engine::SpriteRef MatchBackgroundProvider::RequestBackgroundSprite() const {
    const std::string source = BackgroundSource();
    std::string path;
    if (source == Defs::Standard) {
        if (m_storyBackgrounds) path = m_storyBackgrounds->GetBackgroundForType(TaskSourceType::Main);
    } else if (source == Defs::SeasonPass && m_storyBackgrounds) {
        path = m_storyBackgrounds->GetBackgroundForType(TaskSourceType::SeasonPassEvent);
        if (path.empty()) path = m_storyBackgrounds->GetFallbackBackgroundForType(TaskSourceType::SeasonPassEvent);
    }
    // Standard levels skip this fallback and go straight to the pictures in turn when the story
    // has chosen none.
    if (path.empty() && source != Defs::Standard) path = GetFallbackBackgroundPath();
    const engine::SpriteRef sprite = Load(path);
    return HasCome(sprite) ? sprite : NextInTurn();
}

std::string MatchBackgroundProvider::GetFallbackBackgroundPath() const {
    return "MATCH/BG/" + m_remoteSettings.GetSettingsData<MatchThreeGameSettingsModel>()->fallbackBackgroundName;
}

std::string MatchBackgroundProvider::BackgroundSource() const {
    const auto& parameters = m_transitionService.SceneParameters;
    if (const auto source =
            parameters ? parameters->TryGetParameterOfType<std::string>(Defs::MatchBackgroundSource) : std::nullopt)
        return *source;
    // Reading the latch clears it, so it is read only when the scene parameters name no source.
    const std::string latch = m_storyBackgrounds ? m_storyBackgrounds->GetAndClearTaskSourceTypeLatch() : "";
    return latch.empty() ? Defs::Standard : latch;
}

engine::SpriteRef MatchBackgroundProvider::Load(const std::string& path) const {
    if (path.empty() || !m_contentAbstractionSystem.GetVirtualResourceInfo(path)) return {};
    return engine::SpriteRef(m_contentAbstractionSystem.LoadAsset<const engine::Sprite>(path));
}

engine::SpriteRef MatchBackgroundProvider::NextInTurn() const {
    if (m_settings.backgrounds.empty()) return {};
    // At level 12 with five levels for each, (12 - 1) / 5 gives 2, the third picture. Of three
    // pictures, level 16 gets turn 3 and so the first again. The lower bounds keep the turn from
    // being negative and the divisor from being 0.
    const int turn = std::max(m_levelConfiguration.LevelIndex() - 1, 0) / std::max(m_settings.levelsForEach, 1);
    const std::size_t count = m_settings.backgrounds.size(), first = static_cast<std::size_t>(turn) % count;
    for (std::size_t i = 0; i < count; ++i) {
        const engine::SpriteRef& next = m_settings.backgrounds[(first + i) % count];
        if (HasCome(next)) return next;
    }
    // None has come yet, so the one whose turn it is gets returned all the same.
    return m_settings.backgrounds[first];
}

std::string MatchBackgroundProvider::MusicFor(const engine::SpriteRef& background) const {
    const auto found = std::ranges::find(m_settings.backgrounds, background);
    // For a picture outside the list this is the number of backgrounds, which finds no music as
    // long as that list isn't the longer one.
    const auto index = static_cast<std::size_t>(found - m_settings.backgrounds.begin());
    return index < m_settings.music.size() ? m_settings.music[index] : std::string();
}

}  // namespace Velmora::MatchThree
