#pragma once

#include <string>
#include <vector>

namespace engine {

class JsonReader;
class TypeInfo;

// Keeps the members that readers of JSON pass over while it lives, each with its place. What comes from elsewhere may
// well have members of a later version; in the game's own files each is a word that does nothing, and tests look for
// it.
class PassedOver {
public:
    PassedOver();
    ~PassedOver();
    PassedOver(const PassedOver&) = delete;
    PassedOver& operator=(const PassedOver&) = delete;

    std::vector<std::string> Places() const;

    // For readers.
    static void Note(const JsonReader& reader, const TypeInfo& type);
};

}  // namespace engine
