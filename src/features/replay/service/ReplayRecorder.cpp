#include "features/replay/service/ReplayRecorder.h"

#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/picture/Scenery.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/equipment/BagEvents.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/replay/ReplayGameModeData.h"
#include "models/CourseOfAsset.h"
#include "models/User.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/states/GameStateManager.h"
#include "play/states/PuttingState.h"
#include "play/ui/DecrementController.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/ShotAdjustWindowController.h"

namespace Game {

namespace {

constexpr double steadyInterval = 0.1;  // seconds

double realTime() { return World::current().time.real; }

bool isPutting() {
    const auto* states = GameStateManager::instance();
    return states && dynamic_cast<PuttingState*>(states->getCurrentState());
}

// Whether a step says the same as the one before, such as that of a finger that rests. Such a step is not recorded.
template <class Action>
bool isSame(const Action&, const Action&) {
    return false;
}
bool isSame(const UserActions::DragBallUpdate3& a, const UserActions::DragBallUpdate3& b) {
    return a.position == b.position;
}
bool isSame(const UserActions::TargetPositionUpdate& a, const UserActions::TargetPositionUpdate& b) {
    return a.position == b.position && a.fdcPosition == b.fdcPosition;
}
bool isSame(const UserActions::TargetRadiusUpdate& a, const UserActions::TargetRadiusUpdate& b) {
    return a.radius == b.radius;
}

// Adds up steps that are changes, such as turns. Places are not added up.
template <class Action>
void sumUp(Action&, const Action&) {}
void sumUp(UserActions::InputZoomUpdate& step, const UserActions::InputZoomUpdate& before) {
    step.delta += before.delta;
}
void sumUp(UserActions::InputRotationUpdate& step, const UserActions::InputRotationUpdate& before) {
    step.delta += before.delta;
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
    followShots();
    followInput();
    followGear();
}

void ReplayRecorder::shutdown() {
    if (EventBusRef::instanceValid())
        for (auto& token : tokens) eventBus().Unsubscribe(token);
    if (auto* hub = EventHub::instance()) hub->unsubscribe(this);
    tokens.clear();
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

static ShotOfRound placeOf(const ReplayShotData& data) {
    return {data.eventHoleIndex, data.holeAttempt, data.shotIndex};
}

std::shared_ptr<ReplayShotData> ReplayRecorder::find(const ShotOfRound& wanted) const {
    const auto found = std::ranges::find_if(recordings, [&](auto& each) { return placeOf(*each.data) == wanted; });
    return found == recordings.end() ? nullptr : found->data;
}

ReplayRecorder::Recording* ReplayRecorder::present() {
    const auto found = std::ranges::find_if(recordings, [&](auto& each) { return placeOf(*each.data) == shot; });
    return found == recordings.end() ? nullptr : &*found;
}

void ReplayRecorder::forget(const ShotOfRound& last) {
    std::erase_if(recordings, [&](const Recording& each) {
        return each.data->eventHoleIndex == last.holeIndex && each.data->shotIndex <= last.shotIndex;
    });
}

void ReplayRecorder::forgetAll() {
    release.kill();
    steady.clear();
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
    if (user && user->leagueUserData) made->maxDivisionReached = user->leagueUserData->maxDivisionIdReached;
    return made;
}

// A shot that begins a second time keeps its record, with a new clock.
void ReplayRecorder::open(const GameModeShotEvent& event) {
    if (localUserId.empty() || event.userId != localUserId) return;
    shot = {event.holeIndex, event.holeAttempt, event.shotIndex};
    const bool isNew = !present();
    if (isNew) {
        const auto made = newRecord(*shot);
        if (!made) return shot.reset();
        recordings.push_back({made, {}});
    }
    Recording& recording = *present();
    const Golfer& golfer = *GolfGameModeBaseDriver::running()->getGolfer();
    recording.data->startingBallId = presentBallId = golfer.inventoryBall->ballId;
    recording.data->startingPinIds = golfer.getEquippedPinIds().value_or(std::vector<std::string>());
    if (isNew) round.shotBegins(recording.data);
    steady.clear();
    recording.clock.start(realTime());
    add(std::make_shared<UserActions::ShotStarted>());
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
    round.isSetUp(data);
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
    round.flies(data);
}

// --- what happens in a shot

void ReplayRecorder::append(Recording& recording, std::shared_ptr<ReplayUserAction> action) {
    const auto time = recording.clock.read(realTime());
    if (!time) return;
    action->time = *time;
    recording.data->userActions.push_back(action);
    round.hasDone(*recording.data, action);
}

void ReplayRecorder::add(std::shared_ptr<ReplayUserAction> action) {
    releaseWaiting();
    for (Steady& each : steady) each.latest = nullptr;  // from here on they may mean something else
    if (Recording* recording = present()) append(*recording, std::move(action));
}

template <class Action>
void ReplayRecorder::addSteadily(std::shared_ptr<Action> action) {
    Recording* recording = present();
    if (!recording) return;
    auto found = std::ranges::find(steady, std::type_index(typeid(Action)), &Steady::kind);
    if (found == steady.end()) found = steady.insert(found, {typeid(Action), realTime() - steadyInterval});
    if (const auto* before = static_cast<const Action*>(found->latest.get())) {
        if (isSame(*action, *before)) return;
        if (found->isWaiting) sumUp(*action, *before);
    }
    found->latest = action;
    const bool isDue = realTime() - found->recordedAt >= steadyInterval;
    if (isDue) {
        found->recordedAt = realTime(), found->isWaiting = false;
        return append(*recording, std::move(action));
    }
    if (std::ranges::none_of(steady, &Steady::isWaiting))
        release = callLater(this, Seconds(steadyInterval), [this] { releaseWaiting(); }).onRealTime();
    found->isWaiting = true;
}

// Records the steps that wait. They still hold: a newer one would have taken their place.
void ReplayRecorder::releaseWaiting() {
    release.kill();
    Recording* recording = present();
    for (Steady& each : steady)
        if (std::exchange(each.isWaiting, false) && recording) {
            each.recordedAt = realTime();
            append(*recording, each.latest);
        }
}

template <class Event, class Action>
void ReplayRecorder::follow(void (*fill)(const Event&, Action&)) {
    tokens.push_back(eventBus().Subscribe<Event>(this, [this, fill](const Event& event) {
        if (!shot) return;
        auto action = std::make_shared<Action>();
        fill(event, *action);
        add(std::move(action));
    }));
}

template <class Event, class Action>
void ReplayRecorder::followSteadily(void (*fill)(const Event&, Action&), bool (*counts)()) {
    tokens.push_back(eventBus().Subscribe<Event>(this, [this, fill, counts](const Event& event) {
        if (!shot || !counts()) return;
        auto action = std::make_shared<Action>();
        fill(event, *action);
        addSteadily(std::move(action));
    }));
}

void ReplayRecorder::followShots() {
    using namespace UserActions;
    tokens.push_back(
        eventBus().Subscribe<ShotStartedEvent>(this, [this](const ShotStartedEvent& event) { open(event); }));
    tokens.push_back(eventBus().Subscribe<SetupInitialShotEvent>(
        this, [this](const SetupInitialShotEvent& event) { beginAim(event); }));
    tokens.push_back(eventBus().Subscribe<GameModeShotSetupEvent>(
        this, [this](const GameModeShotSetupEvent& event) { finishFlight(event); }));
    tokens.push_back(eventBus().Subscribe<ShotCompleteEvent>(this, [this](const ShotCompleteEvent&) {
        add(std::make_shared<ShotComplete>());
        shot.reset();
    }));
    follow<TookShotEvent, TakeShot>();
    follow<FlyByStartedEvent, FlyByStart>();
    follow<FlyByCompleteEvent, FlyByComplete>();
    follow<PreShotMessageEvent, PreAimMessage>([](auto& event, auto& action) {
        const PreShotMessage& shown = event.message;
        action.messageType = shown.messageType, action.message = shown.message, action.holdTime = shown.holdTime;
        action.headerMessage = shown.headerMessage, action.headerHoleParLabel = shown.headerHoleParLabel;
    });
    follow<GoToAimEvent, GoToAim>();
    follow<GoToSwingEvent, GoToSwing>();
    follow<GoToPuttingEvent, GoToPutting>();
    follow<ApproachShotSetDataEvent, ApproachShotDataUpdate>([](auto& event, auto& action) {
        action.score = event.approachShotData.score, action.topX = event.approachShotData.topX;
    });
    follow<GIRShotSetDataEvent, GIRShotDataUpdate>([](auto& event, auto& action) {
        action.tieBreakerScore = event.girShotData.tieBreakerScore, action.gir = event.girShotData.gir;
    });
}

void ReplayRecorder::followInput() {
    using namespace UserActions;
    const auto isNotAiming = [] { return !GolfGameModeBaseDriver::isInAimState(); };
    const auto isNotPutting = [] { return !isPutting(); };
    follow<BallDragStartEvent, DragBallStart2>([](auto& event, auto& action) { action.position = event.position; });
    followSteadily<BallDragUpdateEvent, DragBallUpdate3>(
        [](auto& event, auto& action) { action.position = event.position; }, isNotAiming);
    tokens.push_back(eventBus().Subscribe<BallDragEndEvent>(this, [this, isNotAiming](const BallDragEndEvent&) {
        if (isNotAiming()) add(std::make_shared<DragBallEnd>());
    }));
    tokens.push_back(eventBus().Subscribe<Game::TargetPositionUpdate>(
        this, [this, isNotPutting](const Game::TargetPositionUpdate& event) {
            if (!shot || !isNotPutting()) return;
            auto action = std::make_shared<UserActions::TargetPositionUpdate>();
            action->position = event.position, action->fdcPosition = event.fdcPosition;
            action->isBallDragEnd = event.isBallDragEnd;
            event.isBallDragEnd ? add(std::move(action)) : addSteadily(std::move(action));
        }));
    followSteadily<Game::TargetRadiusUpdate, UserActions::TargetRadiusUpdate>(
        [](auto& event, auto& action) { action.radius = event.radius; }, isNotPutting);

    follow<NeedleAttributesUpdateEvent, NeedleAttributeUpdate>([](auto& event, auto& action) {
        action.needleSpeed = event.getNeedleSpeed();
        action.overShootNeedleSpeedAdditive = event.getOverShootNeedleSpeedAdditive();
        action.overPowerNeedleSpeedPercent = event.getOverPowerNeedleSpeedPercent();
    });
    follow<NeedlePositionUpdateEvent, NeedlePositionUpdate>([](auto& event, auto& action) {
        action.position = event.position, action.isActive = event.isActive;
        action.currentMin = event.currentMinAngle, action.currentMax = event.currentMaxAngle;
    });
    followSteadily<InputZoomEvent, InputZoomUpdate>([](auto& event, auto& action) { action.delta = event.delta; });
    followSteadily<InputRotationEvent, InputRotationUpdate>(
        [](auto& event, auto& action) { action.delta = event.delta; });
    followSteadily<InputPanEvent, InputPanUpdate2>([](auto& event, auto& action) { action.delta = event.delta; });
}

// The event comes again whenever a choice is settled, so only another ball counts.
void ReplayRecorder::noteBall(const std::string& ballId) {
    if (!shot || std::exchange(presentBallId, ballId) == ballId) return;
    auto action = std::make_shared<UserActions::SelectBall>();
    action->ballId = ballId;
    add(std::move(action));
}

void ReplayRecorder::followGear() {
    using namespace UserActions;
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        if (event.inventoryBall) noteBall(event.inventoryBall->ballId);
    });
    hear<SelectedGamePlayPinEvent>(this, [this](const SelectedGamePlayPinEvent& event) {
        if (!shot || event.lockedIn) return;
        auto action = std::make_shared<SelectPin>();
        action->pinIds = event.getPinIds();
        add(std::move(action));
    });
    follow<BallAdjustBeginEvent, BallAdjustBegin>();
    follow<BallAdjustEndEvent, BallAdjustEnd>();
    followSteadily<SideSpinUpdateEvent, SideSpinUpdate>(
        [](auto& event, auto& action) { action.amount = event.amount; });
    followSteadily<ForwardSpinUpdateEvent, ForwardSpinUpdate>(
        [](auto& event, auto& action) { action.amount = event.amount; });
    follow<DecrementController::DecrementControllerEvent, DecrementEvent>([](auto& event, auto& action) {
        for (std::size_t i = 0; i < std::min(event.showingPins.size(), action.showingPins.size()); ++i)
            action.showingPins[i] = event.showingPins[i];
        action.showBallDecrement = event.showBallDecrement;
    });

    follow<BallChangeBeginEvent, BallChangeBegin>();
    follow<BallSelectedEvent, BallChangeSelect>([](auto& event, auto& action) { action.ballId = event.ballId; });
    follow<SelectBallPreviewEvent, BallSelectPreview>([](auto& event, auto& action) { action.ballId = event.ballId; });
    follow<PreviewBallEvent, BallPreview>(
        [](auto& event, auto& action) { action.ballId = event.ballId, action.opening = event.opening; });
    follow<UpdateBallSort, BallSortUpdate>([](auto& event, auto& action) {
        action.ascending = event.ascending, action.sortFilterIndex = event.sortFilterIndex;
    });
    followSteadily<BallScrollUpdatedEvent, BallScrollUpdated>(
        [](auto& event, auto& action) { action.scrollPos = event.pageScroll; });

    follow<PinChangeBeginEvent, PinChangeBegin>();
    follow<PinSelectedEvent, PinChangeSelect>([](auto& event, auto& action) { action.pinIds = event.pinIds; });
    follow<PinPreviewEvent, PinPreview>(
        [](auto& event, auto& action) { action.pinId = event.pinId, action.opening = event.opening; });
    follow<PinSortUpdateEvent, PinSortUpdate>([](auto& event, auto& action) {
        action.sortFilterIndex = event.sortFilterIndex, action.tabIndex = event.tabIndex;
    });
    followSteadily<PinScrollUpdatedEvent, PinScrollUpdated>(
        [](auto& event, auto& action) { action.scrollPos = event.scrollPos; });
    follow<PracticePinToggleModelEvent, PracticePinModalToggle>(
        [](auto& event, auto& action) { action.showing = event.showing; });
    follow<PracticeToggleModeEvent, PracticePinModeToggle>(
        [](auto& event, auto& action) { action.showing = event.showing, action.holeAttempt = event.holeAttempt; });

    follow<ClubScreenToggleEvent, ClubChangeScreenToggle>([](auto& event, auto& action) { action.open = event.open; });
    followSteadily<ClubScrollUpdatedEvent, ClubScrollUpdated>(
        [](auto& event, auto& action) { action.scrollPos = event.pageScroll; });
    follow<ClubInfoToggleEvent, ClubChangeToggleClubInfo>(
        [](auto& event, auto& action) { action.clubId = event.clubId, action.open = event.open; });
    follow<ClubInfoSelectEvent, ClubChangeInfoSelect>(
        [](auto& event, auto& action) { action.selectedClubIds = event.selectedClubIds; });
    follow<ClubInfoUpgradeEvent, ClubChangeInfoUpgrade>([](auto& event, auto& action) {
        if (event.updatedInventoryClub)
            action.updatedInventoryClub = std::make_shared<InventoryClub>(*event.updatedInventoryClub);
    });
}

}
