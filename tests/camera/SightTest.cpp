/*
 * Places the ball on the holes of the game and measures whether the camera that opens a shot shows
 * both the ball and what is played at. Each view is taken from the manager right after the cut,
 * and a place counts as seen if it falls inside the picture and no ground hides it from the eye.
 * Full shots need a share of clear views over all holes, while each putt has to be clear by
 * itself. The last test compares the drawn ball with the ground beneath it.
 */
#include <gtest/gtest.h>

#include "FilmedRound.h"
#include "camera/CameraGround.h"
#include "physics/course/AllHoles.h"
#include "physics/ground/Cup.h"
#include "presentation/course/GroundMarks.h"

using namespace Game;

namespace {

struct Seen {
    int views = 0, clear = 0;
    // A lie without any view gives 0 and not a division by zero.
    double share() const { return views ? 100.0 * clear / views : 0; }
};

// The picture that a new camera begins with.
template <class T>
View viewOf(FilmedRound& round, const std::string& name) {
    // No frame runs between the cut and the reading, so this is the very first picture; a fade-in
    // starts at its own place and does not ease over from the camera before.
    round.cameras().CutToSequence(round.make<T>(name, CamTransitionType::FADEIN));
    return round.cameras().CurrentCamera()->view();
}

// The depth is tested first, because a point behind the eye can still be projected to coordinates
// inside the picture. The edges of the picture count as seen.
bool isSeen(const View& view, const Vec3& place) {
    const Vec3 seen = view.toScreen(place);
    return seen.z > 0 && seen.x >= 0 && seen.y >= 0 && seen.x <= float(view.width) && seen.y <= float(view.height) &&
           !CameraGround::hides(view.eye, place);
}

}

// Over the ball one sees what one plays at. FILM=all looks from 30 places of each hole.
TEST(Sight, BallAndTargetAreSeenWhereverTheBallLies) {
    const int placesOfALie = filmsAll() ? 10 : 2;
    const std::pair<const char*, std::vector<TerrainType>> lies[] = {
        {"sand", {TerrainType::Bunker, TerrainType::Sand}},
        {"rough", {TerrainType::RoughShallow, TerrainType::RoughDeep}},
        {"fairway", {TerrainType::Fairway}}};
    std::map<std::string, Seen> seen;
    Seen all;
    std::string story;
    for (const CourseHole& where : allHoles) {
        Links links;
        ASSERT_TRUE(links.load(where.course, where.number));
        FilmedRound round(links, where.par());
        // Seeded with the hole's number, so each run looks from the same places and a failure can
        // be repeated.
        Random luck{std::uint64_t(where.number)};
        auto look = [&](const char* lie) {
            const Vec3 aim = round.proposedAim(), ball = round.ball.position();
            round.prepare(aim);
            const View view = viewOf<SwingCameraSequence>(round, "SwingCamera");
            // The ball is a must, but of aim and cup one is enough.
            const bool isClear = isSeen(view, ball) && (isSeen(view, aim) || isSeen(view, round.cup));
            // Below it there is room to pull it back: a third of the picture.
            EXPECT_NEAR(view.toScreen(ball).y / float(view.height), 0.35f, 0.03f) << where.course << where.number;
            // Each view counts twice, under its lie and in the total, so the table and the final
            // share come from the same numbers.
            for (Seen* one : {&seen[lie], &all}) ++one->views, one->clear += isClear;
            if (!isClear)
                story += std::string(where.course) + " " + std::to_string(where.number) + ", " + lie + " at " +
                         std::to_string(int(ball.x)) + " " + std::to_string(int(ball.z)) + "\n";
        };
        for (int tee = 0; tee < 3; ++tee) round.start(tee, 0), look("tee");
        for (const auto& [name, kinds] : lies)
            for (int i = 0; i < placesOfALie; ++i)
                if (const auto place = round.findLie(kinds, luck)) {
                    // Found places are points on the ground; raised by its radius, the ball rests
                    // on the ground and not halfway in it.
                    round.ball.placeBallAtPosition(*place + up * round.ball.getRadius());
                    round.strokes = 1;
                    look(name);
                }
    }
    for (const auto& [lie, some] : seen)
        std::printf("%-8s %4d views, %5.1f %% clear\n", lie.c_str(), some.views, some.share());
    std::printf("all      %4d views, %5.1f %% clear; least 95 %%\n%s", all.views, all.share(), story.c_str());
    EXPECT_GE(all.share(), 95) << story;
    // Guards against a good share from too few views. With 2 places for each of three lies a hole
    // gives up to 3 + 6 = 9 views and 3 + 4 = 7 are asked for on average, so a hole may lack one
    // kind of lie.
    EXPECT_GE(all.views, int(std::size(allHoles)) * (3 + 2 * placesOfALie));
}

TEST(Sight, BallAndCupAreSeenFromAllOverTheGreen) {
    const int puttsOfAHole = filmsAll() ? 40 : 8;
    int putts = 0, clear = 0;
    float flattest = 1e9f, longest = 0;
    for (const CourseHole& where : allHoles) {
        Links links;
        ASSERT_TRUE(links.load(where.course, where.number));
        FilmedRound round(links, where.par());
        Random luck{std::uint64_t(where.number)};
        for (int i = 0; i < puttsOfAHole; ++i) {
            round.start(0, i % 3);
            const float distance = luck.between(3.0f, 60.0f);
            const auto place = round.findPutt(distance, luck);
            if (!place) continue;  // the green is smaller
            ++putts;
            round.ball.placeBallAtPosition(*place + up * round.ball.getRadius());
            round.strokes = 2;
            round.prepare(round.cup);
            const View view = viewOf<PuttingSwingCameraSequence>(round, "PrePuttingSwingCamera");
            const bool isClear = isSeen(view, round.ball.position()) && isSeen(view, round.cup);
            clear += isClear;
            EXPECT_TRUE(isClear) << where.course << where.number << " from " << distance << " ft";
            // Half the cup along the line of sight: the points one radius before and beyond its
            // centre are its near and far rim.
            const Vec3 ahead = normalized(projectOnPlane(round.cup - view.eye, up)) * Cup::radius;
            const float height = view.toScreen(round.cup + ahead).y - view.toScreen(round.cup - ahead).y;
            // Scaled to a picture 1920 high, whatever the size of the view: 2 pixels in a view of
            // 960 count as 4.
            flattest = std::min(flattest, height / float(view.height) * 1920);
            longest = std::max(longest, distance);
        }
    }
    std::printf("%d putts from up to %.0f ft, %d with ball and cup in sight; the flattest cup is %.1f pixels high\n",
                putts, longest, clear, flattest);
    EXPECT_GT(flattest, 2);  // of 1920: a line has one
    // Places that were not found are skipped above, so at least half of the tries have to yield a
    // putt; with 8 per hole that is more than 4 on average.
    EXPECT_GT(putts, puttsOfAHole * int(std::size(allHoles)) / 2);
}

// Physics play with a larger one.
TEST(Sight, ABallAtRestLiesOnTheGroundAsItIsDrawn) {
    Links links;
    ASSERT_TRUE(links.load("heron", 3));
    ProposedRound round(links);
    round.start(0, 0);
    Ball& ball = *Ball::createDefaultBall();
    for (const Vec3& place : {round.cup + Vec3(6, 0, 2), round.cup - Vec3(9, 0, 9)}) {
        ball.placeBallAtPosition(round.onGround(place) + up * ball.getRadius());
        for (int i = 0; i < 3; ++i) links.world.frame();
        const Vec3 drawn = ball.node().findBelow<MeshRenderer>()->node().position();
        // The centre of the drawn ball has to be one drawn radius above the ground, although the
        // ball was placed by the radius of its physics. Where no ground is found, the height
        // counts as 0.
        EXPECT_NEAR(CameraGround::heightAbove(drawn).value_or(0), GroundMarks::Ball().radius, 0.005f);
        EXPECT_NEAR(drawn.x, ball.position().x, 1e-4f);
    }
}
