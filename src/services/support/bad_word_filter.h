#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "ui/text/text_input_component.h"

namespace Velmora {

// Keeps names clean: a word of the list becomes dashes. Only whole words count, so that nobody called Dickens has to
// look for another name.
class BadWordFilter : public UI::TextFilterService {
public:
    std::string FilterText(const std::string& text) const override;

    struct List {
        static constexpr const char* k_path = "Settings/BadWords";
        std::vector<std::string> words;  // in small letters
        DESCRIBE(List, (), words)
    };
};

}  // namespace Velmora
