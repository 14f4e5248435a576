/*
 * Keeps one icon for each node group that can be edited and shows or hides them all together.
 * Showing first adds icons for groups that have become editable since the last time, then starts
 * their spawn animations. The visible flag is shared by showing, hiding and hit tests, and the end
 * of a hide animation checks it too. A null entry in the icon map marks a group whose icon could
 * not be made.
 */
#include "world/choices/world_builder_redeploy_icon_controller.h"

#include "core/utils/log_utils.h"
#include "engine/scene/template.h"
#include "world/choices/redeploy_selection_icon.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_builder_progression_data_store.h"
#include "world/scene/world_builder_settings.h"
#include "world/view/world_entity_touch_area.h"

namespace Velmora {

void WorldBuilderRedeployIconController::UpdateIconList() {
    const WorldBuilderProgressModel* progress = m_dataStore.GetWorldBuilderProgressModel();
    if (!progress) return;
    for (const auto& [nodeID, shown] : progress->CurrentSelected) {
        // Several nodes may share a group, so the second one finds the entry of the first. Null
        // entries count as well, which keeps a failed icon from being tried again at every show.
        if (m_choices.DoesNodeHaveAvailableChoiceForEditing(nodeID) && !m_loadedIcons.contains(shown.NodeGroupID))
            MakeIcon(shown.NodeGroupID);
    }
}

void WorldBuilderRedeployIconController::MakeIcon(const std::string& nodeGroupID) {
    const auto* place = m_libraries.ChoiceSelectionInformationLibrary.IconData.TryGet(nodeGroupID);
    // No entry is stored here, so a group without icon data is looked up again next time.
    if (!place) return;
    const std::string* path = m_settings.choiceIcons.Find(place->IconResourceKey);
    auto* icon = path ? engine::Instantiate<RedeploySelectionIcon>(*path, m_parent) : nullptr;
    if (!path)
        LogUtils::ErrorLog(fmt::format("{} has no icon \"{}\", which {} asks for", WorldBuilderSettings::k_path,
                                       place->IconResourceKey, nodeGroupID));
    m_loadedIcons[nodeGroupID] = icon;
    if (!icon) return;
    icon->GetObject().SetName(nodeGroupID);
    icon->GetObject().SetWorldPosition(place->IconPosition);
    // Stays inactive until ShowIcons switches it on and plays its spawn animation.
    icon->GetObject().SetActive(false);
}

void WorldBuilderRedeployIconController::ShowIcons() {
    if (m_visible) return;
    m_visible = true;
    UpdateIconList();
    for (const auto& [nodeGroupID, icon] : m_loadedIcons) {
        if (!icon) continue;
        icon->GetObject().SetActive(true);
        icon->PlaySpawnAnimation();
    }
}

void WorldBuilderRedeployIconController::HideIcons(bool isInstant) {
    // An instant hide goes on even when already hidden, since icons may still be active in their
    // hide animation.
    if (!m_visible && !isInstant) return;
    m_visible = false;
    for (const auto& [nodeGroupID, icon] : m_loadedIcons) {
        if (!icon) continue;
        if (isInstant) {
            icon->GetObject().SetActive(false);
            continue;
        }
        icon->PlayDeSpawnAnimation([this, icon = icon] {
            // They may have been called back meanwhile.
            if (icon && !m_visible) icon->GetObject().SetActive(false);
        });
    }
}

RedeploySelectionIcon* WorldBuilderRedeployIconController::GetRedeploySelectionIcon(
    const std::string& nodeGroupID) const {
    const auto found = m_loadedIcons.find(nodeGroupID);
    return found == m_loadedIcons.end() ? nullptr : found->second.Get();
}

std::string WorldBuilderRedeployIconController::FindNodeGroupAt(engine::Vec2 worldPoint) const {
    // The flag drops as soon as hiding starts, so icons that are still animating away no longer
    // take a touch.
    if (!m_visible) return {};
    for (const auto& [nodeGroupID, icon] : m_loadedIcons) {
        const auto bounds = icon ? WorldEntityTouchArea::VisibleBounds(icon->GetObject()) : std::nullopt;
        // The map has no fixed order, so where icons overlap either group may be returned.
        if (bounds && bounds->Contains(worldPoint)) return nodeGroupID;
    }
    return {};
}

}  // namespace Velmora
