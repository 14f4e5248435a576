/*
 * Tries out vibration, local messages and the showing of other games by calling their services
 * directly. What the services know is mostly read through functions and so stays current. The
 * haptics page also owns a sequence that is put together by hand: each frame is a row, so whatever
 * changes the number of frames has to rebuild the menu.
 */
#include <algorithm>
#include <array>

#include "debug/framework/debug_menu_items.h"
#include "services/cross_promotion/cross_promo_service.h"
#include "services/haptics/haptic_feedback_service.h"
#include "services/notifications/desktop_notification_platform.h"
#include "services/notifications/local_notification_service.h"

namespace Velmora {

namespace {

// Everything that can be felt, whatever else goes on.
class HapticsPage : public DebugPage {
public:
    HapticsPage(HapticFeedbackService& haptics, const HapticEvents& events) : m_haptics(haptics), m_events(events) {}

    void Populate(DebugMenuItems& items) override {
        constexpr int k_overAllOthers = 255;
        items.BeginGrid();
        items.AddText(
            [this] { return std::string(m_haptics.IsSupported() ? "A controller shakes" : "Nothing shakes"); });
        items.AddToggle(
            "Vibration", [this] { return m_haptics.IsEnabled(); }, [this](bool isOn) { m_haptics.SetEnabled(isOn); });
        for (const HapticEffect effect : k_effects) {
            items.AddButton(std::string(engine::EnumName(effect)),
                            [this, effect] { m_haptics.PlayEffect(effect, k_overAllOthers); });
        }
        // The init-capture gives the button its own copy of the name instead of a reference into
        // the settings.
        for (const auto& [name, sequence] : m_events.Events)
            items.AddButton(name, [this, name = name] { m_haptics.PlayHapticEvent(name, 2); });
        items.AddButton("Stop", [this] { m_haptics.StopAllLoopedEvents(); });
        AddSequence(items);
    }

private:
    // The drop-down's labels, the chosen entry and the way back from an entry to an effect all go
    // by the order of this array, so an effect added here needs no other change on this page.
    static constexpr std::array k_effects{HapticEffect::Selection, HapticEffect::ImpactLight,
                                          HapticEffect::ImpactMedium, HapticEffect::ImpactHard};

    // To feel something new before it goes into the settings.
    void AddSequence(DebugMenuItems& items) {
        items.BeginRow();
        items.AddButton("Add frame", [this, &items] {
            m_sequence.Frames.emplace_back();
            items.Rebuild();
        });
        items.AddButton("Clear", [this, &items] {
            // Leaves one frame with default values, as at the start, and not an empty sequence.
            m_sequence.Frames.assign(1, {});
            items.Rebuild();
        });
        // Plays the frames as they stand at the moment of the press, later edits included.
        items.AddButton("Play sequence", [this] { m_haptics.PlaySequence({}, m_sequence, -1); });
        for (std::size_t i = 0; i < m_sequence.Frames.size(); ++i) AddFrame(items, i);
    }

    void AddFrame(DebugMenuItems& items, std::size_t index) {
        std::vector<std::string> names;
        for (const HapticEffect effect : k_effects) names.emplace_back(engine::EnumName(effect));
        // Good only while the row is built. The buttons keep the index instead, because adding a
        // frame may move the vector's contents elsewhere.
        const HapticFrame& frame = m_sequence.Frames[index];
        // The distance from the beginning is the entry to preselect: ImpactMedium gives 2, and
        // choosing entry 2 gives ImpactMedium again.
        const auto chosen = std::ranges::find(k_effects, frame.Effect) - k_effects.begin();
        items.BeginRow();
        items.AddMultiStepItem(
            "mS later", {10, 100}, [this, index] { return m_sequence.Frames[index].DelayMs; },
            [this, index](int step) {
                int& delay = m_sequence.Frames[index].DelayMs;
                // A delay can't go below zero: 50 with a step of -100 ends at 0, not at -50.
                delay = std::max(0, delay + step);
            });
        items.AddDropDown(std::move(names), static_cast<int>(chosen), [this, index](int effect) {
            m_sequence.Frames[index].Effect = k_effects[static_cast<std::size_t>(effect)];
        });
        items.AddButton("Remove", [this, &items, index] {
            // The frames behind it move up by one, so the indices held by their rows no longer
            // fit: with frame 1 of three removed, the former frame 2 is now 1. The rebuild gives
            // each row its new index.
            m_sequence.Frames.erase(m_sequence.Frames.begin() + static_cast<std::ptrdiff_t>(index));
            items.Rebuild();
        });
    }

    HapticFeedbackService& m_haptics;
    const HapticEvents& m_events;
    // Begins with one default frame, so there is a row to edit at once.
    HapticSequence m_sequence{.Frames = {{}}};
};
REGISTER_DEBUG_PAGE(HapticsPage);

// What the player would be told if he left now.
class MessagesPage : public DebugPage {
public:
    MessagesPage(LocalNotificationService& service, const DesktopNotificationPlatform& platform)
        : m_service(service), m_platform(platform) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        // Only the message service is told that the game has gone to the background; the game
        // itself goes on, and the list below can be read.
        items.AddButton("Leave", [this] { m_service.OnBackground(); });
        items.AddButton("Come back", [this] { m_service.OnForeground(); });
        items.AddLongText([this] {
            // The remark comes before the list and doesn't replace it: whatever the platform still
            // has scheduled is shown even when messages are switched off.
            std::string text = m_service.Enable ? "" : "The player wants no messages\n";
            for (const LocalNotification& message : m_platform.Scheduled())
                text += fmt::format("{}  {}: {}\n", message.DeliveryTime.ToText(), message.Title, message.Body);
            return text;
        });
    }

private:
    LocalNotificationService& m_service;
    const DesktopNotificationPlatform& m_platform;
};
REGISTER_DEBUG_PAGE(MessagesPage);

// The other games that can be shown, and whose turn it is.
class OtherGamesPage : public DebugPage {
public:
    explicit OtherGamesPage(CrossPromoService& promos) : m_promos(promos) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText([this] {
            // There may be no next game, in which case "none" is shown. This runs whenever the
            // text is read, and passes true where the "Next" button leaves the default.
            const auto next = m_promos.GetNextCrossPromo(true);
            return fmt::format("{} other games, {} is next", m_promos.GetCrossPromoSequence().size(),
                               next ? next->Id : "none");
        });
        items.AddButton("Next", [this] { m_promos.GetNextCrossPromo(); });
        items.AddButton("Load again", [this] { m_promos.ReloadCrossPromos(); });
    }

private:
    CrossPromoService& m_promos;
};
REGISTER_DEBUG_PAGE(OtherGamesPage);

}  // namespace

}  // namespace Velmora
