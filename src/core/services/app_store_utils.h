#pragma once

namespace Velmora {

// The page where this game can be had and judged. Builds that are sold nowhere have none.
class AppStoreUtils {
public:
    static bool HasPage();
    // False when there is none, or nothing to show it with.
    static bool OpenAppStore();
};

}  // namespace Velmora
