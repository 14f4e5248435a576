/*
 * Decides whether a hidden-object scene can be played again and describes it for the panel. Find
 * checks hearts, energy and prerequisites first, then fills the model from the level that
 * LastLevelToReplay names. Levels, states and prices are read anew at each call.
 */
#include "world/ui/cross_feature/replay_pastime.h"

#include <algorithm>

#include "hidden_object/replay/event_based_hog_replay_data.h"
#include "hidden_object/replay/hog_manager.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

std::string ReplayPastime::LastLevelToReplay() const {
    std::string last;
    for (const std::string& level : m_levels.GetBrowsableLevels()) {
        // A later match replaces an earlier one, so the last in browsing order wins; the result is
        // empty when none is Unlocked.
        if (m_replays.GetHogReplayState(level) == ReplayState::Unlocked) last = level;
    }
    return last;
}

std::optional<int> ReplayPastime::LowestReplayPrice() const {
    std::optional<int> lowest;
    for (const std::string& level : m_levels.GetBrowsableLevels()) {
        // Relies on the order of ReplayState: states above Unlocked count here too, though
        // LastLevelToReplay passes them over.
        if (m_replays.GetHogReplayState(level) < ReplayState::Unlocked) continue;
        const int price =
            HiddenObject::EnergyIn(m_replays.GetPricesForMasteryLevel(m_replays.GetHogReplayMasteryLevel(level)));
        // The first price stands in for the missing minimum: 30, 20, 25 give 30, then 20, then 20.
        lowest = std::min(lowest.value_or(price), price);
    }
    return lowest;
}

bool ReplayPastime::HasEnergyToReplay() const {
    const auto price = LowestReplayPrice();
    // Without a price the answer is no, even with unlimited energy.
    return price && (m_energy.IsInfinite() || m_energy.TryGetItemQuantityForResource().value_or(0) >= *price);
}

// A scene of an event belongs to no task; the event brings its picture.
engine::SpriteRef ReplayPastime::PictureOf(const HiddenObject::HOGLevelDescription& level) const {
    if (const auto* event = m_eventScenes.TryGetEventBasedHOGReplayData(level.id)) return event->Thumbnail;
    if (level.taskIds.empty()) return nullptr;
    return m_assetProvider.TryGetResolvedAsset<engine::SpriteRef>(level.taskIds.front(), "replayThumbnail")
        .value_or(nullptr);
}

std::optional<UI::CrossFeaturePanelModel> ReplayPastime::Find() const {
    if (m_matchThree.HasHeart() || !HasEnergyToReplay() ||
        !m_prerequisites.AreAllPrerequisitesMet(m_replays.Settings().UnlockPrerequisites))
        return {};
    const HiddenObject::HOGLevelDescription* level = m_levels.GetLevelDescription(LastLevelToReplay());
    if (!level || level->filenames.empty()) return {};
    return UI::CrossFeaturePanelModel{
        "T[MEANWHILE]",
        m_assetProvider.TryGetResolvedAsset<std::string>(level->filenames.front(), "introTitle").value_or(""),
        "I[MEANWHILE_SCENE]", level->id,
        [picture = PictureOf(*level)](const std::string&, std::shared_ptr<Content::CASK>&) { return picture; }};
}

}  // namespace Velmora
