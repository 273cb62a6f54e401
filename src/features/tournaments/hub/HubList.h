#pragma once
#include "features/tournaments/TournamentServiceApi.h"

// What the list of tournaments says about each one, worked out from what the services know at this moment.
namespace Game {

enum class TournamentHubItemStatus {
    IN_PROGRESS,
    SUBMITTED,
    MISSED_CUT,
    NEW_ROUND,
    OPTIONAL,  // it leads to tournaments for which the player has qualified already
    QUALIFIED,
    NOT_QUALIFIED,
    NONE
};

// Whether a tournament is shown: it can still be entered, or the player has played in it.
bool userCanViewTournament(const std::optional<TournamentEntry>& tournamentEntry, const TournamentInfo& tournamentInfo);
bool hasHidden(const TournamentInfo& tournament);  // whether the player has hidden its row in the hub

enum class HubSection { FEATURED, MULTI_STAGE, SINGLE_STAGE, PRIVATE };
// Featured tournaments are in two sections.
bool isInSection(const TournamentInfo& tournament, HubSection section);

TournamentHubItemStatus determineTournamentStatus(const TournamentInfo& tournament);
std::string textOf(TournamentHubItemStatus status);
std::string roundOf(const TournamentConfigItem& config);    // "Round 2 of 3"
std::string conditionOf(const TournamentInfo& tournament);  // how to get in, for players who have not qualified

// The rows of the hub, section by section. The player's rounds that wait to be played on come first, and then what ends
// soonest.
struct HubEntry {
    HubSection section{};
    TournamentInfoPointer tournament;          // none: the section's head
    int activeStage = 0;                       // a row is made anew when it changes
    bool hasEnded = false, isSettled = false;  // by the clock, and with the player's final place
    friend bool operator==(const HubEntry&, const HubEntry&) = default;
};
std::vector<HubEntry> hubEntries(const std::vector<TournamentInfoPointer>& schedule);

// The key of a text that the player reads before a tournament opens, for example why they have not qualified; or none.
const char* alertFor(const TournamentInfo& tournament);

}
