/*
 * Sends a placement's steps, from the load to the dismissal, to the game's event bus as telemetry.
 * The small functions at the end name a step and its fields; report() adds what the steps share
 * and publishes the event. Steps of one placement are tied together by a request id, kept in the
 * world from the first reported step until one marked Row::Ends: a failed load, a failed show or a
 * dismissal.
 */
#include "features/ads/film/Placement.h"

#include "analytics/Brontel.h"
#include "engine/world/World.h"

namespace Kx::Ads::EventReport {

namespace {

using engine::Json;

struct Requests {
    std::map<const Placement*, std::string> ids;  // until the film's row of steps is over
};

// The first step makes the id and later ones find it, so user "u7" at 1700000000000 ms gets
// "u7@1700000000000" for the whole row.
std::string requestId(const Placement& placement) {
    auto& id = engine::World::current().part<Requests>().ids[&placement];
    if (id.empty()) {
        const auto now = engine::World::current().clock().utc().time_since_epoch();
        id = Configurator::current().userId + "@" +
             std::to_string(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
    }
    return id;
}

enum class Row { GoesOn, Ends };

// Reports one step. No network here says its name, so no report carries one.
void report(const Placement& placement, const char* step, const Json::Object& fields, Row row = Row::GoesOn) {
    // Leaves before requestId(), so a step that is not sent makes no id.
    if (!Configurator::current().reportsEvents || !Game::EventBusRef::instance()) return;
    Json payload =
        Json::object({{"request_id", requestId(placement)}, {"mediator", placement.MediatorName}, {"step", step}});
    // An empty placement_name is left out, but other empty fields go through, such as an empty
    // failure_reason.
    for (auto& [name, value] : fields)
        if (!(name == "placement_name" && value.asText().empty())) payload[name] = value;
    // Comes after the payload is built, so the closing step still carries the old id and the next
    // step starts a new one.
    if (row == Row::Ends) engine::World::current().part<Requests>().ids.erase(&placement);
    Game::TelemetryRecordEvent event;
    event.eventName = placement.Format == AdFormat::RewardedVideos ? "video_ad_funnel" : "interstitial_banner_funnel";
    event.payload = std::move(payload);
    Game::eventBus().Publish(event);
}

}

void RewardedVideosButtonPress(const Placement& p) {
    report(p, "press_button", {{"placement_name", p.EventReportingName}, {"ad_unit_id", p.MediatorKey}});
}
void StartLoad(const Placement& p) { report(p, "start_load", {}); }
void LoadSuccess(const Placement& p) { report(p, "end_load_success", {{"ad_unit_id", p.MediatorKey}}); }
void LoadFailure(const Placement& p, const std::string& message) {
    report(p, "end_load_failure", {{"failure_reason", message}, {"ad_unit_id", p.MediatorKey}}, Row::Ends);
}
void Show(const Placement& p) {
    report(p, "show", {{"ad_unit_id", p.MediatorKey}, {"placement_name", p.EventReportingName}});
}
void ShowFailure(const Placement& p, const std::string& message) {
    report(p, "unavailable", {{"failure_reason", message}, {"ad_unit_id", p.MediatorKey}}, Row::Ends);
}
void Click(const Placement& p) { report(p, "click", {{"ad_unit_id", p.MediatorKey}}); }
void Dismiss(const Placement& p) { report(p, "dismiss", {}, Row::Ends); }
void Reward(const Placement& p) { report(p, "reward_trigger", {{"ad_unit_id", p.MediatorKey}}); }
void RewardedVideosRewardAttribution(const Placement& p, const std::string& product, int amount) {
    report(p, "reward_attribution",
           {{"reward_product", product}, {"reward_amount", amount}, {"ad_unit_id", p.MediatorKey}});
}

}
