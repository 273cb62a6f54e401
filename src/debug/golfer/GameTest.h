/*
 * Defines what a computer golfer is asked to do and how often. A `GameTest` joins a course, an
 * optional repeat policy and a task, and the abstract classes between it and the concrete tests
 * offer the task through getters, so that a caller need not know whether values are fixed or
 * drawn. `handleInit` comes before those getters are used, because it may replace the values. A
 * policy counts finished plays in `handleTestComplete`, and its two questions are answered from
 * that count and a stop flag.
 */
#pragma once
#include "debug/golfer/CourseTestInfo.h"

namespace Game {

// Decides how often a test is played. This never depends on whether the golfer managed the task, only on whether there
// was an error.
class PlayUntil {
public:
    virtual ~PlayUntil() = default;
    virtual const char* kind() const = 0;
    // Depends on the stop flag alone, whatever the count says. No policy clears the flag again, so
    // a stop is final.
    virtual bool shouldContinuePlaying() const { return !shouldStopTest; }
    // Asks whether the number of plays allows another one. It does not look at the stop flag, so
    // both questions must be asked.
    virtual bool shouldRepeatTest() const = 0;
    virtual void handleTestComplete(bool testPassed, bool testGeneratedError) = 0;

protected:
    PlayUntil(bool stopOnError, int numRepeats) : numRepeats(numRepeats), stopOnError(stopOnError) {}

    // The progress belongs to the object and is never reset here. Two tests that share one policy
    // through its pointer would count their plays together.
    int numRepeats = 0, testCount = 0;
    bool shouldStopTest = false, stopOnError = false;
};

class PlayRepeat : public PlayUntil {
public:
    PlayRepeat(bool stopOnError, int numRepeats) : PlayUntil(stopOnError, numRepeats) {}
    const char* kind() const override { return "PlayRepeat"; }
    // `numRepeats` is the total number of plays, not of extra ones. With 3, the counts 1 and 2
    // after the first two plays allow another, and 3 does not.
    bool shouldRepeatTest() const override { return testCount < numRepeats; }
    void handleTestComplete(bool, bool testGeneratedError) override {
        ++testCount;
        // Uses `|=` so that a later play without an error cannot undo a stop.
        shouldStopTest |= testGeneratedError && stopOnError;
    }
};

class PlayOnce final : public PlayRepeat {
public:
    explicit PlayOnce(bool stopOnError) : PlayRepeat(stopOnError, 1) {}
    const char* kind() const override { return "PlayOnce"; }
    // Stops after the first play with or without an error. The count of 1 then also reaches
    // `numRepeats`, so both questions are answered with no.
    void handleTestComplete(bool, bool) override { ++testCount, shouldStopTest = true; }
};

class PlayForever final : public PlayRepeat {
public:
    explicit PlayForever(bool stopOnError) : PlayRepeat(stopOnError, -1) {}
    const char* kind() const override { return "PlayForever"; }
    // Needed because a count is never below -1, so the inherited comparison would refuse every
    // repeat. An error ends the test only if `stopOnError` is set.
    bool shouldRepeatTest() const override { return true; }
};

// Repeats a test until there is an error.
class PlayFail final : public PlayUntil {
public:
    // Behaves like `PlayForever(true)` but reports another kind. The repeat number plays no part,
    // as `shouldRepeatTest` ignores it.
    PlayFail() : PlayUntil(true, 0) {}
    const char* kind() const override { return "PlayFail"; }
    bool shouldRepeatTest() const override { return true; }
    void handleTestComplete(bool, bool testGeneratedError) override {
        ++testCount;
        shouldStopTest |= testGeneratedError;
    }
};

// Properties that some tests have. The runner checks for them.
struct ISingleShotTest {};
// Has no virtual function, so `dynamic_cast` can find it from a `GameTest` pointer but cannot lead
// from it back to the test.
struct IStartPositionOnTeeTest {};
struct IMultipleShotTest {
    virtual ~IMultipleShotTest() = default;
    virtual int getDesiredStrokes() const = 0;
};

// A test for the computer golfer: what it must do, and where. Distances are in feet.
class GameTest {
public:
    CourseTestInfo courseTestInfo;
    std::shared_ptr<PlayUntil> playUntilCondition;  // none: the test is played once
    Vec3 initialPosition{0};

    virtual ~GameTest() = default;
    virtual const char* kind() const = 0;
    // Puts together what all tests share and ends with `ownText`, so a new kind only supplies its
    // own part.
    std::string ToString() const;  // one line, for reports
    // Called when the hole is there.
    virtual void handleInit() { courseTestInfo.handleInit(); }
    virtual void handleStart() {}
    virtual void handleComplete() {}

    // Each concrete class must implement this itself, since `toJson(*this)` sees only the type of
    // the class in which it is written.
    virtual Json written() const = 0;  // does not name the kind of test
    // Throws JsonError.
    static std::shared_ptr<GameTest> read(const Json& json);

protected:
    GameTest() = default;
    GameTest(CourseTestInfo courseTestInfo, std::shared_ptr<PlayUntil> playUntilCondition)
        : courseTestInfo(std::move(courseTestInfo)), playUntilCondition(std::move(playUntilCondition)) {}
    virtual std::string ownText() const = 0;

    // A template because each concrete test has its own `Fields` type. The keys are part of the
    // JSON format and must keep their spelling, including the capital in "InitialPosition".
    template <class T>
    static void describeBase(Fields<T>& f) {
        f("course", &T::courseTestInfo);
        f.property("playUntilCondition", &T::writtenPolicy, &T::readPolicy);
        f("InitialPosition", &T::initialPosition);
    }
    std::optional<Json> writtenPolicy() const;
    void readPolicy(std::optional<Json> json);
};

// --- one shot from a given place

class SingleShotLocationTest : public GameTest, public ISingleShotTest {
public:
    virtual Vec3 getLocation() const = 0;

protected:
    using GameTest::GameTest;
};

class FixedSingleShotLocationTest : public SingleShotLocationTest {
public:
    FixedSingleShotLocationTest() = default;
    FixedSingleShotLocationTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, const Vec3& ballStartLocation,
                                const Vec3& ballEndLocation);

    const char* kind() const override { return "FixedSingleShotLocationTest"; }
    // Stays the same through every `handleInit`, though the course may still change its pin and
    // tee unless it is locked too.
    Vec3 getLocation() const override { return ballStartLocation; }
    Vec3 getEndLocation() const { return ballEndLocation; }  // 0,0,0 means the cup
    Json written() const override { return toJson(*this); }
    static void describe(Fields<FixedSingleShotLocationTest>& f);

protected:
    std::string ownText() const override;
    Vec3 ballStartLocation{0}, ballEndLocation{0};
};

class RandomAroundSingleShotLocationTest final : public FixedSingleShotLocationTest {
public:
    RandomAroundSingleShotLocationTest() = default;
    RandomAroundSingleShotLocationTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until,
                                       const Vec3& ballStartLocation, const Vec3& ballEndLocation,
                                       float maxDistanceFromPoint, bool isLocked);

    const char* kind() const override { return "RandomAroundSingleShotLocationTest"; }
    // The given point itself until a random start is picked. A locked test never picks one by itself.
    Vec3 getLocation() const override { return drawnStart.value_or(ballStartLocation); }
    // Draws even if the test is locked, as only `handleInit` looks at the lock.
    void setNewLocation();
    void handleInit() override;
    // Looks the same as the inherited version but is required: that one would write a
    // `FixedSingleShotLocationTest` and drop `isLocked` and `maxDistanceFromPoint`.
    Json written() const override { return toJson(*this); }
    static void describe(Fields<RandomAroundSingleShotLocationTest>& f);

private:
    std::string ownText() const override;
    // A flag of this class alone. Unlike the other random tests, it does not derive from
    // `ILockableTest`.
    bool isLocked = false;
    float maxDistanceFromPoint = 0;
    // Empty until the first draw, so that any drawn place, even 0,0,0, can be told from none.
    std::optional<Vec3> drawnStart;
};

// The first three demand both valid ground and a terrain. `ANYWHERE` drops the border check as
// well, but there must still be ground below the point.
enum class GameTestLocationType { GREEN_ONLY, FAIRWAY_ONLY, ALL_GRASS, ANYWHERE_VALID, ANYWHERE };

class RandomSingleShotTestTest final : public SingleShotLocationTest, public ILockableTest {
public:
    RandomSingleShotTestTest() = default;
    RandomSingleShotTestTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, GameTestLocationType locationType,
                             bool isLocked);

    const char* kind() const override { return "RandomSingleShotTestTest"; }
    Vec3 getLocation() const override { return location; }  // 0,0,0 until a place is picked
    void setNewLocation();  // on the current hole; throws std::runtime_error if it has no such ground
    void handleInit() override;
    Json written() const override { return toJson(*this); }
    static void describe(Fields<RandomSingleShotTestTest>& f);

private:
    std::string ownText() const override;
    GameTestLocationType locationType{};
    // Not written to JSON, so a locked test that is read again picks a new place on its first
    // start.
    Vec3 location{0};
};

// --- a hole in a number of strokes

class StrokePlayTest : public GameTest, public IStartPositionOnTeeTest, public IMultipleShotTest {
protected:
    using GameTest::GameTest;
};

class FixedStrokePlayTest final : public StrokePlayTest {
public:
    FixedStrokePlayTest() = default;
    FixedStrokePlayTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, int desiredStrokes);

    const char* kind() const override { return "FixedStrokePlayTest"; }
    int getDesiredStrokes() const override { return desiredStrokes; }
    Json written() const override { return toJson(*this); }
    static void describe(Fields<FixedStrokePlayTest>& f);

private:
    std::string ownText() const override;
    int desiredStrokes = 0;
};

class RandomStrokePlayTest final : public StrokePlayTest, public ILockableTest {
public:
    RandomStrokePlayTest() = default;
    RandomStrokePlayTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, int minBelowPar, int maxOverPar,
                         bool isLocked);

    const char* kind() const override { return "RandomStrokePlayTest"; }
    int getDesiredStrokes() const override { return desiredStrokes; }
    // The fewest strokes that can be drawn, with `maxPar` as the most, both included. The two
    // settings are amounts and not signed scores: par 5 with 2 below and 1 over gives 3..6.
    int minPar() const { return courseTestInfo.par - minBelowPar; }
    int maxPar() const { return courseTestInfo.par + maxOverPar; }
    void setNewDesiredStrokes();
    void handleInit() override;
    Json written() const override { return toJson(*this); }
    // Runs after the members are filled in, since the draw needs the par and both limits. The
    // drawn number is not written, so reading the same JSON twice may give different strokes, even
    // for a locked test.
    void afterRead() { setNewDesiredStrokes(); }
    static void describe(Fields<RandomStrokePlayTest>& f);

private:
    std::string ownText() const override;
    int minBelowPar = 0, maxOverPar = 0, desiredStrokes = 0;
};

// --- one shot that comes to rest between two distances from the cup

class TieBreakerTest : public GameTest, public IStartPositionOnTeeTest, public ISingleShotTest {
public:
    // The nearest distance from the cup at which the ball may come to rest; `getMaxDistance` is
    // the farthest.
    virtual float getMinDistance() const = 0;
    virtual float getMaxDistance() const = 0;

protected:
    using GameTest::GameTest;
};

class FixedTieBreakerTest final : public TieBreakerTest {
public:
    FixedTieBreakerTest() = default;
    FixedTieBreakerTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, float minDistance, float maxDistance);

    const char* kind() const override { return "FixedTieBreakerTest"; }
    float getMinDistance() const override { return minDistance; }
    float getMaxDistance() const override { return maxDistance; }
    Json written() const override { return toJson(*this); }
    static void describe(Fields<FixedTieBreakerTest>& f);

private:
    std::string ownText() const override;
    float minDistance = 0, maxDistance = 0;
};

class RandomTieBreakerTest final : public TieBreakerTest, public ILockableTest {
public:
    // Used in two ways: as the bounds of one draw in the constructor, and as the pair of drawn
    // limits in `drawn`.
    struct Range {
        float min = 0, max = 0;
    };
    RandomTieBreakerTest() = default;
    RandomTieBreakerTest(CourseTestInfo info, std::shared_ptr<PlayUntil> until, Range toHole, Range fromHole,
                         bool isLocked);

    const char* kind() const override { return "RandomTieBreakerTest"; }
    float getMinDistance() const override { return drawn.min; }
    float getMaxDistance() const override { return drawn.max; }
    void setNewDistances();
    void handleInit() override;
    Json written() const override { return toJson(*this); }
    // Without this, a locked test read from JSON would keep both limits at zero, because
    // `handleInit` skips the draw.
    void afterRead() { setNewDistances(); }
    static void describe(Fields<RandomTieBreakerTest>& f);

private:
    std::string ownText() const override;
    float minToHoleDistance = 0, maxToHoleDistance = 0, minFromHoleDistance = 0, maxFromHoleDistance = 0;
    // Its `min` comes from the "to hole" bounds and its `max` from the "from hole" bounds, so it
    // is not a part of either range.
    Range drawn;
};

}
