/*
 * Runs small flows through the controller: states and their rules are registered first, then the
 * machine is started, then updates follow rules until none holds. Actions are looked up by state
 * id and run on entering, and the fixture notes their order in a shared list.
 */
#include <gtest/gtest.h>

#include "core/utils/state_machine.h"

namespace Velmora::CoreFramework::StateManagement {
namespace {

const StateTransitionPredicate k_always = [] { return true; };

struct Flow : testing::Test {
    StateMachineController controller;
    std::vector<std::string> entered;

    StateMachineController::StateActions RecordAll() {
        StateMachineController::StateActions actions;
        // A2 gets no action, so passing through it leaves no trace in the list.
        for (const char* id : {"A", "B", "C"}) actions[id] = {[this, id] { entered.push_back(id); }};
        return actions;
    }
};

TEST_F(Flow, SettlesThroughAllRulesThatHold) {
    bool isOpen = false;
    controller.PopulateStates(
        "A",
        {State("A", {{[&] { return isOpen; }, "B"}, {k_always, "A2"}}), State("A2", {{[&] { return isOpen; }, "B"}}),
         State("B", {{k_always, "C"}}), State("C", {})},
        RecordAll());
    // Starting alone runs no action; the first state's action waits for the settling call below.
    controller.StateMachine().Start();
    EXPECT_TRUE(entered.empty());
    controller.InvokeStateActionsUntilSettled();
    EXPECT_EQ(controller.CurrentStateID(), "A2");
    isOpen = true;
    // One update goes all the way from A2 through B to C.
    controller.StateMachine().Update();
    EXPECT_EQ(controller.CurrentStateID(), "C");
    EXPECT_EQ(entered, (std::vector<std::string>{"A", "B", "C"}));
}

TEST_F(Flow, TakesTheFirstRuleThatHolds) {
    controller.PopulateStates("A", {State("A", {{k_always, "B"}, {k_always, "C"}}), State("B", {}), State("C", {})},
                              {});
    controller.StateMachine().Start();
    controller.StateMachine().Update();
    EXPECT_EQ(controller.CurrentStateID(), "B");
}

TEST_F(Flow, BrokenFlowsFailAloud) {
    EXPECT_THROW(controller.InvokeStateActionsUntilSettled(), std::logic_error);
    EXPECT_THROW(controller.StateMachine().Update(), std::logic_error);
    controller.PopulateStates("A", {State("A", {{k_always, "nowhere"}})}, {});
    // A is already registered, and ids must be unique.
    EXPECT_THROW(controller.StateMachine().RegisterStates({State("A", {})}), std::invalid_argument);
    controller.StateMachine().Start();
    // The unknown target is noticed only when its rule is followed.
    EXPECT_THROW(controller.StateMachine().Update(), std::logic_error);
}

}  // namespace
}  // namespace Velmora::CoreFramework::StateManagement
