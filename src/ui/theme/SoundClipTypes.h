/*
 * Numbers the sounds that screens and widgets can ask for, and states how far the numbers run. No
 * enumerator has an explicit value, so each number is a position in the list, counted from 0. The
 * EnumRange specialization at the end repeats the length of the list by hand, so the two have to
 * change together. Putting in or taking out a name in the middle shifts all numbers after it.
 * UISounds takes clip types as text, so the compiler does not check the spellings that its callers
 * pass.
 */
#pragma once
#include "engine/describe/Enumeration.h"

namespace Game {

// What there is to hear. The game's sound manager knows which sound stands for each; screens and widgets keep these
// numbers in their fields, so the order stays.
enum class SoundClipTypes {
    none, click, navClick, navClickBack, drawerEnter, drawerLeave, UI_Click01, UI_Click02, UI_MMClick, UI_clickReveal,
    UI_clickTransition, UI_SetLineup, UI_AcceptSCREENWIPE, UI_Transition, UI_removePlayer, UI_ClaimReward,
    UI_ClaimRewardSTAB, UI_Recap, UI_BestLineup, popupEnter, popupEnterPositive, popupEnterNegative, flicker,
    shieldBounce, cheer, antiCheer, music, UI_Achievement, sfx_ballOnFairway, sfx_ballIntoRough, sfx_ballOnGreen,
    sfx_ballIntoSand, sfx_ballIntoWater, sfx_ballHitConcrete, sfx_ballHitTreeTrunk, sfx_ballIntoBushes,
    sfx_ballHitPin, sfx_swingDriver, sfx_swingIron, sfx_swingChipGrass, sfx_swingChipSand, sfx_swingPutt,
    sfx_ballIntoCup, music_forestLoop, UI_BagAppear, UI_BagReceived, UI_NewClubSelect, UI_OpponentScroll,
    UI_LockOpponent, UI_CoinRollUp, UI_H2HMatchEnter, PG_MusicLoop, PG_WinTransition, PG_LoseTransition,
    PG_PinBagAwarded, PG_PinBagBoxAppear, PG_BagSlotsFull, PG_MysteryBagToSlot, PG_ExitClick, PG_Winner, PG_Loser,
    PG_TieTransition, PG_Tie, GP_MusicLoop, GP_Go, GP_ShotText, GP_PerfectShot, GP_SwingBegin, GP_SwingMeterHeartbeat,
    GP_BallFlame, GP_ClubSwitch, GP_OverpowerShot, GP_OpponentBallInHole, GP_PuttAimAlign, GP_ZoomToBall,
    // The stingers run without a gap from GP_StingerHoleInOne, 76, to GP_StingerBogey, 81, with
    // the best result first.
    GP_ZoomOutToAim, GP_StingerHoleInOne, GP_StingerDoubleEagle, GP_StingerEagle, GP_StingerBirdie, GP_StingerPar,
    GP_StingerBogey, GP_ShotShapingOpen, GP_ShotShapingClose, GP_SpinIncrementIncrease, GP_SpinIncrementDecrease,
    GP_ShotResult, GP_SelectTextBox, GP_SelectTextButton, GP_TextPopup, GP_TimerCountdown, GP_TimerExpired,
    // The positive crowd sounds rise in steps of one: low is 94, normal 95 and high 96. The next
    // number, 97, is GP_CrowdNegative, so an offset from low must not exceed 2.
    GP_CrowdTeeShot, GP_CrowdAnticipation, GP_CrowdPositiveLow, GP_CrowdPositiveNormal, GP_CrowdPositiveHigh,
    GP_CrowdNegative, UI_BagCashCoinsRollup, UI_BagPrizeReceived, UI_ClickItem, UI_StoreClickSelectBuy, UI_StoreError,
    UI_ScreenOpenItem, UI_StoreUseCoins, UI_ClickTab, UI_UpgradeAvailable, UI_BagUnlockAppear, UI_BagStartUnlock,
    Pool_UI_FreeCaseBounce, Pool_UI_SelectPlay, Pool_GP_ParticleExplode1, Pool_GP_ParticleExplode2,
    Pool_GP_ParticleExplode3, Pool_GP_SwitchCamera, Pool_GP_ZoomIn, Pool_GP_ZoomOut, Pool_GP_Scratch,
    Pool_GP_ShotCounter, Pool_UI_SoloMapScroll, Pool_UI_SoloSelectPlay, Pool_UI_SoloSelectBall,
    Pool_UI_SoloChallengeFailed, Pool_GP_MusicLoop_Generic_1, Pool_GP_MusicLoop_Tiki_1, Golf_PR_ScorecardMusicLoop,
    Golf_UI_Royale_BattleEnterConfirm, Golf_UI_Royale_CollectRewards, Golf_UI_Royale_MedallionWipeOFF,
    Golf_PG_Royale_WinnerFX, Golf_PG_Royale_LoserFX, Golf_PG_Royale_PostGameLoop, Golf_UI_ClubUpgradeSelect,
    Golf_UI_ClubUpgraded, Golf_UI_Royale_BattleEnterAvailable, Golf_UI_BottomRowNAV, Golf_UI_NewsRewardsCollect,
    Golf_UI_PurchaseCoins, Golf_GP_Royale_MusicLoop, Golf_UI_Tournament_EnterAppear, Golf_GP_Royale_FirstPlaceReached,
    Golf_GP_Royale_TopTenReached, Golf_GP_Royale_MeterBarUp, Golf_GP_Royale_MeterBarDown, Golf_GP_Royale_PointsAdded,
    Golf_UI_Royale_RoundOverAdvanced, Golf_UI_Royale_RoundOverEliminated, Golf_UI_Royale_TimesUp,
    Golf_UI_Royale_WinnerCard, Golf_UI_Royale_WinnerScreen, Golf_UI_Tournament_RoundComplete, Golf_UI_Promoted,
    Golf_UI_Demoted, Golf_UI_TransitionSpecial, Golf_UI_Social_GiftsSelect, Golf_UI_Social_GiftsSend,
    Golf_UI_LeaderboardUp, Golf_UI_LeaderboardDown, Golf_UI_Tournament_ScorecardMusicLoop,
    Golf_UI_Tournament_HoleEndCard, Golf_UI_Tournament_Continue, Golf_UI_FTUE_Neutral, Golf_UI_FTUE_Negative,
    Golf_UI_FTUE_Positive, Golf_UI_StandingsScroll, Golf_UI_TransitionSpecialOff, Golf_UI_Royale_RoundCardWipeOff,
    Golf_UI_DownloadAssetsStart, Golf_UI_DownloadAssetsComplete, Golf_UI_TapToSkip, Golf_UI_Tournament_OptionsSelect,
    Golf_UI_Tournament_OptionsClose, Golf_UI_Tournament_SaveAndExit, Golf_UI_RulesRewardsOpen,
    Golf_UI_RulesRewardsSelect, Golf_UI_Tournament_CourseNameOn, Golf_UI_Royale_ResultsScreenWipeOn,
    // The leaderboard names in small letters are entries of their own beside the earlier pair:
    // Golf_UI_LeaderboardUp is 156, Golf_UI_leaderboard_up is 181.
    Golf_GP_BallCountDecrement, Golf_UI_StoreBuyCash, Golf_UI_leaderboard_grow, Golf_UI_leaderboard_shrink,
    Golf_UI_leaderboard_up, Golf_UI_leaderboard_down, Golf_UI_rateUs, Golf_UI_purchaseUpgrade,
    Golf_UI_StoreSelectItem, Golf_UI_ModalOn, Golf_UI_ModalOff, Golf_UI_Cash_Rollup, Golf_UI_Lucky_MusicLoop,
    // The four rollovers are 191 to 194 and the four target locks 196 to 199.
    // Golf_UI_Lucky_TargetLockPrizeWon is outside that run, at 204.
    Golf_UI_Lucky_BuyShots, Golf_UI_Lucky_Rollover1, Golf_UI_Lucky_Rollover2, Golf_UI_Lucky_Rollover3,
    Golf_UI_Lucky_Rollover4, Golf_UI_Lucky_SelectPlay, Golf_UI_Lucky_TargetLock1, Golf_UI_Lucky_TargetLock2,
    Golf_UI_Lucky_TargetLock3, Golf_UI_Lucky_TargetLock4, Golf_UI_Lucky_ModalWipeOn, Golf_UI_Lucky_PlayMOTDAppear,
    Golf_UI_Lucky_FreeShotAvailableClick, UI_LanguageSwitch, Golf_UI_Lucky_TargetLockPrizeWon,
    Golf_UI_Lucky_Checkmark, Golf_UI_LuckyEnergyCylinder, Golf_UI_Lucky_TargetImpact1, Golf_UI_Lucky_TargetImpact2,
    Golf_UI_Lucky_TargetImpact3, Golf_UI_Lucky_TargetImpact4, Golf_UI_Lucky_PremiumPrize, sfx_UI_specialClickOpen,
    sfx_UI_specialTransitionOpen, SFX_UI_StoreItemSelect, sfx_UI_ballPurchase, PopupSlideEnter, PopupSlideExit,
    // Ball sounds are not one block: there are some at 28 to 36, sfx_ballIntoCup is 42, and the
    // cup's side and bottom are 218 and 226. A single number range cannot pick them out.
    sfx_ballHitCupSide, sfx_UI_FriendsChallengeAccepted, sfx_UI_FriendsInvite_wipeOn, sfx_UI_Replay_wipeOn,
    sfx_UI_Replay_endStinger, sfx_UI_Replay_confirmDelete, sfx_UI_Replay_saveShotClick,
    sfx_UI_Replay_marketScreenAppear, sfx_ballHitCupBottom, UI_Error_Subtle, sfx_UI_Collection_SortBy,
    sfx_UI_Collection_SortSelect, sfx_UI_Collection_Open, sfx_UI_Collection_Select, sfx_UI_SpecialOffer_Confirm,
    sfx_UI_SpecialOffer_Select, sfx_UI_CrsPass_Buy, sfx_UI_rewards_levelUp, sfx_UI_rewards_meterRise,
    sfx_UI_CrsPass_activated, sfx_UI_Toaster_ScoreTick, sfx_UI_Toaster_ScoreTickLoop,
    sfx_UI_MissionsNotification_WipeOn, sfx_UI_MissionsNotification_WipeOff, sfx_UI_challengeFriend_Challenge,
    sfx_UI_challengeFriend_AlertOn, sfx_UI_challengeFriend_Dismiss, sfx_UI_CrsCup_select_1, sfx_UI_CrsCup_select_2,
    sfx_UI_CrsCup_rowOpen, sfx_UI_CrsCup_rowClose, sfx_UI_CrsCup_EventResultAppear, sfx_UI_CrsCup_EventResultScoreOn,
    sfx_UI_CrsCup_FinalResults, sfx_UI_CrsCup_Entrance, sfx_UI_CrsCup_DaysRemainingFlip, sfx_UI_CrsCup_RollupLock,
    Golf_UI_Royale_SelectBallOpen, Golf_UI_Royale_SelectBallFromMenu, Golf_UI_Royale_MostPopular,
    // The order of outcomes varies: enter_lose, 258, comes before enter_win, 259, but reveal_win,
    // 263, before reveal_lose, 264. An offset that fits one pair is wrong for the other.
    sfx_ui_VIP_eventResults_enter_lose, sfx_ui_VIP_eventResults_enter_win, sfx_ui_VIP_eventResults_transition,
    sfx_ui_VIP_scorecard_exit, sfx_ui_VIP_Continue, sfx_ui_VIP_reveal_win, sfx_ui_VIP_reveal_lose,
    sfx_ui_tournament_arrow_press, sfx_ui_cc_switchSeasons, sfx_ui_cameraSwitch, sfx_ballHitBumper,
    // This last name is 269. A name added after it gets 270 and leaves the others as they are, but
    // count below must then become 271.
    sfx_miniPuttLaunch,
};

}

// This stands outside Game because a specialization must be declared in a namespace that encloses
// its template.
template <>
struct engine::EnumRange<Game::SoundClipTypes> {
    // The numbers run from first to first + count - 1, here 0 to 269. The count includes none,
    // which is 0.
    static constexpr int first = 0, count = 270;
};
