/*
 * Describes the records in which scores, player ranks and clan ranks are exchanged as JSON.
 * DESCRIBE names the fields that belong to a record, and many of the messages carry their media
 * type in k_contentType, while scores and single ranks are nested inside them. Player boards build
 * on ScoreModel and clan boards share ClanRankScoreModel, so a change to either reaches several
 * messages. Apart from the lookup of the global clan board's address, the records hold data
 * without logic.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "backend/transport/responses.h"
#include "core/utils/date_time.h"

namespace Velmora {

// A score of a kind, such as stars of this week.
struct ScoreModel {
    std::string type;
    int value = 0;
    DESCRIBE(ScoreModel, (), type, value)
};
struct PlayerScoresModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-scores.player-scores.v2+json";
    using Naming = HyphenatedNamingStrategy;

    // A list and not a map: nothing here stops a type from appearing twice, so a search by type
    // has to decide which entry counts.
    std::vector<ScoreModel> scores;
    // None means that no clan was given, which an empty string could not express as clearly.
    std::optional<std::string> clan;
    DESCRIBE(PlayerScoresModel, (), scores, clan)
};

struct ListedLeaderboardModel {
    std::string id, game_code;
    DESCRIBE(ListedLeaderboardModel, (), id, game_code)
};
struct LeaderboardsListModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-scores.leaderboard-list.v1+json";

    std::vector<ListedLeaderboardModel> leaderboards;
    DESCRIBE(LeaderboardsListModel, (), leaderboards)
};
struct LeaderboardMetadataModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-scores.leaderboard.v1+json";

    std::string end_at;
    std::vector<GenericLink> links;
    std::string refresh_rate, score_type, start_at;
    DESCRIBE(LeaderboardMetadataModel, (), end_at, links, refresh_rate, score_type, start_at)
};
struct LeaderboardRanksModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-scores.leaderboard-rank.v6+json";

    // Declares no Naming, unlike PlayerRankModel, which holds much the same values under other
    // names: delta here is rank_delta there. Code that copies one into the other must pair the
    // fields by hand.
    struct Rank {
        std::string bucket;
        bool currentPlayer = false;
        int delta = 0;
        bool newEntry = false;
        std::string player;
        // Kept as raw JSON, so the profile's layout can change without a change to this record;
        // whoever reads it must check what is there.
        engine::JsonValue playerProfile;
        std::vector<ScoreModel> publicScores;
        int rank = 0, rankedScore = 0;
        DESCRIBE(Rank, (), bucket, currentPlayer, delta, newEntry, player, playerProfile, publicScores, rank,
                 rankedScore)
    };
    std::vector<Rank> scores;
    std::vector<GenericLink> links;
    DESCRIBE(LeaderboardRanksModel, (), scores, links)
};

// Has no media type of its own because it travels inside FlushingLeaderboardModel as playerRank.
struct PlayerRankModel {
    using Naming = HyphenatedNamingStrategy;

    bool current_player = false;
    std::string player;
    engine::JsonValue playerProfile;
    std::vector<ScoreModel> public_scores;
    // These start at 0, so a rank of 0 can also mean that nothing was filled in.
    int rank = 0, rank_delta = 0, ranked_score = 0;
    bool new_entry = false;
    DESCRIBE(PlayerRankModel, (), current_player, player, playerProfile, public_scores, rank, rank_delta, ranked_score,
             new_entry)
};
// A board that is emptied at set times.
struct FlushingLeaderboardModel {
    static constexpr std::string_view k_contentType =
        "application/vnd.velmora.player-scores.flushing.leaderboard-rank.v1+json";
    using Naming = HyphenatedNamingStrategy;

    // The flush time is plain text here, while ClanLeaderboardsModel holds its own as a DateTime,
    // so the two can't be compared directly.
    std::string leaderboardFlushTime, score_type;
    std::vector<std::string> ordering;
    std::vector<GenericLink> links;
    PlayerRankModel playerRank;
    DESCRIBE(FlushingLeaderboardModel, (), leaderboardFlushTime, score_type, ordering, links, playerRank)
};
struct PostPlayerToLeaderboardModel {
    static constexpr std::string_view k_contentType = "";
    DESCRIBE(PostPlayerToLeaderboardModel, ())
};

// --- of clans

struct ClanRankScoreModel {
    std::string bucket, clan, image, name;
    int rank = 0, rankDelta = 0;
    bool newEntry = false;
    int score = 0;
    bool flagged = false;
    DESCRIBE(ClanRankScoreModel, (), bucket, clan, image, name, rank, rankDelta, newEntry, score, flagged)
};
struct ClanLeaderboardsModel {
    static constexpr std::string_view k_contentType =
        "application/vnd.velmora.player-scores.clan-leaderboards-list.v1+json";
    static constexpr std::string_view k_globalLeaderboardKey = "global";

    // False when there is none.
    bool TryGetGlobalLeaderboardUrl(std::string& url) const {
        // Looks the key up without adding it. With data holding "global" and "/boards/7", url
        // becomes "/boards/7" and the result is true; without the key, url is emptied, so an
        // address from an earlier call can't linger, and the null pointer converts to false.
        const std::string* known = data.Find(k_globalLeaderboardKey);
        url = known ? *known : "";
        return known;
    }

    engine::OrderedMap<std::string, std::string> data;
    DateTime leaderboardFlushTime;
    DESCRIBE(ClanLeaderboardsModel, (), data, leaderboardFlushTime)
};
struct ClanRanksModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-scores.clan-ranks.v2+json";

    std::vector<GenericLink> links;
    std::vector<std::string> ordering;
    std::string scoreType;
    std::vector<ClanRankScoreModel> scores;
    DESCRIBE(ClanRanksModel, (), links, ordering, scoreType, scores)
};
// Repeats the four fields of ClanRanksModel on top of BaseResponse, so a field added to one has to
// be considered for the other.
struct ClanRanksResponse : BaseResponse {
    std::vector<GenericLink> links;
    std::vector<std::string> ordering;
    std::string scoreType;
    std::vector<ClanRankScoreModel> scores;
    DESCRIBE(ClanRanksResponse, (BaseResponse), links, ordering, scoreType, scores)
};
struct ClanRanksAroundMeModel {
    static constexpr std::string_view k_contentType =
        "application/vnd.velmora.player-scores.clan-ranks-around-me.v2+json";

    std::vector<std::string> ordering;
    std::string scoreType;
    std::vector<ClanRankScoreModel> scores;
    DESCRIBE(ClanRanksAroundMeModel, (), ordering, scoreType, scores)
};
struct ClansFlushingLeaderboardModel {
    static constexpr std::string_view k_contentType =
        "application/vnd.velmora.player-scores.regional-clan-leaderboard.v2+json";
    using Naming = HyphenatedNamingStrategy;

    std::string leaderboardFlushTime, leaderboardId;
    std::vector<GenericLink> links;
    std::vector<std::string> ordering;
    ClanRankScoreModel clanRank;
    DESCRIBE(ClansFlushingLeaderboardModel, (), leaderboardFlushTime, leaderboardId, links, ordering, clanRank)
};

}  // namespace Velmora
