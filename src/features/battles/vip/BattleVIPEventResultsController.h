#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/social/ProfilePicController.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A figure of the player's beside that of somebody who was featured. Marks say who was better, beside the colours.
class BattleVIPStatItem final : public Component {
public:
    enum class StatType { SCORE, SHOTS, HOLE_OUTS, AVG_DISTANCE, AVG_TIME };
    StatType type = StatType::SCORE;

    void setData(const BattleStageLeaderboard::Row& user, const BattleStageLeaderboard::Row& opponent);
    // The figure in which the two are compared, and as it is written.
    static float valueOf(StatType type, const BattleStageLeaderboard::Row& row);
    static std::string textOf(StatType type, float value);
    static void describe(Fields<BattleVIPStatItem>& f);

private:
    Ref<Label> userStat, opponentStat;
    Ref<Picture> userMark, opponentMark;
};

// How the player has done beside each of those who were featured: who was better, and in what. A page for each.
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

// The largest share of all players who have as many points or fewer, in per cent.
int percentileOf(const Map<int, int>& scorePercentiles, int points);

}
