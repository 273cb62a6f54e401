/*
 * Fills two result screens of a club season: the final one, with award, prizes, bonus and titles,
 * and the one between stages, which tells whether the club goes on. The data comes in as arguments
 * and goes straight to the labels, with separate steps on the final screen for prizes, result and
 * bonus that do not depend on each other. Trophy pictures arrive later, so both screens first put
 * the picture into a neutral state and fill it in when the sprite is there.
 */
#include "features/clubs/season/GuildSeasonResults.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/season/ClubAward.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/store/StoreUIUtil.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {
const ComponentClass<GuildSeasonCompleteWidget> seasonCompleteClass("GuildSeasonCompleteWidget");
const ComponentClass<GuildSeasonStageCompleteWidget> stageCompleteClass("GuildSeasonStageCompleteWidget");
}

void GuildSeasonCompleteWidget::describe(Fields<GuildSeasonCompleteWidget>& f) {
    using C = GuildSeasonCompleteWidget;
    f("finalResultsSeasonName", &C::finalResultsSeasonName), f("trophyName", &C::trophyName);
    f("rewardPosition", &C::rewardPosition), f("bonusPerksLevelLabel", &C::bonusPerksLevelLabel);
    f("currencyReward", &C::currencyReward), f("cashBonusLabel", &C::cashBonusLabel);
    f("clubPic", &C::clubPic), f("rewardImage", &C::rewardImage), f("passiveReward", &C::passiveReward),
        f("titlesRow", &C::titlesRow);
    f("rewardTitles", &C::rewardTitles), f("prizes", &C::prizes);
}

// Names what the player gets with the button, such as "Your prize: Gold bag, 500".
void GuildSeasonCompleteWidget::showPrizes(const GuildSeasonRewardGrant& grant) {
    std::string all;
    const auto add = [&](const std::string& prize) { addToList(all, prize); };
    const auto& bag = grant.guildSeasonRewardDefn.clubBagType;
    // The definition says which bag it is, but it is named only when the grant really holds packs.
    if (bag && !grant.rewardItem.clubPackIds.empty()) add(BagTypeUtil::getBagTypeDisplayName(*bag));
    // An amount of 0 ends the condition, so only currencies that are part of the grant are listed.
    if (const auto coins = grant.rewardItem.virtualCoins)
        add(StoreUIUtil::getPriceText({float(coins), CurrencyType::Virtual}));
    if (const auto gems = grant.rewardItem.premium)
        add(StoreUIUtil::getPriceText({float(gems), CurrencyType::Premium}));
    // With nothing to name, the whole label disappears, so a sentence with an empty list is not
    // seen.
    prizes->node().setActive(!all.empty());
    prizes->setText(translate("battle", "event-results-reward", {{"bag", all}}), Marks::Read);
}

// The server gives it only to members of a club with enough points.
static bool hasBonusUntil(Instant end) {
    // The bonus is recognised by its exact time of expiry. One that ends at any other moment, even
    // a second apart, does not count.
    return std::ranges::count(player().rewards->passiveBonuses, end, &PassiveBonus::expiresAt) > 0;
}

void GuildSeasonCompleteWidget::setData(const GuildSeasonRewardGrant& grant, const GuildSeasonConfig& config,
                                        const GuildUserData::SeasonRecord& record, const std::string& logo) {
    finalResultsSeasonName->setText(grant.guildSeasonRewardDefn.localizedSeasonTitle());
    showPrizes(grant);
    showResult(config, record, logo);
    showBonus(config, record.seasonDivision);
    // Widgets and titles are paired by position, so there must not be more widgets than titles.
    // The flag tells whether the record holds that title.
    for (std::size_t i = 0; i < rewardTitles.size(); ++i)
        rewardTitles[i]->Setup(allGuildSeasonTitles[i], std::ranges::count(record.titles, allGuildSeasonTitles[i]) > 0);
    titlesRow->setActive(!record.titles.empty());
}

void GuildSeasonCompleteWidget::showResult(const GuildSeasonConfig& config, const GuildUserData::SeasonRecord& record,
                                           const std::string& logo) {
    // Tin is the lowest value and stands for a club without a place in the playoffs; everything
    // above it has a rank to show.
    const bool isPlaced = record.playoffsDivision > GuildSeasonDivision::TIN;
    const auto* bracket = config.bracketConfigs.brackets.get(record.playoffsDivision);
    // The rank limit is inclusive: with a maxTrophyRank of 3, rank 3 still passes and rank 4 does
    // not. Without a bracket the answer is no.
    const ClubAward award{record.playoffsDivision, bracket && record.rank <= bracket->maxTrophyRank};
    rewardImage->node().setActive(isPlaced), rewardPosition->node().setActive(isPlaced);
    // Takes away the sprite of an earlier call, which would otherwise stay until the new one has
    // loaded.
    showAward(*rewardImage, nullptr);
    // The club's own picture takes the place of the award, so one of the two is active and not
    // both.
    clubPic->node().setActive(!isPlaced);
    clubPic->setImageUrl(logo).ifPossible();
    trophyName->setText(isPlaced ? award.name() : translate("guilds", "season-missed-playoffs-complete"));
    rewardPosition->setText(isPlaced ? translate("battle", "event-results-placed", {{"rank", placeText(record.rank)}})
                                     : "");
    if (isPlaced)
        award.picture()
            .then(this, [this](const SpritePointer& sprite) { showAward(*rewardImage, sprite); })
            .ifPossible();
}

void GuildSeasonCompleteWidget::showBonus(const GuildSeasonConfig& config, GuildSeasonDivision division) {
    const auto* passive = config.passiveRewardConfigs.get(division);
    // The order matters: the config entry and its duration are checked before the duration is
    // read. The expected expiry is the season's end plus that duration, so a season that ends on
    // day 30 with 7 days of bonus needs one that expires on day 37.
    const bool hasBonus = passive && passive->passiveBonusDuration &&
                          hasBonusUntil(config.seasonEnd + passive->passiveBonusDuration->duration());
    passiveReward->setActive(hasBonus);
    // Below this line the entry and its duration are known to exist and are used without further
    // checks.
    if (!hasBonus) return;
    bonusPerksLevelLabel->setText(bonusName(getService<GuildServiceApi>().getBonusDivision(division)));
    currencyReward->setText("+" + inPercent(std::to_string(passive->passivePCBonusPct)) + " <sprite name=\"gems\">",
                            Marks::Read);
    // Tells the full length of the bonus, not what is left of it now.
    const auto lasts = TimeUtilFormatter::timeRemainingFormatApproximation(passive->passiveBonusDuration->duration());
    cashBonusLabel->setText(translate("guilds", "rewards-passive-bonus-label", {{"duration", lasts}}));
}

void GuildSeasonStageCompleteWidget::describe(Fields<GuildSeasonStageCompleteWidget>& f) {
    using C = GuildSeasonStageCompleteWidget;
    f("seasonName", &C::seasonName), f("seasonSubName", &C::seasonSubName), f("qualified", &C::qualified);
    f("divisionFront", &C::divisionFront), f("stageTitle", &C::stageTitle), f("descriptionText", &C::descriptionText);
    f("trophy", &C::trophy), f("clubPic", &C::clubPic);
}

void GuildSeasonStageCompleteWidget::SetData(const std::string& seasonId, GuildSeasonStage current,
                                             GuildSeasonStage previous, std::optional<GuildSeasonDivision> division,
                                             bool hasMissed, const GuildSeasonConfig& config, const std::string& logo) {
    seasonName->setText(translate("guilds", "season." + guildSeasonBase(seasonId) + "-title"));
    // The results belong to the stage that has ended, while the title below names the one that is
    // beginning.
    seasonSubName->setText(translate("guilds", "season-stage-results", {{"seasonStage", stageName(previous)}}));
    stageTitle->setText(stageName(current));
    // Stays hidden for a club that is out, and otherwise until its sprite arrives, so no old
    // trophy is seen.
    trophy->node().setActive(false);
    clubPic->node().setActive(hasMissed || !division);
    clubPic->setImageUrl(logo).ifPossible();
    // A missing division is treated like a miss. Returning here is what allows the division to be
    // read without a check further down.
    if (hasMissed || !division) {
        qualified->setText(translate("guilds", "season-stage-qualified-missed"));
        divisionFront->setText(translate("common", "missed"));
        descriptionText->setText(translate("guilds", "season-stage-missed-description"));
        return;
    }
    const auto* bracket = config.bracketConfigs.brackets.get(*division);
    qualified->setText(translate("guilds", "season-stage-qualified"));
    divisionFront->setText(divisionName(*division));
    // The key holds the name of the ended stage in lower case, so each stage that can end needs a
    // text of its own. The number put into it is the size of the finals, or 0 without a bracket.
    descriptionText->setText(translate("guilds", "season-stage-" + inLowerCase(enumText(previous)) + "-description",
                                       {{"amt", std::to_string(bracket ? bracket->finalsCohortSize : 0)}}));
    UISounds::playSfx("Golf_PG_Royale_WinnerFX");
    getService<GuildServiceApi>()  // what the club plays for now
        .getGuildTrophySprite(*division)
        .then(this,
              [this](const SpritePointer& sprite) {
                  trophy->node().setActive(true);
                  showAward(*trophy, sprite);
              })
        .ifPossible();
}

}
