#pragma once

#include <string>
#include <unordered_map>

#include "engine/scene/object.h"

namespace Velmora {

class RedeploySelectionIcon;
class WorldBuilderChoiceDataProvider;
class WorldBuilderLibraryProvider;
class WorldBuilderProgressionDataStore;
struct WorldBuilderSettings;

// Shows in edit mode an icon over every place that could look different.
class WorldBuilderRedeployIconController {
public:
    WorldBuilderRedeployIconController(const WorldBuilderProgressionDataStore& dataStore,
                                       const WorldBuilderLibraryProvider& libraries,
                                       const WorldBuilderSettings& settings,
                                       const WorldBuilderChoiceDataProvider& choices, engine::Object& parent)
        : m_dataStore(dataStore), m_libraries(libraries), m_settings(settings), m_choices(choices), m_parent(&parent) {}

    void ShowIcons();
    void HideIcons(bool isInstant);
    void SetIconVisibility(bool isVisible) { isVisible ? ShowIcons() : HideIcons(false); }
    // None for places without one.
    RedeploySelectionIcon* GetRedeploySelectionIcon(const std::string& nodeGroupID) const;
    // Whose icon can be seen there; empty when there is none.
    std::string FindNodeGroupAt(engine::Vec2 worldPoint) const;

private:
    // Icons are only ever added: what could be changed once can be changed for good.
    void UpdateIconList();
    void MakeIcon(const std::string& nodeGroupID);

    const WorldBuilderProgressionDataStore& m_dataStore;
    const WorldBuilderLibraryProvider& m_libraries;
    const WorldBuilderSettings& m_settings;
    const WorldBuilderChoiceDataProvider& m_choices;
    engine::Ref<engine::Object> m_parent;
    std::unordered_map<std::string, engine::Ref<RedeploySelectionIcon>> m_loadedIcons;
    bool m_visible = false;
};

}  // namespace Velmora
