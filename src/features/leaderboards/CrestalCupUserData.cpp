/*
 * Lists the data fields of the cup's records and makes translated names from an entry's id and
 * bracket. The three cup names put idNumber into their texts, so they lack the number until
 * afterRead has worked it out.
 */
#include "features/leaderboards/CrestalCupUserData.h"

#include "core/text/Translation.h"
#include "engine/describe/Fields.h"
#include "engine/text/PlainText.h"

namespace Game {
namespace {
std::string named(const char* key, const std::string& number) {
    return translate("crestalCup", key, {{"num", number}});
}
}

std::string CrestalCupEntry::overallLocalizedCupName() const { return named("overall-name", idNumber); }
std::string CrestalCupEntry::royaleLocalizedCupName() const { return named("royale-name", idNumber); }
std::string CrestalCupEntry::tournamentLocalizedCupName() const { return named("tournament-name", idNumber); }
std::string CrestalCupEntry::localizedBracketName() const {
    // The key comes from the bracket's own text in lower case, so a new bracket needs a text under
    // "bracket-" as well.
    return translate("crestalCup", "bracket-" + inLowerCase(enumText(bracket)));
}

void CrestalCupEntry::afterRead() {
    // "cup.crestal.7_***_x" gives the base "cup.crestal.7" and the number "7". Without the mark,
    // find returns npos and the whole id is the base.
    idBase = crestalCupId.substr(0, crestalCupId.find("_***_"));
    idNumber = idBase.substr(idBase.rfind('.') + 1);  // the whole id when it has no dot
}

// idBase and idNumber are not listed, since afterRead derives them from crestalCupId.
void CrestalCupEntry::describe(Fields<CrestalCupEntry>& f) {
    using E = CrestalCupEntry;
    f("crestalCupId", &E::crestalCupId), f("crestalCupInstanceId", &E::crestalCupInstanceId);
    f("startDate", &E::startDate), f("endTime", &E::endTime), f("bracket", &E::bracket);
    f("crestalCupRank", &E::crestalCupRank), f("crestalCupScore", &E::crestalCupScore);
    f("tournamentRank", &E::tournamentRank), f("tournamentScore", &E::tournamentScore);
    f("battleRank", &E::battleRank), f("battleScore", &E::battleScore), f("rewardDefnIds", &E::rewardDefnIds);
    f("logoImageUrl", &E::logoImageUrl), f("toasterImageUrl", &E::toasterImageUrl);
    f("dateJoined", &E::dateJoined), f("cohortSize", &E::cohortSize);
}

void CrestalCupUserData::describe(Fields<CrestalCupUserData>& f) {
    f("activeEntry", &CrestalCupUserData::activeEntry), f("completedEntries", &CrestalCupUserData::completedEntries);
}

}
