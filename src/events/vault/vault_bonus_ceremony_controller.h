#pragma once

#include "core/animation/animated_game_component.h"
#include "core/audio/audio_dispatcher.h"
#include "events/vault/vault_event_controller.h"
#include "ui/currency/currency_stream_utils.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Shows after a won level how its coins go into a vault, and what doesn't fit in.
class VaultBonusCeremonyController : public AnimatedGameComponent {
public:
    static constexpr const char* k_path = "Prefabs/UI/Vault/VaultBonusCeremony";

    void Play(const VaultBonus& bonus, std::function<void()> onEnd) { StartRoutine(PlayCeremony(bonus, onEnd)); }

private:
    engine::Routine PlayCeremony(VaultBonus bonus, std::function<void()> onEnd);
    // Counts down meanwhile, to what stays.
    engine::Routine FlyCoins(std::string config, int coins, engine::Object* target, int coinsThatStay);
    void SetCoinCount(int coins);
    void ShowCoinPopup(const VaultBonus& bonus);

    engine::Ref<UI::LocalisedText> m_coinAmountText;
    engine::Ref<engine::Object> m_coinImage;
    engine::Ref<engine::Object> m_vault;  // where the coins go
    engine::Ref<AnimatedGameComponent> m_vaultAnimation;
    engine::Ref<engine::Object> m_floor;  // and where they fall when it is full
    engine::Ref<AnimatedGameComponent> m_coinPopup;
    engine::Ref<UI::LocalisedText> m_coinPopupText;
    float m_delayAfterCoinStream = 0.2f;  // seconds, as the others
    float m_delayBeforeDumpingCoins = 0.3f;
    float m_delayAfterCeremony = 1.1f;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(VaultBonusCeremonyController, (AnimatedGameComponent), m_coinAmountText, m_coinImage, m_vault,
             m_vaultAnimation, m_floor, m_coinPopup, m_coinPopupText, m_delayAfterCoinStream, m_delayBeforeDumpingCoins,
             m_delayAfterCeremony)
};

}  // namespace Velmora
