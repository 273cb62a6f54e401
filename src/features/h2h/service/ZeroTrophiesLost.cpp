/*
 * Turns the configured texts into a time window, keeps it in the current world and tells whether
 * now lies within it. Each update replaces the window and sets timers for its edges, which publish
 * the configuration again.
 */
#include "features/h2h/service/ZeroTrophiesLost.h"

#include <ctime>

#include "core/services/ServiceLocator.h"
#include "core/tasks/TaskManager.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Json.h"
#include "features/h2h/H2HServiceApi.h"

namespace Game {

// Without an offset from UTC, the device's own time is meant.
static std::optional<Instant> readTime(const std::string& text) {
    if (auto instant = readInstant(text)) return instant;
    const auto asUtc = readInstant(text + "Z");
    if (!asUtc) return std::nullopt;
    const std::time_t seconds = TimeUtil::toUnixTime(*asUtc);
    std::tm local{};
    gmtime_r(&seconds, &local);
    // Lets mktime find out whether summer time applies on that date.
    local.tm_isdst = -1;
    // On a device two hours ahead of UTC, 12:00 is first read as 12:00 UTC; mktime gives 10:00
    // UTC, so two hours are taken off.
    return *asUtc + std::chrono::seconds(std::mktime(&local) - seconds);
}

ZeroTrophiesLostSchedule ZeroTrophiesLostSchedule::of(const DivoConfigs& configs) {
    const DivoConfig* config = configs.get("zeroTrophiesLostSchedule");
    if (!config) return {};
    try {
        const Json texts = readJson(config->stringVal);
        return {readTime(texts["start"].asText()), readTime(texts["end"].asText())};
    } catch (const JsonError&) {
        return {};
    }
}

void ZeroTrophiesLostSchedule::update(const DivoUpdatedEvent& event, Object* owner) {
    auto& schedule = World::current().part<ZeroTrophiesLostSchedule>();
    schedule = event.configs ? of(*event.configs) : ZeroTrophiesLostSchedule();
    if (!schedule.start || !schedule.end || !AutoPromiseTimer::instance()) return;
    // An edge that has passed gets no timer, so the repeated event doesn't set it again.
    for (Instant change : {*schedule.start, *schedule.end})
        if (const Duration left = change - TimeUtil::now(); left > Duration())
            AutoPromiseTimer::instance()->WaitFor(float(toSeconds(left))).done(owner, [] {
                getService<DivoServiceApi>().publishDivoUpdatedEvent();
            });
}

bool H2HServiceApi::isZeroTrophiesLostInEffect() {
    return World::current().part<ZeroTrophiesLostSchedule>().isInEffect(TimeUtil::now());
}

}
