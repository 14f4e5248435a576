#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/persistence/json/naming.h"
#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"
#include "engine/base/ordered_map.h"

// Who the player is and what they did, as it stands in the save.

namespace Velmora {

// The names that the player gave.
struct PlayerProfileDataModel : DataModel<PlayerProfileDataModel> {
    static constexpr const char* k_typeName = "Core.Gameplay.Progression.PlayerProfileDataModel";

    SavedVersion<1> Version;
    std::string PlayerName;
    std::string CatName;
    std::string DogName;

    DESCRIBE(PlayerProfileDataModel, (), Version, PlayerName, CatName, DogName)
};

struct OnboardingModel : DataModel<OnboardingModel> {
    static constexpr const char* k_typeName = "Velmora.Core.OnboardingModel";

    SavedVersion<1> Version;
    bool HasReceivedOnboardingReward = false;

    // Saves have always spelt it in their own way.
    struct Naming {
        static std::string ResolvePropertyName(std::string_view name) {
            return name == "HasReceivedOnboardingReward" ? "HasRecievedOnBoardingReward" : std::string(name);
        }
    };
    DESCRIBE(OnboardingModel, (), Version, HasReceivedOnboardingReward)
};

struct TransactionDataModel {
    std::string Type;
    std::string Data;

    DESCRIBE(TransactionDataModel, (), Type, Data)
};

// Things that the player did, by their time.
struct DatedTransactionDataModel {
    using Naming = DeclaredNames;

    engine::OrderedMap<DateTime, TransactionDataModel> m_transactions;

    DESCRIBE(DatedTransactionDataModel, (), m_transactions)
};

struct PlayerBehaviourDataModel : DataModel<PlayerBehaviourDataModel>, DatedTransactionDataModel {
    static constexpr int k_maxFindSlotLoopTime = 100;
    static constexpr TimeSpan k_kept = std::chrono::days(90);  // conditions ask for the last days

    SavedVersion<1> Version;

    // Each entry has a second of its own: a taken one moves the new entry on.
    void AddTransaction(DateTime time, const std::string& type, const std::string& data);
    std::vector<std::pair<DateTime, TransactionDataModel>> GetTransactionsByType(const std::string& type) const;

    DESCRIBE(PlayerBehaviourDataModel, (DatedTransactionDataModel), Version)
};

}  // namespace Velmora
