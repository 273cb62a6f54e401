#pragma once
#include "models/User.h"

// The records that features keep in the player's document. Each feature defines its record in its own folder. A new one
// takes three lines: a member of `PlayerRecords` (User.h), and here its header and its name. The feature's service puts
// what was sent into the document, and tells the others. Keep the empty lines: git can only merge changes by itself if
// they do not touch.

#include "features/minigames/MiniGamesUserData.h"

#include "features/news/MessagingUserState.h"

#include "features/social/SocialUserData.h"

#include "features/store/MysteryBoxUserData.h"

#include "features/leaderboards/LeagueUserData.h"

#include "features/tournaments/TournamentUserData.h"

#include "features/battles/BattleUserData.h"

#include "features/matches/MatchUserData.h"

#include "features/progression/AchievementUserData.h"

#include "features/progression/RewardSeasonUserData.h"

#include "analytics/ExperimentUserData.h"

#include "features/leaderboards/CrestalCupUserData.h"

#include "features/equipment/CourseMasteryUserData.h"

#include "features/ads/WatchAndEarnUserData.h"

#include "features/leaderboards/QSchoolUserData.h"

#include "features/clubs/GuildMessage.h"

#include "features/leaderboards/LeaderboardEntry.h"

namespace Game {

// Calls `record` with each record's name in JSON. Some older ones have a second name, in the changes that the server
// sends.
void eachRecord(auto&& record) {
    using P = PlayerRecords;

    record("globalProgress", &P::globalProgress);

    record("store", &P::store);

    record("targetedAdsConsentState", &P::targetedAdsConsentState);

    record("h2h", &P::h2hUserData, "h2hUserData");

    record("guild", &P::guildUserData);

    record("messages", &P::userMessageData);

    record("referrals", &P::referralUserData, "referralUserData");

    record("mysteryBox", &P::mysteryBoxUserData, "mysteryBoxUserData");

    record("league", &P::leagueUserData, "leagueUserData");

    record("gift", &P::giftUserData, "giftUserData");

    record("tournament", &P::tournamentUserData, "tournamentUserData");

    record("battle", &P::battleUserData, "battleUserData");

    record("match", &P::matchUserData, "matchUserData");

    record("luckyShot", &P::luckyShotUserData, "luckyShotUserData");

    record("miniGames", &P::miniGamesUserData);

    record("achievements", &P::achievements);

    record("rewardSeason", &P::rewardSeason);

    record("crestalCup", &P::crestalCupUserData, "crestalCupUserData");

    record("courseMastery", &P::courseMastery);

    record("watchAndEarn", &P::watchAndEarnUserData, "watchAndEarnUserData");

    record("challenge", &P::challenge);

    record("qSchool", &P::qSchool);
}

}
