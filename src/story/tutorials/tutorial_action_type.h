#pragma once

#include <optional>
#include <string_view>

#include "engine/base/json_mapping.h"
#include "progression/prerequisite_type.h"

namespace Velmora::Tutorial {

// Every kind of step that tutorial data can name, by name or by number: the order must not change.
enum class TutorialActionType {
    AnnotatedDoubleTap,
    AnnotatedPinch,
    AnnotatedSwipe,
    AnnotatedTap,
    AnnotatedArrow,
    BlockUIInput,
    UnblockUIInput,
    ClearWhitelistTokens,
    DisableAutoArrow,
    DismissAnnotated,
    DimScreen,
    DisableHOGHint,
    DisableHOGPinch,
    DisablePresentTaskListAfterOOS,
    DisableNewTaskCallToAction,
    ExpectLevelWin,
    EnableAutoArrow,
    EnableHOGHint,
    EnableHOGPinch,
    GatedBase,
    HidePrompt,
    HideText,
    HideButton,
    HideButtonOnPopup,
    HideWorldBuilder,
    HighlightObject,
    HighlightHOGItem,
    LaunchMatchThreeLevel,
    LockBoard,
    PressButton,
    RemoveAllHighlights,
    ShowCinematics,
    ShowText,
    ShowTextInput,
    SetActionComplete,
    SetAllowedGestures,
    SetEnableBoostHighlight,
    SetEnableInputSystem,
    SetPopupClosableByUser,
    SetHardwareBackButtonEnabledStateForTaskList,
    SetMatchHUDInputPermitted,
    SetTutorialComplete,
    ShowDialogue,
    ShowPrompt,
    ShowTokenAndShopEventLocalisedPrompt,
    ShowWorldBuilder,
    ShowButton,
    ShowButtonOnPopup,
    SimulateMatchGameBackgroundChangeForTask,
    TryPressButton,
    SetButtonInteractable,
    TryShowTaskList,
    UnHighlightObject,
    UnlockBoard,
    UnDimScreen,
    WaitForButtonPress,
    WaitForGameEvent,
    WaitForMove,
    WaitForPinch,
    WaitForSeconds,
    WaitForTap,
    WaitForTapAnywhere,
    WaitForTutorialComplete,
    WhitelistTokens,
    ZoomTo,
    MarkUnlimitedBoosts
};

std::string_view NameOf(TutorialActionType type);

// What tutorial files write as a type: a name in any case of letters, or its number.
std::optional<TutorialActionType> ParseTutorialActionType(const engine::JsonValue& type);
std::optional<PrerequisiteType> ParseTutorialPrerequisiteType(const engine::JsonValue& type);

}  // namespace Velmora::Tutorial
