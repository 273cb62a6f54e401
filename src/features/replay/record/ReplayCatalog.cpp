/*
 * Gives a kept shot's summary and the catalogue of such summaries their field names, so that a
 * Fields visitor can pair each member with its text.
 */
#include "features/replay/record/ReplayCatalog.h"

namespace Game {

void ReplayShotSummary::describe(Fields<ReplayShotSummary>& f) {
    using S = ReplayShotSummary;
    // The texts are the names seen outside: a member may be renamed here, but a changed text no
    // longer matches records written before.
    f("replayId", &S::replayId), f("userId", &S::userId), f("replayShotName", &S::replayShotName);
    f("courseAssetName", &S::courseAssetName), f("courseDisplayName", &S::courseDisplayName);
    f("holeIndex", &S::holeIndex), f("eventName", &S::eventName), f("createdDate", &S::createdDate);
    f("eventHoleIndex", &S::eventHoleIndex), f("gameModeType", &S::gameModeType);
    f("serviceVersion", &S::serviceVersion), f("isCompatible", &S::isCompatible), f("isFavorite", &S::isFavorite);
}

void ReplayCatalog::describe(Fields<ReplayCatalog>& f) {
    f("userId", &ReplayCatalog::userId), f("maxReplays", &ReplayCatalog::maxReplays);
    f("replaySummaries", &ReplayCatalog::replaySummaries);
}

}
