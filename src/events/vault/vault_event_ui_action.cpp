/*
 * Brings the vaults before the player in the home world. On entry PlanSteps adds up to two steps:
 * popups for vaults that are over or waiting to begin, and a count of the coins that levels put
 * in. PendingCoinAddition carries those coins over from the level, and CountNewCoins sets it back
 * to 0, whether it runs as a step or after a return to the top level. VaultIconFiller fills the
 * icon from settings and save, and does so again whenever CoinsChangedEvent is raised.
 */
#include "events/vault/vault_event_ui_action.h"

#include "core/utils/log_utils.h"
#include "engine/graphics/picture_library.h"
#include "events/vault/vault_popup.h"
#include "store/purchase/iap_settings_model.h"
#include "ui/layout/ui_utils.h"
#include "world/scene/held_screen.h"

namespace Velmora {

REGISTER_COMPONENT(VaultIconFiller);

namespace {

// What the settings of a product say about the icon of the vault that it opens. Without pictures the usual one stays.
struct SingleVaultEventViewSettingsModel {
    std::string HubIconAssetPath, HubOverlayAssetPath;
    DESCRIBE(SingleVaultEventViewSettingsModel, (), HubIconAssetPath, HubOverlayAssetPath)
};

}  // namespace

VaultEventUIAction::VaultEventUIAction(VaultEventController& vaults, TransientIconManager& icons,
                                       SceneEntrySequencer& sequencer, WorldBuilderUIController& ui)
    : m_vaults(vaults), m_icons(icons), m_sequencer(sequencer), m_ui(ui) {
    sequencer.PlanningEvent.Add(this, &VaultEventUIAction::PlanSteps);
    // Whoever comes home to something else sees the coins come in afterwards.
    ui.OnUIModeUpdated.Add(this, [this] {
        if (m_ui.CurrentUIModeIsTopLevel()) engine::RoutineRunner::Start(CountNewCoins(), this);
    });
}

// Prepares the popup but doesn't show it: a tap on the icon pushes it, and the entry queue
// enqueues it and waits. Both callers have to expect null.
VaultPopup* VaultEventUIAction::MakePopup(const std::string& key, bool isFirstOpen) {
    auto* popup = m_popupManager->Make<VaultPopup>();
    if (!popup) return nullptr;
    popup->Setup(key, isFirstOpen);
    HeldScreen::WhileOpen(*popup, m_ui, WorldBuilderUIMode::VaultEventPopup);
    return popup;
}

bool VaultEventUIAction::TryOpenSingleVaultPopup(const std::string& key) {
    VaultPopup* popup = MakePopup(key, false);
    if (!popup) return false;
    popup->SetLaunchContext("transient_icon");
    m_popupManager->PushPopup(*popup);
    return true;
}

// --- coming home

void VaultEventUIAction::PlanSteps(SceneEntryPlan& plan) {
    if (m_vaults.ShouldShowVaultEvent()) {
        plan.Add({.type = SequenceTaskType::VaultPopups,
                  .body =
                      [this](const SceneEntryTask::Pointer& task) {
                          m_sequencer.StartChildRoutine(HandleInitialVaultPopupQueue(task));
                      },
                  .waitsForTransition = true,
                  .isPopup = true,
                  .canWait = true});
    }
    const auto hasNewCoins = [this](const std::string& key) {
        return m_vaults.Tiers().GetOrCreateVaultSaveData(m_vaults.GetVaultID(key)).PendingCoinAddition > 0;
    };
    if (std::ranges::any_of(m_vaults.GetActive(), hasNewCoins)) {
        plan.Add({.type = SequenceTaskType::VaultTransientIconCeremony,
                  .body =
                      [this](const SceneEntryTask::Pointer& task) {
                          // The lambda captures nothing and gets the object and the task as
                          // parameters. A coroutine keeps its parameters in its own frame, but
                          // captures live in the lambda object, which is gone once this statement
                          // ends, while the routine may still be waiting.
                          m_sequencer.StartChildRoutine([](VaultEventUIAction& self, auto task) -> engine::Routine {
                              co_await self.CountNewCoins();
                              task->Complete();
                          }(*this, task));
                      },
                  .waitsForTransition = true});
    }
}

engine::Routine VaultEventUIAction::HandleInitialVaultPopupQueue(SceneEntryTask::Pointer task) {
    task->MarkPopupShown();
    // Both lists are taken before the first wait, so what begins or ends while a popup is open
    // doesn't change the loops.
    const auto finished = m_vaults.GetExpiring(), pending = m_vaults.GetPending();
    for (const std::string& key : finished) {
        if (m_vaults.Tiers().HasValidTiers(m_vaults.GetVaultID(key))) co_await ShowUntilClosed(key, false);
        else LogUtils::ErrorLog(fmt::format("[Vault] {} is over, and has no tiers any more", key));
        // Comes after the popup, which leaves the player time to buy until he closes it. A vault
        // without tiers is closed too, just without a popup.
        m_vaults.CloseFinishedVault(key);
    }
    for (const std::string& key : pending) {
        // The vault is begun before its popup is made. If it can't begin, no popup comes, and the
        // next key has its turn.
        if (m_vaults.TryTriggerVault(key)) co_await ShowUntilClosed(key, true);
    }
    task->Complete();
}

engine::Routine VaultEventUIAction::ShowUntilClosed(std::string key, bool isFirstOpen) {
    const engine::Ref<VaultPopup> popup = MakePopup(key, isFirstOpen);
    // Without a popup there is nothing to wait for, and the queue goes on.
    if (!popup) co_return;
    popup->SetLaunchContext("world_auto_launch");
    m_popupManager->EnqueuePopup(*popup);
    co_await UI::UIUtils::WaitForUserToClosePopup(popup);
}

engine::Routine VaultEventUIAction::CountNewCoins() {
    for (const std::string& key : m_vaults.GetActive()) {
        VaultInfo& vault = m_vaults.Tiers().GetOrCreateVaultSaveData(m_vaults.GetVaultID(key));
        // The coins are taken out before the wait below. This routine can be started again while
        // an icon is still counting, and the second run then finds 0 and passes the vault over
        // instead of counting the same coins twice.
        if (std::exchange(vault.PendingCoinAddition, 0) == 0) continue;
        const TransientIcon* icon = m_icons.FindIcon(key);
        auto* coins = icon ? icon->Get<VaultTransientIcon>() : nullptr;
        // Without an icon the count is skipped, but no coins are lost: CurrentCoins has held them
        // since the win.
        if (coins) co_await engine::UntilDone([coins](auto done) { coins->CountQueuedCoins(done); });
        // Stores the 0 as well; otherwise the same coins could be counted again after a restart.
        m_vaults.NoteCoins();
    }
}

// --- the icon

void VaultIconFiller::OnStart() {
    auto* icon = Get<TransientIcon>();
    const std::string vaultID = m_vaults->GetVaultID(icon->ID());
    // An icon whose id leads to no vault is left alone, and gets no listeners.
    if (vaultID.empty()) return;
    // CurrentCoins includes the waiting coins already, so the icon is told of them before the
    // first Refresh hands it the full number. CountNewCoins has them counted later.
    Get<VaultTransientIcon>()->QueueCoins(m_vaults->Tiers().GetOrCreateVaultSaveData(vaultID).PendingCoinAddition);
    icon->OnElementSelectedEvent.Add(this, [this, icon] { m_popups->TryOpenSingleVaultPopup(icon->ID()); });
    m_vaults->CoinsChangedEvent.Add(this, &VaultIconFiller::Refresh);
    Refresh();
}

void VaultIconFiller::Refresh() {
    const std::string& key = Get<TransientIcon>()->ID();
    const std::string vaultID = m_vaults->GetVaultID(key);
    const auto vault = m_vaults->Tiers().TryGetVaultSettingsData(vaultID);
    const VaultInfo& saved = m_vaults->Tiers().GetOrCreateVaultSaveData(vaultID);
    const auto* tier = vault ? vault->TryGetTier(saved.CurrentTier) : nullptr;
    // Without settings for the vault or its saved tier, the icon stays as it is.
    if (!tier) return;
    Get<VaultTransientIcon>()->Setup({.CurrentCoins = saved.CurrentCoins,
                                      .MinCoins = tier->MinCoins,
                                      .MaxCoins = tier->MaxCoins,
                                      .EndTime = m_vaults->GetExpiryTime(key),
                                      .TimeLeftBeforeWarning = vault->TimeLeftBeforeWarning});
    ShowPicture(tier->PurchaseableIdentifier);
}

void VaultIconFiller::ShowPicture(const std::string& purchasableID) {
    const auto products = m_settings->GetDataModelCopy<IAPSettingsModel>();
    const auto* purchasable = products ? products->TryGet(purchasableID) : nullptr;
    // For an unknown product both the picture and the overlay stay.
    if (!purchasable) return;
    SingleVaultEventViewSettingsModel look;
    engine::JsonReader("the icon of " + purchasableID).Read(look, purchasable->viewData.data);
    auto* icon = Get<TransientIcon>();
    // The two paths differ when empty: the picture is then left alone, while ShowOverlay is called
    // all the same, with null.
    if (!look.HubIconAssetPath.empty()) icon->ShowPicture(engine::PictureLibrary::Find(look.HubIconAssetPath));
    icon->ShowOverlay(look.HubOverlayAssetPath.empty() ? nullptr
                                                       : engine::PictureLibrary::Find(look.HubOverlayAssetPath));
}

}  // namespace Velmora
