#pragma once

#include "store/offers/special_offer_popup.h"
#include "world/scene/world_builder_ui.h"
#include "world/ui/scene_entry_sequencer.h"
#include "world/ui/world_builder_scene_controller.h"

namespace Velmora {

// Shows offers at home: new ones one after the other when the player comes in, and one of them whenever he asks for it.
class SpecialOfferPopupUIAction : public engine::Tracked {
public:
    SpecialOfferPopupUIAction(SpecialOfferController& offers, TriggerableEventController& items,
                              SceneEntrySequencer& sequencer, IWorldBuilderUI& ui, WorldBuilderSceneController& scene);

    // False when there is nothing to show. The answer tells whether he has bought it.
    bool TryOpenSingleSpecialOfferPopup(const std::string& key, const std::string& launchContext,
                                        std::function<void(bool wasBought)> onResponse = {});

private:
    void PlanSteps(SceneEntryPlan& plan);
    void ShowNewOffers(SpecialOfferController::Keys keys, const SceneEntryTask::Pointer& task);
    SpecialOfferPopup* MakePopup(const std::string& key, const std::string& launchContext);
    // What was bought finds its place at home first.
    void GoOn(std::function<void()> next);

    SpecialOfferController& m_offers;
    IWorldBuilderUI& m_ui;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_world;
};

// The icon of an offer that is on.
class SpecialOfferTransientIcon : public engine::Component {
protected:
    void OnStart() override;

private:
    void ShowPicture();

    engine::Inject<SpecialOfferController> m_offers;
    engine::Inject<TriggerableEventController> m_items;
    engine::Inject<SpecialOfferPopupUIAction> m_popups;
    DESCRIBE(SpecialOfferTransientIcon, (engine::Component))
};

}  // namespace Velmora
