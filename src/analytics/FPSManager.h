#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Measures how smoothly the game runs, usually during one shot: it counts frames and hitches, and keeps the longest
// frame.
class FPSManager : public SceneBehaviourSingleton<FPSManager> {
public:
    static constexpr float hitchThresholdSeconds = 8 / 60.0f;  // the length of eight frames

    struct FPSData {
        static constexpr float hitchThresholdMilliseconds = hitchThresholdSeconds * 1000;
        float intervalMilliseconds = 0, averageFrameTimeMilliseconds = 0, averageFPS = 0, longestFrameMilliseconds = 0;
        int numHitches = 0;
        std::string ToString() const;
    };
    enum class WhenDone { goesOn, resets };
    FPSData getFPSData(WhenDone whenDone);
    void resetFPSCounters();

    void created() override;
    void update() override;
    void applicationPaused(bool isPaused) override;  // frames right after a pause do not count

private:
    double lastIntervalStart = 0;  // seconds of real time
    int frameCount = 0, numHitches = 0;
    float longestFrame = 0;
};

// Measures how much memory the game uses, and the highest value since the hole began. It measures once a second.
class SystemMetricsManager : public SceneBehaviourSingleton<SystemMetricsManager> {
public:
    std::int64_t currentMemoryUsed = 0, memoryHighWaterMark = 0;  // bytes
    void resetHighWaterMemoryMetrics();

    void created() override;
    void update() override;

private:
    void updateHighWaterMemoryMetrics();
    double nextLook = 0;
};

}
