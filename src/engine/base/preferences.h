#pragma once

#include <string>
#include <string_view>

#include "engine/base/files.h"
#include "engine/base/json_value.h"

namespace engine {

// Small values under text keys that outlive the program: volumes, the language, flags.
class Preferences {
public:
    // Reads the file; a damaged one is set aside and the defaults hold.
    explicit Preferences(Path file);
    ~Preferences();

    bool Has(std::string_view key) const { return m_values.contains(key); }
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;

    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
    void Delete(std::string_view key);
    void DeleteAll();
    // Writes changes now; they are written at the end in any case.
    void Save();

private:
    void Set(std::string_view key, JsonValue value);

    Path m_file;
    JsonValue m_values = JsonValue::object();
    bool m_changed = false;
};

}  // namespace engine
