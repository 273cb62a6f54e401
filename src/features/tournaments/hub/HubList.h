#pragma once
#include "features/tournaments/TournamentServiceApi.h"

// What the list of tournaments says of each, worked out from what the services know at this moment.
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

// Whether a tournament is of interest: it can still be entered, or he has played in it.
bool userCanViewTournament(const std::optional<TournamentEntry>& tournamentEntry, const TournamentInfo& tournamentInfo);
bool hasHidden(const TournamentInfo& tournament);  // the player, by its row in the hub

enum class HubSection { FEATURED, MULTI_STAGE, SINGLE_STAGE, PRIVATE };
// Featured tournaments stand in two.
bool isInSection(const TournamentInfo& tournament, HubSection section);

TournamentHubItemStatus determineTournamentStatus(const TournamentInfo& tournament);
std::string textOf(TournamentHubItemStatus status);
std::string roundOf(const TournamentConfigItem& config);    // "Round 2 of 3"
std::string conditionOf(const TournamentInfo& tournament);  // what it takes to get in, for who has not qualified

// The rows of the hub, each section by itself, and within it those first that end soonest.
struct HubEntry {
    HubSection section{};
    TournamentInfoPointer tournament;  // none: the section's head
    int activeStage = 0;               // a row is made anew when it changes
    bool hasEnded = false;
    friend bool operator==(const HubEntry&, const HubEntry&) = default;
};
std::vector<HubEntry> hubEntries(const std::vector<TournamentInfoPointer>& schedule);

// What the player is told before a tournament opens that he could misunderstand; the key of a text, or none.
const char* alertFor(const TournamentInfo& tournament);

}
