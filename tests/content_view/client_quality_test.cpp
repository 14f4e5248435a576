/*
 * Checks how a quality is chosen from a JSON file of rules about model, resolution, memory and
 * video memory. Each kind of rule gives its own answer, and the lowest of these decides, unless an
 * override is set. The file in the persistent folder comes first; if it can't be parsed, the one
 * among the game's resources is used.
 */
#include "content/view/kzr_client_quality_resolver.h"
#include "support/game_folders.h"

namespace Velmora::Content {
namespace {

using ClientQuality = GameFoldersTest;

TEST_F(ClientQuality, FollowsTheDeviceUnlessSomebodyHasChosen) {
    // Slate stands under High and Low on purpose: Low has to win. In the other groups High wins
    // wherever the Medium or Low rule fits as well.
    engine::Files::Write(Persistent("ClientQuality/ClientQualityAndroid.json"), R"({
        "DeviceModel": [{"Quality": "High", "Models": ["Slate"]}, {"Quality": "Low", "Models": ["Slate", "Brick"]}],
        "Resolution": [{"Quality": "High", "MinWidth": 1000}, {"Quality": "Medium", "MinPixels": 100}],
        "Memory": [{"Quality": "High", "MinMemory": 4000}, {"Quality": "Low", "MinMemory": 1000}],
        "VideoMemory": [{"Quality": "High", "MinMemory": 900}, {"Quality": "Medium", "MinMemory": 400}]})");
    engine::Preferences preferences(Persistent("Preferences.json"));
    // Each case changes little from the first, which is High throughout. 900x600 misses the width
    // of 1000 but has enough pixels, hence Medium; 2000 of memory reaches only the Low rule. The
    // fifth device fits no rule at all and gets Medium.
    const struct {
        KZRClientQualityResolver::Device device;
        ContentQuality quality;
    } cases[] = {
        {{"Desk", 1920, 1080, 8000, 1000}, ContentQuality::High},
        {{"Desk", 900, 600, 8000, 1000}, ContentQuality::Medium},
        {{"Desk", 1920, 1080, 8000, 500}, ContentQuality::Medium},
        {{"Desk", 1920, 1080, 2000, 1000}, ContentQuality::Low},
        {{"Desk", 5, 5, 500, 100}, ContentQuality::Medium},
        {{"Slate", 1920, 1080, 8000, 1000}, ContentQuality::Low},
    };
    for (const auto& [device, quality] : cases) {
        KZRClientQualityResolver resolver(preferences, device);
        resolver.InitForPlatform(ContentPlatform::Android);
        EXPECT_EQ(resolver.GetClientQuality(), quality) << device.model << device.width << " " << device.memory;
        resolver.SetQualityOverride(ContentQuality::High);
        EXPECT_EQ(resolver.GetClientQuality(), ContentQuality::High);
        // All cases share one preferences object, so the choice is taken back before the next
        // resolver is built on it.
        resolver.ClearQualityOverride();
    }
}

TEST_F(ClientQuality, OfABrokenFileIsThatOfTheGame) {
    engine::Files::Write(Persistent("ClientQuality/ClientQualityAndroid.json"), R"({"Memory": [)");
    // This rule has no minimum, so it fits even a device with 8000 of memory. Low can therefore
    // come only from this file.
    engine::Files::Write(Persistent("game/ClientQuality/ClientQualityAndroid.json"),
                         R"({"Memory": [{"Quality": "Low"}]})");
    engine::Resources::AddRoot(Persistent("game"));
    engine::Preferences preferences(Persistent("Preferences.json"));
    // Has to exist before InitForPlatform, which reads the broken file and reports it.
    engine::LogCapture log;
    KZRClientQualityResolver resolver(preferences, {"Desk", 1920, 1080, 8000, 1000});
    resolver.InitForPlatform(ContentPlatform::Android);
    EXPECT_EQ(resolver.GetClientQuality(), ContentQuality::Low);
    EXPECT_TRUE(log.Has("ClientQualityAndroid"));
}

}  // namespace
}  // namespace Velmora::Content
