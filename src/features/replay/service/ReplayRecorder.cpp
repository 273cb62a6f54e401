#include "features/replay/service/ReplayRecorder.h"

#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/picture/Scenery.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/replay/ReplayGameModeData.h"
#include "features/replay/record/ReplayUserActions.h"
#include "models/CourseOfAsset.h"
#include "models/User.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/states/GameStateManager.h"
#include "play/states/PuttingState.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

namespace {

constexpr double interval = 0.1;  // seconds between two steps of a kind that is told in every frame

double realTime() { return World::current().time.real; }

// Whether a step says the same as the one before, such as that of a finger that rests. Such a step is not recorded.
bool isSame(const std::shared_ptr<ReplayUserAction>& step, const std::shared_ptr<ReplayUserAction>& before) {
    step->time = before->time;  // it has none of its own yet
    return writeJson(step) == writeJson(before);
}

// The ring also goes along with a putt, where nobody sees it.
bool isUnseen(const ReplayUserAction& action) {
    const auto* states = GameStateManager::instance();
    return (dynamic_cast<const TargetPositionUpdate*>(&action) || dynamic_cast<const TargetRadiusUpdate*>(&action)) &&
           states && dynamic_cast<const PuttingState*>(states->getCurrentState());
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

std::string nameOf(const ReplayShotData& shot) {
    const ShotReplayDataModel& flight = *shot.shotReplayData;
    const int toPar = shot.shotIndex + 1 - shot.courseConfig->par;
    const std::string value = !flight.sunk
                                  ? GolfTextUtil::getFormattedDistance(flight.results.distanceTravelled(), false)
                              : toPar == 0 ? "E"
                                           : std::to_string(toPar);
    const std::string club(enumText(shot.shotSetupData->clubParameters.clubType));
    return translate("replay", "default-shot-name",
                     {{"clubType", translate("inventory", "clubtype-" + club)}, {"value", value}});
}

}

// --- from the beginning of a mode to its end

void ReplayRecorder::startup(std::shared_ptr<const ReplayGameModeData> gameMode) {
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
    if (Recording* recording = present()) recording->clock.pause(realTime());
}

// --- the records

std::shared_ptr<ReplayShotData> ReplayRecorder::find(const ShotOfRound& wanted) const {
    const auto found = std::ranges::find_if(recordings, [&](auto& each) { return each.data->place() == wanted; });
    return found == recordings.end() ? nullptr : found->data;
}

ReplayRecorder::Recording* ReplayRecorder::present() {
    const auto found = std::ranges::find_if(recordings, [&](auto& each) { return each.data->place() == shot; });
    return found == recordings.end() ? nullptr : &*found;
}

void ReplayRecorder::forget(const ShotOfRound& last) {
    std::erase_if(recordings, [&](const Recording& each) {
        return each.data->eventHoleIndex == last.holeIndex && each.data->shotIndex <= last.shotIndex;
    });
}

void ReplayRecorder::forgetAll() {
    release.kill();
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
    if (localUserId.empty() || event.userId != localUserId) return false;
    shot = {event.holeIndex, event.holeAttempt, event.shotIndex};
    const bool isNew = !present();
    if (isNew) {
        const auto made = newRecord(*shot);
        if (!made) return shot.reset(), false;
        recordings.push_back({made, {}});
    }
    Recording& recording = *present();
    const Golfer& golfer = *GolfGameModeBaseDriver::running()->getGolfer();
    recording.data->startingBallId = presentBallId = golfer.inventoryBall->ballId;
    recording.data->startingPinIds = golfer.getEquippedPinIds().value_or(std::vector<std::string>());
    if (isNew) round.send<InitializeSpectatorShotPacket>(*recording.data);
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
    if (event.pin >= 0) data.courseConfig->pin = event.pin;
    if (event.tee >= 0) data.courseConfig->tee = event.tee;
    round.send<SpectatorPreShotSetupPacket>(data);
}

void ReplayRecorder::finishFlight(const GameModeShotSetupEvent& event) {
    Recording* recording = event.userId == localUserId ? present() : nullptr;
    if (!recording) return;
    ReplayShotData& data = *recording->data;
    data.shotSetupData = event.setupData;
    data.shotReplayData = event.replayData;
    const auto* played = GolfGameModeBaseDriver::running();
    if (played && played->clubs()) data.inventory = played->clubs()->clone();  // a club may have changed since the aim
    data.defaultShotName = nameOf(data);
    round.send<SpectatorShotSimPacket>(data);
}

// --- what happens in a shot

void ReplayRecorder::take(const std::shared_ptr<ReplayUserAction>& action) {
    const auto* started = dynamic_cast<const ShotStartedEvent*>(action.get());
    if (started ? !open(*started) : !shot || isUnseen(*action)) return;
    action->pace() == Pace::Once ? add(action) : addOngoing(action);
    if (dynamic_cast<const ShotCompleteEvent*>(action.get())) shot.reset();
}

// The event comes again whenever a choice is settled, so only another ball counts.
void ReplayRecorder::noteBall(const std::string& ballId) {
    if (!shot || std::exchange(presentBallId, ballId) == ballId) return;
    auto action = std::make_shared<UserActions::SelectBall>();
    action->ballId = ballId;
    add(action);
}

void ReplayRecorder::append(Recording& recording, const std::shared_ptr<ReplayUserAction>& action) {
    const auto time = recording.clock.read(realTime());
    if (!time) return;
    action->time = *time;
    recording.data->userActions.push_back(action);
    round.send<SpectatorUserActionPacket>(*recording.data, action);
}

void ReplayRecorder::add(const std::shared_ptr<ReplayUserAction>& action) {
    releaseWaiting();
    for (Ongoing& each : ongoing) each.latest = nullptr;  // from here on they may mean something else
    if (Recording* recording = present()) append(*recording, action);
}

void ReplayRecorder::addOngoing(const std::shared_ptr<ReplayUserAction>& action) {
    Recording* recording = present();
    if (!recording) return;
    const std::type_index kind = typeid(*action);
    auto found = std::ranges::find(ongoing, kind, &Ongoing::kind);
    if (found == ongoing.end()) found = ongoing.insert(found, {kind, realTime() - interval});
    if (found->latest && action->pace() == Pace::Ongoing && isSame(action, found->latest)) return;
    if (found->isWaiting) action->add(*found->latest);
    found->latest = action;
    const bool isDue = realTime() - found->recordedAt >= interval;
    if (isDue) {
        found->recordedAt = realTime(), found->isWaiting = false;
        return append(*recording, action);
    }
    if (std::ranges::none_of(ongoing, &Ongoing::isWaiting))
        release = callLater(this, Seconds(interval), [this] { releaseWaiting(); }).onRealTime();
    found->isWaiting = true;
}

// Records the steps that wait. They still hold: a newer one would have taken their place.
void ReplayRecorder::releaseWaiting() {
    release.kill();
    Recording* recording = present();
    for (Ongoing& each : ongoing)
        if (std::exchange(each.isWaiting, false) && recording) {
            each.recordedAt = realTime();
            append(*recording, each.latest);
        }
}

}
