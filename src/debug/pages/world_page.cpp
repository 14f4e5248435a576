/*
 * Changes the world for testing: it completes the story, puts up collections of choices and
 * overrides how pictures are shown. A collection's ID is resolved into pairs of node group and
 * choice, which go either to the pending provider, before a ceremony controller is told to process
 * the queue, or straight into a preview. The longer work runs as static coroutines on the popup
 * manager, started after the menu was closed. The picture settings are written first, and then the
 * page travels home.
 */
#include "content/view/kzr_client_quality_resolver.h"
#include "core/popups/popup_manager.h"
#include "debug/diagnostics/detail_colours.h"
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "debug/pages/story_jump.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/scene/world_builder_settings.h"
#include "world/ui/tasks/chapter_ceremonies.h"
#include "world/view/sprite_streaming_manager.h"

namespace Velmora {

namespace {

// What can be built in the world, and the ceremonies for what was bought or won elsewhere.
class WorldPage : public DebugPage {
public:
    static constexpr const char* k_scene = "WorldBuilderScene";
    using Ceremonies = WorldBuilderPendingChoicesUIController;

    WorldPage(engine::Factory<StoryJump>& jumps, engine::Factory<Ceremonies>& ceremonies,
              const WorldBuilderLibraryProvider& libraries, const WorldBuilderChoiceDataProvider& choices,
              WorldBuilderPendingChoicesProvider& pending, WorldChanges& world, PopupManager& popups,
              DebugTravel& travel, DebugMenuService& menu)
        : m_jump(jumps.Create()),
          m_ceremonies(ceremonies),
          m_libraries(libraries),
          m_choices(choices),
          m_pending(pending),
          m_world(world),
          m_popups(popups),
          m_travel(travel),
          m_menu(menu) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        items.AddRiskyButton("Complete story, build everything", [this] { EnableAllWorldBuilderChoices(); });
        items.AddToggle(
            "Recap with the next task list", [] { return EpisodeCeremonyUtils::TestIntroRecapOnTaskListOpen; },
            [](bool isShown) { EpisodeCeremonyUtils::TestIntroRecapOnTaskListOpen = isShown; });
        for (const ChoiceCollection& collection : m_libraries.ChoiceCollectionLibrary.entries) {
            const std::string id = collection.ID;
            items.BeginRow();
            items.AddText(id);
            items.AddButton("Put it up now", [this, id] { StartPendingChoicesSequence(id); });
            // This only fills the queue. The button before it fills the queue in the same way and
            // then starts a ceremony too.
            items.AddButton("Put it up next time", [this, id] { QueueTestSetsToApply(id); });
            items.AddButton("Preview", [this, id] { PreviewPendingChoices(id); });
        }
    }

private:
    // Ticks each episode of the progress list and hands the list to Complete. It is moved into the
    // routine, which needs it after this method has returned.
    void EnableAllWorldBuilderChoices() {
        std::vector<ProgressItem> story = m_jump->GetProgressItemList();
        for (ProgressItem& episode : story) episode.Tick(true);
        m_menu.CloseDebugMenu();
        m_popups.StartRoutine(Complete(m_jump, std::move(story), m_world, m_travel));
    }

    // Splits the pairs by whether their node can be edited now. Of five pairs with two on
    // unavailable nodes, three go into the first list and two into the second. Both lists are
    // handed over even when they are empty.
    void QueueTestSetsToApply(const std::string& collectionID) {
        Ceremonies::Items available, unavailable;
        for (NodeGroupChoicePair& item : m_choices.GetNodeGroupChoicePairsFromChoiceIDs({collectionID}))
            (m_choices.IsNodeAvailableForEditing(item.NodeGroupID) ? available : unavailable)
                .push_back(std::move(item));
        m_pending.QueueSetToBeApplied(std::move(available), std::move(unavailable));
    }

    void StartPendingChoicesSequence(const std::string& collectionID) {
        m_menu.CloseDebugMenu();
        // The queue has to be filled before the ceremony starts, since Apply passes no items and
        // processes only what is queued.
        QueueTestSetsToApply(collectionID);
        m_popups.StartRoutine(Apply(m_ceremonies.Create()));
    }

    // Hands the pairs over directly, so this page queues nothing for a preview and does not sort
    // them by availability.
    void PreviewPendingChoices(const std::string& collectionID) {
        m_menu.CloseDebugMenu();
        m_popups.StartRoutine(
            Preview(m_ceremonies.Create(), m_choices.GetNodeGroupChoicePairsFromChoiceIDs({collectionID})));
    }

    // They outlive the page.
    static engine::Routine Complete(const std::shared_ptr<StoryJump> jump, std::vector<ProgressItem> story,
                                    WorldChanges& world, DebugTravel& travel) {
        // The parameter keeps the StoryJump alive until the work is done, even if the page is gone
        // by then. The world and the travel are plain references and must outlive the routine.
        engine::Routine applying = jump->Apply(std::move(story));
        co_await std::move(applying);
        // Comes after the wait, so that the redeploy follows the applied story, and the journey
        // home follows both.
        world.DebugEnableRedeployOfAllChoices();
        travel.GoHome();
    }
    // The pointer is taken by value because the caller passes a temporary: the coroutine's copy
    // keeps the controller alive while it waits.
    static engine::Routine Apply(const std::shared_ptr<Ceremonies> ceremonies) {
        co_await ceremonies->ProcessAllQueuedWorldBuilderItems();
    }
    static engine::Routine Preview(const std::shared_ptr<Ceremonies> ceremonies, Ceremonies::Items items) {
        Ceremonies::Preview preview{.items = std::move(items), .message = "Test collection"};
        co_await ceremonies->ShowPreviewOfWorldBuilderItems(std::move(preview));
    }

    const std::shared_ptr<StoryJump> m_jump;
    // Kept as a factory because each ceremony and each preview asks for a controller of its own.
    engine::Factory<Ceremonies>& m_ceremonies;
    const WorldBuilderLibraryProvider& m_libraries;
    const WorldBuilderChoiceDataProvider& m_choices;
    WorldBuilderPendingChoicesProvider& m_pending;
    WorldChanges& m_world;
    PopupManager& m_popups;
    DebugTravel& m_travel;
    DebugMenuService& m_menu;
};
REGISTER_DEBUG_PAGE(WorldPage);

// How good the world's pictures are, whatever the device says. Home is entered anew with each change.
class WorldPicturesPage : public DebugPage {
public:
    WorldPicturesPage(Content::KZRClientQualityResolver& quality, DebugTravel& travel)
        : m_quality(quality), m_travel(travel) {}

    void Populate(DebugMenuItems& items) override {
        using Content::ContentQuality;
        items.BeginGrid();
        for (const ContentQuality quality : {ContentQuality::High, ContentQuality::Medium, ContentQuality::Low}) {
            // Together the toggles act as a choice of one, as each compares the same override with
            // its own quality. Choosing Low while High is set replaces High; switching a toggle
            // off clears the override altogether.
            items.AddToggle(
                fmt::format("{} quality", engine::EnumName(quality)),
                [this, quality] { return m_quality.TryGetQualityOverride() == quality; },
                [this, quality](bool isChosen) {
                    if (isChosen) m_quality.SetQualityOverride(quality);
                    else m_quality.ClearQualityOverride();
                    m_travel.GoHome();
                });
        }
        items.AddToggle(
            "Less detail from afar", [] { return SpriteStreamingManager::StreamingEnabledInDebugOptions; },
            [this](bool isOn) {
                // Written before the journey, so that home is entered with the new value. The flag
                // is static and does not depend on this page's lifetime.
                SpriteStreamingManager::StreamingEnabledInDebugOptions = isOn;
                m_travel.GoHome();
            });
        items.AddToggle("Colour by detail", &DetailColours::AreShown, [this](bool areShown) {
            DetailColours::SetShown(areShown);
            m_travel.GoHome();
        });
    }

private:
    Content::KZRClientQualityResolver& m_quality;
    DebugTravel& m_travel;
};
REGISTER_DEBUG_PAGE(WorldPicturesPage);

}  // namespace

}  // namespace Velmora
