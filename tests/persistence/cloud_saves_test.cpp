/*
 * Runs CloudSaves on made-up time against a backend whose uploads stay open until a test completes
 * them, and counts how many begin. A test announces a save with OnSaveWritten, lets After() run
 * the updates, then settles the upload through backend.upload. What is pending carries over from
 * step to step, so the order of the lines matters.
 */
#include "core/persistence/player_state/cloud_saves.h"

#include <gtest/gtest.h>

#include "core/persistence/player_state/player_state_backend.h"

namespace Velmora {
namespace {

// Takes its time with every save.
struct SlowBackend : IPlayerStateBackend {
    engine::Task<> UpdateRecord() override { co_return; }
    engine::Task<bool> Save() override {
        ++saves;
        // A fresh source per upload, so that Complete() answers the newest save and not one that
        // has already ended.
        upload = {};
        return upload.GetTask();
    }
    void SaveInternalData(SavedModelMap&) override {}
    void LoadInternalData(const SavedModelMap&) override {}

    int saves = 0;
    engine::TaskSource<bool> upload;
};

class CloudSaving : public testing::Test {
protected:
    CloudSaving() { project.Instance<IPlayerStateBackend>(backend); }
    // How many uploads began meanwhile.
    int After(float seconds) {
        const int before = backend.saves;
        // 0.25 is exact in binary, so the steps add up without drift: After(1) makes four updates,
        // After(0.25f) one.
        for (float time = 0; time < seconds; time += 0.25f) saves->Update(0.25f);
        return backend.saves - before;
    }

    SlowBackend backend;
    engine::Container project{"the game"};
    std::unique_ptr<CloudSaves> saves = project.Make<CloudSaves>();
};

TEST_F(CloudSaving, GivesTheBackendTimeBetweenSaves) {
    saves->OnSaveWritten(false);
    EXPECT_EQ(After(1), 1);
    saves->OnSaveWritten(false);
    saves->OnSaveWritten(true);
    EXPECT_EQ(After(100), 0) << "the first is still on its way";
    backend.upload.Complete(false);
    // After a failure even the urgent save announced meanwhile has to wait, for between 29 and 31
    // seconds.
    EXPECT_EQ(After(29), 0);
    EXPECT_EQ(After(2), 1);
    backend.upload.Complete(false);
    EXPECT_EQ(After(31), 1) << "what didn't arrive is sent again";
    backend.upload.Complete(true);
    EXPECT_EQ(After(100), 0) << "there is nothing new";
    saves->OnSaveWritten(false);
    After(1);
    backend.upload.Complete(true);
    saves->OnSaveWritten(true);
    EXPECT_EQ(After(0.25f), 1) << "urgent ones don't wait";
    backend.upload.Complete(true);
}

TEST_F(CloudSaving, RestsWhileAccountsAreLinked) {
    for (const bool isAnotherPlayer : {false, true}) {
        saves->SetSocialLinkingInProgress(true, false);
        EXPECT_FALSE(saves->CanStartSocialLinking());
        saves->OnSaveWritten(true);
        EXPECT_EQ(After(60), 0);
        saves->SetSocialLinkingInProgress(false, isAnotherPlayer);
        // A save held back during linking is dropped if another player's account took over.
        EXPECT_EQ(After(60), isAnotherPlayer ? 0 : 1);
        backend.upload.Complete(true);
    }
}

}  // namespace
}  // namespace Velmora
