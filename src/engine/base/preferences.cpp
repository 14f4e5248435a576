#include "engine/base/preferences.h"

#include "engine/base/json_mapping.h"

namespace engine {

namespace {

template <class T>
T Get(const JsonValue& values, std::string_view key, T fallback) {
    const auto found = values.find(key);
    if (found == values.end()) return fallback;
    if constexpr (std::is_arithmetic_v<T>) return found->is_number() ? found->template get<T>() : fallback;
    else return found->is_string() ? found->template get<T>() : fallback;
}

}  // namespace

Preferences::Preferences(Path file) : m_file(std::move(file)) {
    const auto text = Files::Read(m_file);
    if (!text) return;
    try {
        m_values = ParseJson(*text, m_file.string());
        if (!m_values.is_object()) throw DataError("an object was expected");
    } catch (const DataError& error) {
        m_values = JsonValue::object();
        Files::SetAside(m_file, error.what());
    }
}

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

void Preferences::Delete(std::string_view key) { m_changed |= m_values.erase(std::string(key)) > 0; }

void Preferences::DeleteAll() {
    m_values = JsonValue::object();
    m_changed = true;
}

void Preferences::Save() {
    if (m_changed && Files::Write(m_file, FormatJson(m_values, true))) m_changed = false;
}

}  // namespace engine
