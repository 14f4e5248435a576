#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

namespace Velmora {

class IWorldContent;
class WorldBuilderLibraryProvider;
class WorldModel;
struct WorldEntityData;

// The part of StoryDataCheck that is about the world: places, looks and choices that name each other.
class WorldDataCheck {
public:
    WorldDataCheck(const WorldBuilderLibraryProvider& libraries, const WorldModel& world, IWorldContent& content)
        : m_libraries(libraries), m_world(world), m_content(content) {}

    void CheckWorld(const WorldEntityData& firstDay);
    void CheckSortingLayers(const std::vector<std::string>& layers);
    void CheckChoices();

    // Each names the file, the place in it, and what is missing.
    const std::vector<std::string>& Problems() const { return m_problems; }

private:
    bool HasEntity(const std::string& id) const;
    bool HasResource(const std::string& id) const;
    bool HasChoice(const std::string& id) const;
    void Expect(bool isThere, const char* file, const std::string& place, const char* kind, const std::string& id);
    void CheckResources();
    void CheckOptions();
    void CheckNodeGroups();
    void CheckCollectionsAndConditions();
    void CheckSelectionInformation();

    const WorldBuilderLibraryProvider& m_libraries;
    const WorldModel& m_world;
    IWorldContent& m_content;
    std::vector<std::string> m_problems;
};

}  // namespace Velmora
