/*
 * Shows the finished figures of one player who was watched, with nobody to compare against.
 * beginLoad copies the load data, writes all labels from the copy and asks for the name and
 * picture, and only then hands on to UIScreen. closed settles the promise that came with the data,
 * so the copy must last as long as the screen. Wording and rounding come from BattleVIPStatItem
 * and percentileOf.
 */
#include "core/text/Translation.h"
#include "features/battles/vip/BattleVIPEventResultsController.h"
#include "features/social/UserInfoManager.h"

namespace Game {

// Opens after the player has watched somebody in a battle, and says how that one has done.
class BattleVIPEventSpectatorResultsController final : public UIScreen {
public:
    Promise<> onBackButton() override {
        dismiss();
        return Promise<>::resolved();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Everything below reads the member and not the given data, so this copy has to come
        // first.
        if (const auto* given = data.as<BattleVIPEventSpectatorResultsLoadData>()) loadData = *given;
        using enum BattleVIPStatItem::StatType;
        const auto& figures = loadData.roundResultStatsUpdate;
        const auto text = [](BattleVIPStatItem::StatType type, float value) {
            return BattleVIPStatItem::textOf(type, value);
        };
        // The percentages come with the round's own figures, not from division or global
        // statistics as in the comparison.
        percentileRank->setText(inPercent(std::to_string(percentileOf(figures.scorePercentiles, figures.score))));
        score->setText(text(SCORE, float(figures.score))), shots->setText(text(SHOTS, float(figures.shots)));
        holeOuts->setText(text(HOLE_OUTS, float(figures.holeOuts)));
        // A total written as a whole number: 17.5 appears as 18.
        sumDistance->setText(text(AVG_DISTANCE, figures.totalFeetFromPin));
        avgTime->setText(text(AVG_TIME, figures.averageShotTime));
        // The figures do not wait for this answer; name and picture are filled in when it comes.
        if (auto* players = UserInfoManager::instance(); players && !loadData.userId.empty())
            players->getSocialUserInfoData(loadData.userId)
                .then(this,
                      [this](const SocialUserInfo& player) {
                          vipProfileName->setText(player.name);
                          vipProfilePic->setUserAndImage(player).ifPossible();
                      })
                .ifPossible();
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void closed() override {
        // Tied to closing and not to the back button, so that other ways of closing the screen
        // settle the promise too.
        if (loadData.hidePromise) loadData.hidePromise->resolveIfPending();
    }

    static void describe(Fields<BattleVIPEventSpectatorResultsController>& f) {
        using Window = BattleVIPEventSpectatorResultsController;
        f.inherit<UIScreen>();
        f("vipProfilePic", &Window::vipProfilePic), f("vipProfileName", &Window::vipProfileName);
        f("percentileRank", &Window::percentileRank), f("score", &Window::score), f("shots", &Window::shots);
        f("holeOuts", &Window::holeOuts), f("sumDistance", &Window::sumDistance), f("avgTime", &Window::avgTime);
    }

private:
    BattleVIPEventSpectatorResultsLoadData loadData;
    Ref<ProfilePicController> vipProfilePic;
    Ref<Label> vipProfileName, percentileRank, score, shots, holeOuts, sumDistance, avgTime;
};
static const ComponentClass<BattleVIPEventSpectatorResultsController> vipSpectatorResultsClass(
    "BattleVIPEventSpectatorResultsController");

}
