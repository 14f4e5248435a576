#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "board/objectives/game_objectives.h"
#include "core/audio/audio_dispatcher.h"
#include "core/input/tap_gesture.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "engine/base/signal_bus.h"
#include "hidden_object/game/hidden_object_camera_input_controller.h"
#include "hidden_object/game/hidden_object_game_state_provider.h"
#include "hidden_object/game/hidden_object_level.h"
#include "hidden_object/game/hidden_object_settings.h"
#include "hidden_object/game/hog_account_signal.h"
#include "hidden_object/replay/hog_manager.h"
#include "hidden_object/scoring/hog_scoring_system.h"

namespace Velmora::HiddenObject {

class HOGHintController;
class HOGUIController;

// Plays one hidden-object level: chooses what to find, turns taps into finds, and ends it when all is found.
class HiddenObjectGameController : public engine::Tracked, public engine::IDisposable {
public:
    // A tap that waits for its frame.
    struct TapPositionData {
        engine::Vec2 position;  // in the world
    };
    // What the ceremony after a win is told.
    struct WinCeremonyData {
        const HOGSettingsModel& settings;
        const HiddenObjectLevel& level;
        std::optional<HOGScore> score;  // none for the story's levels
    };

    HiddenObjectGameController(HOGUIController& hud, HiddenObjectCameraInputController& cameraInput,
                               HOGHintController& hints, HiddenObjectLevelLoader& levelLoader, HOGManager& replays,
                               const HiddenObjectGameSettings& settings, AudioDispatcher& audioDispatcher,
                               GestureService& gestureService, UpdateController& updateController,
                               EventNotifier& eventNotifier, engine::SignalBus& signalBus,
                               GlobalRemoteSettingsProvider& remoteSettings, PerformanceMonitor& performance);
    ~HiddenObjectGameController() override;
    void Dispose() override;

    engine::Event<> OnCrossFeatureActionEvent;
    engine::Event<> OnLevelWon;  // all is found; the ceremony is still to come
    engine::Event<const std::optional<HOGScore>&> OnGameComplete;
    engine::Event<const std::vector<std::string>&> OnItemsPicked;
    engine::Event<> OnQuitButtonPressed;
    engine::Event<> OnItemFound;
    // Whether a thing was asked for in an earlier replay; none: never.
    std::function<bool(const std::string& itemId)> OnItemUsedCheck;

    // Throws when the level can't be played.
    void RunLevel(engine::Object& parent);
    // What the player is to find from now on, in this order.
    void SetObjectives(std::vector<std::string> selection);
    // Gives up the level; the scene stays for whoever leads the player out of it.
    void QuitLevel();

    // Counts a thing as found, as if it had been tapped.
    void ClaimItem(HiddenObjectItemView& view);
    void ClaimItemByName(const std::string& itemId);

    // Sees as much of the picture as the screen can show, and keeps the player within that.
    void FrameScene();
    // Back to the whole picture. With `disableInput` the player's fingers wait until it is there.
    void ResetCamera(bool disableInput, std::function<void()> onComplete = {});
    void DisableInput() { m_cameraInput.StopListeningForInput(); }
    void EnableInput() { m_cameraInput.StartListeningForInput(); }
    bool IsFullyZoomedOut() const;
    float InitialCameraSize() const { return m_initialCameraSize; }

    void OnHintShown();
    void ShowScoreFloatUI(engine::Vec2 position, int delta);

    const HiddenObjectLevel& Level() const { return m_level; }
    const HiddenObjectGameplayData& GameplayData() const { return *m_level.gameplayData; }
    // What the list shows, in its order.
    const std::vector<std::string>& ActiveObjectives() const { return m_activeObjectives; }
    SceneItemsContainer& Items() const { return *m_level.items; }
    const HogAccountSignal& Account() const { return m_account; }

private:
    void ChooseItems();
    void StartScoring();
    void PrepareAccount(std::size_t itemsShown, std::size_t itemsToFind);
    void IntroduceLevel();
    void BeginPlay();
    void OnTapped(engine::Vec2 screenPoint);
    void Update();
    void TestTap(engine::Vec2 worldPoint, float tolerance);
    void UpdateLabels();
    void OnItemLanded(const std::string& itemId);
    std::string NextItem() const;
    void WinLevel();
    void CompleteGame();
    void OnPauseStateChanged(bool isPaused);
    void StopPlay();
    void FireAccount(bool isWon);

    HOGUIController& m_hud;
    HiddenObjectCameraInputController& m_cameraInput;
    HOGHintController& m_hints;
    HiddenObjectLevelLoader& m_levelLoader;
    HOGManager& m_replays;
    const HiddenObjectGameSettings& m_settings;
    AudioDispatcher& m_audioDispatcher;
    engine::Ref<UpdateController> m_updateController;
    EventNotifier& m_eventNotifier;
    engine::SignalBus& m_signalBus;
    PerformanceMonitor& m_performance;
    HOGSettingsModel m_hogSettings;

    HiddenObjectLevel m_level;
    GameObjectiveModel m_objectives;
    GameObjectiveDefs::FindAllHiddenObjectsObjective* m_findAll = nullptr;
    std::unique_ptr<HiddenObjectGameStateProvider> m_states;
    std::unique_ptr<IScoringSystem> m_scoring;  // for replays
    std::vector<std::string> m_activeObjectives;
    int m_itemsInFlight = 0;
    TapGesture m_tap;
    std::deque<TapPositionData> m_pendingPlayerInput;
    bool m_isTapInputEnabled = false;
    engine::Vec3 m_initialCameraPosition;
    float m_initialCameraSize = 0;
    HogAccountSignal m_account;
    double m_launchTime = 0;
};

}  // namespace Velmora::HiddenObject
