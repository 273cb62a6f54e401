/*
 * Policies for repeating a test. Before each play the caller asks shouldContinuePlaying and
 * shouldRepeatTest, and plays only if both agree; afterwards it reports to handleTestComplete,
 * which moves the count and the stop flag on. Nothing sets these back, so a policy object that has
 * come to its end stays there.
 */
#pragma once

namespace Game {

// Decides how often a test is played. This never depends on whether the golfer managed the task, only on whether there
// was an error.
class PlayUntil {
public:
    virtual ~PlayUntil() = default;
    virtual const char* kind() const = 0;
    virtual bool shouldContinuePlaying() const { return !shouldStopTest; }
    virtual bool shouldRepeatTest() const = 0;
    virtual void handleTestComplete(bool testPassed, bool testGeneratedError) = 0;

protected:
    PlayUntil(bool stopOnError, int numRepeats) : numRepeats(numRepeats), stopOnError(stopOnError) {}

    // numRepeats is the number of plays in all, not of extra ones: 3 gives three plays, and 0
    // gives none.
    int numRepeats = 0, testCount = 0;
    bool shouldStopTest = false, stopOnError = false;
};

class PlayRepeat : public PlayUntil {
public:
    PlayRepeat(bool stopOnError, int numRepeats) : PlayUntil(stopOnError, numRepeats) {}
    const char* kind() const override { return "PlayRepeat"; }
    bool shouldRepeatTest() const override { return testCount < numRepeats; }
    void handleTestComplete(bool, bool testGeneratedError) override {
        ++testCount;
        shouldStopTest |= testGeneratedError && stopOnError;
    }
};

class PlayOnce final : public PlayRepeat {
public:
    explicit PlayOnce(bool stopOnError) : PlayRepeat(stopOnError, 1) {}
    const char* kind() const override { return "PlayOnce"; }
    // Stops after the first play with or without an error, so stopOnError makes no difference
    // here.
    void handleTestComplete(bool, bool) override { ++testCount, shouldStopTest = true; }
};

class PlayForever final : public PlayRepeat {
public:
    // The -1 is never compared with testCount, since shouldRepeatTest is overridden. Only an error
    // can end this, and only with stopOnError.
    explicit PlayForever(bool stopOnError) : PlayRepeat(stopOnError, -1) {}
    const char* kind() const override { return "PlayForever"; }
    bool shouldRepeatTest() const override { return true; }
};

// Repeats a test until there is an error.
class PlayFail final : public PlayUntil {
public:
    PlayFail() : PlayUntil(true, 0) {}
    const char* kind() const override { return "PlayFail"; }
    bool shouldRepeatTest() const override { return true; }
    void handleTestComplete(bool, bool testGeneratedError) override {
        ++testCount;
        shouldStopTest |= testGeneratedError;
    }
};

}
