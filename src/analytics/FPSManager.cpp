/*
 * Measures frame times and memory use while the game runs. FPSManager only counts in update, and
 * works out averages when getFPSData is called, over the time since the last reset.
 * SystemMetricsManager samples memory at intervals and keeps the peak until it is reset.
 */
#include "analytics/FPSManager.h"

#include "core/AssetUtil.h"
#include "engine/text/PlainText.h"
#include "engine/tween/Tween.h"

namespace Game {

namespace {
const ComponentClass<FPSManager> fpsManagerClass("FPSManager");
const ComponentClass<SystemMetricsManager> systemMetricsManagerClass("SystemMetricsManager");
constexpr Seconds settleTime = 3s;  // time to wait after a pause
}

std::string FPSManager::FPSData::ToString() const {
    return formatted(
        "FPSData: interval=%.0fs avgFrameTime=%.1fms averageFPS=%.1f longestFrame=%.1fms numHitches=%d "
        "hitchThreshold=%.0fms",
        intervalMilliseconds / 1000, averageFrameTimeMilliseconds, averageFPS, longestFrameMilliseconds, numHitches,
        hitchThresholdMilliseconds);
}

void FPSManager::created() {
    SceneBehaviourSingleton::created();
    resetFPSCounters();
}

void FPSManager::update() {
    const float frame = world().time.realDelta;
    ++frameCount;
    longestFrame = std::max(longestFrame, frame);
    // Eight frames at 60 per second are about 133 ms, so a frame of 150 ms is a hitch and one of
    // 100 ms is not.
    if (frame > hitchThresholdSeconds) ++numHitches;
}

void FPSManager::resetFPSCounters() {
    lastIntervalStart = world().time.real;
    frameCount = numHitches = 0;
    longestFrame = 0;
}

FPSManager::FPSData FPSManager::getFPSData(WhenDone whenDone) {
    FPSData data;
    // For example, 30 s with 1500 frames give 30000 ms, an average of 20 ms and 50 frames per
    // second.
    data.intervalMilliseconds = float((world().time.real - lastIntervalStart) * 1000);
    // Without a frame, both averages stay 0 and nothing is divided by zero.
    if (frameCount > 0) data.averageFrameTimeMilliseconds = data.intervalMilliseconds / float(frameCount);
    if (data.averageFrameTimeMilliseconds > 0) data.averageFPS = 1000 / data.averageFrameTimeMilliseconds;
    data.longestFrameMilliseconds = longestFrame * 1000;
    data.numHitches = numHitches;
    if (whenDone == WhenDone::resets) resetFPSCounters();
    return data;
}

void FPSManager::applicationPaused(bool isPaused) {
    // The late reset also discards what was counted before the pause.
    if (!isPaused) callLater(this, settleTime, [this] { resetFPSCounters(); }).onRealTime();
}

void SystemMetricsManager::created() {
    SceneBehaviourSingleton::created();
    updateHighWaterMemoryMetrics();
}

void SystemMetricsManager::update() {
    if (world().time.real >= nextLook) updateHighWaterMemoryMetrics();
}

void SystemMetricsManager::updateHighWaterMemoryMetrics() {
    // Counted from now, not from the time that was due, so a long frame is not followed by several
    // samples in a row.
    nextLook = world().time.real + 1;
    currentMemoryUsed = AssetUtil::bytesInUse();
    memoryHighWaterMark = std::max(memoryHighWaterMark, currentMemoryUsed);
}

void SystemMetricsManager::resetHighWaterMemoryMetrics() {
    memoryHighWaterMark = 0;
    // Measures at once, so the new peak starts at the current use and not at 0.
    updateHighWaterMemoryMetrics();
}

}
