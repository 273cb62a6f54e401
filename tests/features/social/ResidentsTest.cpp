/*
 * Holds the residents, golfers whom the server makes up, to what players could notice: places,
 * trophies, scores, names, bags, profiles and coins. Their figures are asked for at an instant or
 * for a named occasion, so several tests ask the same thing twice, on two servers or at two times,
 * and compare. Tests of the rules step a bare GameServer from a fixed monday; those of what the
 * client sees use a Phone and must let time pass before its promises have values. Bounds are wide
 * where chance has a part, and exact where two answers must be the same.
 */
#include "Phone.h"
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/leaderboards/server/CoinsBoard.h"
#include "features/social/UserInfoManager.h"
#include "features/social/server/SocialPage.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

const Instant monday = *readInstant("2027-01-04T12:00:00Z");

// Puts every standing into one text, so that two servers are compared by one comparison of
// strings. The order of the residents counts, too.
std::string standingsOn(GameServer& server) {
    std::string all;
    for (const Resident& each : allResidents(server)) {
        const Resident::Standing at = each.standing(server.now());
        all += formatted("%s %s %d %d %d\n", each.id.c_str(), each.name.c_str(), at.tour, at.division, at.trophies);
    }
    return all;
}

// Counts the residents at each place. A place where nobody stands has no key at all, so the number
// of keys tells how many places are taken, and a reader must not use at() without looking first.
struct Counts {
    std::map<int, int> tours, divisions;
    explicit Counts(GameServer& server) {
        for (const Resident& each : allResidents(server)) {
            const Resident::Standing at = each.standing(server.now());
            ++tours[at.tour], ++divisions[at.division];
        }
    }
};

// The map is sorted by place, so the columns run from the lowest place to the highest.
std::string line(const std::map<int, int>& counts) {
    std::string text;
    for (auto& [place, count] : counts) text += formatted("%5d", count);
    return text;
}

}

// Each week some rise and others sink, by one division at most; all together stay as they are.
TEST(Residents, AreTheSameOnAServerThatSleptForAYear) {
    // Both servers begin at the same instant. From then on one is stepped and asked about every
    // day, the other is stepped once a week, and their residents must not differ.
    GameServer awake, asleep;
    awake.step(monday), asleep.step(monday);
    const Counts first(awake);
    ASSERT_EQ(first.tours.size(), gameDataOf(awake).h2hConfig.size());
    ASSERT_EQ(first.divisions.size(), gameDataOf(awake).leagueDivisions.size());
    for (auto& counts : {first.tours, first.divisions})
        for (auto& [place, count] : counts) EXPECT_GE(count, 100) << "too few for a tournament at place " << place;
    std::printf("tours     %s\ndivisions %s\n", line(first.tours).c_str(), line(first.divisions).c_str());

    std::map<std::string, int> divisions;
    for (int week = 0; week <= 52; ++week) {
        // Seven steps of 25 hours, from 0 to 150, so that each comes at another hour of the day.
        // For week 1 they begin at monday itself and end before the next one, to which both
        // servers are then stepped.
        for (int hours = 0; hours < 7 * 24; hours += 25) {
            awake.step(monday + std::chrono::weeks(week) - 7 * 24h + std::chrono::hours(hours));
            // Choosing residents, playing a hole and drawing a random number must leave no trace
            // in the standings; the server that sleeps does none of this.
            residents(awake, "a day", awake.now(), 10);
            allResidents(awake)[std::size_t(week)].strokes({1, 4}, "a day");
            awake.random.next();
        }
        awake.step(monday + std::chrono::weeks(week)), asleep.step(monday + std::chrono::weeks(week));
        ASSERT_EQ(standingsOn(awake), standingsOn(asleep)) << "week " << week;

        int moved = 0;
        for (const Resident& each : allResidents(awake)) {
            const int now = each.standing(awake.now()).division;
            // In week 0 the map is still empty, and a look at it would give division 0 for each
            // resident. That week only fills it.
            if (week > 0) {
                moved += now != divisions[each.id];
                ASSERT_LE(std::abs(now - divisions[each.id]), 1) << each.id << " in week " << week;
            }
            divisions[each.id] = now;
        }
        // There are 3000 residents, so more than three in ten have to change their division each
        // week.
        EXPECT_TRUE(week == 0 || moved > 900) << "only " << moved << " have moved in week " << week;
        const Counts counts(awake);
        // A place that has become empty counts as 0. With 300 residents at first, 30 + 60 = 90 may
        // be gained or lost, so 210 to 390 will do.
        for (auto& [before, now] : {std::pair(first.tours, counts.tours), {first.divisions, counts.divisions}})
            for (auto& [place, count] : before)
                EXPECT_NEAR(now.count(place) ? now.at(place) : 0, count, 30 + count * 0.2) << "week " << week;
        // Prints a line after 13, 26, 39 and 52 weeks, for whoever wants to see how the numbers
        // drift.
        if (week % 13 == 0 && week > 0)
            std::printf("week %2d   %s\n          %s, %d moved\n", week, line(counts.tours).c_str(),
                        line(counts.divisions).c_str(), moved);
    }
}

TEST(Residents, WinAndLoseWithinTheirHoursOnly) {
    GameServer server;
    server.step(monday);
    int changes = 0;
    for (int number = 0; number < 300; ++number) {
        const Resident& each = allResidents(server)[std::size_t(number)];
        int before = each.trophies(monday);
        for (Instant when = monday; when < monday + 3 * 24h; when += 5min) {
            const int now = each.trophies(when);
            if (now != before) {
                // A change that is seen now happened at some time in the last five minutes, and
                // the resident may have left since. So it is enough to have been up at either end
                // of the step.
                EXPECT_TRUE(each.isUp(when) || each.isUp(when - 5min)) << each.id << " at " << toText(when);
                ++changes;
            }
            before = now;
        }
    }
    // 300 residents over 3 days: more than 900 changes are wanted. Two matches within one step
    // count as one change at most, so this rather counts too few.
    EXPECT_GT(changes, 300 * 3) << "less than a match a day";
}

TEST(Residents, ScoreBetterFromDivisionToDivision) {
    GameServer server;
    server.step(monday);
    const int pars[] = {4, 4, 3, 5, 4, 4, 3, 4, 5};
    struct Sum {
        double rounds = 0, total = 0, squares = 0, feet = 0;
        // Both start outside of what nine holes can give, so the first round replaces them. The
        // pars add up to 36 and a hole takes from 1 to par + 4 strokes, so a round lies between
        // -27 and +36.
        int best = 99, worst = -99;
    };
    std::map<int, Sum> scores;
    for (const Resident& each : allResidents(server))
        for (int round = 0; round < 10; ++round) {
            const std::string occasion = "round " + std::to_string(round);
            Sum& sum = scores[each.standing(monday).division];
            int over = 0;
            for (int hole = 1; hole <= 9; ++hole) {
                const int par = pars[hole - 1];
                const Resident::Score score = each.strokes({hole, par}, occasion);
                ASSERT_GE(score.strokes, 1);
                // On a par 4 this allows 1 to 8 strokes.
                ASSERT_LE(score.strokes, par + 4);
                ASSERT_GT(score.feet, 0);
                // The same hole on the same occasion must give the same score however often it is
                // asked for. One round of each resident is enough to see that.
                if (round == 0) {
                    const Resident::Score again = each.strokes({hole, par}, occasion);
                    ASSERT_EQ(again.strokes, score.strokes);
                    ASSERT_EQ(again.feet, score.feet);
                }
                over += score.strokes - par, sum.feet += score.feet / 9;
            }
            // The sum of the squares is kept beside the sum itself, so that the spread can be told
            // later without keeping each round.
            ++sum.rounds, sum.total += over, sum.squares += over * over;
            sum.best = std::min(sum.best, over), sum.worst = std::max(sum.worst, over);
        }
    // Higher than any mean, so the lowest division passes. After the loop it holds the mean of the
    // highest one.
    double before = 99;
    for (auto& [division, sum] : scores) {
        // The spread is the root of the mean square less the square of the mean. Rounds of +2 and
        // +6 have the mean 4 and the mean square 20, so the spread is the root of 20 - 16, which
        // is 2.
        const double mean = sum.total / sum.rounds, spread = std::sqrt(sum.squares / sum.rounds - mean * mean);
        std::printf("division %2d: %+5.1f over nine holes, most within %.1f, from %+d to %+d; ties at %.0f feet\n",
                    division, mean, spread, sum.best, sum.worst, sum.feet / sum.rounds);
        // The map goes from the lowest division upwards, and each must be better by more than half
        // a stroke: after a mean of 8.0 the next has to be below 7.5.
        EXPECT_LT(mean, before - 0.5) << "division " << division;
        EXPECT_GT(spread, 1.5) << "no good and bad days";
        before = mean;
    }
    EXPECT_NEAR(scores.begin()->second.total / scores.begin()->second.rounds, 8, 1);
    EXPECT_NEAR(before, -7, 1);
}

TEST(Residents, HaveNamesThatPlayersCouldHave) {
    GameServer server;
    std::set<std::string> names, pictures;
    std::map<std::string, int> languages;
    for (const Resident& each : allResidents(server)) {
        EXPECT_EQ(refusalOfName(each.name), nullptr) << each.name;
        // Names are compared in lower case, so two that differ only in capitals count as the same.
        EXPECT_TRUE(names.insert(inLowerCase(each.name)).second) << each.name << " exists twice";
        // A name that comes back unchanged is not too long for the limit of 14.
        EXPECT_EQ(NameUtil::trimToLength(each.name, 14), each.name);
        EXPECT_FALSE(each.id.starts_with(UserInfoManager::BotPrefix));
        pictures.insert(each.picture);
        ++languages[each.language];
    }
    EXPECT_EQ(names.size(), 3000u);
    EXPECT_GE(pictures.size(), 60u);
    // The picture's path loses its first character before it is looked up in the content folder.
    for (auto& picture : pictures) EXPECT_TRUE(Folder("content").exists(picture.substr(1))) << picture;
    for (const char* language : {"en", "de", "ja"}) EXPECT_GT(languages[language], 500) << language;
}

TEST(Residents, AreChosenByWhereTheyStandThen) {
    GameServer server;
    server.step(monday);
    // Is given the standing at the instant asked about, not the one at the server's present time.
    auto inThird = [](const Resident&, const Resident::Standing& then) { return then.division == 3; };
    const auto chosen = residents(server, "cup 7", monday, 20, inThird);
    ASSERT_EQ(chosen.size(), 20u);
    for (auto* each : chosen) EXPECT_EQ(each->standing(monday).division, 3);
    server.step(monday + 24h * 40);
    // The list holds pointers, so being equal means the very same residents in the same order. The
    // server is 40 days further on, but the occasion and its instant are the same.
    EXPECT_EQ(residents(server, "cup 7", monday, 20, inThird), chosen) << "when one asks later";
    EXPECT_NE(residents(server, "cup 8", monday, 20, inThird), chosen);
    // Asking for more than there are gives a shorter list; it is not filled up with residents from
    // other divisions.
    EXPECT_LT(residents(server, "cup 7", monday, 9999, inThird).size(), 1000u) << "only those who fit";
}

TEST(Residents, HaveAWholeBag) {
    GameServer server;
    for (int number : {0, 1, 2, 3, 4, 5, 6, 7}) {
        const Inventory inventory = allResidents(server)[std::size_t(number)].inventory();
        const InventoryBag& bag = inventory.selectedBag();
        // A set drops doubles, so eight types at the end mean that no kind of club is missing
        // because another is there twice.
        std::set<ClubType> types;
        for (auto& id : bag.selectedClubIds) {
            auto& levels = gameDataOf(server).clubProgressionConfig.at(id);
            types.insert(levels.front()->clubType);
            // The list has one entry for each level, so its length is the highest level that a
            // club can have.
            EXPECT_LE(inventory.clubs.at(id)->level, int(levels.size()));
        }
        EXPECT_EQ(types.size(), 8u);
        EXPECT_TRUE(inventory.balls.contains(bag.selectedBallId));
        // An empty id stands for a place without a pin, which is allowed.
        for (auto& pin : bag.selectedPinIds) EXPECT_TRUE(pin.empty() || inventory.pins.contains(pin)) << pin;
    }
}

// The client learns nothing of them; and a page adds to what is seen of players and residents alike.
TEST(Residents, AreSeenAsPlayersAre) {
    GameServer server;
    // Both listeners have to be there before the phone asks. They write into the answer while the
    // server is putting it together.
    server.hear<SummaryAsked>([](ServerCall&, const SummaryAsked& asked) { asked.summary.battleWins = 7; });
    server.hear<SocialInfoAsked>([](ServerCall&, const SocialInfoAsked& asked) {
        // Only for a resident is this set, so the listener can tell the two kinds apart.
        asked.info.guildId = asked.resident ? "resident's" : "player's";
    });
    Phone phone(server);
    const Resident& resident = allResidents(server)[17];
    auto shown = UserInfoManager::instance()->getSocialUserInfoData(resident.id);
    auto stranger = UserInfoManager::instance()->getSocialUserInfoData("player-099999");
    auto summary = getService<UserServiceApi>().getUserSummary(resident.id);
    auto own = getService<UserServiceApi>().getUserSummary(phone.user()->id);
    // The four requests are under way together. Their values may be read only once the answers
    // have come, which the next line makes sure of.
    phone.rest(2);
    ASSERT_TRUE(shown.isResolved() && stranger.isResolved() && summary.isResolved() && own.isResolved());
    EXPECT_EQ(shown.value().name, resident.name);
    EXPECT_EQ(shown.value().guildId, "resident's");
    EXPECT_TRUE(shown.value().imageUrl.ends_with(resident.picture)) << shown.value().imageUrl;
    // An id that belongs to nobody still gets an answer, with a name that stands for the unknown.
    EXPECT_EQ(stranger.value().name, UserInfoManager::UNKNOWN_NAME);
    const Resident::Standing standing = resident.standing(server.now());
    EXPECT_EQ(summary.value().totalTrophies(), standing.trophies);
    EXPECT_EQ(summary.value().division, standing.division);
    EXPECT_EQ(summary.value().battleWins, 7);
    EXPECT_EQ(own.value().battleWins, 7);
    EXPECT_EQ(own.value().userId, phone.user()->id);
}

// Nobody loses trophies on the first tour, and each match won there brings six.
TEST(Residents, HaveWonAsManyMatchesAsTheirTrophiesTell) {
    Phone phone;
    std::vector<Promise<UserSummary>> beginners;
    for (const Resident& each : allResidents(phone.server))
        if (each.standing(phone.server.now()).trophies < 6 && beginners.size() < 40)
            beginners.push_back(getService<UserServiceApi>().getUserSummary(each.id));
    phone.rest(3);
    EXPECT_GE(beginners.size(), 10u);
    for (auto& beginner : beginners) {
        EXPECT_LE(beginner.value().h2hGamesWon, 30);
        // Someone with 5 trophies must have won at least one match; someone with none need not
        // have won any.
        EXPECT_GE(beginner.value().h2hGamesWon * 6, beginner.value().totalTrophies());
    }
}

// What one reads in a profile can be true together, and nothing that was reached is taken back. Only who sinks to the
// first tour has won as few matches as the trophies there tell.
TEST(Residents, HaveLivedTheLifeThatTheirProfileTells) {
    GameServer server;
    server.step(monday);
    // The matches that all steps of the school ask for together. Nobody can have played fewer and
    // be where the residents are.
    int schooling = 0;
    for (auto& step : gameDataOf(server).qSchoolGroups.at("standard")) schooling += step.h2hRequired;
    std::map<std::string, UserSummary> before;
    // Checks one profile by itself and then against the last look at the same resident, which it
    // replaces at the end. The first look has nothing to compare with.
    const auto look = [&](const std::string& id) {
        const UserSummary now = *summaryOf(server.callOf(server.addPlayer("ada")), id);
        EXPECT_GE(now.h2hGamePlayed, schooling) << id << " plays in tournaments and battles";
        // With 45 trophies at least 8 wins are needed, as 7 bring only 42. From 60 trophies on,
        // ten wins are enough for this check.
        EXPECT_GE(now.h2hGamesWon * 6, std::min(now.totalTrophies(), 60)) << id;
        // Together with the check above this leaves one number only: 20 trophies mean 4 wins,
        // since 24 is at least 20 and less than 26.
        if (now.totalTrophies() < 30) EXPECT_LT(now.h2hGamesWon * 6, now.totalTrophies() + 6) << id << ": none is lost";
        EXPECT_GE(now.birdies, 9) << id << " may have had as many in a round today";
        EXPECT_GE(now.coinsWon, CoinsBoard::coinsOf(*findResident(server, id), PlayedIn::Battle, server.now(),
                                                    LeaderboardSpan::WEEKLY))
            << id;
        const auto known = before.find(id);
        if (known != before.end()) {
            // Pointers to members, so that one loop can compare figures that may grow or stay but
            // not fall.
            for (auto figure :
                 {&UserSummary::h2hGamePlayed, &UserSummary::birdies, &UserSummary::eagles, &UserSummary::holesInOne,
                  &UserSummary::battleWins, &UserSummary::battleFinalRoundsReached, &UserSummary::maxDivisionReached})
                EXPECT_GE(now.*figure, known->second.*figure) << id;
            // Below 30 trophies the wins follow from the trophies again, so after sinking they may
            // be fewer than before. Wins and coins are compared only above that.
            if (now.totalTrophies() >= 30) {
                EXPECT_GE(now.h2hGamesWon, known->second.h2hGamesWon) << id;
                EXPECT_GE(now.coinsWon, known->second.coinsWon) << id;
            }
            EXPECT_GE(now.achievementBadges.size(), known->second.achievementBadges.size()) << id;
        }
        before[id] = now;
    };
    // Each is counted from monday and not from the one before, and they grow, so the server's time
    // does not run backwards.
    for (const Duration later : {0h, 24h, 24h * 7, 24h * 31, 24h * 200}) {
        server.step(monday + later);
        EXPECT_FALSE(server.attempt("profiles", [&] {
            // Every tenth resident, which makes 300 profiles at each of the five times.
            for (std::size_t i = 0; i < allResidents(server).size(); i += 10) look(allResidents(server)[i].id);
        }));
    }
}

// Otherwise players would pass many golfers on the board of all time, or fall behind them, without a stroke.
TEST(Residents, HaveWonNoOtherSumOfCoinsWhenAWeekEnds) {
    GameServer server;
    const Instant end = *readInstant("2027-01-11T04:00:00Z");
    for (const Resident& each : allResidents(server)) {
        const auto coinsAt = [&](Instant when) {
            return CoinsBoard::coinsOf(each, PlayedIn::Tournament, when, LeaderboardSpan::ALL_TIME);
        };
        // The last second of the old week and the first instant of the new one. No match fits in
        // between, so the sum may hardly differ.
        const auto before = coinsAt(end - 1s), after = coinsAt(end);
        ASSERT_GE(after, before) << each.id;
        // One in a thousand and one more is allowed: 50,000 coins before may be 50,051 at most
        // after.
        ASSERT_LE(after, before + before / 1000 + 1) << each.id;
    }
}
