/*
 * Ties the members of clubs and balls to their names in JSON and looks up their translated texts.
 * The texts are fetched at each call and not kept in the items, which hold only the keys or the
 * values that keys are made from.
 */
#include "models/Equipment.h"

#include "core/text/Translation.h"
#include "engine/describe/Fields.h"

namespace Game {

// The key is made from the enum's text, so renaming a value of `ClubType` also calls for a new key
// in the "inventory" texts.
std::string ClubProgressionItem::getClubTypeName() const {
    return translate("inventory", "clubtype-" + std::string(enumText(clubType)));
}
std::string BallProgressionItem::CategoryInfo::localizedBallName() const { return translate("ballCategory", ballId); }

void ClubProgressionItem::MetaData::describe(Fields<MetaData>& f) {
    f("orderId", &MetaData::orderId), f("name", &MetaData::name), f("foundInTour", &MetaData::foundInTour);
}
// The links to the next and the highest level are not described. They have to be set by other code
// once the levels of a club are there.
void ClubProgressionItem::describe(Fields<ClubProgressionItem>& f) {
    using C = ClubProgressionItem;
    f("clubId", &C::clubId), f("clubType", &C::clubType), f("cardType", &C::cardType), f("level", &C::level),
        f("hidden", &C::hidden), f("instances", &C::instances), f("cost", &C::cost),
        f("carryDistance", &C::carryDistance), f("initialSpeed", &C::initialSpeed), f("minSpeed", &C::minSpeed),
        f("maxSpeed", &C::maxSpeed), f("minCarry", &C::minCarry), f("maxCarry", &C::maxCarry),
        f("accuracy", &C::accuracy), f("topSpin", &C::topSpin), f("backSpin", &C::backSpin), f("curl", &C::curl),
        f("ballGuide", &C::ballGuide), f("needleSpeed", &C::needleSpeed), f("metadata", &C::metadata);
}

// `hidden` stands in the metadata of a ball, but at the top level of a club.
void BallProgressionItem::MetaData::describe(Fields<MetaData>& f) {
    f("orderId", &MetaData::orderId), f("name", &MetaData::name), f("hidden", &MetaData::hidden),
        f("ballUrl", &MetaData::ballUrl), f("categories", &MetaData::categories);
}
void BallProgressionItem::describe(Fields<BallProgressionItem>& f) {
    using B = BallProgressionItem;
    // The strings must match the documents letter for letter, so a member can be renamed freely
    // but its string cannot. `corMult` is a map with one factor for each terrain that is listed.
    f("ballId", &B::ballId), f("cardType", &B::cardType), f("refillType", &B::refillType),
        f("powerMult", &B::powerMult), f("minWindHeight", &B::minWindHeight), f("windResistence", &B::windResistence),
        f("bounceSideSpin", &B::bounceSideSpin), f("needleSpeed", &B::needleSpeed),
        f("puttingSweetSpotAdditive", &B::puttingSweetSpotAdditive),
        f("swingSweetSpotAdditive", &B::swingSweetSpotAdditive),
        f("swingNeedleSpeedAdditive", &B::swingNeedleSpeedAdditive),
        f("puttNeedleSpeedAdditive", &B::puttNeedleSpeedAdditive),
        f("overShootNeedleSpeedAdditive", &B::overShootNeedleSpeedAdditive), f("corMult", &B::corMult),
        f("accuracyDriftMult", &B::accuracyDriftMult), f("dateReleased", &B::dateReleased), f("metadata", &B::metadata);
}

}
