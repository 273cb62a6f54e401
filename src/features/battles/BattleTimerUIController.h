#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/Look.h"
#include "engine/time/Time.h"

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

}
