/*
 * Brings offers to the player at home in three ways: as a step when the scene is entered, at the
 * request of the scene, and from an icon. All three meet in MakePopup and go through GoOn once the
 * popup has closed, so that queued world items are dealt with before anything else follows. Only
 * the entry step begins new offers; the other two open a popup for a key without triggering it.
 */
#include "store/offers/special_offer_popup_ui_action.h"

#include "core/popups/popup_factory.h"
#include "core/utils/log_utils.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/scene.h"
#include "events/timed/icons/transient_icon.h"
#include "world/scene/held_screen.h"

namespace Velmora {

REGISTER_COMPONENT(SpecialOfferTransientIcon);

SpecialOfferPopupUIAction::SpecialOfferPopupUIAction(SpecialOfferController& offers, TriggerableEventController& items,
                                                     SceneEntrySequencer& sequencer, IWorldBuilderUI& ui,
                                                     WorldBuilderSceneController& scene)
    : m_offers(offers), m_ui(ui) {
    // Done before PlanSteps is subscribed, as that asks the scheduler about runs which older saves
    // keep elsewhere.
    m_offers.ProcessObsoleteSaveData();
    sequencer.PlanningEvent.Add(this, &SpecialOfferPopupUIAction::PlanSteps);
    scene.OnPresentSpecialOffer = [this, &items](const std::string& offerID, const std::string& launchContext,
                                                 std::function<void(bool)> onResponse) {
        const auto key = items.GetTriggerableUsingAssociatedID(offerID);
        // False means that no popup came, and then onResponse is never called.
        return key && TryOpenSingleSpecialOfferPopup(*key, launchContext, std::move(onResponse));
    };
}

SpecialOfferPopup* SpecialOfferPopupUIAction::MakePopup(const std::string& key, const std::string& launchContext) {
    const auto offer = m_offers.Find(key);
    if (!offer) return nullptr;
    // The kind of popup picks the prefab: WBWinter makes the path end in
    // SpecialOfferPopUp_WBWinter.
    const std::string path =
        SpecialOfferPopup::k_variantPath + std::string(engine::EnumName(offer->view.SpecialOfferPopupType));
    auto* popup =
        ExtendedPopupFactory<SpecialOfferPopup>(m_popupManager->GetObject().GetScene().GetContainer(), path).Create();
    if (!popup) return nullptr;
    popup->Setup(*offer);
    popup->SetLaunchContext(launchContext);
    HeldScreen::WhileOpen(*popup, m_ui, WorldBuilderUIMode::SpecialOfferPopup);
    return popup;
}

bool SpecialOfferPopupUIAction::TryOpenSingleSpecialOfferPopup(const std::string& key, const std::string& launchContext,
                                                               std::function<void(bool)> onResponse) {
    SpecialOfferPopup* popup = MakePopup(key, launchContext);
    if (!popup) return false;
    // Shared by two handlers that run after this function has returned; the purchase sets it, the
    // closing reads it.
    const auto wasBought = std::make_shared<bool>(false);
    popup->PurchaseSuccessfulEvent.Add(this, [wasBought] { *wasBought = true; });
    popup->OnPopupClosed.Add(this, [this, wasBought, onResponse] {
        GoOn([wasBought, onResponse] {
            if (onResponse) onResponse(*wasBought);
        });
    });
    m_popupManager->PushPopup(*popup);
    return true;
}

void SpecialOfferPopupUIAction::GoOn(std::function<void()> next) {
    // With nothing queued, next runs at once, within this call; otherwise the routine takes it
    // over.
    if (!m_world->AreItemsQueuedForWorldBuilder()) return next();
    engine::RoutineRunner::Start(m_world->ProcessAllQueuedWorldBuilderItems(std::move(next)), &*m_world);
}

void SpecialOfferPopupUIAction::PlanSteps(SceneEntryPlan& plan) {
    m_offers.CloseExpiredOffers();
    if (m_offers.GetPendingOffers().empty() || !m_offers.CanShowSpecialOffers()) return;
    // The body asks for the pending offers again, since the list may have changed between the
    // planning and its turn.
    plan.Add({.type = SequenceTaskType::SpecialOfferPopups,
              .body = [this](const auto& task) { ShowNewOffers(m_offers.GetPendingOffers(), task); },
              .waitsForTransition = true,
              .isPopup = true,
              .canWait = true});
}

// One that can't begin now stays for another day.
void SpecialOfferPopupUIAction::ShowNewOffers(SpecialOfferController::Keys keys, const SceneEntryTask::Pointer& task) {
    // Shows one popup at a time and calls itself for the rest. With A, B and C pending, if A can't
    // begin and B opens, the handler keeps only C, and the next call goes on with it when B is
    // gone.
    while (!keys.empty()) {
        const std::string key = keys.front();
        keys.erase(keys.begin());
        if (!m_offers.TryTriggerOffer(key)) {
            LogUtils::ErrorLog(fmt::format("The special offer {} can't begin", key));
            continue;
        }
        SpecialOfferPopup* popup = MakePopup(key, "world_auto_launch");
        // The offer has begun by now, even if its popup couldn't be made.
        if (!popup) continue;
        task->MarkPopupShown();
        popup->WhenGone(this, [this, keys, task] { GoOn([this, keys, task] { ShowNewOffers(keys, task); }); });
        return m_popupManager->EnqueuePopup(*popup);
    }
    // Reached only when no keys are left. A popup returns above instead, and its handler must lead
    // back here, or the task would stay open.
    task->Complete();
}

void SpecialOfferTransientIcon::OnStart() {
    auto* icon = Get<TransientIcon>();
    ShowPicture();
    if (const auto end = m_items->GetExpiryTime(icon->ID())) icon->ShowTimeUntil(*end);
    icon->OnElementSelectedEvent.Add(
        this, [this, icon] { m_popups->TryOpenSingleSpecialOfferPopup(icon->ID(), "transient_icon"); });
}

void SpecialOfferTransientIcon::ShowPicture() {
    // An item that isn't active skips Find, which would log an error for an offer it doesn't know.
    auto* icon = Get<TransientIcon>();
    // Icons can be tried out without an offer.
    const auto offer = m_items->IsItemActive(icon->ID()) ? m_offers->Find(icon->ID()) : std::nullopt;
    if (!offer) return;
    // One that is missing is named in the log, and the icon keeps the parcel that it has by itself.
    const auto find = [](const std::string& name) {
        const engine::SpriteRef picture = name.empty() ? nullptr : engine::PictureLibrary::Find(name);
        return engine::PictureLibrary::Exists(name) ? picture : nullptr;
    };
    // Icon and overlay stand alone: either can be replaced without the other.
    if (const auto picture = find(offer->view.HubIconAssetPath)) icon->ShowPicture(picture);
    if (const auto overlay = find(offer->view.HubOverlayAssetPath)) icon->ShowOverlay(overlay);
}

}  // namespace Velmora
