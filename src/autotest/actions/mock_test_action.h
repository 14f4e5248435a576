#pragma once

#include "autotest/framework/base_test_action.h"

namespace Velmora::Rivet::TestActions {

// Uses everything that steps are made of, for who looks for a sample or has changed the framework: from the title,
// where the player has agreed to the rules already, to the end of the first level.
class MockTestAction : public BaseTestAction {
public:
    static constexpr TestActionAttribute k_attribute{"bleh", "Mock test action", "Doesn't do anything."};
    engine::Task<> Invoke() override;
};

}  // namespace Velmora::Rivet::TestActions
