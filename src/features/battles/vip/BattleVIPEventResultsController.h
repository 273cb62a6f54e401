#pragma once
#include "engine/interface/Picture.h"
#include "features/battles/home/FeaturedPlayers.h"
#include "features/battles/vip/BattleWallOfFameList.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// One figure of the player beside that of a featured player. Marks say who was better, not the colours alone.
class BattleVIPStatItem final : public Component {
public:
    enum class StatType { SCORE, SHOTS, HOLE_OUTS, AVG_DISTANCE, AVG_TIME };
    StatType type = StatType::SCORE;

    void setData(const BattleStageLeaderboard::Row& user, const BattleStageLeaderboard::Row& opponent);
    // The figure that is compared, and how it is written.
    static float valueOf(StatType type, const BattleStageLeaderboard::Row& row);
    static std::string textOf(StatType type, float value);
    static void describe(Fields<BattleVIPStatItem>& f);

private:
    Ref<Label> userStat, opponentStat;
    Ref<Picture> userMark, opponentMark;
};

// Compares the player with each of the featured players, on a page each: who was better, and in what. From there, the
// player may look at the wall of fame, or meet the stars once more. "Continue" passes by both.
class BattleVIPEventResultsController final : public UIScreen {
public:
    void onContinue();
    void onBack();
    void onWallOfFame();
    void onStars();

    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<BattleVIPEventResultsController>& f);

private:
    const BattleStageLeaderboard::Row& featuredRow() const {
        return loadData.featuredUserLBEntries.at(std::size_t(currentFeaturedUserIndex));
    }
    enum class Page { Comparison, WallOfFame, Stars };
    bool isSelf() const { return featuredRow().userId == loadData.userLBEntry->userId; }
    bool didUserWinAgainstCurrentVip() const;
    void showFeatured(int index);
    void turnTo(Page newPage);

    BattleVIPEventResultsLoadData loadData;
    int currentFeaturedUserIndex = 0;
    Page page = Page::Comparison;

    Ref<Label> resultField, vipName, userName, vipPercentileRank, userPercentileRank, announcerText;
    Ref<ProfilePicController> vipProfilePic, userProfilePic;
    Ref<WebImage> userBallImage, opponentBallImage;
    Ref<Node> backButton, noEntriesText;
    std::vector<Ref<BattleVIPStatItem>> stats;
    Ref<BattleWallOfFameList> wallOfFame;
    Ref<BattleWallOfFamePlayerInfo> playerInfo;
    Ref<FeaturedPlayers> stars;
};

// How many of all players, in per cent, have as many points or fewer. Takes the largest entry that the points reach.
int percentileOf(const Map<int, int>& scorePercentiles, int points);

}
