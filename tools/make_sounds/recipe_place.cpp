/*
 * Gives checked access to one value of a recipe and knows the path to it, so that an error can
 * name the place, what was expected and what was found. Places for members and list entries are
 * made from their parent and extend its path, as in "layers[0].wave". Each place also collects the
 * member names it was asked for, and Finish uses them to catch misspelt ones. Every failed check
 * ends in Fail, which throws.
 */
#include "recipe_place.h"

#include <cmath>

#include "recipe.h"

namespace sounds {

namespace {

// JSON's spelling is brief: 0.1 stays "0.1", where std::to_string would give "0.100000".
std::string Short(double number) { return nlohmann::json(number).dump(); }

}  // namespace

bool RecipePlace::Has(const std::string& name) {
    // Noted even if the member is missing, so that Finish can list optional names as well.
    m_asked.insert(name);
    return m_value.is_object() && m_value.contains(name);
}

RecipePlace RecipePlace::Member(const std::string& name) {
    if (!m_value.is_object()) Fail("an object { }");
    if (!Has(name)) Fail("a member \"" + name + "\"");
    return {m_value[name], m_path.empty() ? name : m_path + "." + name};
}

std::vector<RecipePlace> RecipePlace::Items() const {
    if (!m_value.is_array() || m_value.empty()) Fail("a list [ ] with at least one entry");
    std::vector<RecipePlace> items;
    for (const auto& item : m_value) items.emplace_back(item, m_path + "[" + std::to_string(items.size()) + "]");
    return items;
}

std::vector<std::string> RecipePlace::Names() const {
    if (!m_value.is_object()) Fail("an object { }");
    std::vector<std::string> names;
    for (const auto& member : m_value.items()) names.push_back(member.key());
    return names;
}

double RecipePlace::Number(double least, double most) const {
    const double number = m_value.is_number() ? m_value.get<double>() : NAN;
    // Written as a negation because NAN fails both comparisons: what isn't a number is refused
    // here too.
    if (!(number >= least && number <= most)) Fail("a number from " + Short(least) + " to " + Short(most));
    return number;
}

double RecipePlace::Number(const std::string& name, double otherwise, double least, double most) {
    return Has(name) ? Member(name).Number(least, most) : otherwise;
}

std::string RecipePlace::Text() const {
    if (!m_value.is_string()) Fail("a text");
    return m_value.get<std::string>();
}

double RecipePlace::Pitch() const {
    if (m_value.is_number()) return Number(20, 16000);
    const double pitch = m_value.is_string() ? PitchOfNote(m_value.get<std::string>()) : 0;
    if (pitch == 0) Fail("a note such as \"C4\" or \"F#5\", or a pitch in Hz");
    return pitch;
}

void RecipePlace::Finish() const {
    std::string known;
    for (const std::string& name : m_asked) known += (known.empty() ? "" : ", ") + name;
    for (const std::string& name : Names()) {
        if (m_asked.contains(name)) continue;
        // Fails at the place of the unknown member, so the message shows its path and value.
        RecipePlace(m_value[name], m_path.empty() ? name : m_path + "." + name).Fail("one of the members " + known);
    }
}

void RecipePlace::Fail(const std::string& expected) const {
    std::string found = m_value.dump();
    if (found.size() > 60) found = found.substr(0, 57) + "...";
    throw RecipeError((m_path.empty() ? "recipe" : m_path) + ": expected " + expected + ", found " + found);
}

double PitchOfNote(std::string_view name) {
    // The position of a letter is its distance from C in semitones: D is 2, F is 5, A is 9. The
    // gaps are the black keys, which is why a space is turned away as a name.
    constexpr std::string_view k_letters = "C D EF G A B";
    const std::size_t letter = name.empty() || name[0] == ' ' ? std::string_view::npos : k_letters.find(name[0]);
    if (letter == std::string_view::npos) return 0;
    int semitone = int(letter);
    name.remove_prefix(1);
    if (name.starts_with('#')) ++semitone;
    if (name.starts_with('b')) --semitone;
    if (name.starts_with('#') || name.starts_with('b')) name.remove_prefix(1);
    if (name.size() != 1 || name[0] < '0' || name[0] > '9') return 0;
    // Semitones from A4, with octaves starting at C. C4 gives -9, about 261.6 Hz; F#5 gives 6 - 9
    // + 12 = 9, about 740 Hz.
    const int fromA4 = semitone - 9 + 12 * (name[0] - '4');
    return 440 * std::exp2(fromA4 / 12.0);
}

}  // namespace sounds
