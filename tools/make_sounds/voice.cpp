/*
 * Renders one voice sample by sample and adds it to a stereo buffer, so overlapping voices mix by
 * summing. Time gives the loudness and the pitch; the oscillator makes the raw wave from both, the
 * filter shapes it, and the loudness scales the result before panning. Oscillator and filter carry
 * state from one sample to the next, so samples must be made in order, with one call for each.
 */
#include "voice.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sounds {

namespace {

constexpr double k_turn = 2 * std::numbers::pi;
constexpr double k_step = 1.0 / k_sampleRate;

// The same noise for the same seed, on every machine.
class Noise {
public:
    explicit Noise(std::uint32_t seed) : m_state(seed * 2654435761u + 1) {}

    // The state wraps at 2^32; dividing by 2^31 and taking off 1 maps it to -1 up to just below 1.
    double Next() {
        m_state = m_state * 1664525u + 1013904223u;
        return m_state / 2147483648.0 - 1;
    }

private:
    std::uint32_t m_state;
};

// Rounds off the jump of a saw or square, which would otherwise whistle at high pitches.
double SoftenJump(double phase, double step) {
    // Within one step after the jump this runs from -1 to 0, within one step before it from 0 to
    // 1. Saw subtracts it, so both sides meet at zero: -1 + 1 at phase 0, and 1 - 1 close to phase
    // 1.
    if (phase < step) return 2 * phase / step - phase * phase / (step * step) - 1;
    if (phase > 1 - step) {
        const double before = (phase - 1) / step;
        return before * before + 2 * before + 1;
    }
    return 0;
}

double Saw(double phase, double step) { return 2 * phase - 1 - SoftenJump(phase, step); }

// A string: a burst of noise that runs round and round, and loses its edge on the way.
class PluckedString {
public:
    // Next looks back at most whole + 2 samples, which fits into this length as long as no later
    // pitch is below the lowest one.
    PluckedString(double lowestPitch, Noise& noise) : m_samples(std::size_t(k_sampleRate / lowestPitch) + 3) {
        double sum = 0;
        for (double& sample : m_samples) sum += sample = noise.Next();
        // The mean goes, because averaging neighbours would not remove a constant offset and it
        // would fade only slowly.
        for (double& sample : m_samples) sample -= sum / double(m_samples.size());
    }

    double Next(double pitch) {
        // Averaging two neighbours delays by another half sample, which is taken off here. At 440
        // Hz the period is 100.23 - 0.5 = 99.73, so `now` mixes 27% of the sample 99 back with 73%
        // of the one 100 back.
        const double period = k_sampleRate / pitch - 0.5;
        const auto whole = std::size_t(period);
        const double part = period - double(whole);
        const double now = Past(whole) * (1 - part) + Past(whole + 1) * part;
        const double before = Past(whole + 1) * (1 - part) + Past(whole + 2) * part;
        m_samples[m_at] = 0.498 * (now + before);
        const double result = m_samples[m_at];
        m_at = (m_at + 1) % m_samples.size();
        return result;
    }

private:
    double Past(std::size_t distance) const {
        // Two lengths are added first, so that the unsigned index can't drop below zero.
        return m_samples[(m_at + 2 * m_samples.size() - distance) % m_samples.size()];
    }

    std::vector<double> m_samples;
    std::size_t m_at = 0;
};

// Makes the raw wave of a voice, before its envelope and filter.
class Oscillator {
public:
    Oscillator(const Voice& voice, std::uint32_t seed)
        : m_voice(voice), m_noise(seed), m_string(LowestPitch(voice), m_noise) {}

    double Next(double pitch, double loudness) {
        const double step = pitch * k_step;
        const double value = Sample(pitch, step, loudness);
        // The phase is summed up step by step, not computed from the time, so a changing pitch
        // bends the wave without a jump.
        m_phase = std::fmod(m_phase + step, 1);
        m_overtone = std::fmod(m_overtone + step * m_voice.m_ratio, 1);
        return value;
    }

private:
    static double LowestPitch(const Voice& voice) {
        return std::min(voice.m_pitch, voice.m_glideTo) * std::exp2(-voice.m_vibratoDepth / 12);
    }

    double Sample(double pitch, double step, double loudness) {
        switch (m_voice.m_wave) {
            case Wave::Sine: return std::sin(k_turn * m_phase);
            case Wave::Triangle: return 1 - 4 * std::abs(std::fmod(m_phase + 0.25, 1) - 0.5);
            // Two saws half a turn apart leave -1 in the first half and 1 in the second, with both
            // jumps softened.
            case Wave::Square: return Saw(m_phase, step) - Saw(std::fmod(m_phase + 0.5, 1), step);
            case Wave::Saw: return Saw(m_phase, step);
            case Wave::Noise: return m_noise.Next();
            case Wave::Pluck: return m_string.Next(pitch);
            case Wave::Bell:
                // The overtones fade with the bell, so that it starts bright and ends round.
                return std::sin(k_turn * m_phase + m_voice.m_brightness * loudness * std::sin(k_turn * m_overtone));
        }
        return 0;
    }

    const Voice& m_voice;
    // Must be declared before m_string, whose constructor draws from it, whatever the wave is.
    Noise m_noise;
    PluckedString m_string;
    double m_phase = 0;
    double m_overtone = 0;
};

// A state variable filter: two integrators in a loop, stable while its edge moves.
class RunningFilter {
public:
    explicit RunningFilter(const Filter& filter)
        : m_filter(filter), m_damping(2 - 1.9 * filter.m_resonance), m_gain(Gain(0)) {}

    double Next(double input, double progress) {
        if (m_filter.m_kind == FilterKind::None) return input;
        if (m_filter.m_to != m_filter.m_from) m_gain = Gain(progress);
        const double g = m_gain;
        const double high = (input - (m_damping + g) * m_band - m_low) / (1 + g * (g + m_damping));
        const double band = m_band + g * high;
        const double low = m_low + g * band;
        m_band = band + g * high;
        m_low = low + g * band;
        if (m_filter.m_kind == FilterKind::LowPass) return low;
        return m_filter.m_kind == FilterKind::HighPass ? high : band;
    }

private:
    double Gain(double progress) const {
        // Moves by equal ratios: from 1000 to 4000 Hz the edge is at 2000 halfway. Both ends must
        // be above zero.
        const double edge = m_filter.m_from * std::pow(m_filter.m_to / m_filter.m_from, progress);
        // The limit is 0.45 of the sample rate, 19845 Hz, since the tangent grows without bound
        // towards 0.5.
        return std::tan(std::numbers::pi * std::min(edge * k_step, 0.45));
    }

    const Filter& m_filter;
    double m_damping;
    double m_gain;
    double m_band = 0;
    double m_low = 0;
};

double Loudness(const Voice& voice, double time) {
    const Envelope& envelope = voice.m_envelope;
    double level = time / envelope.m_attack;
    if (time >= envelope.m_attack) {
        // After m_decay seconds e^-5 is left, less than 1% of the way down to m_sustain.
        const double decayed = std::exp(-5 * (time - envelope.m_attack) / envelope.m_decay);
        level = envelope.m_sustain + (1 - envelope.m_sustain) * decayed;
    }
    if (time <= voice.m_length) return level;
    // Squared below, so halfway through the release a quarter of the level remains.
    const double left = std::max(0.0, 1 - (time - voice.m_length) / envelope.m_release);
    return level * left * left;
}

double Pitch(const Voice& voice, double time, double progress) {
    if (voice.m_glideTo == voice.m_pitch && voice.m_vibratoDepth == 0) return voice.m_pitch;
    const double wobble = voice.m_vibratoDepth * std::sin(k_turn * voice.m_vibratoRate * time);
    return voice.m_pitch * std::pow(voice.m_glideTo / voice.m_pitch, progress) * std::exp2(wobble / 12);
}

}  // namespace

void PlayVoice(const Voice& voice, std::uint32_t seed, Stereo& sound) {
    Oscillator oscillator(voice, seed);
    RunningFilter filter(voice.m_filter);
    // Maps -1 .. 1 to a quarter turn, which keeps the summed power equal: in the middle both sides
    // get 0.707.
    const double angle = (voice.m_pan + 1) * std::numbers::pi / 4;
    const double left = voice.m_volume * std::cos(angle);
    const double right = voice.m_volume * std::sin(angle);
    const auto first = std::size_t(voice.m_start * k_sampleRate);
    // Nothing checks the size of the buffers: both channels must hold first + count samples.
    const auto count = std::size_t((voice.End() - voice.m_start) * k_sampleRate);
    for (std::size_t i = 0; i < count; ++i) {
        const double time = double(i) * k_step;
        const double progress = std::min(1.0, time / voice.m_length);
        const double loudness = Loudness(voice, time);
        const double wave = oscillator.Next(Pitch(voice, time, progress), loudness);
        // The envelope comes last: whatever the filter still rings with, the voice ends in silence.
        const double value = filter.Next(wave, progress) * loudness;
        sound.m_left[first + i] += float(value * left);
        sound.m_right[first + i] += float(value * right);
    }
}

}  // namespace sounds
