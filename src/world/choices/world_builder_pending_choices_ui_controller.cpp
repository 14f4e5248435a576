/*
 * Puts queued looks in their places one set after another, and lets the player look at items
 * without keeping them. Both are coroutines: ProcessAllQueuedWorldBuilderItems hands each set from
 * the provider to Apply, while ShowPreviewOfWorldBuilderItems shows the looks, waits for its popup
 * to close and restores what was there. m_ceremonyInProgress and m_previewInProgress keep each
 * from running twice at once, and the second also holds the ceremony back. Both aim the camera
 * through GetCameraPositionForItems unless a position is given.
 */
#include "world/choices/world_builder_pending_choices_ui_controller.h"

#include <algorithm>
#include <set>

#include "core/popups/held_overlay.h"
#include "ui/layout/ui_utils.h"
#include "world/choices/world_builder_choices_popups.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/choices/world_changes.h"
#include "world/model/world_builder_library_provider.h"
#include "world/scene/camera_moves.h"
#include "world/scene/world_builder_settings.h"
#include "world/story/task_utils.h"

namespace Velmora {

namespace {

// A purchase may bring several looks for one place, where only one can stand. The player owns the others all the same.
std::vector<NodeGroupChoicePair> LastOfEachPlace(std::vector<NodeGroupChoicePair> items) {
    // Drops an item when the same NodeGroupID comes again later. Of {A, 1}, {B, 2}, {A, 3} there
    // remain {B, 2} and {A, 3}, in that order.
    for (auto item = items.begin(); item != items.end();) {
        const bool isReplaced = std::any_of(std::next(item), items.end(), [item](const NodeGroupChoicePair& later) {
            return later.NodeGroupID == item->NodeGroupID;
        });
        item = isReplaced ? items.erase(item) : std::next(item);
    }
    return items;
}

}  // namespace

WorldBuilderPendingChoicesUIController::WorldBuilderPendingChoicesUIController(
    WorldBuilderPendingChoicesProvider& provider, WorldBuilderController& controller, WorldChanges& changes,
    const WorldBuilderLibraryProvider& libraries, const WorldBuilderSettings& settings, PopupManager& popupManager)
    : m_provider(provider),
      m_controller(controller),
      m_changes(changes),
      m_libraries(libraries),
      m_settings(settings),
      m_popupManager(popupManager) {}

bool WorldBuilderPendingChoicesUIController::AreItemsQueuedForWorldBuilder() const {
    return m_provider.AnyQueuedItemsToApply();
}

// --- putting in place what was bought

engine::Routine WorldBuilderPendingChoicesUIController::ProcessAllQueuedWorldBuilderItems(Callback onComplete) {
    if (m_ceremonyInProgress) co_return;
    // Raised before the first wait, so a second call made meanwhile turns back.
    m_ceremonyInProgress = true;
    // Who pressed both at once looks at it first; its end would put back what stood there before.
    const auto untilPreviewed = engine::Until([this] { return !m_previewInProgress; });
    co_await untilPreviewed;
    const engine::Ref<WorldBuilderChoicesApplyPopup> popup = m_popupManager.Push<WorldBuilderChoicesApplyPopup>();
    const HeldOverlay light(m_popupManager, OverlayLook::Light);
    while (const WorldBuilderPendingChoicesSet* set = m_provider.CurrentSet()) co_await Apply(*set);
    if (popup) popup->Dismiss(true);
    m_ceremonyInProgress = false;
    if (onComplete) onComplete();
}

// Takes the set by value, because SaveAndMoveToNextSet removes the original from the queue while
// this routine is still running, and the routine has waits during which the queue may change.
engine::Routine WorldBuilderPendingChoicesUIController::Apply(const WorldBuilderPendingChoicesSet set) {
    const Items items = LastOfEachPlace(set.AvaiableItems);
    if (!items.empty()) {
        co_await PanCameraToLocation(set.DesiredCameraPosition.value_or(GetCameraPositionForItems(items)));
        co_await engine::Seconds(m_settings.pendingChoiceViewSettings.ApplyCeremonyPostCameraSettlingTime);
    }
    co_await TellAboutUnavailableItems(set.UnavaiableItems);
    // With no items no callback will come, so the flag starts as true and the wait at the end is
    // over at once. Otherwise the tracker sets it when the looks are in place.
    const auto placed = std::make_shared<bool>(items.empty());
    const auto tracker =
        std::make_shared<CumulativeCallbackTracker>(static_cast<int>(items.size()), [placed] { *placed = true; });
    const bool isCollection = !items.empty() && TryGetCollectionForItems(items);
    for (const auto& [nodeGroupID, choiceID] : items) {
        m_changes.UpdateAndSaveWorldViewWithChoice(
            nodeGroupID, choiceID, [tracker] { tracker->OnCallbackComplete(); }, true, isCollection);
    }
    // They stand in the save from here on: after a crash they are neither lost nor placed again.
    m_provider.SaveAndMoveToNextSet();
    m_changes.SaveWorldDeltasDataStore();
    const auto untilPlaced = engine::Until([placed] { return *placed; });
    co_await untilPlaced;
}

engine::Routine WorldBuilderPendingChoicesUIController::TellAboutUnavailableItems(Items items) {
    for (const NodeGroupChoicePair& item : items) {
        const engine::Ref<WorldBuilderUnavailableChoicePopup> popup =
            m_popupManager.Push<WorldBuilderUnavailableChoicePopup>(
                [&item](WorldBuilderUnavailableChoicePopup& made) { made.Init(item.ChoiceID); });
        co_await UI::UIUtils::WaitForUserToClosePopup(popup);
    }
}

// --- showing what could be bought

engine::Routine WorldBuilderPendingChoicesUIController::ShowPreviewOfWorldBuilderItems(Preview preview,
                                                                                       Callback onComplete) {
    if (m_previewInProgress) co_return;
    if (!preview.items.empty()) {
        // Raised before the first wait, because ProcessAllQueuedWorldBuilderItems waits for it to
        // fall, and lowered only after the original views are back.
        m_previewInProgress = true;
        const engine::Ref<WorldBuilderChoicesPreviewPopup> popup = m_popupManager.Push<WorldBuilderChoicesPreviewPopup>(
            [&preview](WorldBuilderChoicesPreviewPopup& made) { made.Setup(preview.messageKey, preview.message); });
        const HeldOverlay light(m_popupManager, OverlayLook::Light);
        co_await PanCameraToLocation(preview.cameraPosition.value_or(GetCameraPositionForItems(preview.items)));
        co_await engine::Seconds(m_settings.pendingChoiceViewSettings.PreviewCeremonyPostCameraSettlingTime);
        PreviewWorldBuilderChoices(preview.items, preview.overrideLocks);
        // Back is allowed only now that the looks are shown. The popup may be gone after the
        // waits, hence the test.
        if (popup) popup->AllowBack();
        co_await UI::UIUtils::WaitForUserToClosePopup(popup);
        RestoreOriginalViews();
        m_previewInProgress = false;
    }
    if (onComplete) onComplete();
}

void WorldBuilderPendingChoicesUIController::PreviewWorldBuilderChoices(const Items& items, bool overrideLocks) {
    for (const auto& [nodeGroupID, choiceID] : items) {
        // The resource is noted before the preview changes the view, so that RestoreOriginalViews
        // knows what to go back to.
        m_originalResourceTracker.emplace(nodeGroupID, m_controller.GetCurrentResourceID(nodeGroupID));
        m_changes.UpdateWorldViewWithChoicePreview(nodeGroupID, choiceID, overrideLocks);
    }
}

void WorldBuilderPendingChoicesUIController::RestoreOriginalViews() {
    // The tracker is emptied as it is read, so calling this again restores nothing and the next
    // preview starts from an empty one.
    for (const auto& [nodeGroupID, resourceID] : std::exchange(m_originalResourceTracker, {}))
        m_changes.ResetWorldViewAfterChoicePreview(nodeGroupID, resourceID);
}

// --- the camera

const ChoiceCollection* WorldBuilderPendingChoicesUIController::TryGetCollectionForItems(const Items& items) const {
    for (const ChoiceCollection& collection : m_libraries.ChoiceCollectionLibrary.entries) {
        const auto count = std::count_if(items.begin(), items.end(), [&collection](const NodeGroupChoicePair& item) {
            return collection.HasChoice(item.ChoiceID);
        });
        // The first collection that holds one of the items decides, and no later one is tried.
        // With three items, a count of 3 returns the collection, while 1 or 2 returns nothing.
        if (count > 0 || items.empty()) return count == static_cast<long>(items.size()) ? &collection : nullptr;
    }
    return nullptr;
}

// Goes from the most specific position to the most general: the one set for the collection, then a
// view around the views of the single places, then what CameraPositionOf makes of the places
// themselves.
CameraPosition WorldBuilderPendingChoicesUIController::GetCameraPositionForItems(const Items& items) const {
    const ChoiceCollection* collection = TryGetCollectionForItems(items);
    const CollectionCameraPosition* own =
        collection ? m_libraries.ChoiceSelectionInformationLibrary.CollectionCameraPositions.TryGet(collection->ID)
                   : nullptr;
    if (own) return own->DesiredCameraPosition;
    std::set<std::string> places;
    for (const NodeGroupChoicePair& item : items) places.insert(item.NodeGroupID);
    return TryGetViewOf(places).value_or(CameraPositionOf(m_controller, {places.begin(), places.end()}));
}

// What stands at the places already says nothing about the size of what comes, so each has a view of its own. Here is
// one that holds them all.
std::optional<CameraPosition> WorldBuilderPendingChoicesUIController::TryGetViewOf(
    const std::set<std::string>& places) const {
    const engine::Rect& screen = m_controller.CameraController().Bounds();
    const float aspect = screen.width / screen.height;
    std::optional<engine::Rect> whole;
    for (const std::string& place : places) {
        const auto view = m_libraries.ChoiceSelectionInformationLibrary.TryGetViewOf(place);
        // One place without a view of its own ends the search, and the caller falls back to
        // CameraPositionOf.
        if (!view) return {};
        const float size = view->DesiredCameraZoom;
        const engine::Vec3 middle = view->DesiredCameraLocation;
        // Zoom is half the visible height. At an aspect of 2, a view at (0, 0) with zoom 5 covers
        // x from -10 to 10 and y from -5 to 5.
        const engine::Rect seen{middle.x - size * aspect, middle.y - size, 2 * size * aspect, 2 * size};
        whole = whole ? whole->United(seen) : seen;
    }
    if (!whole) return {};
    // The zoom must fit both height and width. Two such views at x 0 and x 20 unite to 40 by 10;
    // the width asks for a height of 40 / 2 = 20, more than 10, so the zoom is 20 / 2 = 10.
    return CameraPosition{engine::Vec3(whole->Center()), std::max(whole->height, whole->width / aspect) / 2};
}

engine::Routine WorldBuilderPendingChoicesUIController::PanCameraToLocation(CameraPosition position) {
    const engine::Ref<CameraController> camera = &m_controller.CameraController();
    camera->AnimateToPositionObservingSoftLimits(position.DesiredCameraLocation, position.DesiredCameraZoom, -1, {},
                                                 false);
    // Whoever presses two things at once sends it somewhere else meanwhile.
    const auto untilItRests = engine::Until([camera] { return !camera || !camera->IsMoving(); });
    co_await untilItRests;
}

}  // namespace Velmora
