/*
 * Holds settings in memory as one JSON object, read at construction and written back by Save,
 * which the destructor calls too. Getters look only at memory; setters change it and raise a flag,
 * without which Save writes nothing. A file left alone at first is tried again on saving.
 */
#include "engine/base/preferences.h"

#include "engine/base/json_mapping.h"
#include "engine/base/log.h"
#include "engine/base/storage/player_files.h"

namespace engine {

namespace {

// A value of another type counts as missing: text stored under "volume" gives GetFloat its
// fallback. Numbers convert, so a stored 0.5 reads as 0 through GetInt.
template <class T>
T Get(const JsonValue& values, std::string_view key, T fallback) {
    const auto found = values.find(key);
    if (found == values.end()) return fallback;
    if constexpr (std::is_arithmetic_v<T>) return found->is_number() ? found->template get<T>() : fallback;
    else return found->is_string() ? found->template get<T>() : fallback;
}

// Adds what the file holds to the values, which count where both have one.
void Load(const Path& path, JsonValue& values) {
    const PlayerFile file(path);
    JsonValue stored;
    const FileState state = PlayerFiles::Load(file, [&stored](const std::string& text, const Path& source) {
        try {
            stored = ParseJson(text, source.string());
            return stored.is_object() && !stored.empty();  // an empty one is never written
        } catch (const DataError& error) {
            Log::Warning("{}", error.what());
            return false;
        }
    });
    if (state == FileState::Damaged) PlayerFiles::GiveUp(file);
    if (state != FileState::Whole) return;
    // Stored {a: 1, b: 2} under {b: 3} in memory becomes {a: 1, b: 3}. At construction memory is
    // still empty.
    for (const auto& [key, value] : values.items()) stored[key] = value;
    values = std::move(stored);
}

}  // namespace

Preferences::Preferences(Path file) : m_file(std::move(file)) { Load(m_file, m_values); }

Preferences::~Preferences() { Save(); }

int Preferences::GetInt(std::string_view key, int fallback) const { return Get(m_values, key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) const { return Get(m_values, key, fallback); }
std::string Preferences::GetText(std::string_view key, std::string_view fallback) const {
    return Get(m_values, key, std::string(fallback));
}

void Preferences::Set(std::string_view key, JsonValue value) {
    m_values[std::string(key)] = std::move(value);
    m_changed = true;
}

// With |= an absent key doesn't clear the flag that an earlier change has raised.
void Preferences::Delete(std::string_view key) { m_changed |= m_values.erase(std::string(key)) > 0; }

void Preferences::DeleteAll() {
    m_values = JsonValue::object();
    m_changed = true;
}

void Preferences::Save() {
    // What could not be read at the start may be readable now; what has changed since is added to it.
    if (PlayerFiles::IsLeftAlone(m_file)) Load(m_file, m_values);
    if (!m_changed || PlayerFiles::IsLeftAlone(m_file)) return;
    // No file stands for no values, as Load refuses an empty object. The writer holds a copy, so
    // later changes can't alter what it formats.
    if (m_values.empty()) PlayerFiles::Delete(PlayerFile(m_file));
    else PlayerFiles::Save(PlayerFile(m_file), [values = m_values] { return FormatJson(values, true); });
    m_changed = false;
}

}  // namespace engine
