#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// Plays sounds by name, in groups that are muted and faded together. Runs without a sound device keep the same time:
// whatever waits for a sound to end behaves alike.
class Audio {
public:
    using Voice = std::uint32_t;  // 0 is none

    // Opens the device, unless the run is silent. Without one the game goes on.
    static void Open(bool isSilent);
    static void Close();

    // Starts NAME.wav or NAME.ogg from the sounds folder. A missing sound is logged once.
    static Voice Play(std::string_view name, std::string_view group = "Sfx", bool loops = false, float volume = 1);
    static bool Exists(std::string_view name);
    static float Length(std::string_view name);

    static void Stop(Voice voice, float fadeSeconds = 0);
    static bool IsPlaying(Voice voice);
    static bool IsGroupPlaying(std::string_view group);
    // Seconds since the voice began.
    static float PlaybackTime(Voice voice);
    static void SetVolume(Voice voice, float volume, float fadeSeconds = 0);

    static void SetGroupMuted(std::string_view group, bool isMuted);
    static bool IsGroupMuted(std::string_view group);
    static void SetGroupVolume(std::string_view group, float volume, float fadeSeconds = 0);
    static float GroupVolume(std::string_view group);
    // Whatever the group plays goes on from this moment of its sound.
    static void SetGroupTime(std::string_view group, float seconds);

    // Gives back long sounds that nobody plays, nor played at the last call; they return when they are played again.
    static void ReleaseUnused();
    // How many lie in memory.
    static int CountLoaded();

    // For the main loop: moves fades on and forgets voices that ended. Sounds go on while the game's time stands still.
    static void Update();
};

}  // namespace engine
