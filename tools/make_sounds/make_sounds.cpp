#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "mixer.h"

namespace files = std::filesystem;

namespace sounds {

namespace {

void Put(std::ostream& stream, std::uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) stream.put(char(value >> (8 * i)));
}

void PutSample(std::ostream& stream, float sample) { Put(stream, std::uint32_t(std::lround(sample * 32767)), 2); }

void WriteWav(const Stereo& sound, bool stereo, std::ostream& stream) {
    const std::uint32_t frameBytes = stereo ? 4 : 2;
    const auto bytes = std::uint32_t(sound.m_left.size()) * frameBytes;
    stream << "RIFF";
    Put(stream, 36 + bytes, 4);
    stream << "WAVEfmt ";
    Put(stream, 16, 4);
    Put(stream, 1, 2);  // plain samples
    Put(stream, stereo ? 2 : 1, 2);
    Put(stream, k_sampleRate, 4);
    Put(stream, k_sampleRate * frameBytes, 4);
    Put(stream, frameBytes, 2);
    Put(stream, 16, 2);
    stream << "data";
    Put(stream, bytes, 4);
    for (std::size_t i = 0; i < sound.m_left.size(); ++i) {
        PutSample(stream, sound.m_left[i]);
        if (stereo) PutSample(stream, sound.m_right[i]);
    }
}

void MakeSound(const files::path& recipeFile, const files::path& soundFile) {
    const Recipe recipe = ReadRecipe(recipeFile);
    files::create_directories(soundFile.parent_path());
    // Under another name first, so that an interrupted run leaves no half sound behind.
    const files::path unfinished = soundFile.string() + ".part";
    std::ofstream stream(unfinished, std::ios::binary);
    WriteWav(Mix(recipe), recipe.m_stereo, stream);
    stream.close();
    if (!stream) throw std::runtime_error("cannot write " + soundFile.string());
    files::rename(unfinished, soundFile);
}

bool IsCurrent(const files::path& soundFile, const files::path& recipeFile) {
    static const auto s_toolTime = files::last_write_time("/proc/self/exe");
    if (!files::exists(soundFile)) return false;
    const auto time = files::last_write_time(soundFile);
    return time > files::last_write_time(recipeFile) && time > s_toolTime;
}

// Makes every sound that is missing or older than its recipe; says whether all went well.
bool MakeSounds(const files::path& recipes, const files::path& sounds) {
    bool allWell = true;
    for (const auto& entry : files::recursive_directory_iterator(recipes)) {
        if (entry.path().extension() != ".json") continue;
        const files::path soundFile = (sounds / files::relative(entry.path(), recipes)).replace_extension(".wav");
        if (IsCurrent(soundFile, entry.path())) continue;
        try {
            MakeSound(entry.path(), soundFile);
        } catch (const std::exception& error) {
            std::cerr << entry.path().string() << ": " << error.what() << '\n';
            allWell = false;
        }
    }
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
