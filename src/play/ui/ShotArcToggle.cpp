/*
 * Keeps a switch in step with the player's showShotArcs setting. A flip by the player changes the
 * setting, sends it to the user service and reports it, while updated settings come back through
 * showSetting.
 */
#include "play/ui/ShotArcToggle.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/EventHub.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "models/UserEvents.h"
#include "presentation/PlayParts.h"

namespace Game {

static const ComponentClass<ShotArcToggle> shotArcToggleClass("ShotArcToggle");

static std::shared_ptr<GlobalSettings> settingsOfPlayer() {
    const auto user = playerIfAny();
    return user ? user->clientSettings : nullptr;
}

void ShotArcToggle::created() {
    // Outside battles, or without settings, nothing is subscribed and the node is not activated.
    if (!PlayParts::isPlaying(GameModeKind::Battle) || !settingsOfPlayer()) return;
    node().setActive(true);
    showSetting();
    toggle->onValueChanged.subscribe(this, [this](bool) { onShotArcToggled(); });
    hear<GlobalSettingsUpdatedEvent>(this, [this](const GlobalSettingsUpdatedEvent&) { showSetting(); });
}

void ShotArcToggle::showSetting() {
    // Set silently, or the change would call onShotArcToggled and flip the setting again.
    if (const auto settings = settingsOfPlayer()) toggle->setOnSilently(settings->showShotArcs);
}

void ShotArcToggle::onShotArcToggled() {
    const auto settings = settingsOfPlayer();
    if (!settings) return;
    // Inverts the stored value instead of reading the switch, so the switch must have shown the
    // stored value before.
    settings->showShotArcs = !settings->showShotArcs;
    getService<UserServiceApi>().updateClientSettings(settings);
    AnalyticsUtils::post("change-settings", {{"SETTING", "shot_arc"},
                                             {"ACTION", settings->showShotArcs ? "shot_arcs_on" : "shot_arcs_off"}});
}

}
