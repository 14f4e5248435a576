#pragma once

#include <string>
#include <vector>

#include "engine/base/json_mapping.h"

namespace Velmora {

// Sounds that are muted and faded together.
enum class NamedAudioGroup { Music, Sfx, Dialog, Cinematic, CaseBrowser, Renovation };
DESCRIBE_ENUM(NamedAudioGroup, Music, Sfx, Dialog, Cinematic, CaseBrowser, Renovation)
inline const std::vector<NamedAudioGroup> k_allAudioGroups{NamedAudioGroup::Music,       NamedAudioGroup::Sfx,
                                                           NamedAudioGroup::Dialog,      NamedAudioGroup::Cinematic,
                                                           NamedAudioGroup::CaseBrowser, NamedAudioGroup::Renovation};

// What the game asks of whatever makes the sounds. Sounds go by the names of their events; times are in seconds.
class IAudioService {
public:
    virtual ~IAudioService() = default;
    virtual void MuteGroup(NamedAudioGroup group, bool value) = 0;
    virtual void MuteGroups(const std::vector<NamedAudioGroup>& groups, bool value) = 0;
    virtual bool IsGroupMuted(NamedAudioGroup group) const = 0;
    virtual void FadeOutMusic(float seconds) = 0;
    virtual void FadeInMusic(float seconds) = 0;
    virtual void FadeOutSFX(float seconds) = 0;
    virtual void FadeInSFX(float seconds) = 0;
    virtual void FadeOutSound(const std::string& soundID) = 0;
    virtual void FadeInSound(const std::string& soundID) = 0;
    virtual void PlaySound(const std::string& soundID) = 0;
    // False when the sound was not playing.
    virtual bool StopSound(const std::string& soundID) = 0;
    // Mixing presets make groups softer while they are on.
    virtual void AddPreset(const std::string& preset) = 0;
    virtual void RemovePreset(const std::string& preset) = 0;
    virtual bool IsPlayingAudio(NamedAudioGroup group) const = 0;
    // Whatever the group plays goes on from this moment of its sound.
    virtual void SetTime(NamedAudioGroup group, float seconds) = 0;
    // Leaves only this group and the faded music to be heard.
    virtual void SetSoloGroup(NamedAudioGroup group, bool soloActive) = 0;
};

}  // namespace Velmora
