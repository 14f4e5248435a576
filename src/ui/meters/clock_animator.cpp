/*
 * Works out all three hand angles from a single reading of the time of day, so the hands agree
 * with each other.
 */
#include "ui/meters/clock_animator.h"

#include <cmath>

#include "core/utils/date_time.h"

namespace Velmora::UI {

REGISTER_COMPONENT(ClockAnimator);

namespace {

constexpr double k_hoursToDegrees = 30;
constexpr double k_minutesToDegrees = 6;
constexpr double k_secondsToDegrees = 6;

void Turn(const engine::Ref<engine::Object>& hand, double degrees) {
    // Whole turns come off before the cast: just before midnight the second hand has reached
    // 518394 degrees.
    if (hand) hand->SetRotation(static_cast<float>(-std::fmod(degrees, 360)));
}

}  // namespace

void ClockAnimator::Update() {
    const double sinceMidnight = TotalSeconds(DateTime::Now().TimeOfDay());
    const auto shown = [this](double time) { return analog ? time : std::floor(time); };
    // Stepping, 15:30 gives floor(15.5) * 30 = 450, which Turn brings down to 90.
    Turn(hours, shown(sinceMidnight / 3600) * k_hoursToDegrees);
    Turn(minutes, shown(sinceMidnight / 60) * k_minutesToDegrees);
    Turn(seconds, shown(sinceMidnight) * k_secondsToDegrees);
}

}  // namespace Velmora::UI
