#pragma once

#include <string>
#include <vector>

#include "engine/scene/template.h"
#include "hidden_object/view/hidden_object_item_view.h"

namespace Velmora::HiddenObject {

class PictureOutlines;

// The picture of a hidden-object level with everything that lies in it. Its file lists the things, one line for each;
// later ones lie on top of earlier ones:
//
//     "SceneItemsContainer": {"folder": "hog_attic", "things": [
//         {"id": "trunk", "at": [-420, -130]},
//         {"id": "brass_key", "at": [-300, -60], "rotation": 25}
//     ]}
//
// Another variant of the picture extends it and says only what is different:
//
//     "SceneItemsContainer": {"light": "#FFD9B0", "changes": [{"id": "brass_key", "at": [510, 220]}]}
class SceneItemsContainer : public engine::Component {
public:
    // All lines of the file, as this variant has them.
    std::vector<SceneItem> Things() const;
    const std::string& Folder() const { return m_folder; }
    const std::string& Picture() const { return m_picture; }

    // The topmost first.
    const std::vector<engine::Ref<HiddenObjectItemView>>& ItemViews();
    HiddenObjectItemView* Find(const std::string& itemId);
    // Shows exactly these things.
    void SetActiveItemViews(const std::vector<std::string>& itemIds);
    // The topmost of the named things that lies here; none when there is none.
    HiddenObjectItemView* TestTouchAtPoint(engine::Vec2 worldPoint, const std::vector<std::string>& itemIds,
                                           float tolerance);

protected:
    void OnCreated() override;

private:
    void AddThing(const SceneItem& item, PictureOutlines& outlines);
    void AddDecor(const SceneItem& item);
    static bool IsValidTouch(const HiddenObjectItemView& view, engine::Vec2 point,
                             const std::vector<std::string>& itemIds, float tolerance);

    std::string m_folder;             // of the pictures
    std::string m_picture = "scene";  // what lies behind everything
    engine::Color m_light;            // tints everything
    std::vector<SceneItem> m_things;
    std::vector<engine::JsonValue> m_changes;  // of things by their ids
    engine::TemplateLink m_itemTemplate;
    engine::Ref<engine::SpriteRenderer> m_background;

    std::vector<engine::Ref<HiddenObjectItemView>> m_itemViews;
    DESCRIBE(SceneItemsContainer, (engine::Component), m_folder, m_picture, m_light, m_things, m_changes,
             m_itemTemplate, m_background)
};

}  // namespace Velmora::HiddenObject
