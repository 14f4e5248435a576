/*
 * Mixes the voices of a recipe into two channels of samples. The voices are added up first, then
 * each channel runs through echo, reverb and, for a loop, the folding of its tail; only then come
 * the steps that need both channels: mono, the silent end and the loudness. The buffer is made
 * long enough beforehand for the last voice and the tail of the effects. Echo and reverb are built
 * from the same ring buffer, which they read and then write once per sample.
 */
#include "mixer.h"

#include <algorithm>
#include <cmath>

namespace sounds {

namespace {

// Decibels of amplitude: 20 dB are a factor of ten, and -6 dB give about 0.5.
double FromDecibels(double decibels) { return std::pow(10, decibels / 20); }

std::size_t Samples(double seconds) { return std::size_t(seconds * k_sampleRate); }

// Gives back what went in a while ago.
class Delay {
public:
    // At least one sample, since the ring would otherwise have nothing to read and a modulus of
    // zero.
    explicit Delay(std::size_t length) : m_samples(std::max<std::size_t>(length, 1)) {}

    // The slot at m_at holds the oldest sample and is the next to be overwritten, so Read must
    // come before Write in each step.
    float Read() const { return m_samples[m_at]; }
    void Write(float sample) {
        m_samples[m_at] = sample;
        m_at = (m_at + 1) % m_samples.size();
    }

private:
    std::vector<float> m_samples;
    std::size_t m_at = 0;
};

void AddEcho(const Echo& echo, std::vector<float>& channel) {
    Delay delay(Samples(echo.m_delay));
    for (float& sample : channel) {
        const float past = delay.Read();
        // The repeat is fed back, so with a feedback of 0.3 the echoes come at 1, 0.3 and 0.09
        // times the mix.
        delay.Write(sample + past * float(echo.m_feedback));
        sample += past * float(echo.m_mix);
    }
}

// Spreads single reflections into a dense wash without colouring them.
void Diffuse(double seconds, std::vector<float>& channel) {
    constexpr float k_amount = 0.6f;
    Delay delay(Samples(seconds));
    for (float& sample : channel) {
        const float past = delay.Read();
        // An all-pass filter: the same amount is added here and subtracted below, which leaves the
        // strength of all frequencies alike. A single 1 comes out as -0.6, then 0.64, then 0.384
        // and so on.
        const float stored = sample + past * k_amount;
        delay.Write(stored);
        sample = past - stored * k_amount;
    }
}

// One pair of walls: reflections that come back ever softer and duller.
void AddReflections(double delaySeconds, double fadeSeconds, const std::vector<float>& dry, std::vector<float>& wet) {
    // Chosen so that the reflections have lost 60 dB after fadeSeconds. A delay of 0.03 s and a
    // fade of 0.6 s give -3 dB a round, a factor of about 0.71.
    const auto feedback = float(FromDecibels(-60 * delaySeconds / fadeSeconds));
    Delay delay(Samples(delaySeconds));
    float dull = 0;
    for (std::size_t i = 0; i < dry.size(); ++i) {
        const float past = delay.Read();
        // A simple low-pass inside the loop: each round passes it again, so high frequencies die
        // away sooner.
        dull += 0.65f * (past - dull);
        delay.Write(dry[i] + dull * feedback);
        wet[i] += past * 0.25f;
    }
}

// The width makes the walls of the two channels differ, which opens the room.
void AddReverb(const Reverb& reverb, double width, std::vector<float>& channel) {
    std::vector<float> wet(channel.size());
    // The delays differ so that their reflections seldom coincide. All four read the dry channel,
    // which must stay unchanged until the wet sum is added at the end.
    for (const double delay : {0.0297, 0.0353, 0.0411, 0.0437}) {
        AddReflections(delay + width, reverb.m_seconds, channel, wet);
    }
    Diffuse(0.0051 + width, wet);
    Diffuse(0.0017 + width, wet);
    for (std::size_t i = 0; i < channel.size(); ++i) channel[i] += wet[i] * float(reverb.m_mix);
}

// How long echo and reverb go on after the last voice.
double Tail(const Recipe& recipe) {
    double seconds = 0;
    if (recipe.m_echo.m_mix > 0) {
        // The rounds until an echo has sunk to a thousandth, plus the first one: a feedback of 0.5
        // gives about 11 delays. A feedback of 0 is counted as 0.001, which gives 2.
        const double echoes = 1 + std::log(0.001) / std::log(std::max(recipe.m_echo.m_feedback, 0.001));
        seconds += recipe.m_echo.m_delay * echoes;
    }
    if (recipe.m_reverb.m_mix > 0) seconds += recipe.m_reverb.m_seconds;
    return seconds;
}

// What sounds on after the end of a loop belongs to its next beginning.
void Fold(std::size_t length, std::vector<float>& channel) {
    channel.resize(std::max(channel.size(), length));
    // The modulus lets a tail longer than the loop wrap several times: with a length of 4, sample
    // 9 lands on 1.
    for (std::size_t i = length; i < channel.size(); ++i) channel[i % length] += channel[i];
    channel.resize(length);
}

float Peak(const Stereo& sound) {
    float peak = 0;
    for (const auto* channel : {&sound.m_left, &sound.m_right}) {
        for (const float sample : *channel) peak = std::max(peak, std::abs(sample));
    }
    return peak;
}

double Average(const Stereo& sound) {
    double sum = 0;
    for (const auto* channel : {&sound.m_left, &sound.m_right}) {
        for (const float sample : *channel) sum += double(sample) * sample;
    }
    return std::sqrt(sum / (2.0 * double(sound.m_left.size())));
}

// Cuts the inaudible end off, and lets the rest run out to exactly zero.
void EndInSilence(Stereo& sound) {
    // Relative to the peak. In a wholly silent sound the limit is 0, which no sample lies below,
    // so nothing is cut.
    const float audible = Peak(sound) * 0.0005f;
    std::size_t length = sound.m_left.size();
    const auto isSilent = [&](std::size_t i) {
        return std::abs(sound.m_left[i]) < audible && std::abs(sound.m_right[i]) < audible;
    };
    while (length > 0 && isSilent(length - 1)) --length;
    const std::size_t fade = std::min(length, Samples(0.01));
    for (auto* channel : {&sound.m_left, &sound.m_right}) {
        channel->resize(length);
        // Counts back from the end: with a fade of 4 the last samples are scaled by 0.75, 0.5,
        // 0.25 and 0.
        for (std::size_t i = 1; i <= fade; ++i) (*channel)[length - i] *= float(i - 1) / float(fade);
    }
}

void SetLoudness(const Recipe& recipe, Stereo& sound) {
    const float peak = Peak(sound);
    if (peak == 0) return;
    double factor = FromDecibels(recipe.m_peak) / peak;
    // The smaller factor wins, so the wanted average can't push the peak above m_peak. If the peak
    // asks for 1.0 and the average for 0.5, it is 0.5.
    if (recipe.m_loudness) factor = std::min(factor, FromDecibels(*recipe.m_loudness) / Average(sound));
    for (auto* channel : {&sound.m_left, &sound.m_right}) {
        for (float& sample : *channel) sample *= float(factor);
    }
}

void MakeMono(Stereo& sound) {
    for (std::size_t i = 0; i < sound.m_left.size(); ++i) {
        sound.m_left[i] = sound.m_right[i] = (sound.m_left[i] + sound.m_right[i]) / 2;
    }
}

}  // namespace

Stereo Mix(const Recipe& recipe) {
    double end = 0;
    for (const Voice& voice : recipe.m_voices) end = std::max(end, voice.End());
    const std::size_t length = Samples(end + Tail(recipe)) + 2;
    Stereo sound{std::vector<float>(length), std::vector<float>(length)};

    std::uint32_t seed = 0;
    for (const Voice& voice : recipe.m_voices) PlayVoice(voice, ++seed, sound);
    for (auto* channel : {&sound.m_left, &sound.m_right}) {
        if (recipe.m_echo.m_mix > 0) AddEcho(recipe.m_echo, *channel);
        if (recipe.m_reverb.m_mix > 0) AddReverb(recipe.m_reverb, channel == &sound.m_left ? 0 : 0.0007, *channel);
        if (recipe.m_loop > 0) Fold(Samples(recipe.m_loop), *channel);
    }
    // Mono comes before the loudness, because averaging the channels can lower the peak. A loop
    // skips the trimming, since its length must stay exact to meet its beginning.
    if (!recipe.m_stereo) MakeMono(sound);
    if (recipe.m_loop == 0) EndInSilence(sound);
    SetLoudness(recipe, sound);
    return sound;
}

}  // namespace sounds
