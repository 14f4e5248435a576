#pragma once

#include <string>
#include <vector>

#include "core/persistence/serialization/data_model.h"
#include "economy/inventory/item_information.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

class GameDataModelProvider;
class PlayerProvider;

// What was paid for things that the player has not had yet, by the thing.
struct AdvancePaymentsModel : DataModel<AdvancePaymentsModel> {
    engine::OrderedMap<std::string, std::vector<ItemInformation>> Prices;

    DESCRIBE(AdvancePaymentsModel, (), Prices)
};

// Takes the price of something that only comes a little later, such as a scene that has to load. Until it has come, the
// save holds what was paid, and a game that was killed meanwhile gives that back at its next start.
class AdvancePayments {
public:
    AdvancePayments(PlayerProvider& playerProvider, GameDataModelProvider& dataModels)
        : m_playerProvider(playerProvider), m_dataModels(dataModels) {}

    // False when the player can't pay; then nothing has changed.
    [[nodiscard]] bool TryPay(const std::string& thing, const std::vector<ItemInformation>& price,
                              bool fireViewEvents = true);
    // The player has it now.
    void Redeem(const std::string& thing);
    // It can't come.
    void Refund(const std::string& thing);
    void RefundAll();

private:
    void Save();

    PlayerProvider& m_playerProvider;
    GameDataModelProvider& m_dataModels;
};

}  // namespace Velmora
