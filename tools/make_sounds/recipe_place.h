#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json.hpp>

namespace sounds {

// A value in a recipe that knows where it stands, so that every complaint can name the place.
// Members that nobody asked for are misspelt: Finish complains about them.
class RecipePlace {
public:
    RecipePlace(const nlohmann::json& value, std::string path) : m_value(value), m_path(std::move(path)) {}

    bool Has(const std::string& name);
    RecipePlace Member(const std::string& name);
    std::vector<RecipePlace> Items() const;
    std::vector<std::string> Names() const;

    double Number(double least, double most) const;
    double Number(const std::string& name, double otherwise, double least, double most);
    std::string Text() const;
    double Pitch() const;  // in Hz, from a number or the name of a note

    void Finish() const;
    [[noreturn]] void Fail(const std::string& expected) const;

private:
    const nlohmann::json& m_value;
    std::string m_path;
    std::set<std::string> m_asked;
};

// The pitch in Hz of a note such as "C4" or "F#5" or "Bb3"; 0 if it is none.
double PitchOfNote(std::string_view name);

}  // namespace sounds
