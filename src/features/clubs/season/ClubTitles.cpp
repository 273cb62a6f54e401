/*
 * Shows the title pictures and fills the screen that counts how often a member has won each title.
 * The screen reads the counts from its LoadData, and for each title it sets up a ClubTitleReward,
 * the count and the translated name. A count above zero is what makes a title look won.
 */
#include "features/clubs/season/ClubTitles.h"

#include "core/services/ServiceLocator.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {
const ComponentClass<ClubTitleReward> titleRewardClass("ClubTitleReward");
const ComponentClass<ClubTitlesPreviewController> titlesPreviewClass("ClubTitlesPreviewController");
const ViewExample titlesExample(clubLifetimeChallengeTitles, [] {
    return ViewData(ClubTitlesPreviewController::LoadData{
        {{GuildSeasonTitle::FIRST_H2H, 2}, {GuildSeasonTitle::HIGHEST_TOURNAMENT, 1}}});
});
}

// Sets grey and alpha in both cases, so a picture that was dimmed before becomes fully visible
// again once the title is won.
void ClubTitleReward::Setup(GuildSeasonTitle title, bool isWon) {
    showTitlePicture(*challengeWebImage, title);
    challengeWebImage->setGreyed(!isWon);
    challengeWebImage->setAlpha(isWon ? 1 : 0.4f);
}

void ClubTitlesPreviewController::TitleVisual::describe(Fields<TitleVisual>& f) {
    f("titleImage", &TitleVisual::titleImage), f("titleCountText", &TitleVisual::titleCountText);
    f("titleName", &TitleVisual::titleName);
}
void ClubTitlesPreviewController::describe(Fields<ClubTitlesPreviewController>& f) {
    f.inherit<UIScreen>();
    f("titleTexts", &ClubTitlesPreviewController::titleTexts);
}
void ClubTitlesPreviewController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    if (const auto* given = data.as<LoadData>())
        for (std::size_t i = 0; i < titleTexts.size(); ++i) {
            // One index serves both lists, so the visuals must stand in the order of
            // allGuildSeasonTitles and may not outnumber them.
            const auto title = allGuildSeasonTitles[i];
            const int count = given->titleCounts.valueOr(title);
            titleTexts[i].titleImage->Setup(title, count > 0);
            titleTexts[i].titleCountText->setText(std::to_string(count));
            titleTexts[i].titleName->setText(translate("guilds", "title-" + inLowerCase(enumText(title))));
        }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

}
