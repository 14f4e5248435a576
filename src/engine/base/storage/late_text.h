#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <utility>

#include "engine/base/json_mapping.h"

namespace engine {

// A text that is only made when somebody needs it, on whatever thread that is. Who saves copies his data and goes on;
// the worker that writes the file makes the text. Copies share it.
class LateText {
public:
    template <class Text = std::string>
        requires std::convertible_to<Text, std::string> LateText(Text&& text = {})
            : m_state(std::make_shared<State>()) {
            m_state->text = std::forward<Text>(text);
        }
        // What the function uses must be its own.
        template <class Make>
            requires std::is_invocable_r_v<std::string, Make> LateText(Make make) : m_state(std::make_shared<State>()) {
                m_state->make = std::move(make);
            }

            // Throws when it can't be made.
            const std::string& Get() const {
                const std::lock_guard guard(m_state->mutex);
                if (m_state->make) {
                    m_state->text = m_state->make();
                    m_state->make = nullptr;  // frees the data
                }
                return m_state->text;
            }

        private:
            struct State {
                std::mutex mutex;
                std::function<std::string()> make;
                std::string text;
            };
            std::shared_ptr<State> m_state;
};

template <>
struct JsonConverter<LateText> {
    static void Read(LateText& value, const JsonValue& json, JsonReader& reader) {
        std::string text;
        reader.Read(text, json);
        value = std::move(text);
    }
    static void Write(const LateText& value, JsonValue& json, JsonWriter&) { json = value.Get(); }
};

}  // namespace engine
