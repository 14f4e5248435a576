// This file is generated: changes will be overwritten.
// 2026-12-24T08:13:30
// 17 names of methods that tests may call.
// Who uses these instead of texts has them completed by his editor, and a method that was renamed breaks
// the build instead of a test.
// clang-format off
#pragma once

#include <cstdint>

namespace Velmora::Rivet {

struct RivetMethodConsts {
    static constexpr const char* Velmora_ObjectFinderSystem_AddRequest = "Velmora.ObjectFinderSystem.AddRequest";
    static constexpr const char* Velmora_GiftAwardController_OnSkipButtonPressed = "Velmora.GiftAwardController.OnSkipButtonPressed";
    static constexpr const char* Velmora_Social_SocialLoginSceneController_Launch = "Velmora.Social.SocialLoginSceneController.Launch";
    static constexpr const char* Velmora_Scenes_GDPR_GdprSceneController_OnAccept = "Velmora.Scenes.GDPR.GdprSceneController.OnAccept";
    static constexpr const char* Velmora_DialogueSystem_CutSceneDirector_SkipScene = "Velmora.DialogueSystem.CutSceneDirector.SkipScene";
    static constexpr const char* Velmora_CoreFramework_InputService_SpoofPinchZoom = "Velmora.CoreFramework.InputService.SpoofPinchZoom";
    static constexpr const char* Velmora_CinematicEngine_CinematicPlayer_SkipAll = "Velmora.CinematicEngine.CinematicPlayer.SkipAll";
    static constexpr const char* Velmora_Tutorial_TutorialController_DisableTutorials = "Velmora.Tutorial.TutorialController.DisableTutorials";
    static constexpr const char* Velmora_UI_ScreenCoveringController_OnInvisibleButtonClick = "Velmora.UI.ScreenCoveringController.OnInvisibleButtonClick";
    static constexpr const char* Velmora_HiddenObject_HiddenObjectGameController_ClaimItemByName = "Velmora.HiddenObject.HiddenObjectGameController.ClaimItemByName";
    static constexpr const char* Velmora_HiddenObject_HiddenObjectGameOutroPopup_InvokeTap = "Velmora.HiddenObject.HiddenObjectGameOutroPopup.InvokeTap";
    static constexpr const char* Velmora_MatchThree_MatchGameController_OnDragged = "Velmora.MatchThree.MatchGameController.OnDragged";
    static constexpr const char* Velmora_MatchThree_MatchGameController_OnDoubleTapped = "Velmora.MatchThree.MatchGameController.OnDoubleTapped";
    static constexpr const char* Velmora_MatchThree_MatchGameSceneController_ForceLevelWin = "Velmora.MatchThree.MatchGameSceneController.ForceLevelWin";
    static constexpr const char* Velmora_MatchThree_LevelCompletePopup_OnTouched = "Velmora.MatchThree.LevelCompletePopup.OnTouched";
    static constexpr const char* Velmora_WorldBuilder_WorldBuilderUIController_PresentTaskList = "Velmora.WorldBuilder.WorldBuilderUIController.PresentTaskList";
    static constexpr const char* Velmora_Core_Initialisation_InitialisationController_ForceNoHeadless = "Velmora.Core.Initialisation.InitialisationController.ForceNoHeadless";
    // Of the names above, to find out whether they are still those of the game.
    static constexpr std::int32_t Checksum = 1956703133;
};

}  // namespace Velmora::Rivet
