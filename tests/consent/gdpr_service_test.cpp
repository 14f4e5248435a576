#include "services/consent/gdpr_service.h"

#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/storage/player_files.h"

namespace Velmora {
namespace {

TEST(GdprServiceTest, AsksAgainWhoAgreedBeforeTheGameReported) {
    const engine::Path folder = engine::Path(testing::TempDir()) / ("gdpr_service_test_" + std::to_string(::getpid()));
    engine::Folders::Set("build", folder, folder);
    engine::Log::SetPrintedLevel(engine::LogLevel::Warning);
    engine::Preferences preferences(folder / "preferences.json");
    {
        ConsentRecords records(preferences);
        GdprService service(records);
        service.SetConsent(ConsentCategory::TERMS_OF_SERVICE, ConsentType::Given);
        EXPECT_TRUE(service.GetTermsAndPolicyConsent());
        service.SetDestinations(false, true);
        EXPECT_FALSE(service.GetTermsAndPolicyConsent());
        service.SetConsent(ConsentCategory::TERMS_OF_SERVICE, ConsentType::Given);
    }
    ConsentRecords records(preferences);
    GdprService service(records);
    service.SetDestinations(true, true);
    EXPECT_TRUE(service.GetTermsAndPolicyConsent());
    engine::PlayerFiles::WriteDue();
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Velmora
