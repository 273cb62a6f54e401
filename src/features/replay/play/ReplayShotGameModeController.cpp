/*
 * Plays one kept shot on its hole and returns to the start screen, with or without filming what is
 * seen. The mode state leads the way: INTRO waits for a choice, WATCH shows the name for a while,
 * and then the recorded steps run from update() until playOn() has no more. Both ways of starting
 * meet in watch(), and both ways of ending meet in endPlayback(), which calls reset(). Waiting
 * steps share the one tween in next, and isSharing tells whether the recorder has to be stopped or
 * thrown away.
 */
#include "features/replay/play/ReplayShotGameModeController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/equipment/PlayersGear.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/list/ReplayScreenController.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "physics/course/CourseManager.h"
#include "physics/course/LoadHoleManager.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/ui/WindIndicator.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ReplayShotGameModeController> replayShotModeClass("ReplayShotGameModeController");

static constexpr Seconds fadeIn{0.24}, fadeOut{0.16}, introTime{3}, endingTime{2.5};
static constexpr Seconds clearing{0.4};  // until the start and the question before it are gone

void ReplayShotGameModeController::describe(Fields<ReplayShotGameModeController>& f) {
    using Mode = ReplayShotGameModeController;
    f.inherit<RecordedShotMode>();
    f("start", &Mode::start), f("introGolfUI", &Mode::introGolfUI), f("shareUI", &Mode::shareUI);
    f("backButton", &Mode::backButton);
    f("startHeader", &Mode::startHeader), f("introHeader", &Mode::introHeader);
    f.method("onWatch", &Mode::onWatch), f.method("onShare", &Mode::onShare);
    f.method("onExit", &Mode::onExit), f.method("onExitReplay", &Mode::onExitReplay);
}

// --- comes and goes

// Advertising boards are shown if there were some when the shot was played.
static const char* boardsOf(const ReplayShotData& shot) {
    // Without boards the result is empty, whatever the kind of event. With boards, a battle gives
    // "battle", a head-to-head shot "h2h_replay", and other kinds count as a tournament.
    if (!shot.hasBannerAds) return "";
    const auto* mode = shot.gameModeData.get();
    if (dynamic_cast<const BattleReplayGameModeData*>(mode)) return "battle";
    return dynamic_cast<const H2HReplayGameModeData*>(mode) ? "h2h_replay" : "tournament_replay";
}

void ReplayShotGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                             const ViewData& restoreState) {
    const auto* played = data.as<PlayedReplay>();
    // Refused before anything is changed, since the lines below read the shot, its course and its
    // mode data without asking again.
    if (!played || !played->shot || !PlayedReplay::canBeShown(*played->shot))
        throw std::logic_error("There is no shot to show");
    shot = played->shot;
    own(*shot);
    const ReplayCourseConfig& course = *shot->courseConfig;
    auto& settings = *GolfGameSettings::instance();
    // The course, par, pin and tee come from the record, not from today's settings, because the
    // recorded flight fits that layout alone. They have to be in place before the base class
    // begins to load.
    chooseHole(course.courseAssetName, course.holeIndex, course.manifestId);
    settings.currentHolePar = course.par;
    settings.startingPin = course.pin, settings.startingTee = course.tee;
    for (const auto& header : {startHeader, introHeader}) header->show(*shot);
    if (auto* films = RecordingManager::instance()) films->startup().ifPossible();
    BannerAdsChannel::set(boardsOf(*shot));
    RecordedShotMode::beginLoad(loadPromise, data, restoreState);
}

void ReplayShotGameModeController::createGameStates() {
    replayPlaybackState = gameStateMgr->createGameState<ReplayPlaybackState>(this);
    RecordedShotMode::createGameStates();
    // The pre-aim state is not created here, so the base class has to go first.
    preAimState->skipUI = true;
}

void ReplayShotGameModeController::afterLoad() {
    RecordedShotMode::afterLoad();
    reset();
    raiseReadyToShow();
}

void ReplayShotGameModeController::leave() {
    // A waiting step would otherwise still run after the mode has gone, for instance starting the
    // shot. The recording is discarded even if no film was being made, so that an unfinished one
    // is not left behind.
    next.kill();
    goTo(ReplayModeState::LOADING);
    if (auto* films = RecordingManager::instance()) films->discardRecording();
    RecordedShotMode::leave();
}

// --- the beginning

void ReplayShotGameModeController::reset() {
    // The golfer is placed where the first snapshot of the flight lies, so the view stands at the
    // shot's beginning. This also serves as the return from endPlayback(), which means that it
    // must work after a complete run as well as after loading.
    show(shot, shot->shotReplayData->getFirstSnapshot()->position);
    showStart(true);
    goTo(ReplayModeState::INTRO);
    replayPlaybackState->setGolfer(*golfer);
    setFlagVisibility(nullptr);
    gameStateMgr->setGameState(*replayPlaybackState);
}

void ReplayShotGameModeController::showStart(bool isShown) {
    start->node().setActive(true);
    // Taps are cut off at once, although the screen is still fading, so a second press cannot
    // start the shot twice.
    start->interactable = start->blocksRaycasts = isShown;
    start->fadeTo(isShown ? 1 : 0, isShown ? fadeIn : fadeOut);
    // Reads isSharing, so that flag has to be set before this call; otherwise the back button
    // would be seen in the film.
    backButton->setActive(!isShown && !isSharing);
    if (windIndicator) windIndicator->hide();  // until the shot begins
}

void ReplayShotGameModeController::onWatch() {
    // watch() moves on from INTRO, so a second tap that comes late does nothing.
    if (modeState() != ReplayModeState::INTRO) return;
    tell("shot-play");
    watch();
}

void ReplayShotGameModeController::onShare() {
    auto* films = RecordingManager::instance();
    if (modeState() != ReplayModeState::INTRO || !films) return;
    auto* interface = UIManager::instance();
    if (!films->isRecordingServiceAvailable()) {
        interface->openGenericPopup(translate("common", "alert"), translate("replay", "error.device-share"));
        return;
    }
    tell("shot-share");
    auto question = std::make_shared<GenericModalData>(translate("common", "alert"),
                                                       translate("replay", "playback.recording-alert"), true);
    question->addButton("no", translate("common", "cancel"), ActionType::REJECT);
    question->addButton("yes", translate("common", "continue"));
    interface->openGenericPopup(question).then(this, [this, films](const std::optional<std::string>& answer) {
        // The question may stay open for long, and the mode can have moved on by then; the answer
        // counts only if the start screen is still there.
        if (answer != "yes" || modeState() != ReplayModeState::INTRO) return;
        isSharing = true;
        showStart(false);
        // The recorder starts 0.4 seconds later. The start screen needs 0.16 seconds to fade, so
        // neither it nor the question gets into the film. The mode state stays INTRO until
        // recording has begun and watch() runs.
        next = callLater(this, clearing, [this, films] { film(*films); });
    });
}

void ReplayShotGameModeController::film(RecordingManager& films) {
    // The shot starts when the recorder reports that it runs, so its beginning is not lost. On
    // failure the flag is cleared before the start screen returns, and one can watch or try again.
    films.startRecording(this).then(this, [this] { watch(); }).catchError(this, [this](const Failure&) {
        isSharing = false;
        showStart(true);
        UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("replay", "error.share"));
    });
}

void ReplayShotGameModeController::watch() {
    showStart(false);
    goTo(ReplayModeState::WATCH);
    introGolfUI->fadeTo(1, fadeIn);
    UISounds::playSfx("Golf_UI_Tournament_CourseNameOn");
    // The name stands for three seconds before the steps are handed to play(). Leaving earlier
    // kills this tween, so the shot does not begin behind the start screen.
    next = callLater(this, introTime, [this] {
        introGolfUI->fadeTo(0, fadeOut);
        // The steps are a list of our own: fly-bys are cut from it, and the shared record stays
        // whole for the next time.
        auto steps = ActionPlayback::stepsOf(*shot);
        ActionPlayback::cutFlyBys(steps);
        play(std::move(steps));
    });
}

// --- the shot

void ReplayShotGameModeController::update() {
    using enum ReplayModeState;
    // Relies on the order of the enumerators: what lies from PREAIM_WAIT to PLAYING_SHOT counts as
    // playing.
    const bool isPlaying = modeState() >= PREAIM_WAIT && modeState() <= PLAYING_SHOT;
    if (isPlaying && !playOn()) endPlayback();
}

// --- the end

void ReplayShotGameModeController::endPlayback() {
    // While filming, this runs twice. The first call shows the closing picture and returns, with
    // the recorder still running, so that the picture is in the film for 2.5 seconds. The second
    // finds SHARE_SCREEN and goes on to the real end. Without filming, the first call goes
    // straight there.
    if (isSharing && modeState() != ReplayModeState::SHARE_SCREEN) {
        goTo(ReplayModeState::SHARE_SCREEN);
        shareUI->fadeTo(1, fadeIn);
        UISounds::playSfx("sfx_UI_Replay_endStinger");
        next = callLater(this, endingTime, [this] { endPlayback(); });
        return;
    }
    if (auto* films = RecordingManager::instance(); films && isSharing) films->stopRecording();
    isSharing = false;
    // Also drops the waiting introduction when somebody leaves during WATCH.
    next.kill();
    endShot();
    introGolfUI->fadeTo(0, fadeOut);
    shareUI->fadeTo(0, fadeOut);
    // The running state is cancelled before reset() enters the circling cameras again.
    gameStateMgr->cancelCurrentGameState();
    reset();
}

void ReplayShotGameModeController::onExitReplay() {
    if (golfer && golfer->ball->ballState == Ball::BallStates::BALLSTATE_SUNK && !isSharing) return;
    // An interrupted film is thrown away, not saved. Clearing isSharing before endPlayback() makes
    // it skip both the closing picture and stopRecording().
    if (auto* films = RecordingManager::instance(); films && isSharing) films->discardRecording();
    isSharing = false;
    endPlayback();
}

Promise<> ReplayShotGameModeController::onBackButton() {
    // The key leaves for the list from the start screen, ends the shot later on, and does nothing
    // during loading.
    if (modeState() == ReplayModeState::INTRO)
        onExit();
    else if (modeState() != ReplayModeState::LOADING)
        onExitReplay();
    return Promise<>::resolved();
}

void ReplayShotGameModeController::onExit() {
    tell("shot-replay-exit");
    FlowManager::instance()->loadFrontEndScreen(replayScreen).catchError(tellFailure);
}

// Saves the film where the player's other films are, and copies its path: the recording itself goes with this mode.
void ReplayShotGameModeController::recordingAvailable(const std::string&) {
    RecordingManager::instance()
        ->savePreview()
        .then(this,
              [](const std::string& file) {
                  Device::current().setClipboard(file);
                  const std::filesystem::path film(file);  // its name has a line of its own, which holds all of it
                  // For example, "/films/shot.mp4" is shown as "/films/" with "shot.mp4" below it.
                  const std::string where = film.parent_path().string() + "/\n" + film.filename().string();
                  UIManager::instance()->openGenericPopup(translate("replay", "film.title"),
                                                          translate("replay", "film.body", {{"file", where}}));
              })
        .catchError(tellFailure);
}
void ReplayShotGameModeController::recordingFailed(const std::string&) {
    UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("replay", "error.share"));
}

void ReplayShotGameModeController::tell(const std::string& context) const {
    Json::List pins(shot->startingPinIds.begin(), shot->startingPinIds.end());
    Json::Object told{{"CONTEXT", context},
                      {"COURSE", shot->courseConfig->courseAssetName},
                      {"HOLE", shot->courseConfig->holeIndex},
                      {"SHOT_NUM", shot->shotIndex},
                      {"BALL_ID", shot->startingBallId},
                      {"PIN_IDS", std::move(pins)},
                      {"CLUB_ID", shot->shotSetupData->clubParameters.clubId}};
    // A shot that is neither from a match nor from a tournament is reported without GAME_TYPE.
    // HOLE_SCORE is likewise added only if the ball went into the cup.
    if (auto* match = dynamic_cast<const H2HReplayGameModeData*>(shot->gameModeData.get()))
        told["GAME_TYPE"] = "h2h", told["TOUR_LEVEL"] = match->tourName;
    if (auto* round = dynamic_cast<const TournamentReplayGameModeData*>(shot->gameModeData.get()))
        told["GAME_TYPE"] = "tournament", told["EVENT_NAME"] = round->tournamentName;
    if (shot->shotReplayData->results.isBallInCup) told["HOLE_SCORE"] = shot->shotReplayData->sunk;
    AnalyticsUtils::post("replay-flow", told);
}

}
