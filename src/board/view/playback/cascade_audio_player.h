#pragma once

#include <string>
#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "engine/base/describe.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Grid {

// Lets the sounds of a cascade rise: each one after the player's move is a step higher, and of several at once only the
// last is heard. Sounds are queued when the playback is built, and executed when their time has come.
class CascadeAudioPlayer {
public:
    static constexpr const char* k_matchCascadeSetKey = "MatchCascade";

    enum class SquashBehaviour { SquashAndPickMax, DontSquash };
    DESCRIBE_NESTED_ENUM(SquashBehaviour, SquashAndPickMax, DontSquash)
    struct CascadeSet {
        std::string Key;
        Grid::CascadeAudioPlayer::SquashBehaviour SquashBehaviour = SquashBehaviour::SquashAndPickMax;
        float SquashTime = 0.1f;
        std::vector<std::string> AudioTriggers;  // the last one repeats
        DESCRIBE(CascadeSet, (), Key, SquashBehaviour, SquashTime, AudioTriggers)
    };
    struct Settings {
        std::vector<CascadeSet> CascadeSets;
        DESCRIBE(Settings, (), CascadeSets)
    };

    CascadeAudioPlayer(AudioDispatcher& audioDispatcher, const Settings& settings);

    void QueuePlay(const std::string& key, float time);
    void ExecutePlay(const std::string& key);
    // Before each move of the player.
    void ResetForNextStage();

private:
    struct PendingTrigger {
        float Time;
        bool ShouldPlay;
    };
    struct ActiveCascadeSet {
        Grid::CascadeAudioPlayer::CascadeSet CascadeSet;
        std::vector<PendingTrigger> PendingTriggers;
        std::size_t CascadeIndex = 0;  // how many were started

        void Squash();
    };
    // None, with an error in the log, for a set that the settings lack.
    ActiveCascadeSet* Find(const std::string& key);

    AudioDispatcher& m_audioDispatcher;
    engine::OrderedMap<std::string, ActiveCascadeSet> m_activeSets;
};

}  // namespace Velmora::Grid
