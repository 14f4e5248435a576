/*
 * Promises the active season's tokens for a level, credits them, and notes them in the attempt's
 * record. The season's ID is the item ID of the tokens, so Credit and AddTo find the season that
 * made the promise even if another is active by then.
 */
#include "events/season/season_pass_tokens.h"

#include "match3/game/match_three_session_model.h"

namespace Velmora {

std::vector<ItemInformation> SeasonPassTokens::GetRewards(LevelKind, const std::string&) const {
    const SeasonPassEventData* season = m_seasons.GetActiveEvent();
    if (!season || season->Terms.TokensForLevel <= 0 || season->HasReachedLastTier()) return {};
    return {{season->ID, season->Terms.TokensForLevel}};
}

void SeasonPassTokens::Credit(const std::vector<ItemInformation>& rewards) {
    for (const ItemInformation& tokens : rewards) {
        const SeasonPassEventData* season = m_seasons.TryGetEventData(tokens.ItemID);
        if (!season) continue;
        season->Tokens().SetQuantity(season->Tokens().Quantity() + tokens.Quantity);
        SeasonPassEventProgress& progress = season->SaveData();
        // Counted besides the balance: two wins of 10 tokens add 20 to both.
        progress.HasNewTokens = true;
        progress.NewTokens += tokens.Quantity;
    }
}

void SeasonPassTokens::AddTo(MatchThree::MatchThreeSessionModel& attempt, const ItemInformation& promised,
                             int won) const {
    const SeasonPassEventData* season = m_seasons.TryGetEventData(promised.ItemID);
    if (!season) return;
    attempt.AddEvent(season->ID);
    // Takes for granted that the balance already includes the win: 120 tokens after winning 20 are
    // recorded as 100 available and 20 collected.
    attempt.SeasonPointsAvailable = season->Tokens().Quantity() - won;
    attempt.SeasonPointsCollected = won;
}

}  // namespace Velmora
