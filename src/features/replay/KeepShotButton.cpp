/*
 * Slides a button in while the ball flies, notes whether the player pressed it, and saves the
 * shot's record once the shot is over. A flight first asks for the catalog of kept replays, and
 * its counts decide whether the button offers to save or says that there is no room. A press only
 * sets isWanted, because the record is not finished before the ball rests; the end of the shot
 * reads and clears that mark. Both the fading of the words and the delayed exit use the one timer
 * in leaving, so a new one must replace the old.
 */
#include "features/replay/KeepShotButton.h"

#include "core/AnalyticsServiceApi.h"
#include "core/Log.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "engine/interface/Canvas.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/record/ReplayCatalog.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<KeepShotButton> keepShotButtonClass("KeepShotButton");

static constexpr Seconds slideTime{0.24}, readingTime{3};

void KeepShotButton::created() {
    hear<GameModeShotSetupEvent>(this, [this](const GameModeShotSetupEvent& event) { wind = event.wind; });
}

void KeepShotButton::showDuringFlight(bool isNowFlying) {
    // The exchange stores the new state and tells whether it changed, so repeated calls with the
    // same value neither ask for the catalog again nor restart the slide.
    if (std::exchange(isFlying, isNowFlying) == isNowFlying) return;
    if (!isFlying) return slide(false);
    getService<ReplayServiceApi>()
        .getReplayCatalog(false)
        .then(this,
              [this](const std::shared_ptr<ReplayCatalog>& catalog) {
                  // The list may arrive after the ball has come to rest. Without this check the
                  // button would slide in after the call that takes it away.
                  if (isFlying) come(int(catalog->replaySummaries.size()), catalog->maxReplays);
              })
        .ifPossible();  // without the list there is no button
}

static std::string share(int kept, int most) { return std::to_string(kept) + "/" + std::to_string(most); }

void KeepShotButton::come(int nowKept, int nowMost) {
    kept = nowKept, most = nowMost;
    quantity->setText(share(kept, most));
    const bool hasRoom = kept < most;
    message->setText(translate("replay", hasRoom ? "game.save" : "game.full"));
    // With 0 of 20 the words offer to save, with 20 of 20 they say that it is full; in between, as
    // with 5 of 20, they stay hidden until a press.
    messagePanel->setAlpha(kept == 0 || !hasRoom ? 1 : 0);  // the words can lie over the ball of a short putt
    keepButton->setInteractable(true);
    slide(true);
    // This has to follow slide, which kills leaving and would take the new timer with it. Only the
    // words fade here; the button stays.
    leaving = callLater(this, readingTime, [this] { messagePanel->fadeTo(0, slideTime); }).onRealTime();
}

void KeepShotButton::keep() {
    const bool hasRoom = kept < most;
    leaving.kill();
    // One press counts for each appearance: come makes the button usable again.
    keepButton->setInteractable(false);
    isWanted = hasRoom;
    // The label runs ahead of the save: 5/20 becomes 6/20 at once, while kept stays 5 until the
    // next catalog answer.
    if (hasRoom) quantity->setText(share(kept + 1, most));
    UISounds::playSfx(hasRoom ? "sfx_UI_Replay_saveShotClick" : "UI_Error_Subtle");
    message->setText(translate("replay", hasRoom ? "game.saved-expository" : "game.full"));
    messagePanel->fadeTo(1, slideTime);
    leaving = callLater(this, readingTime, [this] { slide(false); }).onRealTime();
}

void KeepShotButton::slide(bool isIn) {
    constexpr float way = 320;  // units
    // A timer from before must not fire into the new movement, such as a delayed exit after the
    // button has come back.
    leaving.kill();
    if (isIn)
        node().setActive(true);
    else
        keepButton->setInteractable(false);
    // The movement starts from shown, so a change of direction halfway goes on from where the
    // button stands.
    sliding = tween(this, shown, isIn ? 1.0f : 0.0f, slideTime,
                    [this](float share) {
                        shown = share;
                        node().setActive(share > 0);
                        // At a share of 0.25 the button lies 240 units to the side, and at 1 in
                        // its own place.
                        Element::on(node()).setNudge({way * (1 - share), 0});
                    })
                  .ease(isIn ? Ease::outCubic : Ease::inCubic)
                  .onRealTime();
}

// --- the shot is over

void KeepShotButton::shotIsOver(const ShotOfRound& shot) {
    auto& replays = getService<ReplayServiceApi>();
    // The record is fetched before the service deletes its own; the shared pointer keeps it alive
    // for the save.
    const auto record = replays.getRecordedData(shot);
    replays.deleteLocalReplayShot(shot);
    // Clearing the mark in the same step keeps one press from also saving the next shot.
    if (std::exchange(isWanted, false)) save(record);
}

static void tellIfBroken(const ReplayShotData& shot, const std::optional<Wind>& wind) {
    constexpr float farthest = 1500;  // feet that a ball can fly
    const ShotResultsDataModel& results = shot.shotReplayData->results;
    // A distance of exactly 1500 still passes; only a longer one is reported, with both the wind
    // heard at setup and the one in the record.
    if (results.totalDistance <= farthest) return;
    auto place = [](const Vec3& v) { return Json::list({v.x, v.y, v.z}); };
    auto textOf = [](const std::optional<Wind>& blows) { return blows ? blows->ToString() : "null"; };
    const auto* mode = GolfGameModeBaseDriver::running();
    AnalyticsUtils::post("broken-replay-shot", {{"MODE", mode ? mode->getFriendlyName() : ""},
                                                {"MATCH_ID", shot.shotReplayData->matchId},
                                                {"COURSE", shot.courseConfig->courseAssetName},
                                                {"HOLE", shot.courseConfig->holeIndex},
                                                {"PAR", shot.courseConfig->par},
                                                {"TEE", shot.courseConfig->tee},
                                                {"PIN", shot.courseConfig->pin},
                                                {"SHOT_INDEX", shot.shotIndex},
                                                {"REPLAY_ID", shot.replayId},
                                                {"CLUB_TYPE", enumText(shot.shotSetupData->clubParameters.clubType)},
                                                {"START_POSITION", place(results.startPosition)},
                                                {"STOP_POSITION", place(results.stopPosition)},
                                                {"SHOT_DURATION", results.totalTime},
                                                {"SHOT_DISTANCE", results.totalDistance},
                                                {"WIND_STRING_LOCAL", textOf(wind)},
                                                {"WIND_STRING_SHOTSETUP", textOf(shot.shotSetupData->wind)}});
}

void KeepShotButton::save(std::shared_ptr<ReplayShotData> shot) {
    auto* interface = UIManager::instance();  // the player hears of it on any screen
    getService<ReplayServiceApi>()
        .saveShotReplay(shot)
        .then(detached([shot, wind = wind](const std::string&) { tellIfBroken(*shot, wind); }))
        .catchError(interface, [interface](const Failure& failure) {
            LOG_WARNING("A shot was not kept: " + failure.message());
            // The kind of failure is known only by its message, so this text has to stay equal to
            // the one that the service gives.
            const bool isTooLarge = failure.message() == ReplayServiceApi::tooLarge;
            interface->openGenericPopup(translate("common", "alert"),
                                        translate("replay", isTooLarge ? "save-error-large" : "save-error-generic"));
        });
}

}
