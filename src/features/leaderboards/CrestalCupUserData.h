#pragma once
#include "models/GameDataVocabulary.h"

// The cup is an event of two weeks, in which results in tournaments and battles bring points. Some fifty players of one
// bracket are ranked together. A rank below 1 means that the player has no place.
namespace Game {

struct CrestalCupEntry {
    std::string crestalCupId;          // "cup.crestal.7", perhaps with more behind "_***_"
    std::string crestalCupInstanceId;  // of the players who are ranked together
    Instant startDate{}, endTime{}, dateJoined{};
    CrestalCupBracket bracket{};
    int crestalCupRank = 0, crestalCupScore = 0, tournamentRank = 0, tournamentScore = 0, battleRank = 0,
        battleScore = 0;
    std::vector<std::int64_t> rewardDefnIds;  // what it has brought
    std::string logoImageUrl, toasterImageUrl;
    int cohortSize = 0;
    std::string idBase, idNumber;  // worked out: the id without what follows the mark, and the cup's number

    std::string overallLocalizedCupName() const;
    std::string royaleLocalizedCupName() const;
    std::string tournamentLocalizedCupName() const;
    std::string localizedBracketName() const;

    void afterRead();
    static void describe(Fields<CrestalCupEntry>& f);
};

struct CrestalCupUserData {
    std::optional<CrestalCupEntry> activeEntry;  // none between two cups
    std::vector<CrestalCupEntry> completedEntries;
    static void describe(Fields<CrestalCupUserData>& f);
};

}
