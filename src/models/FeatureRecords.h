#pragma once

// The records that features keep in the player's document. Each feature defines its record in its own folder, and adds
// a line here:
//
//     #include "features/clubs/ClubUserData.h"
//
// The document holds pointers to them: a record is a member of `User` (User.h), and of `SidebandData` if the server
// sends its changes, each with a line in `describe`. The feature's service puts what was sent into the document. Keep
// the empty lines: git can only merge changes by itself if they do not touch.

#include "features/minigames/LuckyShotUserData.h"

#include "features/minigames/MiniGamesUserData.h"

#include "models/DebugSettings.h"

#include "features/news/MessagingUserState.h"

#include "features/social/ReferralUserData.h"

#include "features/social/GiftUserData.h"

#include "features/social/FriendChallengeUserData.h"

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

#include "features/tournaments/ChallengeUserData.h"

#include "features/leaderboards/QSchoolUserData.h"

#include "features/clubs/GuildMessage.h"

#include "features/leaderboards/LeaderboardEntry.h"
