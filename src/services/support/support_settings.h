#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Velmora {

// The help that the game has, and where letters go.
struct SupportSettings {
    static constexpr const char* k_path = "Settings/Support";

    struct Page {
        std::string title, text;  // keys
        DESCRIBE(Page, (), title, text)
    };
    std::vector<Page> pages;
    std::vector<std::string> topics;  // what a letter can be about; keys
    std::string address;              // takes letters by POST, as JSON; without one they stay with the player
    DESCRIBE(SupportSettings, (), pages, topics, address)
};

}  // namespace Velmora
