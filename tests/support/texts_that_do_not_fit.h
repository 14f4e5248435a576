#pragma once

#include <fmt/format.h>

#include "engine/scene/scene.h"
#include "engine/ui/label.h"

namespace Velmora {

// Texts that are larger than the room they have, on what is seen now. Empty when all is well.
inline std::string FindTextsThatDoNotFit() {
    std::string tooLong;
    for (const auto& scene : engine::Scenes::Loaded()) {
        for (const engine::Object* root : scene->Roots()) {
            for (engine::Label* label : root->GetAll<engine::Label>(false)) {
                auto& layout = label->GetLayout();
                constexpr float k_tolerance = 2;
                if (layout.RenderedWidth() > layout.Box().width + k_tolerance ||
                    layout.RenderedHeight() > layout.Box().height + k_tolerance) {
                    tooLong += fmt::format("{}: {}\n", label->GetObject().Path(), label->Text());
                }
            }
        }
    }
    return tooLong;
}

}  // namespace Velmora
