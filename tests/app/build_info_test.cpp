/*
 * Checks that build info is null until it was written and its folder made known to the resources.
 */
#include "content/build_info_provider.h"

#include "support/game_folders.h"

namespace Velmora {
namespace {

using BuildInfo = GameFoldersTest;

TEST_F(BuildInfo, IsReadWhereTheBuildLeftIt) {
    KZRBuildInfoProvider game;
    EXPECT_EQ(game.GetPostBuildInfo(), nullptr) << "a build without packs leaves none";

    KZRPostBuildInfo packs;
    packs.PrePackedLocalPackNames = {"Harbour"};
    ASSERT_TRUE(KZRBuildInfoProvider().SetPostBuildInfo(packs, m_root));
    engine::Resources::AddRoot(m_root);
    // The same provider gave null above, so it must not hold on to an earlier miss.
    ASSERT_NE(game.GetPostBuildInfo(), nullptr);
    EXPECT_EQ(game.GetPostBuildInfo()->PrePackedLocalPackNames, packs.PrePackedLocalPackNames);
    EXPECT_EQ(game.GetPreBuildInfo(), nullptr);
}

}  // namespace
}  // namespace Velmora
