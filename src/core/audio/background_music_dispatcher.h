#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// The music under each part of the game, by key.
struct BackgroundMusicDefs {
    static constexpr const char* k_welcome = "Welcome";
    static constexpr const char* k_matchThree = "MatchThree";
    static constexpr const char* k_heroMode = "HeroMode";
    static constexpr const char* k_hiddenObject = "HiddenObject";
    static constexpr const char* k_dialogue = "Dialogue";
    // Without an ambience it is day.
    static std::string GetWorldBuilderBackgroundMusicKeyForAmbience(const std::string& ambience) {
        return "WorldBuilder_" + (ambience.empty() ? "Day" : ambience);
    }
};

// Plays one piece of background music at a time. A key stands for all sounds that make up the piece.
class BackgroundMusicDispatcher {
public:
    struct BackgroundMusicSet {
        std::string Key;
        std::vector<std::string> Triggers;
        // What is played instead of the triggers while a variation of this name is asked for.
        engine::OrderedMap<std::string, std::vector<std::string>> Variations = {};
        DESCRIBE(BackgroundMusicSet, (), Key, Triggers, Variations)
    };
    struct Settings {
        static constexpr const char* k_path = "Settings/BackgroundMusic";
        std::vector<BackgroundMusicSet> BackgroundMusicMap;
        DESCRIBE(Settings, (), BackgroundMusicMap)
    };

    BackgroundMusicDispatcher(const Settings& settings, AudioDispatcher& audioDispatcher)
        : m_settings{&settings}, m_audioDispatcher(audioDispatcher) {}

    // Pieces of an event's own, searched behind the usual ones. The table must live until it is removed.
    void InjectMusicSettings(const Settings& settings);
    void RemoveMusicSettings(const Settings& settings) { std::erase(m_settings, &settings); }

    // Goes on when this piece is playing already.
    void Play(const std::string& key);
    // The same piece in another colour, until another one is played. A set that doesn't know the variation plays its
    // usual sounds.
    void Vary(const std::string& variation);
    void Stop();
    // What was stopped begins again.
    void Resume();
    // For those who want to bring back what played before; empty when nothing does.
    std::string CurrentKey() const { return m_isPlaying ? m_currentlyPlaying->Key : std::string(); }

private:
    const BackgroundMusicSet* GetBGMSetForKey(const std::string& key) const;
    const std::vector<std::string>& Sounds() const;

    std::vector<const Settings*> m_settings;
    AudioDispatcher& m_audioDispatcher;
    std::optional<BackgroundMusicSet> m_currentlyPlaying;
    std::string m_variation;
    bool m_isPlaying = false;
};

}  // namespace Velmora
