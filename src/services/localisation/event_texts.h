#pragma once

#include <functional>
#include <string>

namespace Velmora::Core::Localisation {

// Texts that come while the game runs, such as those of a season. They go before the tables.
class EventTexts {
public:
    // Gives a text, or the key of one in the tables; empty for keys that it has nothing for. It is told whether the
    // tables have the key.
    using Source = std::function<std::string(const std::string& key, bool isInTables)>;

    static void SetSource(Source source) { Current() = std::move(source); }
    static std::string Find(const std::string& key, bool isInTables) {
        return Current() ? Current()(key, isInTables) : std::string();
    }

private:
    static Source& Current() {
        static Source s_source;
        return s_source;
    }
};

}  // namespace Velmora::Core::Localisation
