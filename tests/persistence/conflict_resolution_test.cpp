/*
 * Plays through the start of the game, where the local save may conflict with the one in the
 * backend, and compares what the resolution did with an expected text. The fixture is backend,
 * scene and settings provider at once: its overrides append words to m_log and keep the callbacks
 * of the dialogs. A test sets the fields, calls Begin(), and answers a dialog by calling
 * m_primary, m_secondary or m_later. Reading the log usually empties it, so that an expectation
 * covers just the steps since the last reading.
 */
#include <gtest/gtest.h>

#include "core/persistence/conflicts/conflict_resolution_initilisation.h"
#include "core/persistence/settings/client_update_settings_model.h"
#include "core/persistence/settings/social_linking_settings_model.h"
#include "engine/base/log.h"

namespace Velmora {
namespace {

// The level is kept as the player ID, which ShowSaveConflict prints again; that is how the tests
// tell the two saves apart.
std::shared_ptr<PlayerDataObj> SaveFrom(const std::string& device, int level, int version = 2) {
    auto save = std::make_shared<PlayerDataObj>();
    save->m_deviceID = device;
    save->m_version = version;
    save->m_playerID = std::to_string(level);
    return save;
}

// Notes what the resolution does; m_log is what the tests compare.
class ConflictResolution : public testing::Test,
                           public IConflictBackend,
                           public IConflictResolutionScene,
                           public ISceneRemoteSettingsDataProvider {
protected:
    ConflictResolution() {
        m_linking.ActiveKillswitches = SocialKillswitchFlags::None;
        m_linking.Priority = m_update.Priority = 0;
    }
    // Hands over the current settings first, since tests change m_linking and m_update between
    // runs. The backend's coroutines end without suspending, so the log returned here reaches up
    // to the end or to the first dialog.
    std::string Begin() {
        m_settings.SetDataModel(m_linking);
        m_settings.SetDataModel(m_update);
        m_resolution.Begin();
        return std::exchange(m_log, "");
    }
    void Conflict(bool isRemoteNewer, std::shared_ptr<PlayerDataObj> local, std::shared_ptr<PlayerDataObj> remote) {
        // The times 11 and 22 come out in the dialog text as those of the local and the remote
        // save.
        m_conflict = MergeOperation{isRemoteNewer, !isRemoteNewer, true, 11, 22, std::move(local), std::move(remote)};
    }

    // IConflictBackend
    bool IsAuthenticatedAndOnline() const override { return m_isOnline; }
    bool IsFirstTimePlayer() const override { return m_isFirstTime; }
    engine::Task<> InitialisePlayerState(bool manualMerge, OnConflict) override {
        // The expected texts have this step only where conflicts are not looked for: offline, or
        // with linking switched off.
        m_log += manualMerge ? "initialise manually;" : "initialise;";
        co_return;
    }
    engine::Task<std::shared_ptr<const PlayerDataObj>> LoadPlayerState(OnConflict onConflict) override {
        // Thrown inside a coroutine, so the error travels in the task and reaches whoever awaits
        // it.
        if (m_failsToLoad) throw std::runtime_error("the backend sent nonsense");
        if (m_conflict) onConflict(*m_conflict);
        // After a conflict there is no loaded save to return; the resolution has to work from what
        // onConflict was given.
        co_return m_conflict ? nullptr : SaveFrom("here", 5);
    }
    engine::Task<> PerformMerge(MergeOperation operation) override {
        m_log += operation.localOutdated ? "take theirs;" : "send mine;";
        co_return;
    }
    engine::Task<> Choose(MergeOperation, bool theirs) override {
        m_log += theirs ? "choose theirs;" : "choose mine;";
        co_return;
    }
    std::string GetLocalETag() const override { return m_localTag; }
    std::string GetRemoteETag() const override { return "AB12"; }
    void SetPerformInventoryMerge(bool performs) override { m_mergesInventory = performs; }
    engine::Task<> BuildInventory() override { co_return; }
    engine::Task<std::optional<Purses>> ComparePurses() override { co_return m_purses; }
    engine::Task<> JoinInventories() override {
        // "join nothing;" would betray that the inventories were joined before merging was
        // switched on; no test expects it.
        m_log += m_mergesInventory ? "join;" : "join nothing;";
        co_return;
    }

    // IConflictResolutionScene
    std::string ApplicationVersion() const override { return m_version; }
    void ShowAppUpdate(bool isForced, std::function<void()> onUpdate, std::function<void()> onContinue) override {
        m_log += isForced ? "must update;" : "may update;";
        m_primary = onUpdate;
        m_secondary = onContinue;
    }
    void ShowSaveConflict(const SaveConflict& conflict, ConflictAnswers answers) override {
        const auto tell = [](const SaveConflict::Side& side) {
            return fmt::format("level {} with {} stars and {} coins at {}", side.save->m_playerID, side.purse.stars,
                               side.purse.coins, side.time);
        };
        m_log += fmt::format("mine: {}, theirs: {}{};", tell(conflict.mine), tell(conflict.theirs),
                             conflict.canLoadTheirs ? "" : ", update first");
        // The three callbacks serve both dialogs. Here the primary one takes the remote save and
        // the secondary one keeps the local save; in ShowAppUpdate they mean update and continue.
        m_primary = answers.onTheirs;
        m_secondary = answers.onMine;
        m_later = answers.onLater;
    }
    void OpenAppStore() override { m_log += "store;"; }
    void PauseLoadTime() override {}
    void CompleteConflictResolution() override { m_log += "done;"; }

    const GameSettingsDataModelProvider& Settings() const override { return m_settings; }

    SocialLinkingSettingsModel m_linking;
    ClientUpdateSettingsModel m_update;
    GameSettingsDataModelProvider m_settings;
    bool m_isOnline = true, m_isFirstTime = false, m_failsToLoad = false, m_mergesInventory = false;
    std::string m_localTag = "cd34", m_version = "1.2.0";
    std::optional<MergeOperation> m_conflict;
    // My purse first, then theirs: 1 star and 30 coins against 2 stars and 70 coins.
    std::optional<Purses> m_purses{{{1, 30}, {2, 70}}};
    std::function<void()> m_primary, m_secondary, m_later;
    std::string m_log;

    // Declared last because it is given this fixture while the fixture is still being built; by
    // then the settings and the log it may reach exist.
    ConflictResolutionInitilisation m_resolution{this, *this, *this};
};

TEST_F(ConflictResolution, WithoutBackendOrLinkingTheGameGoesOnAtOnce) {
    // This part does not go through Begin(), which uses m_resolution, so it has to supply the
    // settings itself.
    m_settings.SetDataModel(m_linking);
    m_settings.SetDataModel(m_update);
    ConflictResolutionInitilisation offline(nullptr, *this, *this);
    offline.Begin();
    EXPECT_EQ(std::exchange(m_log, ""), "done;");
    m_isOnline = false;
    EXPECT_EQ(Begin(), "initialise;done;");
    m_isOnline = true;
    m_linking.ActiveKillswitches = SocialKillswitchFlags::All;
    // The provider already holds a model of priority 0, so the changed one comes with a higher
    // priority.
    m_linking.Priority = 1;
    Conflict(true, SaveFrom("here", 5), SaveFrom("there", 9));
    EXPECT_EQ(Begin(), "initialise;done;");
}

TEST_F(ConflictResolution, DecidesByItselfWhereNothingCanBeLost) {
    EXPECT_EQ(Begin(), "join;done;") << "no conflict";

    // Device names are compared without regard to case: "here" and "HERE" are one device, so its
    // newer save is taken without a question.
    Conflict(true, SaveFrom("here", 5), SaveFrom("HERE", 9));
    EXPECT_EQ(Begin(), "take theirs;join;done;") << "the newer save is from this device";
    Conflict(true, SaveFrom("here", 5), SaveFrom("there", 9));
    m_conflict->localChanged = false;
    EXPECT_EQ(Begin(), "take theirs;join;done;") << "only the other device went on";
    m_conflict->localChanged = m_conflict->isOneSided = true;
    EXPECT_EQ(Begin(), "take theirs;join;done;") << "somebody only looked in here";
    // Equal to the remote tag "AB12" but for case, which means that the remote save has not moved
    // since this device last saw it. That outweighs the conflict's claim that the remote save is
    // newer, and the local one is sent.
    m_localTag = "ab12";
    Conflict(true, SaveFrom("here", 5), SaveFrom("there", 4));
    EXPECT_EQ(Begin(), "send mine;join;done;") << "only this device went on";
    m_localTag = "cd34";
    m_isFirstTime = true;
    EXPECT_EQ(Begin(), "join;done;") << "a new device has nothing to lose";
}

TEST_F(ConflictResolution, AsksThePlayerOtherwise) {
    Conflict(true, SaveFrom("here", 5), SaveFrom("there", 9));
    EXPECT_EQ(Begin(),
              "mine: level 5 with 1 stars and 30 coins at 11, theirs: level 9 with 2 stars and 70 coins at 22;");
    m_secondary();
    EXPECT_EQ(std::exchange(m_log, ""), "choose mine;done;");
    // A choice by the player replaces the joining of inventories in the log, yet merging must be
    // switched on afterwards.
    EXPECT_TRUE(m_mergesInventory);
    Begin();
    m_primary();
    EXPECT_EQ(std::exchange(m_log, ""), "choose theirs;done;");

    Conflict(false, SaveFrom("here", 9), SaveFrom("there", 5));
    EXPECT_TRUE(Begin().starts_with("mine: level 9")) << "an earlier save may be dearer";
    m_primary();
    EXPECT_EQ(std::exchange(m_log, ""), "choose theirs;done;");
    m_localTag = "";
    Conflict(false, SaveFrom("here", 1), SaveFrom("here", 9));
    EXPECT_TRUE(Begin().starts_with("mine: level 1")) << "this device began anew";
    // Without the purses the dialog could not show what is at stake, so the start goes on and
    // neither save is chosen.
    m_purses.reset();
    EXPECT_EQ(Begin(), "done;") << "with half of the picture nobody can choose";
}

TEST_F(ConflictResolution, ASaveOfANewerGameLeadsToTheStore) {
    engine::LogCapture log;
    Conflict(true, SaveFrom("here", 5), SaveFrom("there", 9, 3));
    // An unchanged local save would otherwise give way without a question. Here the remote save
    // has version 3, which this game cannot load, so the player is asked in both rounds.
    for (const bool isChanged : {true, false}) {
        m_conflict->localChanged = isChanged;
        Begin();
        m_primary();
        EXPECT_TRUE(m_log.starts_with("store;mine: level 5")) << m_log;
        EXPECT_TRUE(m_log.ends_with(", update first;")) << m_log;
        // Opening the store does not settle the conflict; the player can still come back and keep
        // the local save.
        m_secondary();
        EXPECT_TRUE(m_log.ends_with("choose mine;done;")) << m_log;
        // Begin() also clears the texts of the choice before, which were only looked at and not
        // taken out.
        Begin();
        m_later();
        EXPECT_EQ(std::exchange(m_log, ""), "done;") << "the newer save stays where it is";
    }
}

TEST_F(ConflictResolution, AnErrorDoesNotHoldUpTheStart) {
    engine::LogCapture log;
    m_failsToLoad = true;
    EXPECT_EQ(Begin(), "done;");
    EXPECT_TRUE(log.Has("the backend sent nonsense"));
    EXPECT_TRUE(m_mergesInventory) << "or the goods would never be sent again";
}

TEST_F(ConflictResolution, OffersUpdatesByVersion) {
    // 1.2.0 is below 1.3, so an update is offered; the player may decline and the start goes on.
    m_update.SoftUpdateMinVersion = Version(1, 3);
    EXPECT_EQ(Begin(), "may update;");
    m_secondary();
    EXPECT_EQ(std::exchange(m_log, ""), "join;done;");
    // Both limits now apply and the forced one wins. Its dialog leads to the store and nothing
    // follows, not even "done;".
    m_update.ForceUpdateMinVersion = Version(1, 3);
    m_update.Priority = 1;
    EXPECT_EQ(Begin(), "must update;");
    m_primary();
    EXPECT_EQ(std::exchange(m_log, ""), "store;");
    m_version = "1.3.0";
    EXPECT_EQ(Begin(), "join;done;");
    engine::LogCapture log;
    // A version that cannot be read is logged and asks for no update, so a bad version text does
    // not lock players out.
    m_version = "newest";
    EXPECT_EQ(Begin(), "join;done;");
    EXPECT_TRUE(log.Has("\"newest\" is no version"));
}

}  // namespace
}  // namespace Velmora
