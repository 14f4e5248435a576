#pragma once

#include <string>

#include "economy/inventory/item_information.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/template.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora {

// By what each kind of reward is shown when a gift opens: an item's id, "UnlockableWorldObj" for things for the world,
// or what stands before the bracket of ids such as "HOGReplayable(Attic)".
struct GiftAwardTemplates {
    static constexpr const char* k_path = "Settings/GiftAwardTemplates";

    engine::OrderedMap<std::string, engine::TemplateLink> Rewards;
    engine::TemplateLink GenericReward;  // for all others
    DESCRIBE(GiftAwardTemplates, (), Rewards, GenericReward)
};

// The place of one reward in an opened gift.
class GiftAwardItemController : public engine::Component {
public:
    void SetItem(const ItemInformation& item, bool isLocked = false);
    void Unlock() { m_lock->SetActive(false); }
    // What flies off. The place itself stays in its row.
    engine::Object* RewardRoot() const { return m_rewardRoot; }
    // The number beside the picture; none when there is none.
    engine::Object* QuantityTransform() const { return m_quantity; }

private:
    std::string KindOf(const std::string& itemId) const;

    engine::Ref<engine::Object> m_rewardRoot;
    engine::Ref<engine::Object> m_quantity;
    engine::Ref<engine::Object> m_lock;
    engine::Inject<UI::RewardIconProvider> m_rewardIconProvider;
    engine::Inject<UnlockableService> m_unlockableService;
    DESCRIBE(GiftAwardItemController, (engine::Component), m_rewardRoot, m_lock)
};

}  // namespace Velmora
