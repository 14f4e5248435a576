/*
 * Turns a level and the player's record of it into the texts, picture and mastery of a card. Setup
 * stores the numbers and lets ResolveAssets find title and picture before it ends in ToState,
 * because the texts are written there from what was stored. Later changes of state go through
 * ToState too, so texts and look change together.
 */
#include "world/ui/replays/hog_list_view_entry.h"

#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(HOGListViewEntry);

void HOGListViewEntry::Setup(const HiddenObject::HOGLevelDescription& level,
                             const HiddenObjectLevelProgressModel& progress, int price) {
    m_levelId = level.id;
    // The level counts from 0: an unlockEpisode of 2 is shown as episode 3.
    m_unlockEpisode = level.unlockEpisode + 1;
    m_unlockChapter = level.unlockChapter + 1;
    ResolveAssets(level);
    if (m_priceText) m_priceText->SetText(std::to_string(price));
    if (m_masteryPanel) {
        m_masteryPanel->Setup(HiddenObject::MasteryScoreModel(level.masteryLevels));
        m_masteryPanel->SetScore(progress.MasteryScore);
    }
    ToState(std::string(engine::EnumName(progress.State)), true);
}

void HOGListViewEntry::ResolveAssets(const HiddenObject::HOGLevelDescription& level) {
    if (!level.filenames.empty()) {
        // The title comes from the first file of the level. If it has none, the level's id takes
        // its place.
        m_levelKey =
            m_assetProvider->TryGetResolvedAsset<std::string>(level.filenames.front(), "introTitle").value_or(level.id);
    }
    if (level.taskIds.empty()) return;
    const auto picture =
        m_assetProvider->TryGetResolvedAsset<engine::SpriteRef>(level.taskIds.front(), "replayThumbnail");
    if (picture) ShowThumbnail(*picture);
}

void HOGListViewEntry::ShowThumbnail(const engine::SpriteRef& picture) {
    if (m_thumbnail && picture) m_thumbnail->SetSprite(picture);
}

std::string HOGListViewEntry::GetRevealedStateName() const {
    return LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey("T[EPISODE_NUMBER]", "EPISODE",
                                                                     std::to_string(m_unlockEpisode));
}

void HOGListViewEntry::ToState(const std::string& state, bool skipIntro, std::function<void()> onComplete) {
    UpdateTexts(state);
    BrowserEntryView::ToState(state, skipIntro, std::move(onComplete));
}

void HOGListViewEntry::UpdateTexts(const std::string& state) {
    const UI::LocalisedText::Values place{
        {{"EPISODE", std::to_string(m_unlockEpisode)}, {"CHAPTER", std::to_string(m_unlockChapter)}}};
    // Only a revealed scene counts as locked. It hides its title and tells the episode and chapter
    // that open it; in other states the status is empty.
    const bool isLocked = state == engine::EnumName(ReplayState::Revealed);
    if (m_stateName) m_stateName->SetText(GetRevealedStateName());
    if (m_levelName) m_levelName->Populate(isLocked ? "T[LOCKED]" : m_levelKey);
    if (!m_statusText) return;
    if (isLocked) m_statusText->Populate("T[EPISODE_CHAPTER]", place);
    else m_statusText->SetText("");
}

}  // namespace Velmora
