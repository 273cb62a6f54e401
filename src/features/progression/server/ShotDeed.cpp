/*
 * Turns a replay record into the deed that tasks are judged by, and names the fields of the deeds.
 * shotPlayed works in a fixed order: the place comes first because the kind of shot depends on
 * par, then the setup, and the results last because a dunk depends on the kind. asRead stands
 * apart and rounds a distance to the digits that the game displays.
 */
#include "features/progression/server/ShotDeed.h"

#include "play/ui/GolfTextUtil.h"

namespace Game {

namespace {

constexpr int longestParThree = 3;

// Course, hole and par are taken together or not at all, so they cannot describe two different
// places. Negative numbers in the record become 0.
void takePlace(Occasion& on, const std::optional<ReplayCourseConfig>& place) {
    if (!place || !on.course.empty()) return;
    on.course = place->courseAssetName;
    on.hole = std::max(place->holeIndex, 0);
    on.par = std::max(place->par, 0);
}

}

void Occasion::describe(Fields<Occasion>& f) {
    f("mode", &Occasion::mode), f("id", &Occasion::id), f("stage", &Occasion::stage);
    f("course", &Occasion::course), f("hole", &Occasion::hole), f("par", &Occasion::par);
    f("holeIndex", &Occasion::holeIndex);
}
void ShotPlayed::describe(Fields<ShotPlayed>& f) {
    f("on", &ShotPlayed::on), f("stroke", &ShotPlayed::stroke), f("kind", &ShotPlayed::kind);
    f("clubId", &ShotPlayed::clubId), f("ballId", &ShotPlayed::ballId), f("pinIds", &ShotPlayed::pinIds);
    f("yards", &ShotPlayed::yards), f("wind", &ShotPlayed::wind);
    f("isHoled", &ShotPlayed::isHoled), f("isDunked", &ShotPlayed::isDunked);
    f("isForTheRecord", &ShotPlayed::isForTheRecord);
}
void GearUsedUp::describe(Fields<GearUsedUp>& f) { f("ball", &GearUsedUp::ballId), f("pins", &GearUsedUp::pinIds); }

ShotPlayed shotPlayed(Occasion on, const ReplayShotData& record) {
    takePlace(on, record.courseConfig);
    ShotPlayed shot{.on = std::move(on),
                    .stroke = record.shotIndex + 1,
                    .ballId = record.startingBallId,
                    .pinIds = record.startingPinIds};
    if (const auto& setup = record.shotSetupData) {
        // A tee shot on a par 4 is a Drive, on a par 3 an Approach. An unknown par of 0 also gives
        // Approach.
        shot.kind = setup->IsPutting()                                  ? ShotPlayed::Kind::Putt
                    : setup->IsTeeShot && shot.on.par > longestParThree ? ShotPlayed::Kind::Drive
                                                                        : ShotPlayed::Kind::Approach;
        shot.clubId = setup->clubParameters.clubId;
        if (shot.ballId.empty()) shot.ballId = setup->ballParameters.ballId;
        // Keeps one decimal: 3.14 becomes 31.4, then 31, then 3.1.
        if (setup->wind) shot.wind = std::nearbyint(setup->wind->speed * 10) / 10;
    }
    if (record.shotReplayData) {
        const ShotResultsDataModel& results = record.shotReplayData->results;
        shot.yards = results.distanceTravelledInYards();
        shot.isHoled = results.isBallInCup;
        // Holed without a bounce, putts excepted.
        shot.isDunked = shot.isHoled && shot.kind != ShotPlayed::Kind::Putt && results.bounces->empty();
    }
    return shot;
}

float asRead(float distance) {
    const double parts = GolfTextUtil::getNumDigitsToShow(distance) > 0 ? 10 : 1;
    return float(std::nearbyint(double(distance) * parts) / parts);
}

}
