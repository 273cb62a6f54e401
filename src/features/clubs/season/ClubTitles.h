#pragma once
#include "engine/interface/Label.h"
#include "features/clubs/season/ClubChallenges.h"
#include "ui/views/Window.h"

namespace Game {

// The picture of a title, grey until somebody has it.
class ClubTitleReward : public Component {
public:
    void Setup(GuildSeasonTitle title, bool isWon);
    static void describe(auto& f) { f("challengeWebImage", &ClubTitleReward::challengeWebImage); }

private:
    Ref<Picture> challengeWebImage;
};

// How often a member has won each title.
class ClubTitlesPreviewController : public UIScreen {
public:
    struct LoadData {
        Map<GuildSeasonTitle, int> titleCounts;
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ClubTitlesPreviewController>& f);

private:
    struct TitleVisual {  // in the order of the titles
        Ref<ClubTitleReward> titleImage;
        Ref<Label> titleCountText, titleName;
        static void describe(Fields<TitleVisual>& f);
    };
    std::vector<TitleVisual> titleTexts;
};
inline constexpr Window<ClubTitlesPreviewController::LoadData> clubLifetimeChallengeTitles{
    "Blueprints/Screens/CountryClubs/LifetimeChallengeTitles"};

}
