/*
 * Chooses the sound for each step of a cascade. Every set has its own list of queued times and a
 * count of those executed. QueuePlay sorts the list and marks the entries that may be heard, and
 * ExecutePlay takes the next entry by its count. Entries are matched by position and not by time,
 * so the calls to ExecutePlay must come in the order of the queued times.
 */
#include "board/view/playback/cascade_audio_player.h"

#include <algorithm>
#include <cmath>

#include "core/utils/log_utils.h"

namespace Velmora::Grid {

CascadeAudioPlayer::CascadeAudioPlayer(AudioDispatcher& audioDispatcher, const Settings& settings)
    : m_audioDispatcher(audioDispatcher) {
    for (const CascadeSet& set : settings.CascadeSets) {
        // Sets without sounds stay out of the map, so the size less one in ExecutePlay cannot wrap
        // around.
        if (set.AudioTriggers.empty()) LogUtils::ErrorLog(fmt::format("The cascade set {} has no sounds", set.Key));
        else m_activeSets.emplace(set.Key, ActiveCascadeSet{set, {}, 0});
    }
}

CascadeAudioPlayer::ActiveCascadeSet* CascadeAudioPlayer::Find(const std::string& key) {
    ActiveCascadeSet* set = m_activeSets.Find(key);
    if (!set) LogUtils::ErrorLog(fmt::format("There is no cascade set {}", key));
    return set;
}

void CascadeAudioPlayer::QueuePlay(const std::string& key, float time) {
    ActiveCascadeSet* set = Find(key);
    if (!set) return;
    set->PendingTriggers.push_back({time, false});
    set->Squash();
}

void CascadeAudioPlayer::ExecutePlay(const std::string& key) {
    ActiveCascadeSet* set = Find(key);
    if (!set) return;
    // The count also rises for a silent entry. If two are squashed, the first is silent and the
    // second plays the second sound.
    const std::size_t index = set->CascadeIndex++;
    if (index >= set->PendingTriggers.size() || !set->PendingTriggers[index].ShouldPlay) return;
    const auto& triggers = set->CascadeSet.AudioTriggers;
    // With three sounds, the fifth entry has index 4 and plays the one at index 2.
    m_audioDispatcher.Play(triggers[std::min(index, triggers.size() - 1)]);
}

void CascadeAudioPlayer::ResetForNextStage() {
    for (auto& [key, set] : m_activeSets) {
        set.PendingTriggers.clear();
        set.CascadeIndex = 0;
    }
}

void CascadeAudioPlayer::ActiveCascadeSet::Squash() {
    std::stable_sort(PendingTriggers.begin(), PendingTriggers.end(),
                     [](const auto& a, const auto& b) { return a.Time < b.Time; });
    // Halves go to the even neighbour, as nearbyint has it.
    const auto groupOf = [this](const PendingTrigger& trigger) {
        return std::nearbyint(trigger.Time / CascadeSet.SquashTime);
    };
    const bool squashes = CascadeSet.SquashBehaviour == SquashBehaviour::SquashAndPickMax && CascadeSet.SquashTime > 0;
    for (std::size_t i = 0; i < PendingTriggers.size(); ++i) {
        // With a squash time of 0.1, the times 0.46 and 0.54 both round to group 5, and 0.56 falls
        // into group 6. So 0.46 is silent and the other two are heard.
        const bool isLastOfGroup =
            i + 1 == PendingTriggers.size() || groupOf(PendingTriggers[i]) != groupOf(PendingTriggers[i + 1]);
        // All marks are set anew, since a later arrival can take over as the last of its group.
        PendingTriggers[i].ShouldPlay = !squashes || isLastOfGroup;
    }
}

}  // namespace Velmora::Grid
