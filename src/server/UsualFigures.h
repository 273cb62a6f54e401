#pragma once

namespace Game {

// Single figures of the game data, for when the files in content/gamedata lack one or have a mistake there.
inline constexpr const char* usualFigures = R"({
  "settings": {
    "pinsEarnedRequired": 10, "rateUsH2HWinsRequired": 5, "rateUsCooldownInHours": 24,
    "vipTournamentCategorySortOrder": [{"categoryName": "Featured", "sortPriority": 30}],
    "chatAntiSpamSettings": [{"maxAllowed": 5, "durationInSecs": 10}],
    "inGameChatEmojis": [], "clubsUnlockDivisionId": 1, "userImageUploadDivisionId": 2,
    "unlockPinSlot1": 3, "unlockPinSlot2": 6, "bannerAutoScrollDuration": 8, "toasterAutoScrollDuration": 8,
    "specialOfferPriorityResetCooldownInHours": 24, "courseMasteryPinChargesPer9Holes": 3,
    "courseMasteryPinChargesPerBattleStage": 1, "courseMasteryPinChargesPerH2H": 1, "coinsForSpareCommonCard": 2,
    "coinsForSpareRareCard": 6, "coinsForSpareEpicCard": 20, "guildMaxMembers": 25, "guildCreateCostPC": 35,
    "guildBenchWarmerThreshold": 50, "guildBattleBonusPlayerMinimum": 1, "vipShotStartDelay": 4,
    "termsURL": "/pages/terms", "privacyURL": "/pages/privacy", "twitterURL": "/pages/news",
    "discordURL": "/pages/help"
  },
  "analyticsClientConfig": {"mixpanelFlushIntervalSeconds": 60, "upgradeClubAdjust": 3, "luckyShotUpdateAdjust": 10},
  "friendConfig": {
    "maxFriends": 200, "maxFriendRequests": 50, "numTrophiesUntilReferrerReward": 30, "inviteRewardLimit": 10,
    "friendInviteRewardBagType": "silver"
  },
  "replayConfig": {"maxReplayUserActions": 2000},
  "physicsTuningsData": {
    "swingTypeTunings": [
      {"swingType": "Full", "angleMod": 1, "spinMod": 1}, {"swingType": "Putt", "angleMod": 0, "spinMod": 0}
    ],
    "terrainTunings": {
      "columns": [
        "terrainType", "bounceCor1", "bounceCor2", "mush", "bounceSpinDecay1", "bounceSpinDecay2", "skidDecay",
        "rollFriction", "lieSpeedMod", "lieAngleMod", "lieSpinMod"
      ],
      "rows": [
        ["Green", 0.15, 0.05, 0.75, 0.1, 0.02, 1, 0.7, 1, 1, 1],
        ["GreenLynx", 0.15, 0.05, 0.75, 0.1, 0.02, 1, 0.7, 1, 1, 1],
        ["Tee", 0.15, 0.05, 0.7, 0.1, 0.02, 2, 4, 1, 1, 1],
        ["TeeLynx", 0.15, 0.05, 0.7, 0.1, 0.02, 2, 4, 1, 1, 1],
        ["Fairway", 0.15, 0.05, 0.7, 0.1, 0.02, 2, 4, 1, 1, 1],
        ["FairwayLynx", 0.15, 0.05, 0.7, 0.1, 0.02, 2, 4, 1, 1, 1],
        ["Fringe", 0.15, 0.05, 0.75, 0.1, 0.02, 2, 3, 1, 1, 1],
        ["RoughShallow", 0.1, 0.05, 0.9, 0.2, 0.1, 2.5, 7, 0.9, 1, 0.8],
        ["RoughDeep", 0.05, 0.05, 1, 0.2, 0.1, 3, 12, 0.75, 1.05, 0.6],
        ["Sand", 0, 0, 1, 0.8, 0.5, 3, 20, 0.7, 1.1, 0.7],
        ["Bunker", 0, 0, 1, 0.8, 0.5, 3, 20, 0.7, 1.1, 0.7],
        ["Gravel", 0.2, 0.1, 0.6, 0.3, 0.2, 2.5, 8, 0.85, 1, 0.8],
        ["Mulch", 0.05, 0.05, 1, 0.3, 0.2, 3, 12, 0.85, 1, 0.7],
        ["Concrete", 0.5, 0.4, 0.2, 0.1, 0.05, 0.6, 2, 1, 1, 0.9]
      ]
    }
  }
})";

}
