/*
 * Fills a card with a task's texts, pictures and price, and turns a press into events for the
 * list. Buy settles the price, raises OnActionStarted, lets the stars fly and raises
 * OnActionComplete at the end, while Play raises only OnActionComplete. Both share m_isChosen, so
 * a second press does nothing. ShowTask has to come first, because it sets the ID and the cost
 * that the rest works with.
 */
#include "world/ui/tasks/task_list_entry_view_controller.h"

#include "core/popups/popup_manager.h"
#include "ui/currency/currency_stream.h"
#include "ui/items/spending_indicator.h"
#include "ui/text/localisation_utils.h"
#include "world/story/task_manager.h"
#include "world/story/world_builder_task_controller.h"

namespace Velmora {

REGISTER_COMPONENT(TaskListEntryViewController);

namespace {
constexpr float k_timeBetweenStars = 0.25f;
constexpr int k_streamOrder = 25;
}  // namespace

void TaskListEntryViewController::ShowTask(const std::string& taskID) {
    m_taskID = taskID;
    const std::string key = "TaskListEntryButton" + taskID;
    // The keys carry the task's ID so that each card can be told from its neighbours: ID "A" gives
    // TaskListEntryA, TaskListEntryButtonA and TaskListEntryButtonA_Purchased.
    if (m_objectIdentifier) m_objectIdentifier->ChangeKey("TaskListEntry" + taskID);
    if (m_buttonIdentifier) m_buttonIdentifier->ChangeKey(key);
    if (m_purchasedButtonIdentifier) m_purchasedButtonIdentifier->ChangeKey(key + "_Purchased");
    // A task without a title of its own goes by its id, which is the key of a text.
    if (m_title) m_title->Populate(m_assetProvider->TryGetResolvedAsset<std::string>(taskID, "title").value_or(taskID));
    const auto pictureOf = [&](const char* property) {
        return m_assetProvider->TryGetResolvedAsset<engine::SpriteRef>(taskID, property).value_or(nullptr);
    };
    // Without a thumbnail the card keeps the picture it has.
    if (const engine::SpriteRef picture = pictureOf("thumbnail"); m_icon && picture) m_icon->SetSprite(picture);
    if (m_taskTypeImage) {
        const engine::SpriteRef type = pictureOf("taskTypeIcon");
        // The parent is switched rather than the image, so whatever else sits under it disappears
        // along with a missing icon.
        m_taskTypeImage->GetObject().Parent()->SetActive(type != nullptr);
        m_taskTypeImage->SetSprite(type);
    }
    const TaskLibrary::Costs* costs = m_taskManager->TaskLibrary.TryGetCosts(taskID);
    // Only the first cost counts. A task without costs gets 0, for which FlyStars later skips the
    // flight.
    m_cost = costs && !costs->empty() ? costs->front().Quantity : 0;
    if (m_costText) m_costText->SetText(LocalisationUtils::GetLocalisedDouble(m_cost));
    ShowButton(m_taskManager->GetTaskState(taskID));
}

// What is done has none.
void TaskListEntryViewController::ShowButton(TaskState state) {
    if (m_actionButton) m_actionButton->GetObject().SetActive(state == TaskState::Incomplete);
    if (m_purchasedActionButton) m_purchasedActionButton->GetObject().SetActive(state == TaskState::Purchased);
}

engine::Routine TaskListEntryViewController::PlayCompleteAnimation() {
    // Presses on Buy or Play during the animation are ignored from here on.
    m_isChosen = true;
    m_audioDispatcher->Play("ui_task_complete");
    co_await TriggerAndWaitForAnimation("Complete");
}

// --- buying

void TaskListEntryViewController::Buy() {
    if (std::exchange(m_isChosen, true)) return;
    m_eventNotifier->NotifyListeners("OnTaskMenuItemClicked");
    // Who can't pay is told by others.
    if (!m_taskManager->IsTaskPurchased(m_taskID) && !m_taskController->TryPayCostForTask(m_taskID, *m_taskManager))
        return;
    // Reached only when the task is paid for, now or earlier; one that was already purchased is
    // not charged again.
    OnActionStarted.Raise();
    StartRoutine(PlaySpendCeremony());
}

void TaskListEntryViewController::Play() {
    if (std::exchange(m_isChosen, true)) return;
    OnActionComplete.Raise();
}

engine::Routine TaskListEntryViewController::PlaySpendCeremony() {
    // The flag is shared because the stream hangs under the popup manager and may call back after
    // this routine has gone.
    const auto haveLanded = std::make_shared<bool>(false);
    // When nothing flies, the wait and the spent amount are skipped, but the delay and
    // OnActionComplete still follow, so the task can begin all the same.
    if (FlyStars([haveLanded] { *haveLanded = true; })) {
        const auto landed = engine::Until([haveLanded] { return *haveLanded; });
        co_await landed;
        ShowSpentAmount();
    }
    co_await engine::Seconds(m_ceremonyDelay);
    OnActionComplete.Raise();
}

bool TaskListEntryViewController::FlyStars(std::function<void()> onLanded) {
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    engine::Object* purse = m_topMenuController->GetTopMenu().GetViewIconTransform(ItemBankTypes::k_star);
    if (!purse || !m_currencyTarget || m_cost < 1) {
        // Without a flight no star is launched to trigger this update, so the purse is brought up
        // to date here.
        inventory.SyncViewsWithInventory(ItemBankTypes::k_star);
        return false;
    }
    // The position is taken once. The stars and their landing bursts keep to it even if the card
    // moves or disappears in the meantime.
    const engine::Vec3 target = m_currencyTarget->WorldPosition();
    ShowBurst(purse->WorldPosition());
    m_audioDispatcher->Play("ui_spend_star_fly");
    // Over the popup, so that the stars pass its edge.
    UI::CurrencyStream::Create(&m_popupManager->GetObject(), k_streamOrder)
        .Initialise({.start = {purse, {}},
                     .end = {nullptr, target},
                     .cp1Offset = m_purchaseWithStar1Offset,
                     .cp2Offset = m_purchaseWithStar2Offset,
                     .travelDuration = m_travelDuration,
                     .timeBetweenCurrency = k_timeBetweenStars,
                     .currencyQuantity = m_cost,
                     .currencyTemplate = m_currencyTemplate,
                     // The purse counts down when the first star leaves it.
                     .onCurrencyLaunched = [&inventory] { inventory.SyncViewsWithInventory(ItemBankTypes::k_star); },
                     .onCurrencyLand =
                         [card = engine::Ref(this), target](int) {
                             // The stars don't belong to the card and can land after it was
                             // destroyed.
                             if (!card) return;
                             card->ShowBurst(target);
                             card->m_audioDispatcher->Play("ui_spend_star_land");
                         },
                     .onStreamCompleted = std::move(onLanded)});
    return true;
}

void TaskListEntryViewController::ShowBurst(const engine::Vec3& place) const {
    if (m_landEffect) m_landEffect.Instantiate(&m_popupManager->GetObject()).SetWorldPosition(place);
}

void TaskListEntryViewController::ShowSpentAmount() const {
    if (!m_starSpendIndicator) return;
    engine::Object& indicator = m_starSpendIndicator.Instantiate(&m_popupManager->GetObject());
    // Runs only after FlyStars returned true, which requires m_currencyTarget to be set.
    indicator.SetWorldPosition(m_currencyTarget->WorldPosition());
    // Negative because it is spent: a cost of 3 is set up as -3.
    if (auto* amount = indicator.Get<UI::SpendingIndicator>()) amount->Setup(-m_cost);
}

}  // namespace Velmora
