#pragma once

#include "economy/inventory/inventory_source.h"
#include "engine/base/container.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_progression_data_store.h"

namespace Velmora {

class IWorldContent;
class PlayerProvider;

// The story's levels give just the stars that its tasks cost. Goods can be damaged, or come from another device, and
// whoever lacked one star then would never see the ending. So the player gets back what he lacks after each load.
class LostStars : public engine::IUpdatable {
public:
    // goods: none when they lie on this device alone.
    LostStars(PlayerProvider& players, StoryProgressionDataStore& progress, const EpisodeAndChapterSettings& story,
              IWorldContent& content, IInventorySource* goods)
        : m_players(players), m_progress(progress), m_story(story), m_content(content), m_goods(goods) {}

    // The player's save was loaded. What is missing is given as soon as nobody else may still bring it.
    void OnLoaded() { m_isDue = true; }
    // What is compared from now on until the next load would belong to two players.
    void OnSwitchedPlayer() { m_isDue = false; }
    void Update() override;

private:
    int CountWon() const;
    // None when the price of a task isn't known.
    std::optional<int> CountSpent() const;

    PlayerProvider& m_players;
    StoryProgressionDataStore& m_progress;
    const EpisodeAndChapterSettings& m_story;
    IWorldContent& m_content;
    IInventorySource* m_goods;
    bool m_isDue = false;
};

}  // namespace Velmora
