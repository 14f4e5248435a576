#pragma once

#include <string>

#include "engine/base/task.h"

namespace Velmora {

// The web page on which a player with a backend finds the rules, and what he has agreed to. Only a backend has one.
class IConsentPage {
public:
    static constexpr const char* k_terms = "#terms";
    static constexpr const char* k_privacy = "#privacy";

    virtual ~IConsentPage() = default;
    virtual bool CanBeReached() const = 0;
    // Empty when the backend doesn't tell it.
    virtual engine::Task<std::string> FindAddress() = 0;
};

}  // namespace Velmora
