/*
 * Checks the written content together with the code that picks from it. The first test lets
 * chooseMissions choose for a year of days, for players at each stage that matters, and holds each
 * choice against the rules of its group. The others make sure that each task has a text and that
 * the ranks of the season track pay what the pass costs.
 */
#include "features/progression/server/MissionChoice.h"

#include "features/progression/server/SeasonTrack.h"
#include "server/Calendar.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

// The type says how the file is read. Both kinds used here are keyed by the name of the series, so
// a group finds its tasks under its own name.
template <class T>
T contentOf(const char* file) {
    engine::WrittenMistakes mistakes;
    return engine::readWritten<T>(engine::Folder("content/events").read(file).value(), file, mistakes);
}
using Groups = Map<std::string, Calendar<MissionGroup>::Series>;
using Tasks = Map<std::string, std::vector<MissionTask>>;

// Finds the task an item was made from by its action. The item has to come from this very list,
// because the result of the search is used unchecked; the reference lives as long as the list.
const MissionTask& taskOf(const std::vector<MissionTask>& tasks, const AchievementConfig::Item& item) {
    return *std::ranges::find(tasks, item.action, &MissionTask::action);
}

}

// On each tour, and with each step of the school that comes after the one which opens the missions.
TEST(MissionChoice, AYearOfDaysAndWeeksIsPossibleForEverybody) {
    const auto groups = contentOf<Groups>("missions.json");
    const auto tasks = contentOf<Tasks>("tasks.json");
    GameServer server;
    const auto& school = gameDataOf(server).qSchoolGroups.at("standard");
    // The first step that opens the seasons. Players before it get no missions, so the loop begins
    // there.
    const auto seasons = std::ranges::find_if(
        school, [](auto& step) { return std::ranges::count(step.unlocks, QSchoolUnlock::Seasons) > 0; });
    ASSERT_NE(seasons, school.end());
    // A group has to last exactly until the next one starts. The day counting below relies on it
    // when it takes the remainder of day by length.
    for (auto& [series, group] : groups)
        EXPECT_EQ(group.interval->duration(), group.length->duration()) << series << ": one follows the other";
    for (auto last = seasons; last != school.end(); ++last)
        for (int tour = 1; tour <= 6; ++tour) {
            SCOPED_TRACE(last->id + ", tour " + std::to_string(tour));
            std::set<QSchoolUnlock> open;
            // What is open adds up over the steps, so this gathers the unlocks from the first step
            // up to and including the last one reached.
            for (auto step = school.begin(); step != std::next(last); ++step)
                open.insert(step->unlocks.begin(), step->unlocks.end());
            MissionPlayer player{
                .tour = tour, .entryFee = 100, .isOpen = [&](auto what) { return open.contains(what); }};
            // Begins anew for each step and tour, so that one combination gives the same choices
            // whatever ran before it.
            Random random(7);
            for (int day = 0; day < 366 && !testing::Test::HasFailure(); ++day)
                for (auto& [series, group] : groups) {
                    const MissionGroup& entry = group.entries[0];
                    // Whole days, such as 1 for a daily group and 7 for a weekly one.
                    const int length = int(group.length->duration() / 24h);
                    // Goes on at the first day of a group and on each fifth day. With a length of
                    // 7 these are the days 0, 5, 7, 10, 14 and so on.
                    if (day % length && day % 5) continue;  // also somebody who comes in the middle of it
                    MissionPlayer onThatDay = player;
                    // The days that are left: on day 10 of a group of 7 days it is 7 - 3 = 4.
                    onThatDay.days = length - day % length;
                    onThatDay.isInTheMiddle = day == 0;
                    if (!entry.leadsAround) onThatDay.lately.clear();
                    const auto chosen = chooseMissions(entry, tasks.at(series), onThatDay, random);
                    // One item for each wanted task and in the same order, which the comparison of
                    // the kinds below needs.
                    ASSERT_EQ(chosen.size(), entry.tasks.size());
                    std::set<std::string> actions, places;
                    for (std::size_t i = 0; i < chosen.size(); ++i) {
                        const MissionTask& task = taskOf(tasks.at(series), chosen[i]);
                        const std::string what = series + " on day " + std::to_string(day) + ": " + task.action;
                        // The insertion fails for a second one, so no action may appear twice in a
                        // group; the next line asks the same of the places, but just for groups
                        // that lead around.
                        EXPECT_TRUE(actions.insert(task.action).second) << what;
                        EXPECT_TRUE(places.insert(task.leadsTo).second || !entry.leadsAround) << what;
                        EXPECT_TRUE(!task.needs || open.contains(*task.needs)) << what;
                        EXPECT_FALSE(onThatDay.lately.contains(task.action)) << what;
                        EXPECT_EQ(task.kind, entry.tasks[i].kind) << what;
                        EXPECT_GT(chosen[i].amountRequired, 0) << what;
                        // A perDay of 0 sets no limit. Otherwise the amount has to fit the time
                        // left: with 2 a day and 4 days left it is at most 8.
                        EXPECT_TRUE(!task.perDay || chosen[i].amountRequired <= task.perDay * onThatDay.days) << what;
                        EXPECT_GT(chosen[i].rewards.at(0).rewardSeasonPoints, 0) << what;
                    }
                    // Remembers the last choice alone, so an action is barred from the next one
                    // and may return after that.
                    if (entry.leadsAround) player.lately = actions;
                }
        }
}

// What a new kind of task can lack.
TEST(MissionChoice, EachTaskSaysWhatToDo) {
    const auto texts = readJson<Map<std::string, std::string>>(*Folder(".").read("content/Data/Localization/en.lang"));
    for (auto& [series, tasks] : contentOf<Tasks>("tasks.json"))
        for (auto& task : tasks) {
            // A cumulative task has the plain key with its action; another type adds a dash and
            // its own name, since it needs other words.
            std::string key = "achievements.item-desc-" + task.action;
            if (task.actionType != AchievementActionType::Cumulative)
                key += "-" + std::string(enumText(task.actionType));
            EXPECT_TRUE(texts.contains(key)) << series << ": " << key;
        }
}

// Each rank pays something to everybody and something to players with the pass; the ranks up to the vault pay that
// back.
TEST(SeasonTrack, EachRankPaysOnBothSides) {
    GameServer server;
    const SeasonTrack track = writtenTrack(server);
    const auto& rewards = gameDataOf(server).rewards;
    ASSERT_EQ(track.ranks.size(), 40u);
    EXPECT_EQ(track.vaultIndex, 29);
    int gemsOfPass = 0, coursePins = 0;
    for (auto& rank : track.ranks) {
        EXPECT_GT(rank.pointsRequired, 0) << rank.stage;
        ASSERT_TRUE(rewards.contains(rank.standardRewardId)) << rank.standardRewardId;
        coursePins += rewards.at(rank.standardRewardId).masteryPins;
        ASSERT_TRUE(rewards.contains(rank.premiumRewardId)) << rank.premiumRewardId;
        // Adds up the gems on the side of the pass, up to and including the vault.
        if (rank.stage <= track.vaultIndex) gemsOfPass += rewards.at(rank.premiumRewardId).premium;
    }
    EXPECT_GT(coursePins, 0) << "pins.mastery.info-body promises some";
    // The price of the pass is the second column of its first row. Raising it in the store file
    // without raising the gems in the track makes this test fail.
    const auto goods = engine::readJson(engine::Folder("content/store").read("goods.json").value());
    EXPECT_GE(gemsOfPass,
              std::as_const(goods)["seasonPass"]["rows"].as<Json::List>()->at(0).as<Json::List>()->at(1).asInt());
}
