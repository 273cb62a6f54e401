/*
 * Turns events heard during play into one record per shot, and sends the same data to spectators
 * as it comes in. The caller starts the recorder first and then names the player, since starting
 * clears the player's id. After that a shot's start opens a record, later actions are stamped by
 * that record's clock and appended, and its completion closes the shot, while the record stays
 * until it is forgotten. The optional shot ties this together: without it no record is found and
 * actions are dropped.
 */
#include "features/replay/service/ReplayRecorder.h"

#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/picture/Scenery.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/record/ReplayUserActions.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/states/GameState.h"
#include "play/states/PuttingState.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

namespace {

double realTime() { return World::current().time.real; }

// The ring also goes along with a putt, where nobody sees it.
bool isUnseen(const ReplayUserAction& action) {
    if (typeid(action) != typeid(TargetPositionUpdate) && typeid(action) != typeid(TargetRadiusUpdate)) return false;
    const auto* states = GameStateManager::instance();
    return states && dynamic_cast<const PuttingState*>(states->getCurrentState());
}

ReplayCourseConfig presentHole() {
    const auto& settings = *GolfGameSettings::instance();
    const auto course = courseOfAsset(settings.currentCourseAssetName);
    const std::string name = course ? course->getName() : settings.currentCourseAssetName;
    const auto* assets = AssetManager::instance();
    return {settings.currentCourseAssetName,
            name,
            settings.currentHoleNumber,
            settings.currentHolePar,
            settings.startingPin,
            settings.startingTee,
            assets ? assets->getManifestId() : -1};
}

// The drags of an aim are measured on this screen.
ReplayDeviceData thisDevice() {
    const Vec2 screen = World::current().part<Scenery>().screenSize();
    return {Device::current().operatingSystem(), Device::current().model(), int(screen.y), int(screen.x)};
}

// How far the ball went; of one that dropped, the score.
std::string valueOf(const ReplayShotData& shot) {
    const ShotReplayDataModel& flight = *shot.shotReplayData;
    if (!flight.sunk) return GolfTextUtil::getFormattedDistance(flight.results.distanceTravelled(), false);
    // shotIndex counts from zero: holing out with shotIndex 2 on a par 4 gives 2 + 1 - 4 = -1, and
    // with shotIndex 3 it gives 0, shown as E.
    const int toPar = shot.shotIndex + 1 - shot.courseConfig->par;
    return toPar == 0 ? "E" : std::to_string(toPar);
}

std::string nameOf(const ReplayShotData& shot) {
    const std::string club(enumText(shot.shotSetupData->clubParameters.clubType));
    return translate("replay", "default-shot-name",
                     {{"clubType", translate("inventory", "clubtype-" + club)}, {"value", valueOf(shot)}});
}

}

// --- from the beginning of a mode to its end

void ReplayRecorder::startup(std::shared_ptr<const ReplayGameModeData> gameMode) {
    // Drops the subscriptions of an earlier start, so that no action is heard twice. It also
    // clears the player's id, so startRecording has to follow. With a null mode the recorder
    // simply stays off.
    shutdown();
    if (!gameMode) return;
    mode = std::const_pointer_cast<ReplayGameModeData>(gameMode);  // nobody changes it; records can only hold it so
    hearAll<ReplayUserAction>(this, [this](const std::shared_ptr<ReplayUserAction>& action) { take(action); });
    hear<SetupInitialShotEvent>(this, [this](const SetupInitialShotEvent& event) { beginAim(event); });
    hear<GameModeShotSetupEvent>(this, [this](const GameModeShotSetupEvent& event) { finishFlight(event); });
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        if (event.inventoryBall) noteBall(event.inventoryBall->ballId);
    });
    hear<SelectedGamePlayPinEvent>(this, [this](const SelectedGamePlayPinEvent& event) {
        if (!shot || event.lockedIn) return;
        auto action = std::make_shared<UserActions::SelectPin>();
        action->pinIds = event.getPinIds();
        add(action);
    });
}

void ReplayRecorder::shutdown() {
    if (EventBusRef::instanceValid()) eventBus().Unsubscribe(this);
    if (auto* hub = EventHub::instance()) hub->unsubscribe(this);
    forgetAll();
    round.end();
    mode = nullptr;
    localUserId.clear();
}

void ReplayRecorder::startRecording(const std::string& userId) {
    forgetAll();
    localUserId = userId;
}

void ReplayRecorder::pause() {
    // The pause lasts until the next action is appended, because reading the clock sets it going
    // again. Outside a shot there is nothing to pause.
    if (Recording* recording = present()) recording->clock.pause(realTime());
}

// --- the records

std::shared_ptr<ReplayShotData> ReplayRecorder::find(const ShotOfRound& wanted) const {
    for (const Recording& each : recordings)
        if (each.data->place() == wanted) return each.data;
    return nullptr;
}

// An empty shot equals no place, so this gives null between shots. The pointer leads into the
// vector and must not be kept across anything that adds or erases recordings.
ReplayRecorder::Recording* ReplayRecorder::present() {
    for (Recording& each : recordings)
        if (each.data->place() == shot) return &each;
    return nullptr;
}

void ReplayRecorder::forget(const ShotOfRound& last) {
    // The attempt plays no part: forgetting shotIndex 1 on hole index 3 removes shots 0 and 1 of
    // that hole from every attempt, and leaves shot 2 and the other holes alone.
    std::erase_if(recordings, [&](const Recording& each) {
        return each.data->eventHoleIndex == last.holeIndex && each.data->shotIndex <= last.shotIndex;
    });
}

void ReplayRecorder::forgetAll() {
    ongoing.clear();
    recordings.clear();
    shot.reset();
}

std::shared_ptr<ReplayShotData> ReplayRecorder::newRecord(const ShotOfRound& place) const {
    const auto* played = GolfGameModeBaseDriver::running();
    const Golfer* golfer = played ? played->getGolfer() : nullptr;
    if (!mode || !golfer || !golfer->inventoryBall || !played->clubs()) return nullptr;
    auto made = std::make_shared<ReplayShotData>(localUserId, place.shotIndex, shotVersion);
    made->eventHoleIndex = place.holeIndex, made->holeAttempt = place.holeAttempt;
    made->gameModeData = mode;
    made->courseConfig = presentHole();
    made->deviceData = thisDevice();
    made->hasBannerAds = BannerAdsChannel::hasAds();
    made->inventory = played->clubs()->clone();
    made->maxTrophyCount = golfer->totalMaxTrophies;
    const auto user = users.getUser();
    if (user) made->maxDivisionReached = user->leagueUserData->maxDivisionIdReached;
    return made;
}

// A shot that begins a second time keeps its record, with a new clock.
bool ReplayRecorder::open(const ShotStartedEvent& event) {
    // Between recordings localUserId is empty, and without the first test an event with an empty
    // user id would match it.
    if (localUserId.empty() || event.userId != localUserId) return false;
    shot = {event.holeIndex, event.holeAttempt, event.shotIndex};
    const bool isNew = !present();
    if (isNew) {
        const auto made = newRecord(*shot);
        if (!made) {
            shot.reset();
            return false;
        }
        recordings.push_back({made, {}});
    }
    // Looked up afresh, since push_back may have moved the recordings in memory.
    Recording& recording = *present();
    const Golfer& golfer = *GolfGameModeBaseDriver::running()->getGolfer();
    recording.data->startingBallId = presentBallId = golfer.inventoryBall->ballId;
    recording.data->startingPinIds = golfer.getEquippedPinIds().value_or(std::vector<std::string>());
    // Sent once the ball and pins are filled in, and only for a new record, so a shot that begins
    // again is not announced twice.
    if (isNew) round.send<InitializeSpectatorShotPacket>(*recording.data);
    // Steps still waiting belong to what came before this start and would otherwise get times from
    // the new clock.
    ongoing.clear();
    recording.clock.start(realTime());
    return true;
}

// Those who watch the shot place the ball by this.
void ReplayRecorder::beginAim(const SetupInitialShotEvent& event) {
    Recording* recording = event.userId == localUserId ? present() : nullptr;
    if (!recording || !event.setupData) return;
    ReplayShotData& data = *recording->data;
    auto setup = std::make_shared<ShotSetupDataModel>(*event.setupData);
    setup->startingPosition = event.startingPosition;
    data.shotSetupData = std::move(setup);
    // A negative pin or tee leaves the one that presentHole noted.
    if (event.pin >= 0) data.courseConfig->pin = event.pin;
    if (event.tee >= 0) data.courseConfig->tee = event.tee;
    round.send<SpectatorPreShotSetupPacket>(data);
}

void ReplayRecorder::finishFlight(const GameModeShotSetupEvent& event) {
    Recording* recording = event.userId == localUserId ? present() : nullptr;
    if (!recording) return;
    ReplayShotData& data = *recording->data;
    // Both must be in place before nameOf is called below, which reads the club from the one and
    // the flight from the other.
    data.shotSetupData = event.setupData;
    data.shotReplayData = event.replayData;
    const auto* played = GolfGameModeBaseDriver::running();
    if (played && played->clubs()) data.inventory = played->clubs()->clone();  // a club may have changed since the aim
    data.defaultShotName = nameOf(data);
    round.send<SpectatorShotSimPacket>(data);
}

// --- what happens in a shot

void ReplayRecorder::take(const std::shared_ptr<ReplayUserAction>& action) {
    // Frequent steps are thinned out by ongoing, which returns them to append. Through add they
    // would call interrupt again from within the handing on.
    if (action->pace() != Pace::Once) {
        if (shot && !isUnseen(*action)) ongoing.take(action);
        return;
    }
    const auto* started = dynamic_cast<const ShotStartedEvent*>(action.get());
    // A start is kept only if open accepts it, another action only if a shot is open and the
    // action can be seen. Since open starts the clock, the start event itself gets a time close to
    // zero.
    if (started ? !open(*started) : !shot || isUnseen(*action)) return;
    add(action);
    // This comes last because add needs the shot to find the record. A flight result that arrives
    // later is ignored by finishFlight.
    if (dynamic_cast<const ShotCompleteEvent*>(action.get())) shot.reset();
}

// The event comes again whenever a choice is settled, so only another ball counts.
void ReplayRecorder::noteBall(const std::string& ballId) {
    // With ball A at the start, an event for A does nothing, B is recorded, and a second B does
    // nothing. Between shots the remembered ball stays as it is, and open sets it anew.
    if (!shot || std::exchange(presentBallId, ballId) == ballId) return;
    auto action = std::make_shared<UserActions::SelectBall>();
    action->ballId = ballId;
    add(action);
}

void ReplayRecorder::add(const std::shared_ptr<ReplayUserAction>& action) {
    // Steps that wait are written first, so that they stand before this action in the list.
    ongoing.interrupt();
    append(action);
}

void ReplayRecorder::append(const std::shared_ptr<ReplayUserAction>& action) {
    Recording* recording = present();
    // Reading also ends a pause: begun at 100, paused at 110 and read at 130, the clock moves its
    // beginning to 120 and gives 10 seconds.
    const auto time = recording ? recording->clock.read(realTime()) : std::nullopt;
    if (!time) return;
    action->time = *time;
    recording->data->userActions.push_back(action);
    round.send<SpectatorUserActionPacket>(*recording->data, action);
}

}
