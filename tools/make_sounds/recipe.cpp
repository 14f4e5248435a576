/*
 * Reads a JSON recipe into the list of voices and the settings that the mixer plays. There are two
 * kinds: an effect lists its layers directly, while music has a tempo, instruments and tracks
 * whose written melodies are spread out into one voice per note, pitch and layer. Either way the
 * rest of the program sees plain voices with start times in seconds. Values are read through
 * RecipePlace, which checks ranges and remembers the names asked for; Finish must therefore come
 * after the last member of a place has been read, or it would refuse a valid one.
 */
#include "recipe.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <sstream>

#include "recipe_place.h"

namespace sounds {

namespace {

using Instrument = std::vector<Voice>;

// The value called by the text at this place; the names are listed if there is none.
template <class Value>
Value Choose(const RecipePlace& place, const std::map<std::string, Value>& choices) {
    const auto choice = choices.find(place.Text());
    if (choice != choices.end()) return choice->second;
    std::string names;
    for (const auto& [name, value] : choices) names += (names.empty() ? "" : ", ") + name;
    place.Fail("one of " + names);
}

Wave ReadWave(const RecipePlace& place) {
    return Choose<Wave>(place, {{"sine", Wave::Sine},
                                {"triangle", Wave::Triangle},
                                {"square", Wave::Square},
                                {"saw", Wave::Saw},
                                {"noise", Wave::Noise},
                                {"pluck", Wave::Pluck},
                                {"bell", Wave::Bell}});
}

Filter ReadFilter(RecipePlace place) {
    Filter filter;
    filter.m_kind = Choose<FilterKind>(
        place.Member("kind"),
        {{"lowPass", FilterKind::LowPass}, {"highPass", FilterKind::HighPass}, {"bandPass", FilterKind::BandPass}});
    filter.m_from = place.Member("from").Number(20, 18000);
    // Without "to" the filter stays where it starts, so "from" has to be read first.
    filter.m_to = place.Number("to", filter.m_from, 20, 18000);
    filter.m_resonance = place.Number("resonance", 0, 0, 1);
    place.Finish();
    return filter;
}

// The envelope's members stand in the layer itself. The layer comes by reference so that its
// Finish knows these names.
Envelope ReadEnvelope(RecipePlace& layer) {
    Envelope envelope;
    envelope.m_attack = layer.Number("attack", envelope.m_attack, 0.001, 30);
    envelope.m_decay = layer.Number("decay", envelope.m_decay, 0.005, 30);
    envelope.m_sustain = layer.Number("sustain", envelope.m_sustain, 0, 1);
    envelope.m_release = layer.Number("release", envelope.m_release, 0.005, 30);
    return envelope;
}

// Pitch and glide target move by the same ratio, which keeps the interval between them. 12
// semitones double both.
void Transpose(Voice& voice, double semitones) {
    voice.m_pitch *= std::exp2(semitones / 12);
    voice.m_glideTo *= std::exp2(semitones / 12);
}

// Leaves Finish to the caller, because the layers of an effect have further members, such as
// "repeat", that those of an instrument must not have.
Voice ReadLayer(RecipePlace& layer) {
    Voice voice;
    voice.m_wave = ReadWave(layer.Member("wave"));
    if (layer.Has("pitch")) voice.m_pitch = layer.Member("pitch").Pitch();
    // A layer without a glide ends on its own pitch. This must be settled before Transpose, which
    // moves both.
    voice.m_glideTo = layer.Has("glideTo") ? layer.Member("glideTo").Pitch() : voice.m_pitch;
    Transpose(voice, layer.Number("transpose", 0, -48, 48));
    voice.m_vibratoDepth = layer.Number("vibratoDepth", 0, 0, 12);
    voice.m_vibratoRate = layer.Number("vibratoRate", voice.m_vibratoRate, 0.1, 100);
    voice.m_brightness = layer.Number("brightness", voice.m_brightness, 0, 20);
    voice.m_ratio = layer.Number("ratio", voice.m_ratio, 0.1, 20);
    voice.m_envelope = ReadEnvelope(layer);
    voice.m_start = layer.Number("start", 0, 0, 60);
    // By default a layer lasts until its decay is over, so the envelope has to be read before this
    // line.
    voice.m_length = layer.Number("length", voice.m_envelope.m_attack + voice.m_envelope.m_decay, 0.005, 60);
    voice.m_volume = layer.Number("volume", 1, 0, 4);
    if (layer.Has("filter")) voice.m_filter = ReadFilter(layer.Member("filter"));
    return voice;
}

// The layers of an effect. "repeat" plays one several times: later, higher and softer each time.
void ReadLayers(const RecipePlace& layers, Recipe& recipe) {
    for (RecipePlace& layer : layers.Items()) {
        Voice voice = ReadLayer(layer);
        const int times = layer.Has("repeat") ? int(layer.Member("repeat").Number(1, 200)) : 1;
        const double every = layer.Number("repeatEvery", 0.1, 0.001, 10);
        const double steps = layer.Number("repeatTranspose", 0, -24, 24);
        const double fade = layer.Number("repeatVolume", 1, 0, 2);
        layer.Finish();
        // The changes add up on the same voice. With 3 times, 0.1 s, 12 semitones and a volume of
        // 0.5, the copies start at 0, 0.1 and 0.2 s, each an octave higher, at volumes 1, 0.5 and
        // 0.25.
        for (int i = 0; i < times; ++i) {
            recipe.m_voices.push_back(voice);
            voice.m_start += every;
            voice.m_volume *= fade;
            Transpose(voice, steps);
        }
    }
}

// A melody in writing: "C4 E4:2 | C4+E4+G4:1.5 -:0.5 C5" has notes, chords and rests ("-"), each a beat long
// unless a length follows; "|" ends a bar, whose length is checked.
class Melody {
public:
    // One entry of the melody: m_beat is where it starts, counted from the beginning of the
    // melody, and m_beats how long it lasts. A rest has no pitches.
    struct Note {
        std::vector<double> m_pitches;
        double m_beat;
        double m_beats;
    };

    explicit Melody(double beatsPerBar) : m_beatsPerBar(beatsPerBar) {}

    // Can be called several times; each text goes on where the last one ended.
    void Read(const RecipePlace& place) {
        std::istringstream words(place.Text());
        for (std::string word; words >> word;) {
            if (word == "|") EndBar(place);
            else ReadNote(word, place);
        }
        // The end of a text also ends a bar, so "|" belongs between bars. One at the very end
        // would open an empty bar, which is refused.
        EndBar(place);
    }

    const std::vector<Note>& Notes() const { return m_notes; }
    double Beats() const { return m_beats; }

private:
    void ReadNote(const std::string& word, const RecipePlace& place) {
        Note note{{}, m_beats, 1};
        const std::size_t colon = word.find(':');
        if (colon == 0) place.Fail("a note or - before the length in \"" + word + "\"");
        if (colon != std::string::npos) {
            std::istringstream length(word.substr(colon + 1));
            // The whole remainder must be a number: "1.5" reaches the end of the stream, "2x"
            // doesn't.
            const bool isNumber = length >> note.m_beats && length.eof();
            if (!isNumber || note.m_beats <= 0) place.Fail("a length in beats in \"" + word + "\"");
        }
        std::istringstream chord(word.substr(0, colon));
        for (std::string name; std::getline(chord, name, '+');) {
            // A rest adds no pitch, but still moves the melody on by its length below.
            if (name == "-") continue;
            note.m_pitches.push_back(PitchOfNote(name));
            if (note.m_pitches.back() == 0) {
                place.Fail("notes such as C4, F#5:2 or C4+E4, or - for a rest, in \"" + word + "\"");
            }
        }
        m_beats += note.m_beats;
        m_notes.push_back(std::move(note));
    }

    void EndBar(const RecipePlace& place) {
        const double bars = m_beats / m_beatsPerBar;
        const double last = std::round(bars);
        // The bar must end on a whole number of bars and exactly one after the last. With 4 beats
        // a bar, a second bar of 3 gives 7 / 4 = 1.75 and fails; a first bar of 8 gives 2 instead
        // of 1 and fails too. The tolerance lets rounded lengths pass, such as three notes of
        // 1.333.
        if (std::abs(bars - last) > 0.001 || last != m_bars + 1) {
            place.Fail("every bar to have " + nlohmann::json(m_beatsPerBar).dump() + " beats, but bar " +
                       std::to_string(int(m_bars) + 1) + " has " +
                       nlohmann::json(m_beats - m_bars * m_beatsPerBar).dump());
        }
        m_bars = last;
        // Snaps to the exact bar line, so that small rounding errors don't add up over a long
        // melody: 3.999 becomes 4.
        m_beats = m_bars * m_beatsPerBar;
    }

    std::vector<Note> m_notes;
    double m_beatsPerBar;
    double m_beats = 0;
    double m_bars = 0;
};

// Reads a piece of music: instruments made of layers, and tracks that play them. It loops, and tracks that
// are shorter than the longest one start again until it ends.
class MusicReader {
public:
    // The tempo is in beats per minute, so 120 gives a beat of 0.5 s.
    explicit MusicReader(RecipePlace& recipe)
        : m_beat(60 / recipe.Member("tempo").Number(20, 400)), m_beatsPerBar(recipe.Number("beatsPerBar", 4, 1, 16)) {
        // Instruments come first, since each track looks its own up by name and copies it.
        ReadInstruments(recipe.Member("instruments"));
        for (RecipePlace& track : recipe.Member("tracks").Items()) ReadTrack(track);
    }

    void Play(Recipe& recipe) const {
        double beats = 0;
        for (const Track& track : m_tracks) beats = std::max(beats, track.m_melody.Beats());
        for (const Track& track : m_tracks) {
            // Beside a track of 16 beats, one of 8 is played from 0 and from 8. A melody that was
            // read has at least one full bar, so this loop moves on.
            for (double from = 0; from < beats; from += track.m_melody.Beats()) PlayTrack(track, from, beats, recipe);
        }
        // The loop ends with the longest track: 16 beats of 0.5 s make 8 s. What rings on after
        // that is folded into the beginning by the mixer.
        recipe.m_loop = beats * m_beat;
        recipe.m_stereo = true;
    }

private:
    struct Track {
        Instrument m_instrument;
        Melody m_melody;
        double m_volume;
        double m_pan;
    };

    void ReadInstruments(RecipePlace instruments) {
        for (const std::string& name : instruments.Names()) {
            for (RecipePlace& layer : instruments.Member(name).Items()) {
                m_instruments[name].push_back(ReadLayer(layer));
                layer.Finish();
            }
        }
    }

    void ReadTrack(RecipePlace& place) {
        Track track{Choose(place.Member("instrument"), m_instruments), Melody(m_beatsPerBar),
                    place.Number("volume", 1, 0, 4), place.Number("pan", 0, -1, 1)};
        for (const RecipePlace& line : place.Member("notes").Items()) track.m_melody.Read(line);
        place.Finish();
        m_tracks.push_back(std::move(track));
    }

    void PlayTrack(const Track& track, double from, double beats, Recipe& recipe) const {
        for (const Melody::Note& note : track.m_melody.Notes()) {
            // Cuts the last round short: a track of 12 beats beside one of 16 starts again at 12
            // and plays just its first 4. Notes are in order of time, so none after this one can
            // fit.
            if (from + note.m_beat >= beats) break;
            for (const double pitch : note.m_pitches) {
                for (Voice voice : track.m_instrument) {
                    // An instrument's layers are written as if it played A4.
                    Transpose(voice, 12 * std::log2(pitch / 440));
                    // The layer's own start stays as an offset in seconds from the note, while its
                    // length gives way to that of the note.
                    voice.m_start += (from + note.m_beat) * m_beat;
                    voice.m_length = note.m_beats * m_beat;
                    voice.m_volume *= track.m_volume;
                    voice.m_pan = track.m_pan;
                    recipe.m_voices.push_back(voice);
                }
            }
        }
    }

    double m_beat;  // seconds
    double m_beatsPerBar;
    std::map<std::string, Instrument> m_instruments;
    std::vector<Track> m_tracks;
};

Echo ReadEcho(RecipePlace place) {
    Echo echo;
    echo.m_delay = place.Number("delay", echo.m_delay, 0.01, 2);
    // Kept below 1 so that the echoes fade; the mixer works out the length of the tail from this.
    echo.m_feedback = place.Number("feedback", echo.m_feedback, 0, 0.9);
    echo.m_mix = place.Member("mix").Number(0, 1);
    place.Finish();
    return echo;
}

Reverb ReadReverb(RecipePlace place) {
    Reverb reverb;
    reverb.m_seconds = place.Number("seconds", reverb.m_seconds, 0.05, 6);
    reverb.m_mix = place.Member("mix").Number(0, 1);
    place.Finish();
    return reverb;
}

Recipe ReadRecipe(RecipePlace place) {
    Recipe recipe;
    if (place.Has("tracks")) {
        // The reader works on this same place, so the names it asks for count as known in Finish
        // below. It sets loop and stereo itself, and a "loop" written beside tracks is refused as
        // unknown.
        MusicReader(place).Play(recipe);
    } else {
        ReadLayers(place.Member("layers"), recipe);
        // The default isn't held to the range: leaving "loop" out gives 0, a sound that ends,
        // while a written 0 is refused.
        recipe.m_loop = place.Number("loop", 0, 0.05, 60);
    }
    if (place.Has("echo")) recipe.m_echo = ReadEcho(place.Member("echo"));
    if (place.Has("reverb")) recipe.m_reverb = ReadReverb(place.Member("reverb"));
    recipe.m_peak = place.Number("peak", recipe.m_peak, -60, -0.1);
    if (place.Has("loudness")) recipe.m_loudness = place.Member("loudness").Number(-60, -6);
    place.Finish();
    return recipe;
}

}  // namespace

Recipe ReadRecipe(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw RecipeError("cannot be read");
    // Errors of JSON syntax leave as RecipeError too, like those about a wrong value.
    try {
        // Comments are allowed.
        const nlohmann::json document = nlohmann::json::parse(stream, nullptr, true, true);
        return ReadRecipe(RecipePlace(document, ""));
    } catch (const nlohmann::json::parse_error& error) { throw RecipeError(error.what()); }
}

}  // namespace sounds
