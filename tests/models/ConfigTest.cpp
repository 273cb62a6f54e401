/*
 * Checks the rules that the config records apply to their data: which tournament stage is active,
 * which reward tier, division or bracket a number falls into, what pins add, and how texts and
 * addresses are formed. Records are read from short JSON documents or filled by hand, and the
 * results are compared with fixed values. The tournament test also moves the fixture's clock, as
 * its answers depend on the time. Many cases sit at an edge, such as a value below the lowest tier
 * or a key that is absent.
 */
#include "PassTime.h"
#include "core/CoreFixture.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"
#include "engine/text/RichText.h"
#include "models/BattleConfig.h"
#include "models/DivisionOf.h"
#include "models/GearAttributes.h"
#include "models/GlobalGameData.h"
#include "models/GuildSeasonConfig.h"
#include "models/HoleResult.h"
#include "models/TournamentConfig.h"

using namespace Game;

namespace {
struct ConfigTest : CoreFixture {
    // Moves the fixture's clock to the given instant. The cases below are in rising order, so each
    // step goes forward from the one before.
    void at(std::string_view time) { passTimeUntil(*clock, *readInstant(time)); }
};
}

TEST_F(ConfigTest, StagesOfATournamentFollowTheClock) {
    // The tournament opens one hour before its first stage, at 09:00, and closes one day after its
    // last stage ends, at 13:00 on May 2. Between the two stages lies an hour without play.
    auto config = readJson<TournamentConfigItem>(
        R"({"openDuration":"PT1H","closeDuration":"P1D","stages":[{"startTime":"2026-05-01T10:00:00Z","endTime":"2026-05-01T11:00:00Z"},)"
        R"({"startTime":"2026-05-01T12:00:00Z","endTime":"2026-05-01T13:00:00Z"}],"entryRequirements":[{"type":"PromoCodeRule"}]})");
    struct Case {
        std::string_view time;
        int stage;
        bool isPlayable, isAccessible, hasEnded;
    };
    // 08:59 is one minute before the opening. At 11:30 the first stage is over, yet the index
    // stays 0 until the second one starts at 12:00. At 15:00 play has ended but the tournament can
    // still be opened. 13:00 on the next day is exactly the closing time and already counts as
    // closed.
    for (auto& [time, stage, isPlayable, isAccessible, hasEnded] :
         {Case{"2026-05-01T08:59:00Z", 0, false, false, false},
          {"2026-05-01T09:30:00Z", 0, false, true, false},
          {"2026-05-01T10:30:00Z", 0, true, true, false},
          {"2026-05-01T11:30:00Z", 0, false, true, false},
          {"2026-05-01T12:30:00Z", 1, true, true, false},
          {"2026-05-01T15:00:00Z", 1, false, true, true},
          {"2026-05-02T13:00:00Z", 1, false, false, true}}) {
        at(time);
        EXPECT_EQ(config.getActiveStageIndex(), stage) << time;
        EXPECT_EQ(config.isPlayable(), isPlayable) << time;
        EXPECT_EQ(config.isAccessible(), isAccessible) << time;
        EXPECT_EQ(config.hasEnded(), hasEnded) << time;
    }
    // There are two stages, so index 5 is out of range and falls back to the start of the
    // tournament.
    EXPECT_EQ(config.getStageStartTime(5), config.getStartTime());
    config.stages.clear();
    // Without stages the index is 0 as well, so a result of 0 does not prove that a stage exists.
    EXPECT_EQ(config.getActiveStageIndex(), 0);
    // P1M is a month, which has no fixed length, whereas PT1M would be a minute. Such a duration
    // refuses the whole document.
    EXPECT_THROW(readJson<TournamentConfigItem>(R"({"openDuration":"P1M","closeDuration":"P1D"})"), JsonError);
    EXPECT_THROW(readJson<BattleConfig>(R"({"joinDuration":"P1M"})"), JsonError);
    // A bonus that the document does not mention is on.
    EXPECT_TRUE(readJson<BattleConfig>(R"({"joinDuration":"PT5M"})").guildBonusEnabled);
}

TEST_F(ConfigTest, TheLaterOfTwoEqualRewardTiersCounts) {
    TournamentConfigItem::DivisionConfig division;
    for (auto [tier, adjust] : {std::pair{0, 1}, {3, 2}, {3, 3}, {5, 4}})
        division.rewardTiers.push_back({tier, adjust});
    // The highest tier not above 4 is 3. It is there twice, with 2 and then 3, and the later entry
    // wins. For 2 the tier 0 applies, and -1 lies below every tier and gives null.
    EXPECT_EQ(division.getRewardForCohortTier(4)->virtualRewardPercentAdjust, 3);
    EXPECT_EQ(division.getRewardForCohortTier(2)->virtualRewardPercentAdjust, 1);
    EXPECT_EQ(division.getRewardForCohortTier(-1), nullptr);
}

TEST_F(ConfigTest, ADivisionLeadsToItsOwnBattleAlsoAfterACopy) {
    auto battle = std::make_shared<BattleConfig>();
    battle->chatChannelId = "old";
    battle->divisions.resize(2);
    battle->divisions[1].divisionType = DivisionType::Pro;
    battle->divisions[1].windMax = 12;
    DivisionOf<BattleConfig> played(battle, DivisionType::Pro);

    // A full copy with divisions of its own, so the new wind limit of 5 does not reach the match
    // being played, which keeps 12.
    auto newer = std::make_shared<BattleConfig>(*battle);  // the schedule is renewed during the match
    newer->chatChannelId = "new";
    newer->divisions[1].windMax = 5;
    // Drops the test's own pointer. The division in play has to keep its battle alive by itself,
    // or the next two lines would read freed memory.
    battle.reset();
    EXPECT_EQ(played.config->chatChannelId, "old");
    EXPECT_EQ(played->windMax, 12);
    DivisionOf<BattleConfig> next(newer, DivisionType::Pro);
    EXPECT_EQ(next.config->chatChannelId, "new");
    EXPECT_EQ(next->windMax, 5);
    // The battle has no such division, so the result tests as false and has to be checked before
    // use.
    EXPECT_FALSE(DivisionOf<BattleConfig>(newer, DivisionType::Crestal));
}

TEST_F(ConfigTest, PointsOfClubSeasons) {
    GuildSeasonConfig season;
    // Each entry is the points and the count from which they apply, in no order. For 30 birdies
    // the highest bound reached is 10, as 50 is too high, which gives 20 points.
    season.pointsConfig.achievementPoints["birdies"] = {{30, 50}, {10, 0}, {20, 10}};
    season.pointsConfig.achievementPoints["one"] = {{7, 20}};
    EXPECT_EQ(season.pointsConfig.getAchievementPoints("birdies", 30), 20);
    // 5 is below the only bound, 20, and still earns the points of that entry. An unknown
    // achievement gives no value, which is not the same as 0.
    EXPECT_EQ(season.pointsConfig.getAchievementPoints("one", 5), 7);
    EXPECT_EQ(season.pointsConfig.getAchievementPoints("unknown", 5), std::nullopt);
    season.bracketConfigs.brackets = {{GuildSeasonDivision::BRONZE, {0, 100}},
                                      {GuildSeasonDivision::SILVER, {0, 300}},
                                      {GuildSeasonDivision::GOLD, {0, 600}}};
    // The second number of a bracket is what has to be reached: 450 is past 300 but short of 600,
    // so silver. 50 misses even the 100 of bronze and gives tin, which has no bracket here.
    EXPECT_EQ(season.bracketConfigs.getDivisionForPoints(450), GuildSeasonDivision::SILVER);
    EXPECT_EQ(season.bracketConfigs.getDivisionForPoints(50), GuildSeasonDivision::TIN);
}

TEST_F(ConfigTest, PinsRaiseStatsAndPayForDeeds) {
    StatPinProgressionItem pin;
    pin.ballModifier = BallStatType::SwingNeedleSpeed;
    pin.increaseBallAmount = 5;
    // When the pin names the needle speed itself, the percentage is taken off: 1.0 less 5% is
    // 0.95, and the text carries the same minus.
    EXPECT_FLOAT_EQ(pin.increaseValue(1.0f, BallStatType::SwingNeedleSpeed, ClubStatType::None), 0.95f);
    EXPECT_EQ(pin.getBallStatModifierString(), "-5%");
    pin.ballModifier = BallStatType::All;  // a flat one makes needles faster
    EXPECT_FLOAT_EQ(pin.increaseValue(1.0f, BallStatType::SwingNeedleSpeed, ClubStatType::None), 1.05f);
    pin.clubModifier = ClubStatType::Accuracy;
    pin.increaseClubAmount = 0.5f;
    // The club amount is added and the sum rounded, with a half going to the even number: 2 + 0.5
    // gives 2, but 3 + 0.5 gives 4. The text for it has no percent sign.
    EXPECT_EQ(pin.increaseValue(2, BallStatType::None, ClubStatType::Accuracy), 2);
    EXPECT_EQ(pin.increaseValue(3, BallStatType::None, ClubStatType::Accuracy), 4);
    pin.increaseClubAmount = -3;
    EXPECT_EQ(pin.getClubStatModifierString(), "-3");
    struct Case {
        std::string prop;
        bool isValid;
        float param;
    };
    // A prop is a name with a value in brackets. It is invalid if the name is unknown, the
    // brackets are absent or the value is no number. holeInOne works with empty brackets, and True
    // is read as 1.
    for (auto& [prop, isValid, param] : {Case{"parRelativeScore(-2)", true, -2},
                                         {"driveDistance(250.5)", true, 250.5f},
                                         {"driveDistance(far)", false, 0},
                                         {"driveDistance", false, 0},
                                         {"holeInOne()", true, 0},
                                         {"winRegulation(True)", true, 1},
                                         {"moonShot(3)", false, 0},
                                         {"", false, 0}}) {
        auto reward = readJson<PropPinReward>(writeJson(Json::object({{"prop", prop}})));
        EXPECT_EQ(reward.isValid, isValid) << prop;
        // The value is compared for valid props only, so the zeros in the invalid rows are not
        // checked.
        if (isValid) EXPECT_EQ(reward.propParam, param) << prop;
    }
}

TEST_F(ConfigTest, GameDataMergesTheLuckyShotsEquipment) {
    auto data = readJson<GlobalGameData>(
        R"({"ballProgressionConfig":{"a":{"ballId":"a","powerMult":1}},"luckyShotBallProgressionConfig":{"a":{"ballId":"a","powerMult":9},"b":{"ballId":"b"}},)"
        R"("stockClubLogos":{"x":{"logoId":"logo.club.12","baseUrl":"fox"},"y":{"logoId":"logo.club.1b"},"z":{"logoId":"7"}},)"
        R"("h2hConfig":{"3":{"tour":3,"coinCost":500}},"settings":{"vipTournamentCategorySortOrder":"[{\"categoryName\":\"gold\",\"sortPriority\":2}]"}})");
    // Both lists hold "a": the regular entry with 1 stays and the lucky shot's 9 is ignored. "b"
    // is only in the second list and is added.
    EXPECT_EQ(data.ballProgressionConfig.at("a")->powerMult, 1);
    EXPECT_TRUE(data.ballProgressionConfig.contains("b"));
    // The index is the part after the last dot: 12 for "logo.club.12". "1b" is not wholly a number
    // and gives 0, and an id without dots is read as a whole.
    EXPECT_EQ(data.stockClubLogos.at("x").logoIndex, 12);
    EXPECT_EQ(data.stockClubLogos.at("y").logoIndex, 0);
    EXPECT_EQ(data.stockClubLogos.at("z").logoIndex, 7);
    EXPECT_TRUE(data.stockClubLogos.at("x").getLogoUrl().ends_with("/STOCK_LOGO_fox.png"));
    // The purse here is twice the cost of entry: 2 x 500.
    EXPECT_EQ(data.h2hConfig.at(3)->getPurse(false), 1000);
    // This setting is a text that itself holds JSON, so it is parsed a second time.
    EXPECT_EQ(data.vipCategorySort().at(0).sortPriority, 2);
    // A setting or division that the document lacks throws instead of giving a default, so callers
    // need to know that it is there.
    EXPECT_THROW(data.pinsEarnedRequired(), std::out_of_range);
    EXPECT_THROW(data.getLeagueDivision(DivisionType::Pro), std::out_of_range);
}

TEST_F(ConfigTest, GolfHelpersAtTheirEdges) {
    EXPECT_EQ(getBallAttributeFormat(BallAttributes::Power, -5), "-5%");
    // The sign is turned round for this attribute: an increase of 5 is shown as -5%.
    EXPECT_EQ(getBallAttributeFormat(BallAttributes::WindResistence, 5), "-5%");
    EXPECT_EQ(getBallAttributeFormat(BallAttributes::WindResistence, -5), "+5%");
    // The suffix goes before the extension at the end; the ".png" inside the host name has to stay
    // as it is. Without an extension it goes to the very end, and the dot of the host does not
    // count as one.
    EXPECT_EQ(getTournamentBadgeUrl("https://img.png-host.net/a/cup.png"), "https://img.png-host.net/a/cup_icon.png");
    world.part<Game::Translation>().translate = [](auto, auto, auto&) { return "Großer Übermut"; };
    EXPECT_EQ(getBallAttributeDefinition(BallAttributes::Power), "Großer Übermut");  // in small letters, as all texts
    EXPECT_EQ(getTournamentBadgeUrl("https://host.net/a/cup"), "https://host.net/a/cup_icon");
    EXPECT_EQ(getHoleResultByParRelative(14), HoleResult::Over);
    EXPECT_EQ(getHoleResultByParRelative(-1), HoleResult::Birdie);
    EXPECT_EQ(formatCurrenyAmount(999'999), "999,999");
    EXPECT_EQ(formatCurrenyAmount(1'000'000), "1M");
    // A half is rounded away from zero, so -150 becomes -200 and not -100.
    EXPECT_EQ(RoundToNearestHundred(-150), -200);
}
