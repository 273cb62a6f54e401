#include <regex>

#include "../../Phone.h"
#include "../../server/OwnEvents.h"
#include "PassTime.h"
#include "engine/interface/Label.h"
#include "features/tournaments/hub/TournamentHubRow.h"
#include "models/User.h"

// The hub stays open while a day goes by. Sections, countdowns and badges follow the clock, also in rows that were
// scrolled away and back.
using namespace Game;

namespace {

std::string series(const std::string& name, int begins, const std::string& lasts, const std::string& config) {
    return "\"" + name + R"(": {"first": "2026-05-01T)" + (begins < 10 ? "0" : "") + std::to_string(begins) +
           R"(:00:00Z", )" + lasts + R"(, "entries": [{"name": {"en": ")" + name +
           R"("}, "holes": [[{"course": "heron", "hole": 1}], [{"course": "heron", "hole": 2}]], "config": {)" +
           config +
           R"(, "divisions": [{"divisionType": "Amateur", "cost": {"price": 250, "currency": "Virtual"}}]}}]})";
}

std::string aDay() {
    std::string all = "{";
    const std::string rounds = R"("stages": ["PT4H", "PT4H"])", hours = R"("openDuration": "PT)";
    all += series("Dawn", 6, R"("length": "PT6H")", hours + R"(2H", "closeDuration": "PT2H")") + ",";
    all += series("Cup", 6, rounds, hours + R"(1H", "closeDuration": "PT2H", "metadata": {"featured": true})") + ",";
    all += series("Trophy", 6, rounds, hours + R"(1H", "closeDuration": "PT2H")") + ",";
    all += series("Pass", 14, R"("length": "PT2H")", hours + R"(3H", "metadata": {"displayWhenIneligible": true},
                             "entryRequirements": [{"type": "CrestalPassRule", "rewardSeasonIds": ["season"]}])");
    for (int i = 1; i <= 5; ++i)
        all += "," + series("Late " + std::to_string(i), 0, R"("length": "PT)" + std::to_string(19 + i) + R"(H")",
                            hours + R"(1H")");
    return all + "}";
}

struct HubClock : testing::Test {
    OwnEvents events{"tournaments.json", aDay()};
    Phone phone{*events};

    void setClock(const char* time) {
        passTimeUntil(phone.world, *readInstant("2026-05-01T" + std::string(time) + ":00Z"));
        phone.rest(25);
    }
    // What the server would make of the player's rounds.
    void changeEntry(const std::string& id, const std::function<void(TournamentEntry&)>& change) {
        phone.asServer([&](ServerCall& call) {
            auto& data = call.player.change<User>().tournamentUserData;
            if (!data) data = std::make_shared<TournamentUserData>();
            TournamentEntry& entry = data->activeEntries[id];
            entry.tournamentId = id, entry.tournamentInstanceId = id + ".Amateur";
            change(entry);
            call.sideband().tournamentUserData = data;
        });
    }
    void endEntry(const std::string& id) {
        phone.asServer([&](ServerCall& call) {
            const auto data = call.player.change<User>().tournamentUserData;
            data->completedEntries.push_back(data->activeEntries[id]);
            data->activeEntries.erase(id);
            call.sideband().tournamentUserData = data;
        });
    }

    TournamentHubList& list() { return *phone.world.find<TournamentHubList>(); }
    // Countdowns without their seconds.
    static std::string textOf(const TournamentHubItem& row) {
        std::string all;
        for (const Label* label : row.node().findAllBelow<Label>()) {
            std::string text = label->text();
            if (text.empty() || label->node().name() == "rulesLabel") continue;
            static const std::regex timeLeft(R"((?:(\d+)h )?(\d+)m)");
            if (std::smatch parts; std::regex_match(text, parts, timeLeft))
                text = formatted("%02d:%02d", parts[1].matched ? std::stoi(parts[1]) : 0, std::stoi(parts[2]));
            all += (all.empty() ? "" : ", ") + text;
        }
        return all;
    }
    std::vector<std::string> rowsInSight() {
        std::vector<std::string> rows;
        for (auto& record : list().getData())
            if (const auto* row = list().rowOf(*record)) rows.push_back(textOf(*row));
        return rows;
    }
    // From the top to the end and back.
    std::vector<std::string> allRows() {
        std::vector<std::string> rows(list().getData().size());
        constexpr float step = 500;
        for (float top = 0; std::ranges::count(rows, "") > 0 && top < 10'000; top += step) {
            list().verticalScrollTo(top, Scrolling::AtOnce);
            phone.rest(0.2);
            for (std::size_t i = 0; i < rows.size(); ++i)
                if (const auto* row = list().rowOf(*list().getData()[i])) rows[i] = textOf(*row);
        }
        list().verticalScrollTo(0, Scrolling::AtOnce);
        phone.rest(0.2);
        return rows;
    }
};

using Stage = TournamentUserData::StageData;

}

TEST_F(HubClock, FollowsADay) {
    phone.play("TournamentWidget");
    ASSERT_TRUE(phone.shows("TournamentHubScreen")) << phone.whatIsThere();
    const auto later = [](std::initializer_list<const char*> times) {
        std::vector<std::string> rows;
        for (const char* time : times)
            rows.push_back("Late " + std::to_string(rows.size() + 1) + ", " + time + ", Entry, 250");
        return rows;
    };
    const struct {
        const char* time;
        std::function<void()> meanwhile;
        std::vector<std::string> rows, late;
        const char* pass = "";
    } moments[] = {
        {"03:58", {}, {"One round"}, later({"16:01", "17:01", "18:01", "19:01", "20:01"})},
        {"04:00",
         {},
         {"One round", "Dawn, 01:59, until it starts"},
         later({"15:59", "16:59", "17:59", "18:59", "19:59"})},
        {"05:00",
         {},
         {"Today", "00:59, Cup, until it starts", "Several rounds", "Cup, 00:59, until it starts",
          "Trophy, 00:59, until it starts", "One round", "Dawn, 00:59, until it starts"},
         later({"14:59", "15:59", "16:59", "17:59", "18:59"})},
        {"06:00",
         {},
         {"Today", "03:59, Cup, Join, 250", "Several rounds", "Cup, 03:59, Entry, 250", "Trophy, 03:59, Entry, 250",
          "One round", "Dawn, 05:59, Entry, 250"},
         later({"13:59", "14:59", "15:59", "16:59", "17:59"})},
        {"07:00",
         [this] {
             changeEntry("Cup-0", [](auto& entry) {
                 entry.activeMatch = TournamentUserData::ActiveMatchData{}, entry.stages[0] = {1, 0};
             });
             changeEntry("Trophy-0", [](auto& entry) { entry.stages[0] = {1, 1}; });
             changeEntry("Dawn-0", [](auto& entry) { entry.stages[0] = {1, 1}; });
         },
         {"Today", "02:59, Cup, Round 1 of 2, Continue round", "Several rounds", "Cup, 02:59, Under way",
          "Trophy, 02:59, Handed in", "One round", "Dawn, 04:59, Handed in"},
         later({"12:59", "13:59", "14:59", "15:59", "16:59"})},
        {"10:01",
         [this] {
             changeEntry("Cup-0", [](auto& entry) { entry.activeMatch.reset(), entry.stages[0] = {1, 1, true}; });
             changeEntry("Trophy-0", [](auto& entry) {
                 entry.stages[0] = {1, 1, true}, entry.eliminatedStageIndex = 0;
             });
         },
         {"Today", "03:58, Cup, Round 2 of 2, Join, Free", "Several rounds", "Cup, 03:58, New round, Entry, Free",
          "Trophy, 03:58, You missed the cut", "One round", "Dawn, 01:58, Handed in"},
         later({"09:58", "10:58", "11:58", "12:58", "13:58"})},
        {"12:01",
         [this] {
             changeEntry("Cup-0", [](auto& entry) { entry.stages[1] = {1, 1}; });
             endEntry("Dawn-0");
             phone.tap("closeButton");  // of the trophy, which comes back when it is over
             phone.tap("hideButton");
         },
         {"Today", "01:58, Cup, Round 2 of 2, Handed in", "Several rounds", "Cup, 01:58, Handed in", "One round",
          "Dawn, Results"},
         later({"07:58", "08:58", "09:58", "10:58", "11:58"}),
         "Pass, 01:58, With the season pass"},
        {"14:01",
         [this] { endEntry("Cup-0"), endEntry("Trophy-0"); },
         {"Today", "Results, Cup", "Several rounds", "Cup, Results", "Trophy, Results", "One round"},
         later({"05:58", "06:58", "07:58", "08:58", "09:58"}),
         "Pass, 01:58, With the season pass"},
        {"16:01", {}, {"One round"}, later({"03:58", "04:58", "05:58", "06:58", "07:58"})},
    };
    for (const auto& moment : moments) {
        SCOPED_TRACE(moment.time);
        if (moment.meanwhile) moment.meanwhile();
        setClock(moment.time);
        std::vector<std::string> rows = moment.rows;
        rows.insert(rows.end(), moment.late.begin(), moment.late.end());
        if (*moment.pass) rows.push_back("By qualification"), rows.push_back(moment.pass);
        // The rows that were read before and have come back.
        const auto inSight = rowsInSight();
        ASSERT_GE(inSight.size(), 2u);
        EXPECT_TRUE(std::equal(inSight.begin(), inSight.end(), rows.begin()));
        EXPECT_EQ(allRows(), rows);
    }
}
