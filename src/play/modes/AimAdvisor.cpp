#include "play/modes/AimAdvisor.h"

#include "core/events/EventBus.h"
#include "core/text/Translation.h"
#include "engine/files/Preferences.h"
#include "play/input/AimMarks.h"
#include "play/input/DraggedAim.h"
#include "play/input/GolferEvents.h"
#include "play/input/ShotSetupManager.h"
#include "play/modes/GameModeManager.h"
#include "play/states/AimState.h"

namespace Game {

static const ComponentClass<AimAdvisor> aimAdvisorClass("AimAdvisor");

namespace {

const std::string windyHolesKey = "WindyHoles";
constexpr int windyHolesToLearn = 5;
constexpr float feetWorthTelling = 10, toldInSteps = 5;
// A message stays for a little longer than `toldSeconds`.
constexpr float toldSeconds = 4, sayAgainAfter = 1;
constexpr float sameAim = 1;  // feet: the ring lies on the ground, an aim may lie above

float apart(const Vec3& a, const Vec3& b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

}

AimAdvisor& AimAdvisor::of(Node& mode) {
    auto* known = mode.get<AimAdvisor>();
    return known ? *known : mode.add<AimAdvisor>();
}

void AimAdvisor::advise(Golfer& player, AimSwingState& aiming) {
    golfer = player;
    state = aiming;
    windMessage.clear();
    search.find(player, [this, before = player.shotSetupData->aimPosition](const SuggestedAim::Advice& advice) {
        take(advice, before);
    });
}

bool AimAdvisor::isAiming() const { return state && state->getAimSwingSubState() == AimSwingSubState::AIM; }

void AimAdvisor::take(const SuggestedAim::Advice& advice, const Vec3& before) {
    auto* setups = ShotSetupManager::instance();
    if (!golfer || !state || !setups || golfer->ball->isBallInMotion() || DraggedAim::isHeld()) return;
    if (state->getAimSwingSubState() == AimSwingSubState::SWING) return;
    if (apart(golfer->shotSetupData->aimPosition, before) > sameAim) return;
    ShotSetupDataModel& setup = *golfer->shotSetupData;
    setup.aimPosition = advice.aim;
    setups->autoSelectClubAndSwingType(*golfer, false, false);
    // A player who swings without aiming first gets the right power from here.
    setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, golfer->ball->position());
    GolferActiveClubChangedEvent event;
    event.golfer = golfer.get();
    eventBus().Publish(event);
    if (auto* ring = TargetAimer::current()) ring->setPosition(advice.aim);
    if (auto* grip = FDCAimer::current()) grip->setPosition(advice.aim);
    if (auto* aim = dynamic_cast<AimState*>(state->getCurrentSubState())) aim->renderShotPreviewLine();
    tellWind(advice.windCarries);
}

void AimAdvisor::tellWind(float feetToTheRight) {
    const int feet = int(std::round(std::abs(feetToTheRight) / toldInSteps) * toldInSteps);
    auto& kept = world().part<Preferences>();
    const int holes = kept.number(windyHolesKey);
    if (float(feet) < feetWorthTelling || holes >= windyHolesToLearn || GameModeManager::isReplayGameMode()) return;
    if (golfer->shotSetupData->IsTeeShot) {
        kept.set(windyHolesKey, std::int64_t(holes + 1));
        kept.save();
    }
    windMessage = translate("game", feetToTheRight < 0 ? "message.wind-to-the-left" : "message.wind-to-the-right",
                            {{"feet", std::to_string(feet)}});
    toldFor = 0;
}

void AimAdvisor::update() {
    if (windMessage.empty() || !isAiming()) return;
    const float before = toldFor;
    toldFor += world().time.delta;
    if (before == 0 || int(before / sayAgainAfter) != int(toldFor / sayAgainAfter))
        state->showAimSwingStateStatusMessage(windMessage);
    if (toldFor >= toldSeconds) windMessage.clear();
}

}
