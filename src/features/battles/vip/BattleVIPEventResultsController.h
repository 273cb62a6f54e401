#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/social/ProfilePicController.h"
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

// Compares the player with each of the featured players, on a page each: who was better, and in what.
class BattleVIPEventResultsController final : public UIScreen {
public:
    void onContinue();
    void onBack();

    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<BattleVIPEventResultsController>& f);

private:
    const BattleStageLeaderboard::Row& featuredRow() const {
        return loadData.featuredUserLBEntries.at(std::size_t(currentFeaturedUserIndex));
    }
    bool didUserWinAgainstCurrentVip() const;
    void showFeatured(int index);

    BattleVIPEventResultsLoadData loadData;
    int currentFeaturedUserIndex = 0;

    Ref<Label> resultField, vipName, userName, vipPercentileRank, userPercentileRank;
    Ref<ProfilePicController> vipProfilePic, userProfilePic;
    Ref<WebImage> userBallImage, opponentBallImage;
    Ref<Node> backButton;
    std::vector<Ref<BattleVIPStatItem>> stats;
};

// How many of all players, in per cent, have as many points or fewer. Takes the largest entry that the points reach.
int percentileOf(const Map<int, int>& scorePercentiles, int points);

}
