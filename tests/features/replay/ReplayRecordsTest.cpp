/*
 * Checks the JSON form of replay records, which has to stay readable for replays that are already
 * stored. Each sample is read through a pointer to its base class, where "type" chooses the class,
 * and written again to the very same text. Reading alone leaves old forms as they are; upToDate
 * turns them into the present ones, and the third test compares the results. The last test makes
 * sure that an unknown step does not spoil the rest of a shot.
 */
#include <gtest/gtest.h>

#include "core/math/MathUtil.h"
#include "features/replay/ReplayShotData.h"
#include "play/input/SwingEvents.h"

using namespace Game;

// Stored replays and streams have these names.
TEST(ReplayRecords, ReadAndWriteEachStepOfAShot) {
    // The comparison is by text, so the order of the keys and the way numbers are written count: a
    // time of 1 must not come back as 1.0. The fractions here, such as 0.25 and 12.5, are exact in
    // binary and so come back with the same digits; 0.1 held as a float might not. Old forms such
    // as DragBallUpdate and DragBallUpdate2 stand beside DragBallUpdate3, because each is still a
    // type of its own that must be read.
    const std::vector<std::string> steps{
        R"({"type":"ShotStarted","time":0})",
        R"({"type":"ShotComplete","time":9.5})",
        R"({"type":"GoToSwing","time":1})",
        R"({"type":"GoToAim","time":1})",
        R"({"type":"GoToPutting","time":1})",
        R"({"type":"TakeShot","time":1})",
        R"({"type":"FlyByStart","time":1})",
        R"({"type":"FlyByComplete","time":1})",
        R"({"type":"PreAimMessage","time":1,"messageType":"readySetGo","message":"a","holdTime":6,"headerMessage":"b","headerHoleParLabel":"c"})",
        R"({"type":"DragBallStart2","time":1,"position":{"x":1,"y":2,"z":0}})",
        R"({"type":"DragBallUpdate3","time":1,"position":{"x":1,"y":2,"z":0}})",
        R"({"type":"DragBallEnd","time":1})",
        R"({"type":"TargetPositionUpdate","time":1,"pos":{"x":1,"y":2,"z":3},"fdc":{"x":4,"y":5,"z":6},"end":true})",
        R"({"type":"TargetRadiusUpdate","time":1,"rad":12.5})",
        R"({"type":"NeedleAttributeUpdate","time":1,"ns":2,"os":0.5,"op":20})",
        R"({"type":"NeedlePositionUpdate","time":1,"p":0.25,"m":-50,"M":50,"a":true})",
        R"({"type":"SelectBall","time":1,"ballId":"dew"})",
        R"({"type":"SelectPin","time":1,"pinIds":["oak",""]})",
        R"({"type":"BallAdjustBegin","time":1})",
        R"({"type":"BallAdjustEnd","time":1})",
        R"({"type":"BallChangeBegin","time":1})",
        R"({"type":"PinChangeBegin","time":1})",
        R"({"type":"BallChangeSelect","time":1,"ballId":"dew"})",
        R"({"type":"DecrementEvent","time":1,"showingPins":[true,false,true],"showBallDecrement":true})",
        R"({"type":"BallSelectPreview","time":1,"ballId":"dew"})",
        R"({"type":"BallPreview","time":1,"ballId":"dew","opening":true})",
        R"({"type":"BallSortUpdate","time":1,"ascending":true,"sortFilterIndex":2})",
        R"({"type":"BallScrollUpdated","time":1,"scrollPos":0.5})",
        R"({"type":"ClubChangeScreenToggle","time":1,"open":true})",
        R"({"type":"ClubScrollUpdated","time":1,"scrollPos":0.5})",
        R"({"type":"ClubChangeToggleClubInfo","time":1,"clubId":"oak","open":true})",
        R"({"type":"ClubChangeInfoSelect","time":1,"selectedClubIds":["ash","oak"]})",
        R"({"type":"ClubChangeInfoUpgrade","time":1,"updatedInventoryClub":{"clubId":"oak","level":3,"upgradePoints":7}})",
        R"({"type":"PinChangeSelect","time":1,"pinIds":["","oak"]})",
        R"({"type":"PinPreview","time":1,"pinId":"oak","opening":true})",
        R"({"type":"PinSortUpdate","time":1,"sortFilterIndex":2,"tabIndex":1})",
        R"({"type":"PinScrollUpdated","time":1,"scrollPos":0.5})",
        R"({"type":"PracticePinModalToggle","time":1,"showing":true})",
        R"({"type":"PracticePinModeToggle","time":1,"showing":true,"holeAttempt":2})",
        R"({"type":"SideSpinUpdate","time":1,"amount":-0.5})",
        R"({"type":"ForwardSpinUpdate","time":1,"amount":0.5})",
        R"({"type":"InputZoomUpdate","time":1,"delta":0.5})",
        R"({"type":"InputRotationUpdate","time":1,"delta":0.5})",
        R"({"type":"InputPanUpdate2","time":1,"delta":{"x":1,"y":2,"z":3}})",
        R"({"type":"ApproachShotDataUpdate","time":1,"score":70,"topX":3})",
        R"({"type":"GIRShotDataUpdate","time":1,"tieBreakerScore":70,"gir":"SUCCEEDED"})",
        R"({"type":"DragBallStart","time":1,"position":{"x":1,"y":2,"z":3},"mouse2Aimer":{"x":4,"y":5,"z":6}})",
        R"({"type":"DragBallUpdate","time":1,"position":{"x":1,"y":2,"z":3}})",
        R"({"type":"DragBallUpdate2","time":1,"position":{"x":1,"y":2,"z":3},"mouse2Aimer":{"x":4,"y":5,"z":6}})",
        R"({"type":"InputPanUpdate","time":1,"delta":{"x":1,"y":2,"z":3}})",
    };
    // Holds views, not copies, while each step is gone at the end of its turn of the loop. So
    // name() has to give text that outlives the step.
    std::set<std::string_view> kinds;
    for (const std::string& step : steps) {
        const auto read = readJson<std::shared_ptr<ReplayUserAction>>(step);
        ASSERT_TRUE(read) << step;
        EXPECT_EQ(writeJson(read), step);
        kinds.insert(read->name());
    }
    // Compares with the number of registered subtypes, so a new kind of step fails here until it
    // has a sample above. A second sample of the same kind does not help, as the set counts it
    // once.
    EXPECT_EQ(kinds.size(), engine::detail::familyOf<ReplayUserAction>()->subtypes.size());
}

TEST(ReplayRecords, ReadAndWriteWhatIsSeenBetweenTheShots) {
    // No count guards this list, unlike the one for steps: a new action has to be added by hand to
    // be tested. The same rule of exact text holds, also for the order of the percentiles and the
    // form of the times.
    const std::vector<std::string> actions{
        R"({"type":"GameModeStarted","time":0})",
        R"({"type":"GameModeEnded","time":900.5})",
        R"({"type":"TournamentReadyGo","time":1})",
        R"({"type":"TournamentLoadHole","time":1,"holeIndex":2,"division":"Pro","startingPin":1,"stageIndex":0})",
        R"({"type":"TournamentPracticeHoleComplete","time":1,"holeIndex":2,"finalShotIndex":4,"holeAttempt":1})",
        R"({"type":"TournamentRestartHole","time":1,"holeIndex":2,"finalShotIndex":4,"holeAttempt":1})",
        R"({"type":"BattleStageIntroSetData","time":1,"stage":2,"secondsPerRound":60,"cutLine":5,"finalStage":false})",
        R"({"type":"BattleTimerEmpty","time":1})",
        R"({"type":"BattleTimerGetReady","time":1})",
        R"({"type":"BattleTimerReadyGo","time":1})",
        R"({"type":"BattleShowTimer","time":1,"stageEndTime":"2026-05-03T10:01:00Z","stageDuration":"0:00:01:00"})",
        R"({"type":"BattlePointsUpdate","time":1,"targetStagePoints":950,"stagePoints":400})",
        R"({"type":"BattleTimerTimesUp","time":1})",
        R"({"type":"PlacementMeterUpdate","time":1,"numPlayers":24,"currentRank":3,"previousRank":5,"minPlacementRank":12})",
        R"({"type":"RoundResultStatsUpdate","time":1,"score":950,"shots":4,"holeOuts":1,"totalFeetFromPin":12.5,"averageShotTime":4.5,"scorePercentiles":{"5":100,"95":1900}})",
    };
    for (const std::string& action : actions) {
        const auto read = readJson<std::shared_ptr<ReplayGameAction>>(action);
        ASSERT_TRUE(read) << action;
        EXPECT_EQ(writeJson(read), action);
    }
}

TEST(ReplayRecords, BringOlderStepsUpToDate) {
    // Each case gives an old step, the text it must have once up to date, and the offset it must
    // carry in memory. The third one reads a DragBallUpdate with mouse2Aimer 4, 5, 6: its new text
    // has only the position, but the object still holds Vec3(4, 5, 6). In the fourth, the nulls in
    // mouse2Aimer become an empty offset, not a vector of NaN. The second has no position at all,
    // and that is written as three nulls.
    const struct {
        const char *older, *now;
        std::optional<Vec3> offset;  // from the grip to the finger
    } cases[] = {
        {R"({"type":"DragBallStart","time":2,"position":{"x":1,"y":2,"z":3},"mouse2Aimer":{"x":4,"y":5,"z":6}})",
         R"({"type":"DragBallStart2","time":2,"position":{"x":1,"y":2,"z":3}})",
         {}},
        {R"({"type":"DragBallStart","time":2})",
         R"({"type":"DragBallStart2","time":2,"position":{"x":null,"y":null,"z":null}})",
         {}},
        {R"({"type":"DragBallUpdate","time":2,"position":{"x":1,"y":2,"z":3},"mouse2Aimer":{"x":4,"y":5,"z":6}})",
         R"({"type":"DragBallUpdate3","time":2,"position":{"x":1,"y":2,"z":3}})", Vec3(4, 5, 6)},
        {R"({"type":"DragBallUpdate2","time":2,"position":{"x":1,"y":2,"z":3},"mouse2Aimer":{"x":null,"y":null,"z":null}})",
         R"({"type":"DragBallUpdate3","time":2,"position":{"x":1,"y":2,"z":3}})",
         {}},
        {R"({"type":"InputPanUpdate","time":2,"delta":{"x":1,"y":2,"z":3}})",
         R"({"type":"InputPanUpdate2","time":2,"delta":{"x":1,"y":2,"z":3}})",
         {}},
    };
    for (auto& [older, now, offset] : cases) {
        const auto step = readJson<std::shared_ptr<ReplayUserAction>>(older)->upToDate();
        ASSERT_TRUE(step) << older;
        EXPECT_EQ(writeJson(step), now);
        // Only drag updates have their offset checked; for starts and pans the cast gives null,
        // and the column in the table has no effect.
        if (auto* drag = dynamic_cast<const BallDragUpdateEvent*>(step.get()))
            EXPECT_EQ(drag->mouse2Aimer, offset) << older;
        // The new text is read once more to see that a missing position survives storing: null for
        // x, y and z must come back as NaN, and 1, 2, 3 must not. Only drag starts are checked for
        // this.
        const auto again = readJson<std::shared_ptr<ReplayUserAction>>(now);  // no place stays none
        if (auto* drag = dynamic_cast<const BallDragStartEvent*>(again.get()))
            EXPECT_EQ(MathUtil::isVectorNaN(drag->position), std::string(now).find("null") != std::string::npos);
    }
}

// A step that a later version has added is left out, and the shot plays without it.
TEST(ReplayRecords, DoWithoutStepsThatNobodyKnows) {
    // "Whistle" is a type that is not registered, placed between two known ones, so that a reader
    // which stops at it would lose TakeShot as well.
    const auto shot = readJson<ReplayShotData>(
        R"({"userId":"Ada","gameModeData":{"type":"TournamentReplayGameModeData","tournamentName":"Open"},
            "userActions":[{"type":"ShotStarted","time":0},{"type":"Whistle","time":1},{"type":"TakeShot","time":2}]})");
    // Two, not three with a null among them: whoever plays the shot can go through the list
    // without meeting a gap. The step at time 2 has moved up to index 1, so the order is kept.
    ASSERT_EQ(shot.userActions.size(), 2u);
    EXPECT_EQ(shot.userActions[1]->time, 2);
    // The game mode data is chosen by its own "type" too, and here the event's name comes from
    // tournamentName.
    EXPECT_EQ(shot.gameModeData->eventName(), "Open");
}
