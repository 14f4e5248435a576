#pragma once

#include <memory>
#include <string>
#include <vector>

#include "autotest/framework/base_test_action.h"
#include "autotest/framework/rivet_project_settings.h"
#include "autotest/framework/rivet_test_run.h"
#include "autotest/framework/run_logger.h"
#include "engine/scene/scene.h"

namespace Velmora::Rivet {

// What a tester has chosen: suites to play, or only the game.
struct RivetLaunchSettings {
    bool rivetIsEnabled = false;
    std::vector<std::string> testSuiteGUIDs;
    std::optional<RivetTestSuiteProgress> progress;  // to begin in the middle
};

// Plays test suites: it opens the game behind its own first scene, takes one step after the other, and leaves a log and
// pictures beside the player's files. The first step that fails ends the run. Each run takes a new runner, since the
// game can only be started once.
class RivetTestRunner : public engine::Component {
public:
    static constexpr const char* k_logFileName = "RivetLogFile.txt";
    static constexpr const char* k_screenshotFolderName = "RivetScreenshots";
    static constexpr const char* k_finalScreenshot = "FinalScreenshot.png";  // what the main camera saw at the end
    static constexpr const char* k_wholeScreen = "WholeScreen.png";          // with everything that lay over it

    float BaseTimeScale = 1;

    // The one in the loaded scenes, or none.
    static RivetTestRunner* Instance();

    // Ready to run as soon as this has returned. Throws when the tests or what they name can't be found.
    void Initialize();
    bool IsInitialized() const { return m_isInitialized; }
    // Why it isn't.
    const std::string& Failure() const { return m_failure; }
    // Ends with the run. A suite that doesn't exist makes it fail before the first step.
    engine::Task<> Launch(RivetLaunchSettings settings);
    // The game begins.
    void MoveToNextScene() { m_nextSceneLoad->Release(); }
    // After the step that is being played.
    void Abort();

    // How the run stands; it can be read when the runner is gone.
    const std::shared_ptr<RivetTestRun>& CurrentRun() const { return m_run; }

    static engine::Path GetLogFilePath();
    static engine::Path GetScreenshotFolder();
    // Throws when it can't be written, such as into a folder that does not exist.
    void TakeScreenshot(const std::string& relativePath);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void SetupRivetIfEnabled();
    engine::Task<> Run();
    engine::Task<> RunTests();
    engine::Task<> RunTest();
    engine::Task<> RunTestAction(const RawTestAction& step);
    std::string PlaceOf(const RawTestAction& step) const;
    void NoteFailure(const std::exception_ptr& error);
    void Finish(float timeScale);

    std::shared_ptr<const RivetProjectSettings> m_settings;
    std::shared_ptr<engine::SceneLoad> m_nextSceneLoad;
    std::shared_ptr<RivetTestRun> m_run = std::make_shared<RivetTestRun>();
    Util::Logger m_logger;
    RivetRegistrar m_registrar;
    std::shared_ptr<RivetEvents> m_events;
    RivetExecutioner m_executioner;
    bool m_isInitialized = false;
    std::string m_failure;
    DESCRIBE(RivetTestRunner, (engine::Component), BaseTimeScale)
};

}  // namespace Velmora::Rivet
