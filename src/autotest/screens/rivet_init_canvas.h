/*
 * Holds the choice of suites and the links to the objects that show it. The runner is fetched in
 * OnStart and the command line's wish is injected; neither is listed in DESCRIBE, and nor are the
 * chosen GUIDs.
 */
#pragma once

#include "autotest/framework/rivet_test_runner.h"
#include "autotest/screens/rivet_test_canvas.h"
#include "autotest/screens/suite_start.h"
#include "autotest/screens/test_suite_list.h"

namespace Velmora::Rivet::UI {

// Where a tester chooses what to play: all suites on the left, the chosen ones on the right, in their order.
class RivetInitCanvas : public engine::Component {
public:
    void StartWithRivet();
    void StartWithoutRivet();

protected:
    void OnStart() override;

private:
    void OnLeftListTap(TestSuiteEntry& row);
    void OnRightListTap(TestSuiteEntry& row);
    // Call it after a tap has changed the chosen GUIDs, for marks, right list and buttons do not
    // follow by themselves.
    void ShowChoice();
    void UpdateLeftMarks();
    void RebuildRightList();
    void ShowInitialization(const std::string& message);
    // Plays what the command line asked for.
    void StartUnattended();
    engine::Task<> LaunchRivet(bool isEnabled);

    engine::Ref<RivetTestRunner> m_testRunner;
    engine::Ref<engine::Object> m_initializationScreen;
    engine::Ref<engine::Label> m_initializationText;
    engine::Ref<TestSuiteList> m_leftList, m_rightList;
    // In the order of the taps, which is also that of the right list. A suite is in it once at
    // most, as tapping a marked row takes it out.
    std::vector<std::string> m_selectedTestSuiteGUIDs;
    engine::Ref<engine::Label> m_chosenSuitesHeader;
    engine::Ref<engine::Object> m_noSuitesSelected;
    engine::Ref<engine::Object> m_startWithRivetButton, m_startWithoutRivetButton;
    engine::Ref<RivetTestCanvas> m_testCanvas;
    engine::Inject<SuiteStart> m_start;
    DESCRIBE(RivetInitCanvas, (engine::Component), m_initializationScreen, m_initializationText, m_leftList,
             m_rightList, m_chosenSuitesHeader, m_noSuitesSelected, m_startWithRivetButton, m_startWithoutRivetButton,
             m_testCanvas, StartWithRivet, StartWithoutRivet)
};

}  // namespace Velmora::Rivet::UI
