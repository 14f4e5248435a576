/*
 * Pins down the naming rules for packs and content without mounting any pack. A pack name is split
 * into variants (version, platform, quality, language) and designations that say what is inside;
 * clients list the variants that suit them, and requests are matched with packs by their
 * designations. Further tests turn source folders into virtual paths and check the hashes, sizes
 * and download flags of the tools. These are mostly tables of input and expected text, so a change
 * to a rule shows up as a changed entry.
 */
#include <gmock/gmock.h>

#include "content/packs/client_permutation_set_manager.h"
#include "content/packs/content_utils.h"
#include "content/packs/data_quantity.h"
#include "content/packs/download_utils.h"
#include "content/packs/hash_utils.h"
#include "content/packs/request_utils.h"
#include "engine/base/log.h"
#include "support/game_folders.h"

namespace Velmora::Content {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(PackNames, ReadVariantsAndContents) {
    // The first four parts are the variants and the rest is the designation, here
    // MATCH_LEVELS_1TO20. Case doesn't matter, and NATIVE becomes ANDROID in the name put together
    // again.
    const auto parts = PackUtils::GetPermutationsAndDesignationsFromPackName("v1_native_hi_en_match_levels_1to20", {});
    ASSERT_TRUE(parts);
    EXPECT_EQ(PackUtils::GetPackName(parts->Permutations, parts->Designations), "V1_ANDROID_HI_EN_MATCH_LEVELS_1TO20");

    engine::LogCapture log;
    EXPECT_FALSE(PackUtils::GetPermutationsAndDesignationsFromPackName("V2_ANDROID_HI_EN_X", {}));
    EXPECT_TRUE(log.Has("pack name has invalid Version permutation V2"));
    // Four parts fill the variants and leave nothing to say what the pack holds.
    EXPECT_FALSE(PackUtils::GetPermutationsAndDesignationsFromPackName("V1_ANDROID_HI_EN", {}));
    EXPECT_TRUE(log.Has("doesn't contain enough parts"));
    EXPECT_FALSE(PackUtils::GetPermutationsAndDesignationsFromPackName("V1_*_HI_EN_X", {.logErrors = false}));
    // Stars in place of variants are accepted in a filter, but not in the name of a pack as in the
    // case above.
    EXPECT_TRUE(PackUtils::GetPermutationsAndDesignationsFromPackName("V1_*_**_EN_X", {.filter = true}));
}

TEST(PackNames, ClientTakesEveryVariantThatSuitsIt) {
    struct : IClientQualityResolver {
        void InitForPlatform(ContentPlatform) override {}
        ContentQuality GetClientQuality() override { return ContentQuality::High; }
    } quality;
    // The locale is given as the system writes it: "pt_BR" loses its underscore and becomes PTBR,
    // as an underscore would split the pack name.
    ClientPermutationSetManager client(quality, [] { return std::string("pt_BR"); });
    EXPECT_EQ(PackUtils::GetPackPrefix(client.ActivePermutations), "V1_ANDROID_HI_PTBR");
    client.ChangeLocale(ContentLocale::English);
    // Two choices each for platform, quality and language give 2 * 2 * 2 = 8 prefixes. The
    // platform changes fastest, then the quality, then the language, so the list runs from the
    // exact match to the one that suits all clients.
    EXPECT_THAT(PackUtils::GetAllCompatiblePackPrefixes(client.ActivePermutations),
                ElementsAre("V1_ANDROID_HI_EN", "V1_ALL_HI_EN", "V1_ANDROID_ANY_EN", "V1_ALL_ANY_EN",
                            "V1_ANDROID_HI_UNI", "V1_ALL_HI_UNI", "V1_ANDROID_ANY_UNI", "V1_ALL_ANY_UNI"));
}

struct MatchCase {
    const char* request;
    const char* pack;
    bool fits;
};
// GoogleTest finds this by the type's namespace and uses it to print a parameter when a case
// fails.
void PrintTo(const MatchCase& match, std::ostream* out) { *out << match.request << " and " << match.pack; }
class Requests : public testing::TestWithParam<MatchCase> {};

TEST_P(Requests, FitPacksByTheirDesignations) {
    engine::LogCapture log;
    // Both sides go through the request parser, so a pack in the table may hold wildcards as well.
    const auto request = RequestUtils::ParseContentRequest(GetParam().request),
               pack = RequestUtils::ParseContentRequest(GetParam().pack);
    // Asked both ways round, as the answer must not depend on which side is the request.
    EXPECT_EQ(request->Designations.CompatibleWith(pack->Designations), GetParam().fits);
    EXPECT_EQ(pack->Designations.CompatibleWith(request->Designations), GetParam().fits);
}
// Ranges fit when they overlap: 1 to 5 shares 4 and 5 with 4TO9 but nothing with 6TO9. Letters
// before the number must agree, so E#1TO3 takes E2 and not X2. One star stands for exactly one
// part, so A_* doesn't fit A_B_C, and it doesn't take a # part either. Two stars stand for one or
// more parts: they take BG_EP1 but not the bare MATCH_LEVELS.
INSTANTIATE_TEST_SUITE_P(, Requests,
                         testing::Values(MatchCase{"CASE_CLUES_#1TO5", "CASE_CLUES_3", true},
                                         MatchCase{"CASE_CLUES_#1TO5", "CASE_CLUES_4TO9", true},
                                         MatchCase{"CASE_CLUES_#1TO5", "CASE_CLUES_6TO9", false},
                                         MatchCase{"MATCH_LEVELS_#12", "MATCH_LEVELS_1TO20", true},
                                         MatchCase{"TASK_IMAGES_*_FROM_E#1TO3", "TASK_IMAGES_PLOT_FROM_E2", true},
                                         MatchCase{"TASK_IMAGES_*_FROM_E#1TO3", "TASK_IMAGES_PLOT_FROM_X2", false},
                                         MatchCase{"MATCH_LEVELS_**", "MATCH_LEVELS_BG_EP1", true},
                                         MatchCase{"MATCH_LEVELS_**", "MATCH_LEVELS", false},
                                         MatchCase{"MATCH_**", "MATCH_LEVELS_**", true},
                                         MatchCase{"A_*", "A_B_C", false}, MatchCase{"A_*", "A_#3", false},
                                         MatchCase{"A_#3", "A_#3", true}, MatchCase{"A_X#", "A_X#", true}));

TEST(ContentRequests, SayWhatIsMissedByNobody) {
    // A question mark at the end marks a request as speculative.
    EXPECT_TRUE(RequestUtils::ParseContentRequest("EVENTS?")->IsSpeculative);
    // After "@" comes a whole pack name; its four variants are cut off and EVENTS is left as the
    // designation.
    const auto full = RequestUtils::ParseContentRequest("@V1_ALL_ANY_UNI_EVENTS");
    EXPECT_EQ(full->Designations.FullName(), "EVENTS");
    EXPECT_FALSE(full->IsSpeculative);
}

TEST(ContentRequests, TokensStandForEveryCombination) {
    const RequestUtils::TokenValues values{{"E", {"1", "2"}}, {"L", {"LOD0", "LOD1"}}, {"NONE", {}}};
    // The first token changes fastest, so both values of E come with LOD0 before LOD1 has its
    // turn.
    EXPECT_THAT(RequestUtils::GetAllTokenPermutations("X_{E}_{L}", values),
                ElementsAre("X_1_LOD0", "X_2_LOD0", "X_1_LOD1", "X_2_LOD1"));
    // A token takes one value for the whole text, commas included, and the text is split
    // afterwards: E = 1 gives A1 and B_1, then E = 2 gives A2 and B_2. An unknown token stays as
    // it is written.
    EXPECT_THAT(RequestUtils::GetAllTokenPermutations("A{E},B_{E}{WHAT}", values),
                ElementsAre("A1", "B_1{WHAT}", "A2", "B_2{WHAT}"));
    // An empty item between commas is kept and not skipped.
    EXPECT_THAT(RequestUtils::GetAllTokenPermutations("A,,B", values), ElementsAre("A", "", "B"));
    // A token with no values leaves no combination at all, so not even the unknown token beside it
    // comes through.
    EXPECT_THAT(RequestUtils::GetAllTokenPermutations("{WHAT}_{NONE}", values), IsEmpty());
}

class SourceTree : public GameFoldersTest {};

TEST_F(SourceTree, FoldersTellWhatTheyAddToPaths) {
    engine::LogCapture log;
    // Part by part: _PLOTS loses its underscore, P_ANDROID is dropped as a variant, _CH1_ is cut
    // from the front of "Chapter One", and _GHOST_ and Resources add nothing to the path.
    EXPECT_EQ(ContentUtils::ReformatPathAsVirtual("WORLD/_PLOTS/P_ANDROID/_CH1_Chapter One/_GHOST_/Resources/Map"),
              "WORLD/PLOTS/Chapter One/Map");
    // None of these has the right form: an underscore inside a name or two in front leave a folder
    // as it is, and P_NATIVE isn't taken for a platform folder here.
    EXPECT_EQ(ContentUtils::ReformatPathAsVirtual("P_NATIVE/Chapter_1/__X/a"), "P_NATIVE/Chapter_1/__X/a");

    // The first two files share the virtual path WORLD/LOD.json, as their platform folders vanish
    // from it. Bad_Name keeps its place in the path, so the last one doesn't match.
    for (const char* file : {"WORLD/P_IOS/LOD.json", "WORLD/P_ANDROID/LOD.json", "WORLD/_CH1_Sea/Resources/a.png",
                             "WORLD/Bad_Name/LOD.json"}) {
        engine::Files::Write(m_root / "source" / file, "x");
    }
    PermutationSet android;
    android.Platform().SetName("ANDROID");
    // Without a set of variants both platforms' files match. With the Android set below just one
    // is left, which is what resolving to a single file needs.
    EXPECT_EQ(
        ContentUtils::GetFilePathsForVirtualPath("WORLD/LOD.json", m_root / "source", nullptr, false, false).size(),
        2u);
    EXPECT_EQ(ContentUtils::TryResolveSingleFilePathFromVirtualPath("WORLD/LOD.json", m_root / "source", &android,
                                                                    false, false, true),
              (m_root / "source/WORLD/P_ANDROID/LOD.json").string());
    // The star stands for the extension. The answer is the path below the Resources folder,
    // without its extension.
    EXPECT_EQ(
        ContentUtils::TryResolveSingleResourcePathFromVirtualPath("WORLD/Sea/a.*", m_root / "source", nullptr, true),
        "a");
    // The files exist, but not below a Resources folder, so they don't count as resources.
    EXPECT_FALSE(
        ContentUtils::TryResolveSingleResourcePathFromVirtualPath("WORLD/LOD.json", m_root / "source", nullptr, true));
    EXPECT_TRUE(log.Has("couldn't be resolved to a single resource because 0 resources matched"));
}

TEST(ContentTools, HashesSizesAndFlags) {
    EXPECT_EQ(HashUtils::GetMD5HashStringForString("abc"), "900150983CD24FB0D6963F7D28E17F72");
    // One question mark replaces each character outside ASCII and not each byte: the two
    // characters take 2 and 3 bytes in UTF-8.
    EXPECT_EQ(HashUtils::ConvertStringToBytes("a\u00E9\u20AC"), "a??");
    // The seed is the first four bytes of the SHA-1 hash read as a little-endian number, so A9
    // comes last in the hexadecimal value.
    EXPECT_EQ(HashUtils::CreateIntSeedFromString("abc"), static_cast<std::int32_t>(0x363E99A9u));  // A9 99 3E 36 ...
    // A file that can't be found gives an empty hash and no exception.
    EXPECT_EQ(HashUtils::GetMD5HashStringForFileAtPath("no such file"), "");
    EXPECT_EQ(DataQuantity(1023).AsIntegerString(), "1023 bytes");
    // 1536 / 1024 is 1.5, which the whole number cuts down to 1 and doesn't round up.
    EXPECT_EQ(DataQuantity(1536).AsIntegerString(), "1 KB");
    EXPECT_EQ(DataQuantity(1536).AsFloatString(1), "1.5 KB");
    // 5 * 1024 * 1024 * 1024 = 5368709120. The sign is left out of the text.
    EXPECT_EQ(DataQuantity(-5'368'709'120).AsIntegerString(), "5 GB");
    EXPECT_EQ(DownloadUtils::LanguagePermutationsToDLCLanguageFlags("ES419"), DLCLanguage::SpanishLatinAmerican);
    EXPECT_EQ(DownloadUtils::LanguagePermutationsToDLCLanguageFlags("ZHHANT"), DLCLanguage::ChineseTraditional);
    // NATIVE isn't turned into a platform here as it is when a pack name is read.
    EXPECT_EQ(DownloadUtils::PlatformPermutationsToDLCPlatformFlags("NATIVE"), DLCPlatform::None);
    EXPECT_EQ(DownloadUtils::QualityPermutationsToDLCQualityFlags("HI"), DLCQualityLevel::High);
}

}  // namespace
}  // namespace Velmora::Content
