#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <vector>

#include "voice.h"

namespace sounds {

// Repeats the sound, each time softer by m_feedback.
struct Echo {
    double m_delay = 0.2;
    double m_feedback = 0.3;
    double m_mix = 0;
};

// The room around the sound.
struct Reverb {
    double m_seconds = 0.6;
    double m_mix = 0;
};

// All that is needed to make one sound file.
struct Recipe {
    std::vector<Voice> m_voices;
    Echo m_echo;
    Reverb m_reverb;
    double m_peak = -6;                // dB, the loudest sample
    std::optional<double> m_loudness;  // dB, the average; for music
    double m_loop = 0;                 // seconds after which it starts again without a seam, 0: it ends
    bool m_stereo = false;
};

// Says which place of a recipe is wrong, and what was expected there.
struct RecipeError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

Recipe ReadRecipe(const std::filesystem::path& file);

}  // namespace sounds
