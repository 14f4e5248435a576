#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/popups/popup_manager.h"
#include "engine/base/ordered_map.h"
#include "engine/base/routine.h"
#include "world/camera/camera_position.h"
#include "world/model/world_progress_models.h"

namespace Velmora {

class WorldBuilderController;
class WorldBuilderLibraryProvider;
class WorldBuilderPendingChoicesProvider;
class WorldChanges;
struct ChoiceCollection;
struct WorldBuilderSettings;

// Two ceremonies for things that are not bought in the world itself. Afterwards they are put in their places, one
// purchase after another; before, the player may see how they would look there.
class WorldBuilderPendingChoicesUIController : public engine::Tracked {
public:
    using Callback = std::function<void()>;
    using Items = std::vector<NodeGroupChoicePair>;

    WorldBuilderPendingChoicesUIController(WorldBuilderPendingChoicesProvider& provider,
                                           WorldBuilderController& controller, WorldChanges& changes,
                                           const WorldBuilderLibraryProvider& libraries,
                                           const WorldBuilderSettings& settings, PopupManager& popupManager);

    bool AreItemsQueuedForWorldBuilder() const;
    bool CeremonyInProgress() const { return m_ceremonyInProgress; }
    bool PreviewInProgress() const { return m_previewInProgress; }

    // Each ends at once, without its callback, while another of its kind runs.
    engine::Routine ProcessAllQueuedWorldBuilderItems(Callback onComplete = {});
    struct Preview {
        Items items;
        std::string messageKey;
        std::optional<CameraPosition> cameraPosition;
        bool overrideLocks = false;
        std::string message;  // when there is no key
    };
    engine::Routine ShowPreviewOfWorldBuilderItems(Preview preview, Callback onComplete = {});

    // The one collection that has all the items; none when they are mixed.
    const ChoiceCollection* TryGetCollectionForItems(const Items& items) const;
    CameraPosition GetCameraPositionForItems(const Items& items) const;
    std::optional<CameraPosition> TryGetViewOf(const std::set<std::string>& places) const;

private:
    engine::Routine Apply(const WorldBuilderPendingChoicesSet set);
    engine::Routine TellAboutUnavailableItems(Items items);
    engine::Routine PanCameraToLocation(CameraPosition position);
    void PreviewWorldBuilderChoices(const Items& items, bool overrideLocks);
    void RestoreOriginalViews();

    WorldBuilderPendingChoicesProvider& m_provider;
    WorldBuilderController& m_controller;
    WorldChanges& m_changes;
    const WorldBuilderLibraryProvider& m_libraries;
    const WorldBuilderSettings& m_settings;
    PopupManager& m_popupManager;
    engine::OrderedMap<std::string, std::string> m_originalResourceTracker;  // what the previewed places showed
    bool m_ceremonyInProgress = false;
    bool m_previewInProgress = false;
};

}  // namespace Velmora
