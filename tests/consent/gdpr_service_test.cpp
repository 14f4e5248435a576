/*
 * Checks that consent to the terms is kept apart for two players of one device and lapses once the
 * destinations of reports change. The fixture plays both the player provider and the player, so a
 * test switches player by assigning to id. Records go through preferences kept in a folder of this
 * process.
 */
#include "services/consent/gdpr_service.h"

#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/storage/player_files.h"

namespace Velmora {
namespace {

// Members are built in the order declared, so id and saves exist before models is handed the
// fixture itself as its player provider.
struct Consents : testing::Test, IPlayerProvider, IPlayer {
    Consents() {
        engine::Folders::Set("build", folder, folder);
        engine::Log::SetPrintedLevel(engine::LogLevel::Warning);
        project.Instance(models);
    }
    ~Consents() override {
        // Writes still due go out first, as otherwise they could land after the folder is gone.
        engine::PlayerFiles::WriteDue();
        std::filesystem::remove_all(folder);
    }
    IPlayer& Player() override { return *this; }
    const std::string& Identifier() const override { return id; }
    void RequestWriteProgressSaveDataToExternal(std::string_view, bool, bool, bool) override { ++saves; }

    const engine::Path folder = engine::Path(testing::TempDir()) / ("consents_" + std::to_string(::getpid()));
    std::string id = "Ann";
    int saves = 0;
    engine::Container project{"the game"};
    GameDataModelProvider models{*this};
};

// Two players of one device: what one has agreed to is no consent of the other.
TEST_F(Consents, ToReportsAreAskedOfEachPlayerWhenTheGameReports) {
    engine::Preferences preferences(folder / "preferences.json");
    ConsentRecords records(preferences);
    project.Instance(records);
    const auto service = project.Make<GdprService>();
    service->SetConsent(ConsentCategory::TERMS_OF_SERVICE, ConsentType::Given);
    EXPECT_TRUE(service->GetTermsAndPolicyConsent());
    service->SetDestinations(false, true);
    EXPECT_FALSE(service->GetTermsAndPolicyConsent()) << "the text said that nobody hears of it";
    service->SetConsent(ConsentCategory::TERMS_OF_SERVICE, ConsentType::Given);
    EXPECT_TRUE(service->GetTermsAndPolicyConsent());
    // Two consents and a change of destinations lead to one save request.
    EXPECT_EQ(saves, 1);

    id = "Ben";
    EXPECT_FALSE(service->GetTermsAndPolicyConsent());
    id = "Ann";
    EXPECT_TRUE(service->GetTermsAndPolicyConsent());
}

}  // namespace
}  // namespace Velmora
