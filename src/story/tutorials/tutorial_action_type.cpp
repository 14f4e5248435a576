/*
 * Turns the type written in tutorial data into an enumeration member, and a step type back into
 * its name. One table holds the step names, with the member's number as index, so NameOf is a
 * plain lookup. Parsing goes the other way by trying each number in turn and comparing either its
 * name or the number itself. Prerequisite types take the same path with their own name function,
 * and then a second lookup for names that aren't built in.
 */
#include "story/tutorials/tutorial_action_type.h"

#include <algorithm>
#include <array>

#include <boost/algorithm/string/predicate.hpp>

namespace Velmora::Tutorial {

namespace {

// More than the usual description of an enumeration has room for.
constexpr std::array<std::string_view, 66> k_names{"AnnotatedDoubleTap",
                                                   "AnnotatedPinch",
                                                   "AnnotatedSwipe",
                                                   "AnnotatedTap",
                                                   "AnnotatedArrow",
                                                   "BlockUIInput",
                                                   "UnblockUIInput",
                                                   "ClearWhitelistTokens",
                                                   "DisableAutoArrow",
                                                   "DismissAnnotated",
                                                   "DimScreen",
                                                   "DisableHOGHint",
                                                   "DisableHOGPinch",
                                                   "DisablePresentTaskListAfterOOS",
                                                   "DisableNewTaskCallToAction",
                                                   "ExpectLevelWin",
                                                   "EnableAutoArrow",
                                                   "EnableHOGHint",
                                                   "EnableHOGPinch",
                                                   "GatedBase",
                                                   "HidePrompt",
                                                   "HideText",
                                                   "HideButton",
                                                   "HideButtonOnPopup",
                                                   "HideWorldBuilder",
                                                   "HighlightObject",
                                                   "HighlightHOGItem",
                                                   "LaunchMatchThreeLevel",
                                                   "LockBoard",
                                                   "PressButton",
                                                   "RemoveAllHighlights",
                                                   "ShowCinematics",
                                                   "ShowText",
                                                   "ShowTextInput",
                                                   "SetActionComplete",
                                                   "SetAllowedGestures",
                                                   "SetEnableBoostHighlight",
                                                   "SetEnableInputSystem",
                                                   "SetPopupClosableByUser",
                                                   "SetHardwareBackButtonEnabledStateForTaskList",
                                                   "SetMatchHUDInputPermitted",
                                                   "SetTutorialComplete",
                                                   "ShowDialogue",
                                                   "ShowPrompt",
                                                   "ShowTokenAndShopEventLocalisedPrompt",
                                                   "ShowWorldBuilder",
                                                   "ShowButton",
                                                   "ShowButtonOnPopup",
                                                   "SimulateMatchGameBackgroundChangeForTask",
                                                   "TryPressButton",
                                                   "SetButtonInteractable",
                                                   "TryShowTaskList",
                                                   "UnHighlightObject",
                                                   "UnlockBoard",
                                                   "UnDimScreen",
                                                   "WaitForButtonPress",
                                                   "WaitForGameEvent",
                                                   "WaitForMove",
                                                   "WaitForPinch",
                                                   "WaitForSeconds",
                                                   "WaitForTap",
                                                   "WaitForTapAnywhere",
                                                   "WaitForTutorialComplete",
                                                   "WhitelistTokens",
                                                   "ZoomTo",
                                                   "MarkUnlimitedBoosts"};
// Ties the declared size to the last member: MarkUnlimitedBoosts is number 65, so there must be 66
// places. The order isn't checked here. A new member needs its name at the same index, and a new
// last member also has to be put here and in ParseTutorialActionType.
static_assert(k_names.size() == static_cast<std::size_t>(TutorialActionType::MarkUnlimitedBoosts) + 1);

// A type that is left out is the first one.
template <class Type>
std::optional<Type> Parse(const engine::JsonValue& type, Type last, std::string_view (*nameOf)(Type)) {
    // Null is a valid answer, not a failure: for a step it gives number 0, AnnotatedDoubleTap.
    if (type.is_null()) return Type{};
    // The last member is tried too, hence the <=. The members must be numbered from 0 without
    // gaps, since each number on the way is cast to one and handed to nameOf.
    for (int number = 0; number <= static_cast<int>(last); ++number) {
        const auto member = static_cast<Type>(number);
        // The kind of the value decides what is compared. "waitfortap" fits WaitForTap whatever
        // its case, and the number 3 fits AnnotatedTap. The string "3" is only compared with names
        // and so fits no step.
        if (type.is_string() ? boost::iequals(type.get_ref<const std::string&>(), nameOf(member)) : type == number)
            return member;
    }
    // Reached by an unknown name and by a number outside the range, such as 66 or -1 for a step.
    return std::nullopt;
}

}  // namespace

std::string_view NameOf(TutorialActionType type) {
    const auto index = static_cast<std::size_t>(type);
    // A negative number becomes a huge index in the cast, so this one comparison covers both ends.
    // A number without a name gives an empty view.
    return index < k_names.size() ? k_names[index] : std::string_view{};
}

std::optional<TutorialActionType> ParseTutorialActionType(const engine::JsonValue& type) {
    // NameOf is here the one of this namespace, which reads the table above.
    return Parse(type, TutorialActionType::MarkUnlimitedBoosts, &NameOf);
}

std::optional<PrerequisiteType> ParseTutorialPrerequisiteType(const engine::JsonValue& type) {
    // The name function is qualified because the NameOf of this namespace hides the outer one. The
    // condition below reads as (known or not a string): a built-in type is returned as it is, and
    // so is the failure of a number. Just a string that fits no built-in name is looked up among
    // the added kinds, so a built-in name wins over an added one that is spelled the same.
    const auto known = Parse(type, PrerequisiteType::GlobalFlagCheck, &Velmora::NameOf);
    // Parts may have added kinds of their own.
    return known || !type.is_string() ? known : ParsePrerequisiteType(type.get_ref<const std::string&>());
}

}  // namespace Velmora::Tutorial
