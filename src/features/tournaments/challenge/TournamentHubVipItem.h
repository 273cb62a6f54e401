#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Look.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/info/TournamentDetailItem.h"
#include "models/User.h"
#include "ui/lists/LazyGeneralItem.h"

namespace Game {

// A challenge as the lists show it, and the head of its own screen: its stars, how far the player is, and how long it
// stays. What a card has no element for, it does not show. A tap leads to the challenge.
class TournamentHubVipItem final : public Component {
public:
    void setup(ChallengePointer newChallenge);
    void onTapStat(int statIndex);  // tells what a figure means: 0 for the first one of those below
    void onViewEventBtn();

    void created() override;
    static void describe(Fields<TournamentHubVipItem>& f);

private:
    void setupVipNames();
    void showProgress(const User& user);
    void setStatus(const User& user);
    void updateTimeLeft();

    ChallengePointer challenge;  // none before the first one
    Ref<Label> titleLabel, timeLeftLabel, progressPercent, statusTagLabel;
    Ref<Node> timeLeftContainer, statusTag, growl;
    Ref<BarLook> progressImage;
    Ref<WebImage> image, difficulty;
    Ref<TournamentDetailItem> vipNames;
    Ref<Label> usersBeaten, playerCount;  // of all players
};

// One or two of them beside each other.
struct TournamentHubVupRowDataModel final : LazyGeneralItemModel {
    TournamentHubVupRowDataModel(std::string templateName, std::vector<ChallengePointer> challenges)
        : LazyGeneralItemModel(std::move(templateName)), challenges(std::move(challenges)) {}
    std::vector<ChallengePointer> challenges;

    static std::vector<std::shared_ptr<SimpleBaseModel>> rowsOf(const std::vector<ChallengePointer>& challenges,
                                                                const std::string& templateName, std::size_t inRow);
};
class TournamentHubVipRow final : public LazyItemOf<TournamentHubVupRowDataModel> {
public:
    static void describe(Fields<TournamentHubVipRow>& f) { f("rowItems", &TournamentHubVipRow::rowItems); }

private:
    void show(TournamentHubVupRowDataModel& row) override;
    std::vector<Ref<TournamentHubVipItem>> rowItems;
};

}
