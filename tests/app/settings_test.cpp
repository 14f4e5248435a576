/*
 * Opens the settings at home and works them as a player would, by tapping buttons and then looking
 * at the popups, the save and the files that result. Around them it tries what else reaches the
 * player there: messages while he is away, other games on offer and the request for a rating. The
 * fixture brings the game to a home without popups, and most steps let the game play on for a
 * moment, since popups take time to come and go.
 */
#include "app/popups/edit_profile_popup.h"
#include "app/popups/language_popups.h"
#include "app/popups/settings_menu_popup.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/services/app_store_utils.h"
#include "core/utils/build_info.h"
#include "economy/player/player_models.h"
#include "economy/ui/refills/lives_popup.h"
#include "engine/platform/desktop.h"
#include "played_game.h"
#include "services/cross_promotion/cross_promo_browser.h"
#include "services/cross_promotion/cross_promo_flow_controller.h"
#include "services/cross_promotion/cross_promo_hub_popup.h"
#include "services/notifications/desktop_notification_platform.h"
#include "services/rating/rate_us_popup.h"
#include "services/rating/rate_us_service.h"
#include "services/support/help_popup.h"
#include "services/support/letter_popup.h"
#include "support/make_zip.h"
#include "support/texts_that_do_not_fit.h"
#include "support/web_server.h"
#include "ui/popups/no_internet_connection_popup.h"
#include "ui/text/localisation_utils.h"
#include "ui/text/text_input_popup.h"

namespace Velmora {
namespace {

struct SettingsAtHomeTest : PlayedGame {
    static engine::Container& Home() { return engine::Scenes::Active().GetContainer(); }
    // The condition is never met, so the game plays on for the whole time.
    void Wait(double seconds) {
        PlayUntil([] { return false; }, seconds);
    }
    // The pause lets the popup that the tap opens or closes finish moving before the next search.
    void Press(const engine::Object& object) {
        Tap(object);
        Wait(1.5);
    }
    // Needs the settings menu to be open. Buttons are found by the names of their objects and not
    // by their texts, so this works on after the language has changed.
    template <class Popup>
    engine::Object& OpenFromSettings(const char* button) {
        Press(*FindInScenes<SettingsMenuPopup>()->GetObject().FindNearest(button));
        Popup* popup = FindInScenes<Popup>();
        EXPECT_TRUE(popup) << button;
        return popup->GetObject();
    }
    void OpenSettings() {
        StartAtHome();
        Wait(3);
        ASSERT_TRUE(CloseEverything());
        Home().Get<WorldBuilderUIController>().OnSettingsButtonPressed();
        Wait(1);
        ASSERT_TRUE(FindInScenes<SettingsMenuPopup>());
    }
};

TEST_F(SettingsAtHomeTest, LeadToEverythingAndBack) {
    OpenSettings();
    engine::Object& languages = OpenFromSettings<LanguageSelectPopup>("Language");
    Press(*languages.FindNearest("de"));
    // Secondary declines and leaves the language as it was, Primary agrees. The list stays open
    // beneath the question, so the same reference serves for both tries.
    Press(*FindInScenes<LanguageAreYouSurePopup>()->GetObject().FindNearest("Secondary"));
    EXPECT_EQ(LocalisationUtils::GetCurrentLocaleCode(), "en");
    Press(*languages.FindNearest("de"));
    Press(*FindInScenes<LanguageAreYouSurePopup>()->GetObject().FindNearest("Primary"));
    EXPECT_EQ(LocalisationUtils::GetCurrentLocaleCode(), "de");
    Press(*languages.FindNearest("CloseButton"));

    engine::Object& names = OpenFromSettings<EditProfilePopup>("Profile");
    EXPECT_FALSE(names.FindNearest("Dog")->IsActive());  // nobody has met him yet
    // The new name passes through two popups: Confirm hands it to the profile, and Save comes
    // before the model is read. The player's own name must stay untouched.
    Press(*names.FindNearest("Cat/Edit"));
    FindInScenes<TextInputPopup>()->SetText("Mog");
    Press(*FindInScenes<TextInputPopup>()->GetObject().FindNearest("Confirm"));
    Press(*names.FindNearest("Save"));
    const auto& profile = project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<PlayerProfileDataModel>();
    EXPECT_THAT(profile.CatName, testing::HasSubstr("Mog"));
    EXPECT_EQ(profile.PlayerName, "");

    Press(*OpenFromSettings<HelpPopup>("Help").FindNearest("CloseButton"));
    Press(*OpenFromSettings<CrossPromoHubPopup>("OtherGames").FindNearest("CloseButton"));
    engine::Object& letter = OpenFromSettings<LetterPopup>("Support");
    letter.FindNearest("Letter")->Get<engine::TextInput>()->SetText("The gull took my sandwich.");
    Press(*letter.FindNearest("Send"));
    // A sent letter becomes a file in this folder. The count of one relies on the folder having
    // held none before.
    const auto letters = engine::Files::ListBelow(engine::Folders::Persistent() / "Letters");
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_THAT(engine::Files::Read(letters.front()).value(), testing::HasSubstr("The gull took my sandwich."));
    EXPECT_FALSE(FindInScenes<LetterPopup>());
    EXPECT_TRUE(CloseEverything());
}

TEST_F(SettingsAtHomeTest, HaveRoomForTheWordsOfEveryLanguage) {
    OpenSettings();
    auto& popups = Home().Get<PopupManager>();
    // The first one finds the menu that OpenSettings has left open; the others push a popup of
    // their own.
    const std::function<AbstractPopupController*()> makers[] = {
        [&] { return FindInScenes<SettingsMenuPopup>(); },
        [&] { return popups.Push<HelpPopup>(); },
        [&] { return popups.Push<LetterPopup>(); },
        [&] { return popups.Push<EditProfilePopup>(); },
        [&] { return popups.Push<CrossPromoHubPopup>(); },
        [&] { return popups.Push<RateUsPopup>(); },
        [&] { return popups.Push<NoInternetConnectionPopup>(); }};
    for (const auto& make : makers) {
        const AbstractPopupController* popup = make();
        for (const std::string& code : LocalisationUtils::GetAvailableLanguageOptionCodes()) {
            // Changed while the popup is open, so its texts have to be replaced and fitted in
            // place, not just chosen when it is made.
            LocalisationUtils::ChangeLanguage(code);
            Wait(1);
            EXPECT_EQ(FindTextsThatDoNotFit(), "") << popup->GetObject().Name() << " in " << code;
        }
    }
}

TEST_F(SettingsAtHomeTest, MessagesComeOnlyToWhoWantsThemAndIsAway) {
    OpenSettings();
    const auto& messages = project.Get<DesktopNotificationPlatform>();
    // Losing the focus stands for leaving the game. Nothing may be scheduled yet, as he has not
    // switched messages on.
    engine::Input::FeedFocus(false);
    EXPECT_TRUE(messages.Scheduled().empty());
    engine::Input::FeedFocus(true);
    Press(*FindInScenes<SettingsMenuPopup>()->GetObject().FindNearest("Messages/Switch"));
    engine::Input::FeedFocus(false);
    ASSERT_FALSE(messages.Scheduled().empty());
    for (const LocalNotification& message : messages.Scheduled()) {
        // A bracket or brace left in a message would be a text key that was not looked up or a
        // placeholder that was not filled in.
        EXPECT_THAT(message.Title + message.Body,
                    testing::Not(testing::AnyOf(testing::HasSubstr("["), testing::HasSubstr("{"))));
        EXPECT_GT(message.DeliveryTime, DateTime::Now());
    }
    // Coming back takes away what was scheduled, so he gets no messages while he plays.
    engine::Input::FeedFocus(true);
    EXPECT_TRUE(messages.Scheduled().empty());
}

TEST_F(SettingsAtHomeTest, WhoCanNotGoOnHearsOfOtherGamesOnce) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    auto& popups = Home().Get<PopupManager>();
    // Opens the popup about lives, leaves it by Escape and tells whether the other games came up
    // after it. The three calls differ in what went before: lives in hand, none left, and none
    // left but the games already shown.
    const auto lookAtHearts = [&] {
        popups.Enqueue<LivesPopup>();
        Wait(1);
        PressEscape();
        Wait(1.5);
        return FindInScenes<CrossPromoHubPopup>() != nullptr;
    };
    EXPECT_FALSE(lookAtHearts());
    auto& lives = project.Get<PlayerLivesController>();
    while (lives.TryDeductResources()) Frame();
    EXPECT_TRUE(lookAtHearts());
    ASSERT_TRUE(CloseEverything());
    EXPECT_FALSE(lookAtHearts());
}

TEST_F(SettingsAtHomeTest, TheBadgeForOtherGamesKeepsUp) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    const engine::Object& badge = *FindInScenes<CrossPromoCTAController>()->GetObject().FindChild("Badge");
    auto& ui = Home().Get<WorldBuilderUIController>();
    // The three moments at which the badge has to look again: a change of the interface mode, a
    // popup, and an arrival at home.
    const std::function<void()> moments[] = {
        [&ui] { ui.PushUIMode(WorldBuilderUIMode::UIHiddenMode, false); },
        [] { Home().Get<PopupManager>().Enqueue<LivesPopup>(); },
        [this] { project.Get<TransitionService>().TransitionCompleteEvent.Raise("WorldBuilderScene"); },
    };
    for (const auto& moment : moments) {
        // He has seen the games that there are; then others come.
        Home().Get<CrossPromoFlowController>().ResetCrossPromoState();
        FindInScenes<CrossPromoCTAController>()->UpdateCallToActionState();
        ASSERT_FALSE(badge.IsActive());
        // Replaces the remembered hash, so the games look different from those he has seen.
        // Nothing but the moment itself may then light the badge, as UpdateCallToActionState is
        // not called again.
        project.Get<engine::Preferences>().SetInt("cross_promo_cta_state_hash", 1);
        moment();
        // The difference of the addresses is the index of the moment, 0 to 2, and tells which one
        // failed.
        EXPECT_TRUE(badge.IsActive()) << &moment - moments;
    }
}

// What the operators send: a game, and the packed file with its picture.
struct OfferedGame : IRemoteSettingsSource {
    // Offers two games. The file of the first is written Rain.ZIP here but served as rain.zip, so
    // names must match regardless of case. The second names a file that the test does not provide.
    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override {
        return {{{CrossPromoSettingsDataModel::k_typeAndVersion, engine::ParseJson(R"({
            "Priority": 1, "PopupSequence": {"IdSequence": ["rain", "none"]},
            "CrossPromoLibrary": [{"Id": "rain", "OtaContentFileName": "Rain.ZIP", "AndroidStoreUrl": "https://example.test/rain"},
                                  {"Id": "none", "OtaContentFileName": "none.zip"}]})",
                                                                                   "test")}}};
    }
};

TEST_F(SettingsAtHomeTest, OtherGamesAppearWhenTheirPicturesAreThere) {
    const engine::Path web = folder / "web";
    // Two pixels by one, with four bytes each, make the 8 bytes. The odd shape lets the size check
    // further down recognise this very picture.
    engine::Bitmap{2, 1, std::vector<std::uint8_t>(8, 255)}.SavePng(folder / "white.png");
    MakeZip(web / "rain.zip", {{"Picture.png", *engine::Files::Read(folder / "white.png")}});
    const WebServer server(web);
    const engine::LogCapture log;
    StartAtHome();
    OfferedGame offer;
    project.Get<RemoteSettingsService>().SetSource(offer);
    const auto& promos = project.Get<CrossPromoService>();
    EXPECT_FALSE(promos.IsAnyPromoAvailableForPopup());
    auto& files = project.Get<DLCService>();
    const std::string id = server.Url("rain.zip");
    // Until this file has arrived no game may be offered, although the settings already name two.
    files.LoadDLCManifest({ManifestType::OTAContent, {{"rain.zip", id, "", 1, DLCFileManifest::Type::Zip}}}).Forget();
    WaitFor([&] { return promos.IsAnyPromoAvailableForPopup(); });
    // One of the two is left: the game without a file is passed over and named in the log, and it
    // does not hold up the other.
    ASSERT_EQ(promos.GetCrossPromoSequence().size(), 1u);
    EXPECT_TRUE(log.Has("none.zip")) << "who offers a game without its file hears of it";
    EXPECT_EQ(promos.GetCrossPromoSequence().front()->GetPicture()->size, (engine::Vec2{2, 1}));
    // It goes with its file.
    files.GetDLCFile(id)->RequestUninstall();
    EXPECT_TRUE(PlayUntil([&] { return !promos.IsAnyPromoAvailableForPopup(); }, 5));
}

// Gives the build a store page for the length of a test. The build data are shared by the whole
// process, so the destructor takes the page out again.
struct RatingTest : SettingsAtHomeTest {
    RatingTest() { Page() = "https://example.test/ternbay"; }
    ~RatingTest() override { Page() = ""; }
    static std::string& Page() { return const_cast<BuildManager::BuildData&>(BuildManager::Data()).StorePage; }
};

TEST_F(RatingTest, IsAskedForAfterAGoodMomentAndNotTooOften) {
    StartAtHome();
    Wait(2);
    ASSERT_TRUE(CloseEverything());
    auto& rating = project.Get<RateUsService>();
    // Level 8 is no occasion to ask and level 7 is. The next refusal is for level 7 too, so it can
    // only be due to the page, which is put back before the third try.
    EXPECT_FALSE(rating.TryQueueRateUs(RateUsTriggerType::MatchLevel, "8"));
    Page() = "";
    EXPECT_FALSE(rating.TryQueueRateUs(RateUsTriggerType::MatchLevel, "7"));
    Page() = "https://example.test/ternbay";
    ASSERT_TRUE(rating.TryQueueRateUs(RateUsTriggerType::MatchLevel, "7"));
    std::string opened;
    // Listens for the address instead of relying on a browser. The listener writes to a local
    // variable, so it is removed before the test ends.
    engine::Desktop::OpenedEvent().Add(this, [&opened](const std::string& address) { opened = address; });
    bool isClosed = false;
    ASSERT_TRUE(rating.TryLaunchQueuedPopup(Home().Get<PopupManager>(), [&isClosed] { isClosed = true; }));
    Wait(1);
    Press(*FindInScenes<RateUsPopup>()->GetObject().FindNearest("Yes"));
    engine::Desktop::OpenedEvent().RemoveAll(this);
    EXPECT_EQ(opened, Page());
    EXPECT_TRUE(isClosed);
    // The same occasion that was good before is refused now, because he has just been asked.
    EXPECT_FALSE(rating.TryQueueRateUs(RateUsTriggerType::MatchLevel, "7"));
    // Three times a year are enough, whatever the pauses.
    auto& answers = project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<RateUsDataModel>();
    // Clears the last refusal, so that only the number of earlier requests counts below.
    answers.m_lastCancelTime = {};
    const DateTime longAgo = DateTime::UtcNow() - std::chrono::days(300);
    // 300 days ago is long past any pause but still within the year. Two requests leave room for a
    // third; with three on record the answer is no.
    answers.m_lastTriggerTimes = {longAgo, longAgo};
    EXPECT_TRUE(rating.ShouldTriggerRateUs(RateUsTriggerType::MatchLevel, "7"));
    answers.m_lastTriggerTimes.push_back(longAgo);
    EXPECT_FALSE(rating.ShouldTriggerRateUs(RateUsTriggerType::MatchLevel, "7"));
}

}  // namespace
}  // namespace Velmora
