#pragma once

// What the scene of a level is told by whoever opens it.
namespace Velmora::MatchThree::MatchThreeTransitionDefs {

inline constexpr const char* MatchBackgroundSource = "MatchBackground";
inline constexpr const char* MatchGameCharacter = "MatchGameCharacter";
// The value for a level on the player's way through the story.
inline constexpr const char* Standard = "Standard";
inline constexpr const char* SeasonPass = "SeasonPass";

}  // namespace Velmora::MatchThree::MatchThreeTransitionDefs
