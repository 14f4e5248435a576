#pragma once

#include "engine/scene/component.h"

namespace Velmora {

// Colours the world's pictures by the version that is shown of each: green is the best, gold half of it, and red less.
class DetailColours : public engine::Component {
public:
    static bool AreShown() { return s_shown; }
    // What was coloured stays so until home is entered anew.
    static void SetShown(bool areShown);

protected:
    void LateUpdate() override;

private:
    static inline engine::Ref<DetailColours> s_shown;
    DESCRIBE(DetailColours, (engine::Component))
};

}  // namespace Velmora
