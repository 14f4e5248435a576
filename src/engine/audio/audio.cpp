#include "engine/audio/audio.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include <SDL_mixer.h>

#include "engine/app/frame_diary.h"
#include "engine/base/files.h"
#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "engine/base/task.h"

namespace engine {

namespace {

constexpr int k_frequency = 44100;
constexpr int k_voices = 48;
constexpr std::uintmax_t k_largestReadAtOnce = 512 << 10;  // bytes; music and the like is read by workers

// A value on its way to another.
struct Fade {
    float from = 1, to = 1;
    double start = 0, seconds = 0;

    static Fade At(float value) { return {value, value, 0, 0}; }
    float Now() const {
        if (seconds <= 0) return to;
        const auto part = static_cast<float>(std::clamp((Time::RealNow() - start) / seconds, 0.0, 1.0));
        return from + (to - from) * part;
    }
    bool IsOver() const { return Time::RealNow() >= start + seconds; }
    void Aim(float value, float duration) { *this = {Now(), value, Time::RealNow(), duration}; }
};

struct Sound {
    std::shared_ptr<Mix_Chunk> chunk;
    float length = 0;
    bool exists = false;
    bool isBeingRead = false;
};

struct Group {
    bool isMuted = false;
    Fade volume;
};

struct PlayingVoice {
    Audio::Voice id;
    std::string group;
    const Sound* sound;
    double start;
    bool loops;
    Fade volume;
    bool endsWithFade = false;
    int channel = -1;
    bool awaitsSound = false;
};

struct Mixer {
    bool isOpen = false;
    Audio::Voice lastVoice = 0;
    std::unordered_map<std::string, Sound> sounds;
    std::map<std::string, Group, std::less<>> groups;
    std::vector<PlayingVoice> voices;
};

Mixer& State() {
    static Mixer mixer;
    return mixer;
}

Group& FindGroup(std::string_view name) {
    auto& groups = State().groups;
    const auto found = groups.find(name);
    return found != groups.end() ? found->second : groups[std::string(name)];
}

// The length of a plain WAV file, known before anybody decodes it.
float LengthOfWav(const Path& path, std::uintmax_t size) {
    constexpr std::uintmax_t k_header = 44;
    std::array<char, k_header> header{};
    if (size < k_header || !std::ifstream(path, std::ios::binary).read(header.data(), header.size())) return 0;
    std::uint32_t bytesPerSecond = 0;
    std::copy_n(header.data() + 28, 4, reinterpret_cast<char*>(&bytesPerSecond));
    return bytesPerSecond ? static_cast<float>(size - k_header) / static_cast<float>(bytesPerSecond) : 0;
}

std::shared_ptr<Mix_Chunk> ReadChunk(const Path& path) { return {Mix_LoadWAV(path.c_str()), Mix_FreeChunk}; }

void ApplyVolume(const PlayingVoice& voice) {
    if (voice.channel < 0) return;
    const Group& group = FindGroup(voice.group);
    const float volume = group.isMuted ? 0 : voice.volume.Now() * group.volume.Now();
    Mix_Volume(voice.channel, static_cast<int>(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

void StartChannel(PlayingVoice& voice) {
    // With all channels busy the sound is left out, but it keeps its time.
    if (voice.sound->chunk) voice.channel = Mix_PlayChannel(-1, voice.sound->chunk.get(), voice.loops ? -1 : 0);
}

// Voices that were started meanwhile join in when the sound is there.
Task<> ReadLater(std::string name, Path path) {
    const auto reading = OnWorker([path] { return ReadChunk(path); });
    auto chunk = co_await reading;
    const auto entry = State().sounds.find(name);
    if (entry == State().sounds.end()) co_return;
    entry->second.chunk = std::move(chunk);
    entry->second.isBeingRead = false;
    for (PlayingVoice& voice : State().voices) {
        if (voice.sound != &entry->second || !std::exchange(voice.awaitsSound, false)) continue;
        StartChannel(voice);
        ApplyVolume(voice);
    }
}

const Sound& Load(std::string_view name) {
    Mixer& mixer = State();
    const std::string key(name);
    const auto [entry, isNew] = mixer.sounds.try_emplace(key);
    Sound& sound = entry->second;
    if (!isNew) return sound;
    FrameDiary::Note("sound", name);
    const Path path = Folders::Content() / "sounds" / (key + ".wav");
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    sound.exists = !error;
    if (!sound.exists) {
        Log::Warning("There is no sound \"{}\"", name);
        return sound;
    }
    sound.length = LengthOfWav(path, size);
    if (!mixer.isOpen) return sound;
    if (size <= k_largestReadAtOnce) {
        sound.chunk = ReadChunk(path);
    } else {
        sound.isBeingRead = true;
        ReadLater(key, path).Forget();
    }
    return sound;
}

PlayingVoice* FindVoice(Audio::Voice id) {
    auto& voices = State().voices;
    const auto found = std::find_if(voices.begin(), voices.end(), [id](const auto& voice) { return voice.id == id; });
    return found == voices.end() ? nullptr : &*found;
}

// A channel may already carry the next sound when a voice's time is over, so only time decides.
bool HasEnded(const PlayingVoice& voice) {
    if (voice.endsWithFade) return voice.volume.IsOver();
    return !voice.loops && Time::RealNow() - voice.start >= voice.sound->length;
}

}  // namespace

void Audio::Open(bool isSilent) {
    if (isSilent || State().isOpen) return;
    if (Mix_OpenAudio(k_frequency, AUDIO_S16SYS, 2, 1024) != 0) {
        Log::Warning("No sound: {}", Mix_GetError());
        return;
    }
    Mix_AllocateChannels(k_voices);
    State().isOpen = true;
}

void Audio::Close() {
    Mixer& mixer = State();
    if (mixer.isOpen) Mix_HaltChannel(-1);
    mixer.voices.clear();
    mixer.sounds.clear();
    mixer.groups.clear();
    if (std::exchange(mixer.isOpen, false)) Mix_CloseAudio();
}

Audio::Voice Audio::Play(std::string_view name, std::string_view group, bool loops, float volume) {
    const Sound& sound = Load(name);
    if (!sound.exists) return 0;
    Mixer& mixer = State();
    PlayingVoice voice{++mixer.lastVoice, std::string(group), &sound, Time::RealNow(), loops, Fade::At(volume)};
    voice.awaitsSound = sound.isBeingRead;
    StartChannel(voice);
    ApplyVolume(voice);
    mixer.voices.push_back(std::move(voice));
    return mixer.lastVoice;
}

bool Audio::Exists(std::string_view name) { return Load(name).exists; }
float Audio::Length(std::string_view name) { return Load(name).length; }

void Audio::Stop(Voice id, float fadeSeconds) {
    PlayingVoice* voice = FindVoice(id);
    if (!voice) return;
    voice->volume.Aim(0, fadeSeconds);
    voice->endsWithFade = true;
    if (fadeSeconds <= 0) Update();
}

void Audio::StopGroup(std::string_view group, float fadeSeconds) {
    for (PlayingVoice& voice : State().voices) {
        if (voice.group != group) continue;
        voice.volume.Aim(0, fadeSeconds);
        voice.endsWithFade = true;
    }
    if (fadeSeconds <= 0) Update();
}

bool Audio::IsPlaying(Voice voice) { return FindVoice(voice) != nullptr; }

bool Audio::IsGroupPlaying(std::string_view group) {
    const auto& voices = State().voices;
    return std::any_of(voices.begin(), voices.end(), [group](const auto& voice) { return voice.group == group; });
}

float Audio::PlaybackTime(Voice id) {
    const PlayingVoice* voice = FindVoice(id);
    return voice ? static_cast<float>(Time::RealNow() - voice->start) : 0;
}

void Audio::SetVolume(Voice id, float volume, float fadeSeconds) {
    if (PlayingVoice* voice = FindVoice(id)) voice->volume.Aim(volume, fadeSeconds);
}

void Audio::SetGroupMuted(std::string_view group, bool isMuted) { FindGroup(group).isMuted = isMuted; }
bool Audio::IsGroupMuted(std::string_view group) { return FindGroup(group).isMuted; }
void Audio::SetGroupVolume(std::string_view group, float volume, float fadeSeconds) {
    FindGroup(group).volume.Aim(volume, fadeSeconds);
}
float Audio::GroupVolume(std::string_view group) { return FindGroup(group).volume.Now(); }

void Audio::Update() {
    std::erase_if(State().voices, [](const PlayingVoice& voice) {
        if (!HasEnded(voice)) return false;
        // A sound that ran its course may still have a few milliseconds in the device.
        if (voice.endsWithFade && voice.channel >= 0) Mix_HaltChannel(voice.channel);
        return true;
    });
    for (const PlayingVoice& voice : State().voices) ApplyVolume(voice);
}

}  // namespace engine
