#pragma once
#include "engine/async/Promise.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/Look.h"
#include "engine/time/Time.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/LabelWidgets.h"

namespace Game {

using namespace engine;

// The clock of a stage: a bar that empties as the time runs out, and a word before and after it. Each change is also
// told on the event bus, for records.
class BattleTimerUIController final : public Component {
public:
    void setTimerEmpty();
    void setTimerGetReady(bool instant);
    void setTimerReadyGo();
    void setTimerStart(Instant endTime, Duration duration);
    void setTimerTimesUp(bool instant);
    void pauseTimer();  // the end moves by as much as the pause lasts
    void resumeTimer();
    Label& getTimerTextMesh() { return *timerField; }

    void update() override;
    static void describe(Fields<BattleTimerUIController>& f);

private:
    void say(const char* key, bool instant);
    void setShare(float share, bool isUrgent);

    Ref<Label> timerField;
    Ref<BarLook> timerFill;
    Ref<Graphic> timerBar;
    Instant stageEndTime{};
    Duration stageDuration{};
    std::optional<Instant> pausedAt;
    std::string lastShotClockString;
    bool lockUpdates = true;
};

// The player's points in a stage. The points of a shot fly up to them, and then the total counts up.
class BattlePointsUIController final : public Component {
public:
    void setPointsUI(int stagePoints);  // at once
    // Resolves when the points have reached the total, which then counts up. A flight that is under way ends at once.
    Promise<> updatePointsUI(int targetStagePoints, int stagePoints);
    void Cleanup() { pointsTween.kill(); }

    void started() override;
    static void describe(Fields<BattlePointsUIController>& f);

private:
    Ref<Label> pointsField, pointsFieldAnim;
    Sequence pointsTween;
    Vec2 startOfFlight{0};
};

// The panels around the hole in a battle: the round and the division, which take turns, and the player's best shots
// when only a few of them count.
class BattlePanels final : public Component {
public:
    void beginStage(const std::string& division, const std::string& round);
    // `mostShots`: how many shots count. When it is 0 all of them do, and the panel about the best shots is hidden.
    void writeShots(int shots, int mostShots, int lowest);
    void show(bool isWanted);

    static void describe(Fields<BattlePanels>& f);

private:
    Ref<CanvasGroup> canvasGroup;
    Ref<TurningText> roundField;
    Ref<Label> totalShotsField, lowestShotField;
    Ref<Node> topShotHeaderContainer;
    bool isShown = true;
};

}
