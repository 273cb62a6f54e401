/*
 * Answers what the screens ask about a challenge: its texts, picture addresses, fees and times.
 * Nothing is stored; the time checks read the clock at each call, so an answer can change between
 * two calls. Absent metadata or times count as not set and lead to a default.
 */
#include "features/tournaments/Challenge.h"

#include <algorithm>
#include <limits>

#include "core/ContentHost.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"

namespace Game {

std::string ChallengeMission::getLocalizedDescription() const {
    // The key ends in the mission type in lower case. A requirement of 1 takes the word "single",
    // any other number "total".
    return translate("tournaments", "vip.challenge." + inLowerCase(enumText(missionType)),
                     {{"req", toText(requirement, NumberFormat::Thousands)},
                      {"type", translate("mastery", requirement == 1 ? "single" : "total")}});
}

bool Challenge::isPastCloseTime() const { return closeTime && TimeUtil::now() > *closeTime; }
// False also when no time is set, so ask hasAvailableTime to tell that apart from a time still to
// come.
bool Challenge::isPastAvailableTime() const { return hasAvailableTime() && TimeUtil::now() > *metadata->availableTime; }
// With an end at 18:00 and a duration of two hours, this is true from just after 16:00.
bool Challenge::isWithinCloseDuration() const {
    return closeTime && metadata && metadata->closeDuration &&
           TimeUtil::now() > *closeTime - metadata->closeDuration->duration();
}

// Game data are the same on every server, so most pictures are named without their host.
static std::string pictureAt(const std::string& picture) {
    // A full address is recognised by "://" and kept, and an empty name stays empty instead of
    // becoming the bare host. "a.png" gets the host and a slash in front.
    return picture.empty() || picture.find("://") != std::string::npos ? picture : imageHost() + "/" + picture;
}
// The usual picture is a bare name as well, so it too must pass through pictureAt.
static std::string pictureOr(const std::string& own, const char* usual) { return pictureAt(own.empty() ? usual : own); }
std::string Challenge::getChallengeImageUrl() const {
    return pictureOr(metadata ? metadata->challengeImage : "", "VIP_CHALLENGE_GENERIC.png");
}
std::string Challenge::getLiteChallengeImageUrl() const {
    return pictureOr(metadata ? metadata->challengeImageLite : "", "VIP_CHALLENGE_LITE_GENERIC.png");
}

std::string Challenge::getToasterImageUrl() const { return pictureAt(metadata ? metadata->vipToasterImage : ""); }
std::string Challenge::getDifficultyImageUrl() const { return pictureAt(metadata ? metadata->difficultyImage : ""); }

static std::optional<CurrencyPrice> firstFee(const std::vector<CurrencyPrice>& fees, bool inTickets) {
    const auto found = std::ranges::find(fees, inTickets, &CurrencyPrice::isTypeOfTicket);
    return found == fees.end() ? std::nullopt : std::optional(*found);
}
std::optional<CurrencyPrice> Challenge::getTicketEntryFee() const { return firstFee(entryFees, true); }
std::optional<CurrencyPrice> Challenge::getNonTicketEntryFee() const { return firstFee(entryFees, false); }
bool Challenge::isChallengeFree() const {
    // An empty list is free, and so is one whose prices are all 0.
    return std::ranges::none_of(entryFees, [](const CurrencyPrice& fee) { return fee.price > 0; });
}
float Challenge::getEntryPrice(CurrencyType type) const {
    if (entryFees.empty()) return 0;
    const auto found = std::ranges::find(entryFees, type, &CurrencyPrice::currency);
    // Infinity makes a check such as "balance at least price" fail for a currency that is not
    // accepted, where 0 would let it pass.
    return found == entryFees.end() ? std::numeric_limits<float>::infinity() : found->price;
}
// The key is built from the id; the name in the metadata is not used.
std::string Challenge::getLocalizedName() const { return translate("tournaments", "vip." + id); }

}
