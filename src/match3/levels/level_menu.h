#pragma once

#include "match3/levels/level_request.h"

namespace Velmora {

// What home offers: the match-three levels there are, and which of them comes next.
class ILevelMenu {
public:
    virtual ~ILevelMenu() = default;
    virtual int LevelCount() const = 0;
    virtual int CurrentLevel() const = 0;
    // Whether all levels are won.
    virtual bool IsEndOfContent() const = 0;
    // Without one no level should be started.
    virtual bool HasHeart() const = 0;
    // Goes there. False when there is no such level, or when it is broken.
    //
    //     levels.Play({.level = 12});
    virtual bool Play(LevelRequest request) = 0;
};

}  // namespace Velmora
