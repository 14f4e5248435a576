/*
 * Plays hidden-object scenes through test methods and the game's own signals. Claiming acts first
 * and then waits for the found notice, while the outro popup is tapped only after it reports that
 * it is ready.
 */
#include "autotest/actions/hidden_object_actions.h"

#include "autotest/framework/rivet_method_consts.h"

namespace Velmora::Rivet::TestActions::HiddenObject {

REGISTER_TEST_ACTION(ClaimHiddenObjectByName);
REGISTER_TEST_ACTION(TapOutroPopup);
REGISTER_TEST_ACTION(WaitForHiddenObjectStart);

engine::Task<> ClaimHiddenObjectByName::Invoke() {
    const auto claiming = InvokeTestMethod(
        RivetMethodConsts::Velmora_HiddenObject_HiddenObjectGameController_ClaimItemByName, -1, 0.5f, Name);
    co_await claiming;
    // Holds the step until the find is reported, so that a following claim doesn't start before
    // this one has landed.
    const auto landing = ExpectEventNotifier("OnHiddenObjectItemFound");
    co_await landing;
}

engine::Task<> TapOutroPopup::Invoke() {
    const auto waiting = ExpectEvent<RivetEventDefs::HiddenObject::OutroPopup::ReadyForTapEvent>();
    co_await waiting;
    const auto tapping = InvokeTestMethod(RivetMethodConsts::Velmora_HiddenObject_HiddenObjectGameOutroPopup_InvokeTap);
    co_await tapping;
}

engine::Task<> WaitForHiddenObjectStart::Invoke() { return ExpectEventNotifierAndWait("OnHiddenObjectStart", 0.5f); }

}  // namespace Velmora::Rivet::TestActions::HiddenObject
