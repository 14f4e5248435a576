#pragma once

#include "economy/inventory/item_information.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "ui/items/reward_names.h"

// How won things are shown, each kind by a small view of its own.
namespace Velmora::UI {

class IRewardItemView {
public:
    virtual ~IRewardItemView() = default;
    // The sprite may be none; then the view's own picture stays.
    virtual void Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) = 0;
    // Where the ceremony of a gift puts the amount.
    virtual engine::Object* GetLabelTransform() const = 0;
};

// What they share: a caption, and a picture that some have.
class RewardItemView : public engine::Component, public IRewardItemView {
public:
    engine::Object* GetLabelTransform() const override { return Caption ? &Caption->GetObject() : nullptr; }

protected:
    void SetCaption(const std::string& text) const;
    void SetImage(const engine::SpriteRef& sprite) const;

    engine::Ref<engine::Label> Caption;
    engine::Ref<engine::Image> m_image;
    DESCRIBE(RewardItemView, (engine::Component), Caption, m_image)
};

// Anything that is counted. Hearts that can't be lost are counted in periods, and shown in hours.
class RegularRewardItemView : public RewardItemView {
public:
    void Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) override;

private:
    engine::Inject<PlayerLivesController> m_lives;
    DESCRIBE(RegularRewardItemView, (RewardItemView))
};

// Something that is free for a while.
class UnlimitedRewardItemView : public RewardItemView {
public:
    void Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) override;
    DESCRIBE(UnlimitedRewardItemView, (RewardItemView))
};

// A thing for the world, which has a name and no number.
class WorldObjectRewardItemView : public RewardItemView {
public:
    void Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) override;
    void SetLabel(const ItemInformation& item) const;

private:
    engine::Inject<RewardNames> m_names;
    DESCRIBE(WorldObjectRewardItemView, (RewardItemView))
};

// The usual look: a picture with its number, and its name where the template has room for that.
class GenericRewardItemView : public RegularRewardItemView {
public:
    void Setup(const ItemInformation& item, const engine::SpriteRef& customSprite) override;

private:
    engine::Ref<engine::Image> RewardPicture;
    engine::Ref<engine::Label> m_nameText;
    engine::Inject<RewardNames> m_names;
    DESCRIBE(GenericRewardItemView, (RegularRewardItemView), RewardPicture, m_nameText)
};

// Lets a clip hide the number of a reward.
class HideAmountRewardComponent : public engine::Component {
public:
    void Invoke() {
        if (m_amountRoot) m_amountRoot->SetActive(false);
    }

private:
    engine::Ref<engine::Object> m_amountRoot;
    DESCRIBE(HideAmountRewardComponent, (engine::Component), m_amountRoot, Invoke)
};

}  // namespace Velmora::UI
