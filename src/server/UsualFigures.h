#pragma once

namespace Game {

// Single figures of the game data, for when the files in content/gamedata lack one or have a mistake there.
inline constexpr const char* usualFigures = R"({
  "settings": {
    "pinsEarnedRequired": 10, "rateUsH2HWinsRequired": 5, "rateUsCooldownInHours": 24,
    "vipTournamentCategorySortOrder": [], "chatAntiSpamSettings": [{"maxAllowed": 5, "durationInSecs": 10}],
    "inGameChatEmojis": [], "clubsUnlockDivisionId": 1, "userImageUploadDivisionId": 2,
    "unlockPinSlot1": 3, "unlockPinSlot2": 6, "bannerAutoScrollDuration": 8, "toasterAutoScrollDuration": 8,
    "specialOfferPriorityResetCooldownInHours": 24, "courseMasteryPinChargesPer9Holes": 3,
    "courseMasteryPinChargesPerBattleStage": 1, "courseMasteryPinChargesPerH2H": 1, "coinsForSpareCommonCard": 2,
    "coinsForSpareRareCard": 6, "coinsForSpareEpicCard": 20, "guildMaxMembers": 25, "guildCreateCostPC": 35,
    "guildBenchWarmerThreshold": 50, "guildBattleBonusPlayerMinimum": 1, "vipShotStartDelay": 4,
    "termsURL": "/pages/terms", "privacyURL": "/pages/privacy",
    "twitterURL": "/pages/news", "discordURL": "/pages/help"
  },
  "analyticsClientConfig": {"mixpanelFlushIntervalSeconds": 60, "upgradeClubAdjust": 3, "luckyShotUpdateAdjust": 10},
  "friendConfig": {
    "maxFriends": 200, "maxFriendRequests": 50, "numTrophiesUntilReferrerReward": 30, "inviteRewardLimit": 10,
    "friendInviteRewardBagType": "silver"
  },
  "replayConfig": {"maxReplayUserActions": 2000}
})";

}
