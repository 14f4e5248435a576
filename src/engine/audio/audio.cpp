/*
 * Plays sounds by name through SDL_mixer, each as a voice in a named group that has its own volume
 * and mute. Play looks up the sound and adds a voice; a .wav is read on the spot, while a .ogg is
 * unpacked by a worker, after which Unpack starts the voices that wait for it. Update drops voices
 * that are over and passes volumes on to the channels, so fades are heard only as long as it keeps
 * being called. The clock decides when a voice ends, not its channel, so voices run their time
 * even without a sound device.
 */
#include "engine/audio/audio.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include <SDL_mixer.h>
#include <sndfile.hh>

#include "engine/app/frame_diary.h"
#include "engine/base/files.h"
#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "engine/base/task.h"

namespace engine {

namespace {

// PartOf also counts with this rate when it turns seconds into bytes.
constexpr int k_frequency = 44100;
constexpr int k_voices = 48;
// Voices are added up this much softer, so that many at once have room; the sum comes back to its full loudness.
constexpr float k_headroom = 0.4f;

// A value on its way to another.
struct Fade {
    float from = 1, to = 1;
    double start = 0, seconds = 0;

    static Fade At(float value) { return {value, value, 0, 0}; }
    float Now() const {
        // Catches fades without duration before the division below. Otherwise the way is straight:
        // from 1 to 0 in 2 s, the value after 0.5 s is 0.75.
        if (seconds <= 0) return to;
        const auto part = static_cast<float>(std::clamp((Time::RealNow() - start) / seconds, 0.0, 1.0));
        return from + (to - from) * part;
    }
    bool IsOver() const { return Time::RealNow() >= start + seconds; }
    // Starts from the present value, so a new aim in the middle of a fade makes no jump.
    void Aim(float value, float duration) { *this = {Now(), value, Time::RealNow(), duration}; }
};

struct Sound {
    Path path;  // empty when there is no such sound
    float length = 0;
    // Voices share it, so samples that are playing outlive their removal here.
    std::shared_ptr<Mix_Chunk> chunk;
    bool isBeingRead = false;
    bool wasUnused = false;  // when somebody last made room

    bool Exists() const { return !path.empty(); }
    // Long sounds are packed, and workers unpack them.
    bool IsPacked() const { return path.extension() == ".ogg"; }
};

struct Group {
    bool isMuted = false;
    Fade volume;
};

struct PlayingVoice {
    Audio::Voice id;
    std::string group;
    // Points into the map of sounds, whose entries keep their address when others are added. Only
    // Close removes them, and it clears the voices first.
    const Sound* sound;
    // In real time. SetGroupTime moves it into the past for voices that begin further in.
    double start;
    bool loops;
    Fade volume;
    bool endsWithFade = false;
    int channel = -1;
    bool awaitsSound = false;
    double from = 0;                        // how far into the sound it began
    std::shared_ptr<Mix_Chunk> chunk = {};  // what the channel plays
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

// A group comes into being when it is first named, unmuted and at full volume, so it can be set up
// before anything plays in it.
Group& FindGroup(std::string_view name) {
    auto& groups = State().groups;
    const auto found = groups.find(name);
    return found != groups.end() ? found->second : groups[std::string(name)];
}

Path FindFile(std::string_view name) {
    // A .wav wins when both files exist.
    for (const char* ending : {".wav", ".ogg"}) {
        Path path = Folders::Content() / "sounds" / (std::string(name) + ending);
        std::error_code error;
        if (std::filesystem::exists(path, error)) return path;
    }
    Log::Warning("There is no sound \"{}\"", name);
    return {};
}

// Known before anybody unpacks it.
float LengthOf(const Path& path) {
    const SndfileHandle file(path.string());
    // Frames count moments, not single samples, so the number of channels doesn't matter: 88200
    // frames at 44100 a second are 2 s.
    if (file.error() == SF_ERR_NO_ERROR && file.samplerate() > 0)
        return static_cast<float>(file.frames()) / static_cast<float>(file.samplerate());
    Log::Error("{}: expected a sound, found something else", path.string());
    return 0;
}

// Whatever is too loud in sum is bent round instead of cut off, which would crackle.
void SDLCALL BendLoudMoments(void*, Uint8* stream, int bytes) {
    constexpr float k_loud = 0.75f, k_rest = 1 - k_loud, k_full = 32767;
    const std::span samples(reinterpret_cast<Sint16*>(stream), static_cast<std::size_t>(bytes) / sizeof(Sint16));
    for (Sint16& sample : samples) {
        // Undoes the headroom, so that 1 is a single voice at full loudness. Up to 0.75 nothing
        // changes; a sum of 1 becomes 0.75 + 0.25 * tanh(1), about 0.94. The largest sum, 2.5,
        // comes out at practically 1, so the result fits the sample again. SDL_mixer calls this
        // from its audio thread, and it touches nothing but the stream.
        const float value = static_cast<float>(sample) / (k_full * k_headroom);
        const float size = std::abs(value);
        const float bent = size <= k_loud ? size : k_loud + k_rest * std::tanh((size - k_loud) / k_rest);
        sample = static_cast<Sint16>(std::copysign(bent, value) * k_full);
    }
}

std::shared_ptr<Mix_Chunk> ReadChunk(const Path& path) { return {Mix_LoadWAV(path.c_str()), Mix_FreeChunk}; }

void ApplyVolume(const PlayingVoice& voice) {
    if (voice.channel < 0) return;
    const Group& group = FindGroup(voice.group);
    // A voice at 0.5 in a group at 0.5 gives 0.25, and with the headroom and SDL's maximum of 128
    // that is 12.8, cut to 12.
    const float volume = group.isMuted ? 0 : voice.volume.Now() * group.volume.Now();
    Mix_Volume(voice.channel, static_cast<int>(std::clamp(volume, 0.0f, 1.0f) * k_headroom * MIX_MAX_VOLUME));
}

// The sound from a later moment on. One that loops comes around to its beginning.
std::shared_ptr<Mix_Chunk> PartOf(const Mix_Chunk& chunk, double from, bool loops) {
    constexpr std::size_t k_bytes = 4;  // of a moment: 16 bits for each ear
    // Counts whole moments before turning them into bytes, since a cut within one would swap the
    // ears or split a sample: 0.5 s are 22050 moments, or 88200 bytes. A time beyond the end
    // leaves nothing.
    const std::size_t first = std::min<std::size_t>(chunk.alen, static_cast<std::size_t>(from * k_frequency) * k_bytes);
    const auto samples = std::make_shared<std::vector<Uint8>>(chunk.abuf + first, chunk.abuf + chunk.alen);
    // The skipped beginning is put behind the end, so the channel can repeat this part for good
    // and still loop where the sound does.
    if (loops) samples->insert(samples->end(), chunk.abuf, chunk.abuf + first);
    Mix_Chunk* part = Mix_QuickLoad_RAW(samples->data(), static_cast<Uint32>(samples->size()));
    // Mix_QuickLoad_RAW doesn't copy the samples, so the deleter holds them for as long as the
    // chunk lives.
    return {part, [samples](Mix_Chunk* ended) { Mix_FreeChunk(ended); }};  // which also silences it
}

void StartChannel(PlayingVoice& voice) {
    // Without samples the voice stays silent and has no channel, but it still counts as playing
    // until its time is over.
    if (!voice.sound->chunk) return;
    voice.chunk = voice.from > 0 ? PartOf(*voice.sound->chunk, voice.from, voice.loops) : voice.sound->chunk;
    // With all channels busy the sound is left out, but it keeps its time.
    voice.channel = Mix_PlayChannel(-1, voice.chunk.get(), voice.loops ? -1 : 0);
}

// Voices that were started meanwhile join in when the sound is there.
Task<> Unpack(std::string name, Path path) {
    // Name and path are taken by value, because the caller is gone before the worker is done. For
    // the same reason the sound is looked up anew below: Close may have cleared the map meanwhile.
    const auto reading = OnWorker([path] { return ReadChunk(path); });
    auto chunk = co_await reading;
    const auto entry = State().sounds.find(name);
    if (entry == State().sounds.end()) co_return;
    entry->second.chunk = std::move(chunk);
    entry->second.isBeingRead = false;
    for (PlayingVoice& voice : State().voices) {
        // The flag is taken back as it is read, so a waiting voice is started once. Voices of
        // other sounds keep theirs, as the first test already skips them.
        if (voice.sound != &entry->second || !std::exchange(voice.awaitsSound, false)) continue;
        StartChannel(voice);
        ApplyVolume(voice);
    }
}

// What is known without its samples.
Sound& Find(std::string_view name) {
    // A name without a file gets an entry too, with an empty path, so the search and its warning
    // happen only once for each name.
    const auto [entry, isNew] = State().sounds.try_emplace(std::string(name));
    Sound& sound = entry->second;
    if (!isNew) return sound;
    const FrameDiary::Work work("sound", name);
    sound.path = FindFile(name);
    if (sound.Exists()) sound.length = LengthOf(sound.path);
    return sound;
}

void Read(Sound& sound, std::string_view name) {
    // Without an open device no samples are read; lengths are still known from Find. A sound that
    // is there or on its way isn't read again.
    if (!State().isOpen || !sound.Exists() || sound.chunk || sound.isBeingRead) return;
    if (sound.IsPacked()) {
        sound.isBeingRead = true;
        Unpack(std::string(name), sound.path).Forget();
    } else {
        sound.chunk = ReadChunk(sound.path);
    }
}

// The pointer is good only until a voice is added or removed.
PlayingVoice* FindVoice(Audio::Voice id) {
    auto& voices = State().voices;
    const auto found = std::find_if(voices.begin(), voices.end(), [id](const auto& voice) { return voice.id == id; });
    return found == voices.end() ? nullptr : &*found;
}

// A channel may already carry the next sound when a voice's time is over, so only time decides.
bool HasEnded(const PlayingVoice& voice) {
    if (voice.endsWithFade && voice.volume.IsOver()) return true;
    // A loop has no end of its own and goes on until Stop gives it a fade.
    return !voice.loops && Time::RealNow() - voice.start >= voice.sound->length;
}

}  // namespace

void Audio::Open(bool isSilent) {
    // A silent run never opens the device, yet Play still gives out voices that last as long as
    // their sounds.
    if (isSilent || State().isOpen) return;
    // Workers unpack several sounds at a time, which the library allows once it is ready for their kind.
    Mix_Init(MIX_INIT_OGG);
    if (Mix_OpenAudio(k_frequency, AUDIO_S16SYS, 2, 1024) != 0) {
        Log::Warning("No sound: {}", Mix_GetError());
        return;
    }
    Mix_AllocateChannels(k_voices);
    Mix_SetPostMix(BendLoudMoments, nullptr);
    State().isOpen = true;
}

void Audio::Close() {
    Mixer& mixer = State();
    // Channels are halted before the samples go, and the device is closed last, since freeing
    // chunks still needs the library. lastVoice keeps counting, so an old id can't come to mean a
    // new voice.
    if (mixer.isOpen) Mix_HaltChannel(-1);
    mixer.voices.clear();
    mixer.sounds.clear();
    mixer.groups.clear();
    if (std::exchange(mixer.isOpen, false)) Mix_CloseAudio();
}

Audio::Voice Audio::Play(std::string_view name, std::string_view group, bool loops, float volume) {
    Sound& sound = Find(name);
    // Ids begin at 1, so 0 stands for no voice, and FindVoice doesn't find it.
    if (!sound.Exists()) return 0;
    Read(sound, name);
    Mixer& mixer = State();
    PlayingVoice voice{++mixer.lastVoice, std::string(group), &sound, Time::RealNow(), loops, Fade::At(volume)};
    // Must come after Read, which sets isBeingRead for a packed sound.
    voice.awaitsSound = sound.isBeingRead;
    StartChannel(voice);
    // A channel keeps the volume of whatever played on it before, so the new voice's is set at
    // once instead of at the next Update.
    ApplyVolume(voice);
    mixer.voices.push_back(std::move(voice));
    return mixer.lastVoice;
}

bool Audio::Exists(std::string_view name) { return Find(name).Exists(); }
float Audio::Length(std::string_view name) { return Find(name).length; }

void Audio::Stop(Voice id, float fadeSeconds) {
    PlayingVoice* voice = FindVoice(id);
    if (!voice) return;
    voice->volume.Aim(0, fadeSeconds);
    voice->endsWithFade = true;
    // Without a fade the voice is gone on return. With one it stays in the list, and IsPlaying
    // stays true, until an Update finds the fade over.
    if (fadeSeconds <= 0) Update();
}

bool Audio::IsPlaying(Voice voice) { return FindVoice(voice) != nullptr; }

bool Audio::IsGroupPlaying(std::string_view group) {
    const auto& voices = State().voices;
    return std::any_of(voices.begin(), voices.end(), [group](const auto& voice) { return voice.group == group; });
}

float Audio::PlaybackTime(Voice id) {
    const PlayingVoice* voice = FindVoice(id);
    // Doesn't wrap around for loops: 5 s into a loop of 2 s it gives 5.
    return voice ? static_cast<float>(Time::RealNow() - voice->start) : 0;
}

void Audio::SetVolume(Voice id, float volume, float fadeSeconds) {
    if (PlayingVoice* voice = FindVoice(id)) voice->volume.Aim(volume, fadeSeconds);
}

// The group's volume and any fade run on beneath the mute, so unmuting brings back the value of
// that moment.
void Audio::SetGroupMuted(std::string_view group, bool isMuted) { FindGroup(group).isMuted = isMuted; }
bool Audio::IsGroupMuted(std::string_view group) { return FindGroup(group).isMuted; }
void Audio::SetGroupVolume(std::string_view group, float volume, float fadeSeconds) {
    FindGroup(group).volume.Aim(volume, fadeSeconds);
}
float Audio::GroupVolume(std::string_view group) { return FindGroup(group).volume.Now(); }

void Audio::ReleaseUnused() {
    for (auto& [name, sound] : State().sounds) {
        const bool isUnused =
            std::ranges::none_of(State().voices, [&](const auto& voice) { return voice.sound == &sound; });
        // Samples go only when two calls in a row find the sound unused: the first marks it, the
        // second frees it. Sounds from a .wav stay loaded.
        if (std::exchange(sound.wasUnused, isUnused) && isUnused && sound.IsPacked()) sound.chunk = nullptr;
    }
}

int Audio::CountLoaded() {
    return static_cast<int>(
        std::ranges::count_if(State().sounds, [](const auto& entry) { return entry.second.chunk != nullptr; }));
}

void Audio::SetGroupTime(std::string_view group, float seconds) {
    for (PlayingVoice& voice : State().voices) {
        if (voice.group != group) continue;
        const float length = voice.sound->length;
        // A loop wraps around: 7.5 s in a sound of 3 s is 1.5 s. A sound that plays once keeps the
        // full time, and if that lies past its end, the Update below removes the voice.
        voice.from = voice.loops && length > 0 ? std::fmod(seconds, length) : std::max(seconds, 0.0f);
        voice.start = Time::RealNow() - voice.from;
        // The old channel is given up first; otherwise the voice would be heard twice. A voice
        // that still awaits its samples gets no channel here, and Unpack later starts it from the
        // new place.
        if (voice.channel >= 0) Mix_HaltChannel(std::exchange(voice.channel, -1));
        StartChannel(voice);
        ApplyVolume(voice);
    }
    Update();
}

void Audio::Update() {
    std::erase_if(State().voices, [](const PlayingVoice& voice) {
        if (!HasEnded(voice)) return false;
        // A sound that ran its course may still have a few milliseconds in the device.
        if (voice.endsWithFade && voice.channel >= 0) Mix_HaltChannel(voice.channel);
        return true;
    });
    // Here fades, mutes and new volumes reach the channels of the voices that are left.
    for (const PlayingVoice& voice : State().voices) ApplyVolume(voice);
}

}  // namespace engine
