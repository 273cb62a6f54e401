#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Look.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/info/TournamentDetailItem.h"
#include "models/User.h"
#include "ui/lists/ScrollModels.h"

namespace Game {

// The card of a challenge in the lists, and the head of the challenge's own screen. It shows the featured players, how
// far the player is, and how long the challenge stays. It leaves out what its blueprint has no element for. A tap opens
// the challenge.
class TournamentHubVipItem final : public Component {
public:
    void setup(ChallengePointer newChallenge);
    void onTapStat(int statIndex);  // tells what a figure means: 0 for the first one of those below
    void onViewEventBtn();

    void created() override;
    static void describe(auto& f) {
        using Item = TournamentHubVipItem;
        f("titleLabel", &Item::titleLabel), f("timeLeftLabel", &Item::timeLeftLabel);
        f("timeLeftContainer", &Item::timeLeftContainer), f("image", &Item::image);
        f("progressPercent", &Item::progressPercent), f("progressImage", &Item::progressImage);
        f.optional("statusTag", &Item::statusTag), f.optional("statusTagLabel", &Item::statusTagLabel);
        f.optional("growl", &Item::growl), f.optional("difficulty", &Item::difficulty);
        f.optional("vipNames", &Item::vipNames), f.optional("betterScoreCount", &Item::betterScoreCount);
        f.optional("playerCount", &Item::playerCount);
        f.method("onTapStat", &Item::onTapStat), f.method("onViewEventBtn", &Item::onViewEventBtn);
    }

private:
    void setupVipNames();
    void showProgress(const User& user);
    void setStatus(const User& user);
    void updateTimeLeft();

    ChallengePointer challenge;  // none before setup()
    Ref<Label> titleLabel, timeLeftLabel, progressPercent, statusTagLabel;
    Ref<Node> timeLeftContainer, growl;
    Ref<Face> statusTag;
    Ref<BarLook> progressImage;
    Ref<WebImage> image, difficulty;
    Ref<TournamentDetailItem> vipNames;
    Ref<Label> betterScoreCount, playerCount;  // how many were better than the star, and how many have played
};

// A row of one or two such cards beside each other.
struct TournamentHubVupRowDataModel final : LazyGeneralItemModel {
    TournamentHubVupRowDataModel(std::string templateName, std::vector<ChallengePointer> challenges)
        : LazyGeneralItemModel(std::move(templateName)), challenges(std::move(challenges)) {}
    std::vector<ChallengePointer> challenges;

    static std::vector<std::shared_ptr<SimpleBaseModel>> rowsOf(const std::vector<ChallengePointer>& challenges,
                                                                const std::string& templateName, std::size_t inRow);
};
class TournamentHubVipRow final : public LazyItemOf<TournamentHubVupRowDataModel> {
public:
    static void describe(auto& f) { f("rowItems", &TournamentHubVipRow::rowItems); }

private:
    void show(TournamentHubVupRowDataModel& row) override;
    std::vector<Ref<TournamentHubVipItem>> rowItems;
};

}
