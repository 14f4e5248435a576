#pragma once

#include <string>
#include <vector>

#include "core/persistence/json/naming.h"
#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"

// What the player was asked and has answered, as it stands in the save.

namespace Velmora {

// Which linked accounts have been rewarded.
struct SocialLoginModel : DataModel<SocialLoginModel> {
    static constexpr const char* k_typeName = "Velmora.Core.SocialLoginModel";

    SavedVersion<1> Version;
    bool HasAlreadyLinkedWithApple = false;
    bool HasAlreadyLinkedWithFacebook = false;

    DESCRIBE(SocialLoginModel, (), Version, HasAlreadyLinkedWithApple, HasAlreadyLinkedWithFacebook)
};

// When the player was asked to rate the game, and last declined.
struct RateUsDataModel : DataModel<RateUsDataModel> {
    using Naming = DeclaredNames;

    DateTime m_lastCancelTime;
    std::vector<DateTime> m_lastTriggerTimes;  // the oldest first
    SavedVersion<1> Version;

    DESCRIBE(RateUsDataModel, (), m_lastCancelTime, m_lastTriggerTimes, Version)
};

}  // namespace Velmora
