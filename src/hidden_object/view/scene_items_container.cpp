/*
 * Builds the contents of a hidden-object picture and answers which thing a touch meets. On
 * creation it sets the background, merges the variant's changes into the listed things, and makes
 * either plain decor or an item view with a touch shape for each. Later lookups and touch tests go
 * through one list of views, sorted from top to bottom. Decor has no view, so it can't be found or
 * touched.
 */
#include "hidden_object/view/scene_items_container.h"

#include "hidden_object/view/picture_outlines.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(SceneItemsContainer);

void SceneItemsContainer::OnCreated() {
    if (m_background && !m_folder.empty()) {
        m_background->SetSprite(m_folder + "/" + m_picture);
        m_background->SetColor(m_light);
    }
    // Lives just as long as the loop, so things from the same image page share the decoded pixels,
    // which are let go afterwards.
    PictureOutlines outlines;
    for (const SceneItem& item : Things()) {
        if (item.decor) AddDecor(item);
        else AddThing(item, outlines);
    }
}

std::vector<SceneItem> SceneItemsContainer::Things() const {
    // A copy, because the changes are written into it and m_things must stay as it was loaded.
    std::vector<SceneItem> things = m_things;
    engine::JsonReader reader("the changes of a hidden-object picture");
    reader.RefuseUnknownMembers();
    for (const engine::JsonValue& change : m_changes) {
        // A change that isn't an object, or has no id, goes the way of an unknown id: it is
        // reported and skipped, and the other changes still apply.
        const std::string id = change.is_object() ? change.value("id", std::string()) : std::string();
        const auto thing = std::find_if(things.begin(), things.end(), [&](const auto& item) { return item.id == id; });
        if (thing == things.end()) reader.Problem(fmt::format("there is no thing \"{}\"", id));
        else reader.Read(*thing, change);
    }
    reader.LogProblems();
    return things;
}

void SceneItemsContainer::AddThing(const SceneItem& item, PictureOutlines& outlines) {
    const std::string picture = m_folder + "/" + (item.picture.empty() ? item.id : item.picture);
    const engine::SpriteRef sprite = engine::PictureLibrary::Find(picture);
    std::vector<engine::Vec2> shape;
    switch (item.shape) {
        case SceneItem::Shape::Picture: shape = outlines.Find(*sprite); break;
        case SceneItem::Shape::Box: shape = TouchCollider::Box(sprite->Bounds()); break;
        case SceneItem::Shape::Ellipse: shape = TouchCollider::Ellipse(sprite->Bounds()); break;
    }
    // The shape is moved into the view, so it can serve one instance only.
    m_itemTemplate.Instantiate(&GetObject(), [&](engine::Object& made) {
        if (auto* view = made.Get<HiddenObjectItemView>()) view->Setup(item, m_folder, m_light, std::move(shape));
    });
}

void SceneItemsContainer::AddDecor(const SceneItem& item) {
    engine::Object& object = engine::Object::Create("Decor", &GetObject());
    object.SetAnchoredPosition(item.at);
    object.SetRotation(item.rotation);
    object.SetScale(item.scale);
    auto& renderer = object.Add<engine::SpriteRenderer>();
    renderer.SetSprite(m_folder + "/" + (item.picture.empty() ? item.id : item.picture));
    renderer.SetColor(item.color * m_light);
    renderer.SetFlip(item.flip, false);
}

const std::vector<engine::Ref<HiddenObjectItemView>>& SceneItemsContainer::ItemViews() {
    // The views are collected once, so a later change of their layers doesn't reorder the list. An
    // empty list isn't taken as final: the next call looks again.
    if (!m_itemViews.empty()) return m_itemViews;
    for (HiddenObjectItemView* view : GetObject().GetAll<HiddenObjectItemView>(false)) m_itemViews.emplace_back(view);
    // Stable, so views in the same layer order keep the order in which they were collected.
    std::stable_sort(m_itemViews.begin(), m_itemViews.end(),
                     [](const auto& a, const auto& b) { return a->OrderInLayer() > b->OrderInLayer(); });
    return m_itemViews;
}

HiddenObjectItemView* SceneItemsContainer::Find(const std::string& itemId) {
    for (const auto& view : ItemViews()) {
        if (view && view->ItemID() == itemId) return view;
    }
    return nullptr;
}

void SceneItemsContainer::SetActiveItemViews(const std::vector<std::string>& itemIds) {
    for (const auto& view : ItemViews())
        view->GetObject().SetActive(std::find(itemIds.begin(), itemIds.end(), view->ItemID()) != itemIds.end());
}

// A thing that is already found, or isn't among the ids asked for, doesn't block the touch: the
// search goes on to what lies below it.
bool SceneItemsContainer::IsValidTouch(const HiddenObjectItemView& view, engine::Vec2 point,
                                       const std::vector<std::string>& itemIds, float tolerance) {
    return view.IsHidden() && !view.IsFound() &&
           std::find(itemIds.begin(), itemIds.end(), view.ItemID()) != itemIds.end() &&
           view.IntersectsPoint(point, tolerance);
}

HiddenObjectItemView* SceneItemsContainer::TestTouchAtPoint(engine::Vec2 worldPoint,
                                                            const std::vector<std::string>& itemIds, float tolerance) {
    // A thing right under the finger comes before one that is only near it.
    for (const float reach : {0.0f, tolerance}) {
        // Each reach goes through all views. With a tolerance of 10, a key 5 away from the finger
        // loses to a trunk right under it, even if the key lies on top.
        for (const auto& view : ItemViews()) {
            if (view && IsValidTouch(*view, worldPoint, itemIds, reach)) return view;
        }
    }
    return nullptr;
}

}  // namespace Velmora::HiddenObject
