#pragma once

#include <map>

#include "events/vault/vault_event_controller.h"
#include "match3/flow/bonus_ceremonies.h"
#include "match3/game/level_win_account.h"
#include "match3/game/match_three_session_model.h"

namespace Velmora {

// Puts a share of the coins that a won level brings into every vault that is on, and shows that afterwards.
class VaultBonusPayer : public engine::Tracked {
public:
    VaultBonusPayer(const VaultEventController& vaults, MatchThree::LevelWinAccount& winAccount,
                    MatchThree::MatchGameController& game, MatchThree::BonusCeremonies& ceremonies);

private:
    void Pay();
    void Show(const std::string& vaultID, engine::Object& stage, std::function<void()> onEnd) const;

    struct Payment {
        int coinsBefore = 0;
        VaultBonus bonus;
    };

    const VaultEventController& m_vaults;
    MatchThree::MatchGameController& m_game;
    MatchThree::BonusCeremonies& m_ceremonies;
    std::map<std::string, Payment> m_payments;  // by vault
    bool m_isWinPaid = false;
};

}  // namespace Velmora
