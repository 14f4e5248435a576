#pragma once

#include <cstdint>
#include <vector>

namespace sounds {

constexpr int k_sampleRate = 44100;

// Two channels of equal length, as plain numbers around zero.
struct Stereo {
    std::vector<float> m_left;
    std::vector<float> m_right;
};

enum class Wave { Sine, Triangle, Square, Saw, Noise, Pluck, Bell };
enum class FilterKind { None, LowPass, HighPass, BandPass };

// How loud a voice is over its time: up in m_attack, down to m_sustain in m_decay, and out in m_release
// once its length is over. Times are in seconds.
struct Envelope {
    double m_attack = 0.002;
    double m_decay = 0.3;
    double m_sustain = 0;
    double m_release = 0.05;
};

// Takes frequencies away; its edge moves from m_from to m_to (Hz) while the voice lasts.
struct Filter {
    FilterKind m_kind = FilterKind::None;
    double m_from = 1000;
    double m_to = 1000;
    double m_resonance = 0;
};

// One tone, from its start to its end: all that sounds and music are made of.
struct Voice {
    Wave m_wave = Wave::Sine;
    double m_start = 0;
    double m_length = 0.3;
    double m_pitch = 440;
    double m_glideTo = 440;
    double m_vibratoDepth = 0;  // semitones
    double m_vibratoRate = 5;
    double m_brightness = 2;  // bell: how much the overtones ring
    double m_ratio = 3.5;     // bell: where they lie
    double m_volume = 1;
    double m_pan = 0;  // -1 left .. 1 right
    Envelope m_envelope;
    Filter m_filter;

    double End() const { return m_start + m_length + m_envelope.m_release; }
};

// Adds the voice to the sound, which is long enough already. The seed chooses its noise.
void PlayVoice(const Voice& voice, std::uint32_t seed, Stereo& sound);

}  // namespace sounds
