#pragma once

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "engine/ui/image.h"
#include "match3/boosts/silent_level_complete_reward_controller.h"
#include "ui/items/item_icon_provider.h"
#include "ui/popups/generic_popup.h"

namespace Velmora::MatchThree {

// Hands over a boost that has just been unlocked, and says what it is good for.
class BoostGiftPopup : public GenericPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/BoostGiftPopup";

    // One popup after another for everything that came with the last new level; each gift is shown once.
    static void ShowAll(SilentLevelCompleteRewardData& gifts, PopupManager& popups);
    void Setup(const ItemInformation& gift);

private:
    engine::Ref<engine::Image> m_icon;
    engine::Ref<UI::LocalisedText> m_amount;
    engine::Ref<UI::LocalisedText> m_name;
    engine::Inject<GlobalRemoteSettingsProvider> m_remoteSettings;
    engine::Inject<UI::ItemIconProvider> m_itemIconProvider;
    DESCRIBE(BoostGiftPopup, (GenericPopup), m_icon, m_amount, m_name)
};

}  // namespace Velmora::MatchThree
