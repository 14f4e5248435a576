/*
 * Checks how a popup with tabs switches between its views. The fixture writes two small templates,
 * builds a popup with the tabs "tasks" and "cases" from them, and presses the switches as a player
 * would. PlainTab stands for a view and reports being shown or dismissed at once, so a switch is
 * finished when the press returns.
 */
#include "ui/ui_fixture.h"
#include "world/ui/hub/tabulated_popup.h"

namespace Velmora {

// A tab that is there and gone at once, unless the test holds it.
class PlainTab : public TabDisplayView {
public:
    // Static, because the popup makes the views itself and the test has no view to ask beforehand.
    static inline std::string s_focusedItem;

    void ShowView(std::function<void()> onViewShown, const TabLaunchParameters& parameters) override {
        s_focusedItem = parameters.focusedItem;
        onViewShown();
    }
    void DismissView(bool, std::function<void()> onViewDismissed) override {
        GetObject().Destroy();
        onViewDismissed();
    }
    void SetInputEnabled(bool) override {}
    DESCRIBE(PlainTab, (TabDisplayView))
};
// Lets the template name this class, as View.template.json does below.
REGISTER_COMPONENT(PlainTab);

namespace {

struct HubTabs : UIFixture {
    HubTabs() {
        EXPECT_TRUE(engine::Files::Write(folder / "own/View.template.json", R"({"PlainTab": {}})"));
        EXPECT_TRUE(engine::Files::Write(folder / "own/Switch.template.json", R"({"TabSwitchView": {}})"));
        // The templates have to be written and their folder known before Make, since the popup
        // refers to "View" and "Switch" by name.
        engine::Resources::AddRoot(folder / "own");
        popup =
            Make(
                R"({"WorldBuilderHubPopup": {}, "CanvasGroup": {}, "children": [{"name": "Switches"}, {"name": "Views"}],
            "TabulatedPopup": {"tabSwitch": "Switch", "tabRoot": "Switches", "viewRoot": "Views", "tabIds": [
                {"tabID": "tasks", "view": "View"}, {"tabID": "cases", "view": "View"}]}})")
                .Get<AbstractPopupController>();
        tabs = popup->Get<TabulatedPopup>();
    }
    void Press(int tab) { Switches()[static_cast<std::size_t>(tab)]->OnPressed(); }
    // Looked up anew on each call, in the order of tabIds: 0 is "tasks" and 1 is "cases".
    std::vector<TabSwitchView*> Switches() const { return popup->GetObject().GetAll<TabSwitchView>(); }

    engine::Ref<AbstractPopupController> popup;
    engine::Ref<TabulatedPopup> tabs;
};

TEST_F(HubTabs, ShowOneViewAtATimeAndKeepWhatMayNotGo) {
    tabs->Open(*popup, {"cases", "lamp"});
    EXPECT_EQ(tabs->ActiveTab(), "cases");
    EXPECT_EQ(PlainTab::s_focusedItem, "lamp");
    Press(0);
    EXPECT_EQ(tabs->ActiveTab(), "tasks");
    EXPECT_TRUE(Switches()[0]->IsActive());
    EXPECT_FALSE(Switches()[1]->IsActive());
    // Both tabs use the same template, so a count of one shows that the earlier view is gone and
    // not merely hidden.
    EXPECT_EQ(popup->GetObject().GetAll<PlainTab>().size(), 1u);

    // A view that may not be dismissed makes the press do nothing; the old tab stays and no switch
    // is kept for later.
    tabs->ActiveView()->SetIsDismissable(false);
    Press(1);
    EXPECT_EQ(tabs->ActiveTab(), "tasks") << "while something is celebrated";
    EXPECT_FALSE(tabs->IsCurrentTabDismissable());
    tabs->ActiveView()->SetIsDismissable(true);
    // The view may go again by now, so it is the popup itself that holds the press back.
    popup->SetIsInteractive(false);
    Press(1);
    EXPECT_EQ(tabs->ActiveTab(), "tasks") << "nobody can press now";
}

TEST_F(HubTabs, OpenWithTheFirstWhenTheWantedOneIsUnknown) {
    // No tab has this id, so the first one in tabIds is opened rather than none.
    tabs->Open(*popup, {"weather", {}});
    EXPECT_EQ(tabs->ActiveTab(), "tasks");
}

}  // namespace
}  // namespace Velmora
