/*
 * Turns a folder of JSON recipes into a folder of sound files with the same subfolders. The main
 * thread walks the recipes, skips those whose sound is newer than both recipe and tool, and hands
 * the rest to the worker pool. A job reads its recipe, mixes it in memory, writes it under a
 * temporary name, checks the length and then renames it. A failing job prints its error and clears
 * a shared flag, which decides the exit code once the pool is idle.
 */
#include <algorithm>
#include <atomic>
#include <filesystem>
#include <iostream>

#include <sndfile.hh>

#include "engine/base/worker_pool.h"
#include "mixer.h"

namespace files = std::filesystem;

namespace sounds {

namespace {

// What is longer than a second comes compressed; the game's workers unpack it. Shorter sounds are ready at once.
constexpr double k_longestPlain = 1;
constexpr double k_quality = 0.5;

bool IsPlain(const Stereo& sound) { return double(sound.m_left.size()) <= k_longestPlain * k_sampleRate; }

// Mono takes the left channel alone, which Mix has made equal to the right. In stereo, left {1, 2}
// and right {3, 4} become 1, 3, 2, 4.
std::vector<float> Interleave(const Stereo& sound, bool stereo) {
    std::vector<float> samples;
    samples.reserve(sound.m_left.size() * (stereo ? 2 : 1));
    for (std::size_t i = 0; i < sound.m_left.size(); ++i) {
        samples.push_back(sound.m_left[i]);
        if (stereo) samples.push_back(sound.m_right[i]);
    }
    return samples;
}

void WriteSound(const Stereo& sound, bool stereo, const files::path& file) {
    const int format = IsPlain(sound) ? SF_FORMAT_WAV | SF_FORMAT_PCM_16 : SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    const int channels = stereo ? 2 : 1;
    SndfileHandle out(file.string(), SFM_WRITE, format, channels, k_sampleRate);
    double quality = k_quality;
    // The quality must be set before the first samples are written. It matters to Vorbis, not to
    // plain WAV.
    out.command(SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    const std::vector<float> samples = Interleave(sound, stereo);
    // The encoder keeps what it is given at once on its stack.
    constexpr std::size_t k_step = 4096;
    // The step is even, so a stereo write doesn't part a left sample from its right one. 5000
    // samples go out as 4096 and 904.
    for (std::size_t i = 0; i < samples.size(); i += k_step)
        out.write(&samples[i], sf_count_t(std::min(k_step, samples.size() - i)));
}

bool IsWhole(const files::path& file, const Stereo& sound) {
    return SndfileHandle(file.string()).frames() == sf_count_t(sound.m_left.size());
}

// Both names that a sound may have got.
const char* const k_endings[] = {".wav", ".ogg"};

void MakeSound(const files::path& recipeFile, const files::path& soundFile) {
    const Recipe recipe = ReadRecipe(recipeFile);
    const Stereo sound = Mix(recipe);
    files::create_directories(soundFile.parent_path());
    // Under another name first, so that an interrupted run leaves no half sound behind.
    const files::path unfinished = soundFile.string() + ".part";
    WriteSound(sound, recipe.m_stereo, unfinished);
    if (!IsWhole(unfinished, sound)) throw std::runtime_error("cannot write " + soundFile.string());
    // A recipe edited across the one-second limit changes the ending of its sound, so both old
    // files go; otherwise the stale one would stay beside the new.
    for (const char* ending : k_endings) files::remove(files::path(soundFile).replace_extension(ending));
    files::rename(unfinished, files::path(soundFile).replace_extension(IsPlain(sound) ? ".wav" : ".ogg"));
}

bool IsCurrent(const files::path& soundFile, const files::path& recipeFile) {
    static const auto s_toolTime = files::last_write_time("/proc/self/exe");
    // The tool's own age counts too: rebuilding it outdates the sounds made before.
    const auto needed = std::max(s_toolTime, files::last_write_time(recipeFile));
    return std::any_of(std::begin(k_endings), std::end(k_endings), [&](const char* ending) {
        const files::path file = files::path(soundFile).replace_extension(ending);
        return files::exists(file) && files::last_write_time(file) > needed;
    });
}

// Makes every sound that is missing or older than its recipe; says whether all went well.
bool MakeSounds(const files::path& recipes, const files::path& sounds) {
    std::atomic<bool> allWell = true;
    for (const auto& entry : files::recursive_directory_iterator(recipes)) {
        if (entry.path().extension() != ".json") continue;
        const files::path soundFile = (sounds / files::relative(entry.path(), recipes)).replace_extension();
        if (IsCurrent(soundFile, entry.path())) continue;
        engine::WorkerPool::Run([&allWell, recipe = entry.path(), soundFile] {
            try {
                MakeSound(recipe, soundFile);
            } catch (const std::exception& error) {
                std::cerr << recipe.string() + ": " + error.what() + '\n';
                allWell = false;
            }
        });
    }
    // The jobs set allWell by reference, so its value is final only after the last of them.
    engine::WorkerPool::WaitUntilIdle();
    engine::WorkerPool::Stop();
    return allWell;
}

}  // namespace

}  // namespace sounds

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "usage: make_sounds RECIPE_FOLDER OUT_FOLDER\n";
        return 2;
    }
    try {
        return sounds::MakeSounds(arguments[1], arguments[2]) ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
