/*
 * Checks that shaking is offered just while a controller is there, and that strengths reach it in
 * the range SDL wants. A virtual SDL joystick takes the place of hardware and stores both motor
 * strengths in itself.
 */
#include "engine/platform/rumble.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace engine {
namespace {

// A controller that only the program sees, and that writes down how it is shaken.
struct Pad {
    Pad() {
        SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
        SDL_VirtualJoystickDesc description{};
        description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
        description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
        description.naxes = SDL_CONTROLLER_AXIS_MAX;
        description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
        description.userdata = this;
        description.Rumble = [](void* pad, Uint16 heavy, Uint16 light) {
            static_cast<Pad*>(pad)->heavy = heavy;
            static_cast<Pad*>(pad)->light = light;
            return 0;
        };
        index = SDL_JoystickAttachVirtualEx(&description);
    }
    ~Pad() { SDL_JoystickDetachVirtual(index); }
    int index, heavy = 0, light = 0;
};

TEST(Rumble, ReachesControllersThatComeAndGo) {
    EXPECT_FALSE(Rumble::IsPossible());
    // With no controller attached this has nothing to reach and must simply return.
    Rumble::Shake(1, 1, 1);
    {
        const Pad pad;
        ASSERT_TRUE(Rumble::IsPossible());
        Rumble::Shake(1, 0.5f, 1);
        EXPECT_EQ(pad.heavy, 0xFFFF);
        // Half strength is 0.5 * 0xFFFF = 32767.5, cut down to 0x7FFF.
        EXPECT_EQ(pad.light, 0x7FFF);
    }
    // The pad was detached at the end of its block; SDL handles events before the question is
    // asked again.
    SDL_PumpEvents();
    EXPECT_FALSE(Rumble::IsPossible());
}

}  // namespace
}  // namespace engine
