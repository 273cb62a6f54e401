/*
 * Checks how a folder of JSON files becomes one game data document, and whether the sample content
 * agrees with itself. Small files written for the purpose show the joining, the compact tables and
 * the errors. The real content/gamedata is then read into GlobalGameData, and its tables are
 * followed from one to the next, out to the course texts and pictures. The last test flies the
 * clubs through the ball simulation and compares the result with the numbers on their cards.
 */
#include "server/GameDataDocument.h"

#include "core/CoreFixture.h"
#include "engine/describe/Fields.h"
#include "engine/log/Log.h"
#include "features/tournaments/Challenge.h"
#include "models/GlobalGameData.h"
#include "models/TournamentConfig.h"
#include "physics/Range.h"

using namespace Game;

namespace {

struct GameDataDocumentTest : CoreFixture {
    Folder& folder = world.part<DataFolder>();
};

// Assembles the real game data and parses it, while the log is captured to catch anything reported
// as left out. The message reads the first log line only when the check fails, and then there is
// at least one.
GlobalGameData sampleGame() {
    LogCapture log;
    auto game = fromJson<GlobalGameData>(assembleGameData(Folder("content/gamedata")));
    EXPECT_FALSE(log.contains("left out")) << log.lines.front().second;
    return game;
}
}

TEST_F(GameDataDocumentTest, TablesAreWrittenOutAndFilesJoined) {
    // A leading object in a list of rows holds fields shared by the rows after it, so both woods
    // get the type. "one" is a bare row and becomes a single object, not a list.
    folder.write(
        "a.json",
        R"({"clubs": {"columns": ["level", "tags"], "rows": {"wood": [{"type": "Wood"}, [1, ["a", "b"]], [2, []]], "one": [3, []]}}, "settings": {"limit": 5}})");
    folder.write("b.json", R"({"clubs": {"iron": []}, "settings": {"words": ["x"], "text": "as it is"}})");
    folder.write("notes.txt", "no game data");
    Json document = assembleGameData(folder);
    // The iron entry comes from b.json and joins the clubs of a.json.
    EXPECT_EQ(
        writeJson(document["clubs"]),
        R"({"wood":[{"type":"Wood","level":1,"tags":["a","b"]},{"type":"Wood","level":2,"tags":[]}],"one":{"level":3,"tags":[]},"iron":[]})");
    // Settings come out as text: the number 5 as "5", a list as its JSON in a string, and a string
    // unchanged.
    EXPECT_EQ(writeJson(document["settings"]), R"({"limit":"5","words":"[\"x\"]","text":"as it is"})");
    // The hash must depend on the content alone: the same files give it again, and a changed file
    // gives another.
    std::string hash = document["shaHash"].asText();
    EXPECT_EQ(assembleGameData(folder)["shaHash"].asText(), hash);
    folder.write("b.json", R"({"settings": {"text": "other"}})");
    EXPECT_NE(assembleGameData(folder)["shaHash"].asText(), hash);

    // In turn: an entry that a.json already has, a row with more values than columns, JSON that
    // breaks off, and a list where an object belongs. The error has to name the file, or nobody
    // would know which of them to mend.
    for (std::string_view mistake :
         {R"({"clubs": {"one": 1}})", R"({"t": {"columns": ["a"], "rows": [[1, 2]]}})", R"({"t": )", "[]"}) {
        folder.write("b.json", mistake);
        try {
            assembleGameData(folder);
            ADD_FAILURE() << mistake;
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string_view(error.what()).find("b.json"), std::string_view::npos) << error.what();
        }
    }
}

// What one table of the sample game names, another must have.
TEST_F(GameDataDocumentTest, TheSampleGameHangsTogether) {
    GlobalGameData game = sampleGame();
    auto expectHole = [&](const std::string& course, int hole) {
        auto* config = game.courseConfig.get(course);
        EXPECT_TRUE(config && (*config)->getHoleInfo(hole)) << course << " " << hole;
    };
    for (auto& [id, course] : game.courseConfig)
        for (auto& info : course->holeInfos) {
            // For hole 3 with par 4, hole-03.txt in the folder of the course's asset must contain
            // "par=4".
            auto text = Folder("content/courses/" + course->asset).read("hole-0" + std::to_string(info.hole) + ".txt");
            EXPECT_TRUE(text && text->find("par=" + std::to_string(info.par)) != std::string::npos)
                << id << " " << info.hole;
        }
    for (auto& [tour, config] : game.h2hConfig) {
        EXPECT_EQ(config->tour, tour);
        EXPECT_FALSE(config->matchConfig.regulationCourseInfo.empty());
        for (auto* holes : {&config->matchConfig.regulationCourseInfo, &config->matchConfig.tieBreakerCourseInfo})
            for (auto& hole : *holes) expectHole(hole.course, hole.hole);
    }
    auto expectReward = [&](const std::string& id) { EXPECT_TRUE(game.rewards.contains(id)) << id; };
    for (auto& [id, reward] : game.rewards) {
        EXPECT_EQ(reward.id, id);
        // The ball's id stands between six leading characters and the last dot. In "prefixdew_1.3"
        // the dot is at 11, so 11 - 6 = 5 characters are taken, which gives "dew_1".
        for (auto& pack : reward.ballPackIds)
            EXPECT_TRUE(game.ballProgressionConfig.contains(pack.substr(6, pack.rfind('.') - 6))) << pack;
    }
    for (auto& [id, track] : game.progressiveRewardTracks) std::ranges::for_each(track.rewardIds, expectReward);
    for (auto& [group, steps] : game.qSchoolGroups)
        for (auto& step : steps) expectReward(step.rewardId);
    for (auto& [id, challenge] : game.challenges) {
        for (auto& mission : challenge->missions) expectReward(mission.rewardId);
        // Looks at the first stage of the first division. A challenge without one makes at()
        // throw, which fails the test too.
        for (auto& hole : challenge->challengeTournament.tournamentConfig->divisions.at(0).stages.at(0).holeInfo)
            expectHole(hole.course, hole.hole);
    }
    for (auto& [id, bag] : game.clubBags)
        for (auto& club : bag.clubItems) EXPECT_TRUE(game.clubProgressionConfig.contains(club.clubId)) << club.clubId;
    auto expectPicture = [](const std::string& name) {
        EXPECT_TRUE(Folder("content/images").exists(name + ".png")) << name;
    };
    for (auto& [id, logo] : game.stockClubLogos) expectPicture("STOCK_LOGO_" + logo.baseUrl);
    for (auto& [id, logo] : game.stockUserLogos) expectPicture("STOCK_USER_" + logo.baseUrl);
    // A frame needs two pictures, the frame itself and its icon.
    for (auto& [id, frame] : game.frameItems)
        expectPicture("FRAME_" + frame.baseUrl), expectPicture("ICON_" + frame.baseUrl);
    for (auto& [id, ball] : game.ballProgressionConfig) EXPECT_EQ(ball->ballId, id);
    for (auto& [id, pin] : game.pinProgressionConfig) EXPECT_EQ(pin->pinId, id);
    // Counts through the enum's numbers from 0 to Crestal, so a division added after Crestal needs
    // a new upper bound here.
    for (int type = 0; type <= int(DivisionType::Crestal); ++type)
        EXPECT_NO_THROW(game.getLeagueDivision(DivisionType(type)));
    EXPECT_TRUE(game.getProgressiveRewardsPlacement());
    EXPECT_GT(game.pinsEarnedRequired(), 0);
    EXPECT_EQ(game.vipCategorySort().size(), 3u);
    EXPECT_EQ(game.chatAntiSpamSettings().size(), 2u);
    EXPECT_NO_THROW(game.inGameChatEmojis());
}

// What all others have counts as forgotten in the last one, and mini golf would get a round's holes.
TEST_F(GameDataDocumentTest, AnotherCourseBringsMiniGolfNoHoles) {
    const Folder own("content/gamedata");
    // Works on a copy, so that the real content stays as it is.
    for (auto& file : own.files()) folder.write("gamedata/" + file, *own.read(file));
    std::string courses = *own.read("courses.json");
    // Goes in right before heron's key, and the comma at its end keeps the JSON valid. The new
    // course borrows heron's asset.
    courses.insert(courses.find("\"heron\""), R"("dune": {"id": "dune", "asset": "heron", "abbr": "DU",
        "dateAdded": "2026-03-01T00:00:00Z", "metadata": {"name": "Dune"}, "holeInfo": [{"hole": 1, "par": 4}]},)");
    folder.write("gamedata/courses.json", courses);
    WrittenMistakes mistakes;
    const auto game = fromJson<GlobalGameData>(readGameData(folder.inside("gamedata"), "gamedata", mistakes));
    // The mini golf course has no holes of its own, and that must neither be reported as a mistake
    // nor be filled in from another course.
    EXPECT_EQ(mistakes.all, std::vector<std::string>());
    EXPECT_EQ(game.courseConfig.at("dune")->holeInfos.size(), 1u);
    EXPECT_TRUE(game.courseConfig.at("MG_Autumn")->holeInfos.empty());
}

// The distance on a club's card is the one that its ball flies, at every level.
TEST_F(GameDataDocumentTest, ClubsCarryWhatTheirCardsSay) {
    GlobalGameData game = sampleGame();
    Range range;
    range.addGround("Green");
    // A set level and a club type together may belong to one tuning only.
    std::set<std::pair<int, ClubType>> places;
    for (auto& tuning : game.physicsTuningsData->clubTunings)
        EXPECT_TRUE(places.emplace(tuning.setLevel, tuning.clubType).second) << tuning.id;
    auto lengthsOf = [&](auto& config) {
        for (auto& [id, levels] : config) {
            auto tuning = std::ranges::find(game.physicsTuningsData->clubTunings, id, &ClubInfo::id);
            // A failed ASSERT leaves just this lambda, which is why the lambda must return
            // nothing.
            ASSERT_NE(tuning, game.physicsTuningsData->clubTunings.end()) << id;
            for (auto& level : levels) {
                EXPECT_EQ(level->clubId, id);
                // Putters skip the flight, but they still need a tuning and matching ids.
                if (level->clubType == ClubType::Putter) continue;
                auto setup = range.setup(level->clubType);
                setup->clubParameters = ClubParameters(*tuning);
                // Has to follow the line above, which replaces all parameters and would overwrite
                // the level's own speed.
                setup->clubParameters.speed = level->initialSpeed;
                auto shot = range.simulation(setup);
                Object ears;
                float carry = 0;
                shot->onCollision.subscribe(&ears, [&](BallSimulation& ball, const BallSimulationCollide&) {
                    // Takes the first touch of the ground and ignores later bounces. A ball that
                    // never lands leaves 0 and fails the comparison below.
                    if (!carry) carry = ball.position().z / 3;
                });
                shot->advance(1);
                EXPECT_NEAR(carry, level->carryDistance, 1) << id << " " << level->level;

                // The side spin must bring a curled shot back to its line, which too much back spin prevents.
                setup->playerParameters.curl = PlayerParameters::CURL_MAX;
                auto curled = range.simulation(setup);
                Vec3 landed(0);
                curled->onCollision.subscribe(&ears, [&](BallSimulation& ball, const BallSimulationCollide&) {
                    if (!landed.z) landed = ball.position();
                });
                curled->advance(1);
                // The tolerance is in the simulation's units: 6 there are 2 on the card, as the
                // carry above is divided by 3.
                EXPECT_NEAR(landed.x, 0, 6) << id << " " << level->level;
            }
        }
    };
    lengthsOf(game.clubProgressionConfig);
}
