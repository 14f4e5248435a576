/*
 * Lets a tester choose how the practice sign-in answers, and then run the linking flow against it.
 * The choices are written straight into the sign-in service and the flow; the page keeps no copy.
 */
#include "debug/framework/debug_menu_items.h"
#include "engine/scene/scene.h"
#include "services/accounts/linking/social_linking_flow.h"
#include "services/accounts/sign_in/practice_sign_in.h"

namespace Velmora {

namespace {

// What can go wrong when somebody signs in, and what he sees of it.
class AccountsPage : public DebugPage {
public:
    AccountsPage(SocialLinkingFlow& flow, PracticeSignIn& signIn, PopupManager* popups)
        : m_flow(flow), m_signIn(signIn), m_popups(popups) {}

    void Populate(DebugMenuItems& items) override {
        using Answer = PracticeSignInSettings::Answer;
        // The index of the entry is cast to Answer and back, so these labels must stand in the
        // order of the enum's values.
        items.AddDropDown({"Signs in", "Refuses", "Forgets the token", "Never answers"},
                          static_cast<int>(m_signIn.settings.answer),
                          [this](int answer) { m_signIn.settings.answer = static_cast<Answer>(answer); });
        items.BeginGrid();
        items.AddToggle(
            "Two networks", [this] { return m_flow.AllowDummySIWAflow; },
            [this](bool isOn) { m_flow.AllowDummySIWAflow = isOn; });
        // The setup below dereferences the pointer. Without popups the page therefore ends with
        // the drop-down and the toggle.
        if (!m_popups) return;
        // The title has done so for itself.
        if (engine::Scenes::Find("WorldBuilderScene")) m_flow.Setup(*m_popups, true).Forget();
        items.AddButton("Choose a network", [this] { m_flow.LaunchSignInPopup({}, {}, {}, {}, {}); });
        items.AddButton("Connect", [this] { m_flow.LinkToFacebook({}); });
        items.AddButton("Disconnect", [this] { m_flow.UnlinkFromFacebook({}); });
    }

private:
    SocialLinkingFlow& m_flow;
    PracticeSignIn& m_signIn;
    // May be null, unlike the two references above.
    PopupManager* m_popups;
};
REGISTER_DEBUG_PAGE(AccountsPage);

}  // namespace

}  // namespace Velmora
