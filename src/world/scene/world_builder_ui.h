#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/event.h"

namespace Velmora {

class IPrerequisiteAdvice;
struct ChoiceSetChoice;
struct ChoiceSetUIData;
namespace DialogueSystem {
struct DialogueSceneInfo;
}

// Who has the home scene's screen. Each owner holds it (HeldScreen) until it is done; the one who took it last decides
// what is shown and whether the world can be moved.
enum class WorldBuilderUIMode {
    Default,
    RedeploySelectionMode,  // edit mode
    RedeployMode,           // the looks of one place are open
    UIHiddenMode,
    TaskListMode,
    HogReplayListMode,
    CaseOverviewMode,
    SpecialOfferPopup,
    VaultEventPopup,
    DailyRewardPopup,
    TokenAndShopEventPopup
};
DESCRIBE_ENUM(WorldBuilderUIMode, Default, RedeploySelectionMode, RedeployMode, UIHiddenMode, TaskListMode,
              HogReplayListMode, CaseOverviewMode, SpecialOfferPopup, VaultEventPopup, DailyRewardPopup,
              TokenAndShopEventPopup)

// What the world asks of the interface that lies over it. The home scene binds it (WorldBuilderUIController).
class IWorldBuilderUI {
public:
    using Callback = std::function<void()>;
    using Ticket = int;  // for what was pushed
    using ChoiceSelected = std::function<void(const ChoiceSetUIData&)>;
    // Goes to what unlocks a choice; with the flag it only tells whether it could.
    using ProgressionRequested = std::function<bool(const std::vector<std::shared_ptr<IPrerequisiteAdvice>>&, bool)>;

    virtual ~IWorldBuilderUI() = default;

    // --- the modes
    virtual WorldBuilderUIMode CurrentUIMode() const = 0;
    // Parts of the interface are on their way in or out.
    virtual bool UIIsUpdating() const = 0;
    // The second callback comes when the elements of the mode before are gone, the first when all is in place.
    // Only the scene itself does this by hand; all others hold a HeldScreen.
    virtual Ticket PushUIMode(WorldBuilderUIMode mode, bool lockCamera, bool skipAnimation = false,
                              Callback onComplete = {}, Callback onViewsDismissed = {}) = 0;
    // Ends what was pushed, wherever it lies by now.
    virtual void GiveBackUIMode(Ticket ticket) = 0;

    // --- edit mode
    virtual void AllowToEnterEditMode(bool isAllowed) = 0;
    virtual void AllowToEnterHOGBrowser(bool isAllowed) = 0;
    engine::Event<> OnEnterEditModeButtonEvent;
    engine::Event<> OnExitEditModeButtonEvent;
    // Somebody wants to show a plot in edit mode: its id, and what is called when the player leaves it again.
    // The one handler answers whether that is possible.
    std::function<bool(const std::string&, Callback)> OnRequestEditMode;

    // --- the strip with the looks of a place
    virtual void SetChoiceUIList(const std::vector<ChoiceSetUIData>& choices, const std::string& selectedChoiceID,
                                 ChoiceSelected onChoiceSelected, ProgressionRequested onProgressionRequested,
                                 bool isCancellable) = 0;
    virtual void DismissChoiceList(Callback onDismissed = {}) = 0;
    engine::Event<> OnAcceptButtonPressedEvent;
    engine::Event<> OnCancelButtonPressedEvent;

    // --- dialogues
    virtual bool IsDialogActive() const = 0;
    virtual void PresentDialogue(const DialogueSystem::DialogueSceneInfo& dialogue, bool destroyOnComplete,
                                 Callback onComplete) = 0;
};

}  // namespace Velmora
