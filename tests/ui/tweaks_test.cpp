/*
 * Builds small interface trees from JSON on the fixture's canvas and checks what tweaks and popup
 * skins do to them. A tweak is read from JSON, applied to the root of a tree, and judged by the
 * positions, scales, colours and active flags of the parts below it. A skin is judged by the names
 * of the sprites that the popup's parts show before and after it is taken off.
 */
#include "engine/ui/label.h"
#include "ui/tweaks/popup_reskinner.h"
#include "ui/tweaks/tweak.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

struct Tweaks : UIFixture {};

TEST_F(Tweaks, ReachPartsByPathAndByName) {
    engine::Object& panel = Make(R"({"name": "Panel", "children": [
        {"name": "Ribbon", "TweakIdentifier": {"id": "festive"}, "children": [{"name": "Title", "Label": {"text": "x"}}]},
        {"name": "Lamp", "active": false}, {"name": "Garland", "TweakIdentifier": {"id": "festive"}}]})");
    // A key with @ finds a child by its object name, while festive matches the identifier that
    // Ribbon and Garland share. The Unknown tweak and the missing Nowhere must not stop the
    // others.
    const auto tweak = engine::FromJson<Tweak>(engine::ParseJson(R"({
        "Tweaks": [{"type": "ObjectTransformLocalPosition", "data": {"X": 5, "Relative": true}}, {"type": "Unknown"}],
        "Children": {
            "@Lamp": {"Tweaks": [{"type": "ObjectActive", "data": {"Value": true}}]},
            "@Nowhere": {"Tweaks": [{"type": "ObjectActive", "data": {"Value": true}}]},
            "festive": {
                "Tweaks": [{"type": "ObjectTransformUniformLocalScale", "data": {"Value": 2}}],
                "Children": {"@Title": {"Tweaks": [{"type": "RichTextColour", "data": {"R": 1, "A": 1}}]}}}}})",
                                                                 "test"));
    tweak.Apply(panel);
    tweak.Apply(panel);
    // The relative move adds up over the two calls, 5 + 5 = 10, while the scales below are set
    // outright and stay 2.
    EXPECT_EQ(panel.LocalPosition().x, 10);
    EXPECT_TRUE(panel.FindChild("Lamp")->IsActive());
    EXPECT_EQ(panel.FindChild("Ribbon")->Scale().x, 2);
    EXPECT_EQ(panel.FindChild("Garland")->Scale().x, 2);
    EXPECT_EQ(panel.FindChild("Ribbon/Title")->Get<engine::Label>()->FullStyle().color, (engine::Color{1, 0, 0, 1}));
}

TEST_F(Tweaks, ASkinReplacesThePicturesThatItHas) {
    engine::Object& popup = Make(R"({"extends": "Controls/PopupPanel", "PopupReskinner": {}})");
    const auto sprite = [&](const char* part) {
        return popup.FindNearest(part)->Get<engine::Image>()->GetSprite()->name;
    };
    PopupReskinningUtils::ReskinPopupForZeVE(*popup.Get<PopupReskinner>());
    EXPECT_EQ(sprite("Ribbon"), "skin_league/panel_title");
    // The skin brings no picture for the panel itself, so the panel keeps its own.
    EXPECT_EQ(sprite("."), "ui/panel");
    popup.Get<PopupReskinner>()->SetSkin("");
    EXPECT_EQ(sprite("Ribbon"), "skin_league/panel_title");
    popup.Get<PopupReskinner>()->RestoreDefaultSkin();
    EXPECT_EQ(sprite("Ribbon"), "ui/panel_title");
}

}  // namespace
}  // namespace Velmora::UI
