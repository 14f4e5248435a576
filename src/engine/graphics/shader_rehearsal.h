#pragma once

#include <string>

namespace engine {

// Drivers finish a shader only when it first draws. Without a graphics chip that takes up to 150 ms, for which the
// first dialogue or popup would stand still. So the first start on a machine draws a speck with each shader that scenes
// will need; the driver remembers them for all later starts.
class ShaderRehearsal {
public:
    // For frames that nobody watches: draws one speck, until there is none left.
    static void Update();
    // The graphics card, or what stands in for it, and the version of its driver.
    static std::string Driver();
};

}  // namespace engine
