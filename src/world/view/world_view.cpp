/*
 * Builds a tree of views from the world model and keeps them findable by entity ID. The
 * constructor lays the ground first, because baked views come from it, then takes over or makes
 * the entities' views, parents before children, and sets matte and ambience last. Later changes go
 * through UpdateEntityView, which puts a new view into the old one's place in the tree and in
 * m_entityViews. Touches, lookups and plot positions all read that map, so it has to stay in step
 * with the tree.
 */
#include "world/view/world_view.h"

#include <tuple>

#include "core/scenes/world_builder_ambience_controller.h"
#include "core/utils/log_utils.h"
#include "engine/scene/drawable.h"
#include "world/camera/world_camera_input_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/scene/world_builder_settings.h"
#include "world/view/baked_world_provider.h"
#include "world/view/image_grid_view.h"
#include "world/view/world_builder_resource_utils.h"
#include "world/view/world_entity_touch_area.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_night.h"
#include "world/view/world_stage.h"
#include "world/view/world_visibility.h"

namespace Velmora {

namespace {

constexpr const char* k_groundPath = "WORLD/ASSETS/PLOTS/Core/Prefabs/WorldContainer.prefab";
constexpr const char* k_dayAmbience = "Day";

// "Night" lies in "WORLD/ASSETS/MATTES/NIGHT/NightMatte.prefab".
std::string GetTemplateVirtualPathForMatte(const std::string& matte) {
    std::string folder = matte;
    // toupper is undefined for negative values, which a plain char may hold, hence the cast to
    // unsigned char first.
    for (char& letter : folder) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return fmt::format("WORLD/ASSETS/MATTES/{}/{}Matte.prefab", folder, matte);
}

// Larger lies nearer, as it is drawn.
auto DrawingPlace(const engine::Object& object) {
    const auto* group = object.Get<engine::SortingGroup>();
    // Tuples compare from left to right: layer 2 with order 0 beats layer 1 with order 9. Only on
    // equal layer and order does z count, negated so that a smaller z is nearer, and the ID
    // settles what is still equal. Without a group an object counts as layer 0, order 0.
    return std::tuple(group ? engine::SortingLayers::IndexOf(group->Layer()) : 0, group ? group->Order() : 0,
                      -object.WorldPosition().z, object.Id());
}

}  // namespace

WorldView::WorldView(const WorldModel& model, WorldStage& stage, WorldCameraInputController* input,
                     const WorldBuilderLibraryProvider& libraries, Content::ContentAbstractionSystem& cas,
                     const WorldBuilderSettings& settings, WorldBuilderAmbienceController& ambience,
                     const WorldBuilderLaunchParameters& launchParameters)
    : m_root(&stage.Root()),
      m_camera(&stage.Camera()),
      m_input(input),
      m_libraries(libraries),
      m_ambienceController(ambience),
      m_contentMode(launchParameters.ContentMode),
      m_cask(cas) {
    if (m_contentMode != WorldBuilderContentMode::Headless) {
        BuildGround();
        // When a PlotID comes twice, the first definition stays.
        for (const PlotDefinition& plot : settings.plotDefinitions) m_plotIDData.try_emplace(plot.PlotID, plot);
    }
    if (m_contentMode == WorldBuilderContentMode::Full) {
        // Has to exist before the grid and the entities are built, as both add their views to it.
        // In the other content modes it stays null.
        m_visibility = &m_root->Add<WorldVisibility>();
        m_visibility->SetCamera(*m_camera);
        InitialiseImageGridViews(model.ImageGridModel());
        for (const WorldEntityModel& entity : model.EntityModels()) BuildEntity(entity, *m_root);
        if (m_input) ListenToGestures();
        else LogUtils::WarningLog("There is no worldCameraInputController for the world view");
    }
    // Set directly and not through SetMatte, which would return early for an empty name and leave
    // the day's ambience unset. The theme's own ambience comes afterwards and replaces the
    // matte's, unless it is empty: then it equals m_ambience and SetAmbience changes nothing.
    m_matteName = launchParameters.Theme.Matte;
    ApplyMatte(true);
    SetAmbience(launchParameters.Theme.Ambience);
}

void WorldView::ShutDown() {
    // ShutDown clears m_input, so the destructor's call does nothing after an explicit one.
    if (!m_input) return;
    m_input->RemoveListener(this);
    m_input->ShutDown();
    m_input = nullptr;
}

// --- building

void WorldView::BuildGround() {
    const auto ground = m_cask.LoadAsset<const engine::Template>(k_groundPath);
    if (!ground) return LogUtils::ErrorLog(fmt::format("The world has no ground: {} is missing", k_groundPath));
    // Stays null when the ground is missing; TakeBakedView then finds nothing and the views are
    // made anew.
    m_bakedWorld = ground->Instantiate(m_root).Get<BakedWorldProvider>();
}

void WorldView::InitialiseImageGridViews(const ImageGridModel& grid) {
    // The ImageGridView lives only for this statement; its tiles are looked up below the root
    // afterwards.
    if (grid.Width > 0) ImageGridView(*m_root, grid, m_cask);
    // Those that are built in, too.
    for (const auto* tile : m_root->GetAll<ImageGridTileController>()) {
        if (auto* view = tile->Get<WorldEntityView>()) m_visibility->Add(*view);
    }
}

void WorldView::BuildEntity(const WorldEntityModel& entity, engine::Object& parent) {
    // The parent matters only for a view that is made anew: a baked one stays where the ground has
    // it.
    WorldEntityView* view = TakeBakedView(entity);
    bool isWhole = true;
    if (!view) view = &MakeEntityView(entity, parent, isWhole);
    if (!isWhole)
        LogUtils::ErrorLog(fmt::format("Could not instantiate prefab {} from {}", entity.id, entity.resourceID));
    m_entityViews[entity.id] = view;
    for (const WorldEntityModel& child : entity.children) BuildEntity(child, view->GetObject());
    // Whoever has others below stays awake for them.
    if (entity.children.empty()) m_visibility->Add(*view);
}

WorldEntityView* WorldView::TakeBakedView(const WorldEntityModel& entity) const {
    WorldEntityView* view = m_bakedWorld ? m_bakedWorld->TryGetEntity(entity.id) : nullptr;
    if (!view) return nullptr;
    // A baked view serves only while it shows the resource that the model names. If the model has
    // moved on to another one, the baked view is switched off and BuildEntity makes a new view
    // instead.
    const bool isShown = view->ResourceID == entity.resourceID;
    view->GetObject().SetActive(isShown);
    return isShown ? view : nullptr;
}

WorldEntityView& WorldView::MakeEntityView(const WorldEntityModel& entity, engine::Object& parent, bool& isWhole) {
    const auto look = GetViewResourceObjectFromResource(entity.resourceID);
    isWhole = look != nullptr;
    engine::Object& object = look ? look->Instantiate(&parent) : engine::Object::Create(entity.id, &parent);
    object.SetName(entity.id);
    // Relative to the parent, so a place moves along with the one above it.
    object.SetLocalPosition(entity.position);
    auto* group = object.Get<engine::SortingGroup>();
    // Without viewInfo the template keeps its own layer and order.
    if (group && entity.viewInfo) {
        group->SetLayer(entity.viewInfo->sortingLayer);
        group->SetOrder(entity.viewInfo->orderInLayer);
    }
    auto* view = object.Get<WorldEntityView>();
    if (!view) view = &object.Add<WorldEntityView>();
    view->ResourceID = entity.resourceID;
    return *view;
}

std::shared_ptr<const engine::Template> WorldView::GetViewResourceObjectFromResource(const std::string& resourceID) {
    // A null stays in the map when the path is empty or the load fails, so a missing resource is
    // looked for only once and later calls return the null at once.
    const auto [found, isNew] = m_templates.try_emplace(resourceID);
    if (isNew) {
        const std::string path =
            WorldBuilderResourceUtils::GetAbstractPathFromLibrary(resourceID, m_libraries.ResourceDataLibrary);
        if (!path.empty())
            found->second = m_cask.LoadAsset<const engine::Template>(
                WorldBuilderResourceUtils::ResolveWorldEntityVirtualPath(path));
    }
    return found->second;
}

WorldEntityView* WorldView::UpdateEntityView(const WorldEntityModel& entity) {
    const engine::Ref<WorldEntityView> old = GetEntityView(entity.id);
    const WorldEntityView* above = GetEntityView(entity.parentNode);
    // A place that is already shown keeps its parent. A new one goes below the view of its
    // parentNode, or below the root when that has no view.
    engine::Object* parent = old ? old->GetObject().Parent() : above ? &above->GetObject() : m_root.Get();
    if (!parent) return nullptr;

    bool isWhole = true;
    WorldEntityView& view = MakeEntityView(entity, *parent, isWhole);
    if (old) {
        // The places below stay what they are.
        for (const WorldEntityModel& child : entity.children) {
            // Moved before the old object is destroyed, so that they no longer hang below it when
            // it goes.
            if (WorldEntityView* below = GetEntityView(child.id)) below->GetObject().SetParent(&view.GetObject());
        }
        // The new object has the same parent as the old one; taking over the index keeps its rank
        // among the siblings.
        view.GetObject().SetSiblingIndex(old->GetObject().SiblingIndex());
        old->GetObject().Destroy();
    }
    // Until here the map still leads to the old view; the local reference keeps hold of that one
    // for the steps above.
    m_entityViews[entity.id] = &view;
    if (entity.children.empty() && m_visibility) m_visibility->Add(view);
    return isWhole ? &view : nullptr;
}

WorldEntityView* WorldView::UpdateEntityViewWithSpecificResource(const WorldEntityModel& entity,
                                                                 const std::string& resourceID) {
    // The copy keeps the ID and the children, so the result takes the same entry in the map. The
    // next UpdateEntityView with the model's own entity brings back the model's look.
    WorldEntityModel shown = entity;
    shown.resourceID = resourceID;
    return UpdateEntityView(shown);
}

// --- finding

WorldEntityView* WorldView::GetEntityView(const std::string& entityID) const {
    const auto found = m_entityViews.find(entityID);
    return found == m_entityViews.end() ? nullptr : found->second.Get();
}

engine::Object* WorldView::GetNodeTransformFromID(const std::string& nodeID) const {
    const WorldEntityView* view = GetEntityView(nodeID);
    return view ? &view->GetObject() : nullptr;
}

WorldEntityView* WorldView::FindEntityAt(engine::Vec2 worldPoint) const {
    WorldEntityView* nearest = nullptr;
    for (const auto& [id, view] : m_entityViews) {
        if (!view || !view->GetObject().IsActiveInTree()) continue;
        const auto* area = view->GetObject().Get<WorldEntityTouchArea>();
        if (!area || !area->IsWorking() || !area->IsHit(worldPoint)) continue;
        // The map has no useful order, so each hit is compared with the best so far; the object ID
        // in DrawingPlace keeps the answer the same when two lie equally near.
        if (!nearest || DrawingPlace(nearest->GetObject()) < DrawingPlace(view->GetObject())) nearest = view;
    }
    return nearest;
}

const PlotDefinition* WorldView::ResolvePlotID(const std::string& plotID) {
    const auto found = m_plotIDData.find(plotID);
    const engine::Object* node = found == m_plotIDData.end() ? nullptr : GetNodeTransformFromID(found->second.NodeID);
    if (!node) {
        LogUtils::ErrorLog(fmt::format("Tried to get plot ID {} which does not exist in PlotIDData", plotID));
        return nullptr;
    }
    // Worked out on each call, because the node may have moved or been replaced. A node at (100,
    // 50) with an offset of (0, 20) gives (100, 70). The caller gets a pointer to the map's own
    // entry, which the next call for this plot overwrites.
    found->second.ResolvedPosition = node->WorldPosition().XY() + found->second.Offset;
    return &found->second;
}

void WorldView::ListenToGestures() {
    // The handlers are added under this view as listener, the key by which ShutDown removes them.
    m_input->OnHoldStartedEvent.Add(this, [this](const engine::Vec3& point) { OnHoldStartedEvent(point); });
    m_input->OnHoldCompletedEvent.Add(this, [this](const engine::Vec3& point) { OnHoldCompletedEvent(point); });
    m_input->OnHoldUpdatedEvent.Add(this, [this](float part) { OnHoldUpdatedEvent(part); });
    m_input->OnHoldCancelledEvent.Add(this, [this] { OnHoldCancelledEvent(); });
    m_input->OnLongTapStartedEvent.Add(this, [this](const engine::Vec3& point) {
        // Listeners receive the object's name as the entity: MakeEntityView sets it to the
        // entity's ID, while a baked view brings its own.
        if (const WorldEntityView* view = FindEntityAt(point.XY()))
            OnLongTapStartedEvent(view->GetObject().Name(), point);
    });
    m_input->OnLongTapCompletedEvent.Add(this, [this](const engine::Vec3& point) { OnLongTapCompletedEvent(point); });
    m_input->OnLongTapCancelledEvent.Add(this, [this] { OnLongTapCancelledEvent(); });
}

// --- light

void WorldView::SetMatte(const std::string& matte) {
    if (matte == m_matteName) return;
    m_matteName = matte;
    ApplyMatte(false);
}

void WorldView::ApplyMatte(bool isAtOnce) {
    if (m_matte) {
        // A night lifts slowly and destroys itself at the end, so it may still be there while the
        // next matte comes in. The view lets go of it at once.
        if (auto* night = m_matte->Get<WorldNight>()) night->Leave();
        else m_matte->DestroyAfter(0.01f);
        m_matte = nullptr;
    }
    m_ambienceController.SetAmbience(m_matteName.empty() ? k_dayAmbience : m_matteName);
    if (m_matteName.empty() || !m_root) return;
    const std::string path = GetTemplateVirtualPathForMatte(m_matteName);
    const auto matte = m_cask.LoadAsset<const engine::Template>(path);
    if (!matte) return LogUtils::ErrorLog(fmt::format("There is no matte \"{}\": {} is missing", m_matteName, path));
    m_matte = &matte->Instantiate(m_root);
    // Only the matte the world begins with is there in full; one set later falls slowly.
    if (auto* night = m_matte->Get<WorldNight>(); night && isAtOnce) night->SkipDusk();
    if (auto* canvas = m_matte->GetInChildren<engine::Canvas>()) {
        canvas->SetCamera(m_camera ? m_camera->Get<engine::Camera>() : nullptr);
        canvas->SetLayer("UI");
    }
}

void WorldView::SetAmbience(const std::string& ambience) {
    if (ambience == m_ambience) return;
    m_ambience = ambience;
    m_ambienceController.SetAmbience(ambience);
}

void WorldView::AlsoShow(std::optional<engine::Rect> area) {
    // Outside the full content mode there is no visibility, and the call does nothing.
    if (m_visibility) m_visibility->AlsoShow(area);
}

void WorldView::SetActive(bool isActive) {
    if (m_root) m_root->SetActive(isActive);
}

}  // namespace Velmora
