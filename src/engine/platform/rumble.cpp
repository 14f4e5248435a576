/*
 * Sends rumble to the connected controllers through SDL. Both public methods go through Shakers,
 * which brings its list up to date at each call: it closes controllers that are gone and opens new
 * ones that can rumble. The list has no lock, so calls must not overlap.
 */
#include "engine/platform/rumble.h"

#include <algorithm>
#include <memory>
#include <vector>

#include <SDL.h>

#include "engine/base/log.h"

namespace engine {

namespace {

using Controller = std::unique_ptr<SDL_GameController, decltype(&SDL_GameControllerClose)>;

// Looking for controllers takes some milliseconds, so it begins when somebody first asks.
bool IsLooking() {
    // This is tried once. A failure is remembered as well, so the warning comes a single time.
    static const bool isLooking = [] {
        if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0) return true;
        Log::Warning("Game controllers can't be found: {}", SDL_GetError());
        return false;
    }();
    return isLooking;
}

// Those that can shake and are connected now.
const std::vector<Controller>& Shakers() {
    // Never destroyed: the library may have ended before.
    static auto& shakers = *new std::vector<Controller>;
    if (!IsLooking()) return shakers;
    std::erase_if(shakers, [](const Controller& known) { return !SDL_GameControllerGetAttached(known.get()); });
    for (int i = 0; i < SDL_NumJoysticks(); ++i) {
        if (!SDL_IsGameController(i)) continue;
        // The index can shift as devices come and go, while the instance id stays with a device as
        // long as it is connected.
        const SDL_JoystickID id = SDL_JoystickGetDeviceInstanceID(i);
        const bool isKnown = std::ranges::any_of(shakers, [id](const Controller& known) {
            return SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(known.get())) == id;
        });
        if (isKnown) continue;
        Controller found(SDL_GameControllerOpen(i), &SDL_GameControllerClose);
        // A controller without rumble is closed again as `found` ends.
        if (found && SDL_GameControllerHasRumble(found.get())) shakers.push_back(std::move(found));
    }
    return shakers;
}

// Clamped first, since a Uint16 holds no more than 65535: 0.5 gives 32767, and 2 gives the same as
// 1.
Uint16 Strength(float share) { return static_cast<Uint16>(std::clamp(share, 0.0f, 1.0f) * 0xFFFF); }

}  // namespace

bool Rumble::IsPossible() { return !Shakers().empty(); }

void Rumble::Shake(float heavy, float light, float seconds) {
    for (const Controller& controller : Shakers()) {
        // SDL wants milliseconds, so 0.25 seconds become 250, and a negative time becomes 0.
        SDL_GameControllerRumble(controller.get(), Strength(heavy), Strength(light),
                                 static_cast<Uint32>(std::max(seconds, 0.0f) * 1000));
    }
}

}  // namespace engine
