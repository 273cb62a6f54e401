/*
 * Works out what pins do and how they are shown. A stat pin changes a number of a club or ball:
 * appliesToBall and appliesToClub tell whether it counts, increaseValue does the sum, and the
 * string methods show the change with sign and label. A prop pin pays rewards for feats, which
 * PropPinReward::afterRead parses from text such as "puttDistance(12.5)"; getRewards then passes
 * on only those that could be parsed. Stats are mapped to the attributes of the inventory, which
 * supply labels and picture names.
 */
#include "models/Pins.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/describe/Fields.h"
#include "engine/text/PlainText.h"
#include "models/GearAttributes.h"
#include "models/HoleResult.h"

namespace Game {

using IncreaseType = RewardBoost::IncreaseType;

// A pin's definition is one of these two kinds; the common base is not listed.
static const SubtypesOf<PinProgressionItem, StatPinProgressionItem, PropPinProgressionItem> pins;

// Finds the attribute under which the inventory shows a stat. Names can differ: CarryDistance is
// shown as Power, and BallGuide as ShotView.
std::optional<ClubAttributes> attributeOf(ClubStatType stat) {
    switch (stat) {
        case ClubStatType::CarryDistance: return ClubAttributes::Power;
        case ClubStatType::Accuracy: return ClubAttributes::Accuracy;
        case ClubStatType::TopSpin: return ClubAttributes::TopSpin;
        case ClubStatType::BackSpin: return ClubAttributes::BackSpin;
        case ClubStatType::Curl: return ClubAttributes::Curl;
        case ClubStatType::BallGuide: return ClubAttributes::ShotView;
        // Stats without an attribute are listed one by one instead of under a default, so a
        // compiler can warn when a new stat is not handled.
        case ClubStatType::None:
        case ClubStatType::All:
        case ClubStatType::MinSpeed:
        case ClubStatType::MinCarry:
        case ClubStatType::MaxSpeed:
        case ClubStatType::MaxCarry:
        case ClubStatType::InitialSpeed:
        case ClubStatType::NeedleSpeed: break;
    }
    return std::nullopt;
}

// The same for balls. All has no attribute either, so labels and pictures must treat it before
// they ask here.
std::optional<BallAttributes> attributeOf(BallStatType stat) {
    switch (stat) {
        case BallStatType::PowerMulti: return BallAttributes::Power;
        case BallStatType::WindResistance: return BallAttributes::WindResistence;
        case BallStatType::BounceSideSpin: return BallAttributes::BounceSideSpin;
        case BallStatType::NeedleSpeed: return BallAttributes::NeedleSpeed;
        case BallStatType::SwingSweetSpot: return BallAttributes::SwingSweetSpot;
        case BallStatType::PuttSweetSpot: return BallAttributes::PuttSweetSpot;
        case BallStatType::OverShootNeedleSpeed: return BallAttributes::Overshoot;
        case BallStatType::SwingNeedleSpeed: return BallAttributes::SwingSpeed;
        case BallStatType::PuttNeedleSpeed: return BallAttributes::PuttSpeed;
        case BallStatType::None:
        case BallStatType::All:
        case BallStatType::MinWindHeight:
        case BallStatType::AccuracyDriftMult: break;
    }
    return std::nullopt;
}

namespace {

// A faster needle makes the game harder, so a pin lowers its speed.
float signApplied(BallStatType stat) {
    // Pins state their amounts as positive numbers. For these speeds, 5 flat points become 5 * -1
    // * 0.01 = -0.05.
    const bool isSpeed = stat == BallStatType::SwingNeedleSpeed || stat == BallStatType::PuttNeedleSpeed ||
                         stat == BallStatType::OverShootNeedleSpeed;
    return isSpeed ? -1 : 1;
}
// Wind resistance is the one stat whose shown sign differs from the applied one: the value is
// raised, but the text has a minus. Keep the two functions apart for this reason.
float signShown(BallStatType stat) { return stat == BallStatType::WindResistance ? -1 : signApplied(stat); }

// What one flat point is worth. Stats kept as fractions change by a hundredth, so 5 points add
// 0.05 to a sweet spot; the others change by whole units.
float onePoint(BallStatType stat) {
    switch (stat) {
        case BallStatType::PowerMulti:
        case BallStatType::AccuracyDriftMult:
        case BallStatType::PuttSweetSpot:
        case BallStatType::SwingSweetSpot:
        case BallStatType::PuttNeedleSpeed:
        case BallStatType::SwingNeedleSpeed:
        case BallStatType::OverShootNeedleSpeed: return 0.01f;
        default: return 1;
    }
}

float increased(float value, IncreaseType type, float amount, float onePoint) {
    // With amount 10, a percentage turns 200 into 220. As flat points worth 1 each, the same
    // amount turns it into 210.
    return value + (type == IncreaseType::Percentage ? value * amount / 100 : amount * onePoint);
}

std::string signedAmount(float amount, float sign) {
    // The sign comes from the product and the digits from the absolute value, so there is never a
    // double sign: 5 with sign -1 is shown as -5, and -5 with sign -1 as +5.
    return (amount * sign > 0 ? "+" : "-") + toCulturalInvariantString(std::abs(amount));
}

std::string labelOf(ClubStatType stat) {
    // Must come first, because attributeOf has no attribute for All and the label would be empty.
    if (stat == ClubStatType::All) return translate("inventory", "stat.all.club");
    const auto attribute = attributeOf(stat);
    return attribute ? getLabelForClubAttribute(*attribute) : "";
}
std::string labelOf(BallStatType stat) {
    if (stat == BallStatType::All) return translate("inventory", "stat.all.ball");
    const auto attribute = attributeOf(stat);
    return attribute ? getLabelForBallAttribute(*attribute, true) : "";
}

template <class Stat>
std::string statSpriteName(std::string_view side, Stat stat) {
    // All has its own picture, tested before the attribute is looked up, as in labelOf.
    if (stat == Stat::All) return std::string(side) + "_statboost";
    auto attribute = attributeOf(stat);
    // The picture is named after the attribute and not the stat: "club" with CarryDistance gives
    // "club_power".
    return std::string(side) + "_" + (attribute ? inLowerCase(enumText(*attribute)) : "");
}

}

std::string PinProgressionItem::getSpritePath() const {
    // There are three pictures per pin, numbered 0 to 2. Card types 0 and 1 both use 0, type 2
    // uses 1, and type 3 and above use 2.
    return "Images/pins/Progression/" + getSpriteName() + "_" + std::to_string(std::clamp(int(cardType) - 1, 0, 2));
}

bool StatPinProgressionItem::appliesToBall(const std::string& ballId) const {
    // An empty list means every ball. Only the first entry can be the word "all", in upper or
    // lower case; ids must match exactly. The test for an empty list comes first because front()
    // needs an element.
    return ballsAffected.empty() || inLowerCase(ballsAffected.front()) == "all" ||
           std::ranges::find(ballsAffected, ballId) != ballsAffected.end();
}

// Unlike with balls, an empty list means no club at all.
bool StatPinProgressionItem::appliesToClub(ClubType clubType) const {
    return std::ranges::find(clubTypesAffected, clubType) != clubTypesAffected.end();
}

// A ballStat of None asks for the club side of the pin, any other value for the ball side. The
// stat asked for is not compared with the pin's own, so the caller must first make sure that the
// pin applies and changes this stat. A side without a modifier returns the value unchanged.
float StatPinProgressionItem::increaseValue(float value, BallStatType ballStat, ClubStatType) const {
    if (ballStat == BallStatType::None)
        return clubModifier == ClubStatType::None ? value : increased(value, increaseClubType, increaseClubAmount, 1);
    if (ballModifier == BallStatType::None) return value;
    // A flat amount of 5 on PuttNeedleSpeed turns 1 into 1 + 5 * (-1 * 0.01) = 0.95.
    return increased(value, increaseBallType, increaseBallAmount, signApplied(ballModifier) * onePoint(ballStat));
}

int StatPinProgressionItem::increaseValue(int value, BallStatType ballStat, ClubStatType clubStat) const {
    // The conversion to float selects the other overload; with an int this would call itself
    // without end. Halves go to the even number in the usual rounding mode: 10 raised by 25
    // percent is 12.5 and gives 12, while 14 gives 17.5 and then 18.
    return int(std::nearbyint(increaseValue(float(value), ballStat, clubStat)));
}

std::string StatPinProgressionItem::getSpriteName() const {
    // If a pin has both modifiers, the club's wins. getDescription keeps the same order, so
    // picture and text fit together.
    if (clubModifier != ClubStatType::None) return statSpriteName("club", clubModifier);
    return ballModifier != BallStatType::None ? statSpriteName("ball", ballModifier) : std::string();
}

std::string StatPinProgressionItem::getBallStatModifierString() const {
    // Always in percent, even for flat points, which suits stats where a point is a hundredth. The
    // shown sign is used, not the applied one.
    return inPercent(signedAmount(increaseBallAmount, signShown(ballModifier)));
}
std::string StatPinProgressionItem::getClubStatModifierString() const {
    // Club stats have no reversed sign, so a positive amount is shown with a plus. Flat points
    // stay without a percent sign.
    const std::string amount = signedAmount(increaseClubAmount, 1);
    return increaseClubType == IncreaseType::Percentage ? inPercent(amount) : amount;
}

std::string StatPinProgressionItem::getDescription(AttributeDescriptionFormat format) const {
    if (clubModifier != ClubStatType::None)
        return withLabel(getClubStatModifierString(), labelOf(clubModifier), format);
    if (ballModifier != BallStatType::None)
        return withLabel(getBallStatModifierString(), labelOf(ballModifier), format);
    // A pin without either modifier has no description.
    return {};
}

void PropPinReward::afterRead() {
    // Set first, so that every early return below leaves the reward invalid, also when the object
    // is read again.
    isValid = false;
    std::size_t open = prop.find('(');
    // Without a parenthesis, open is npos and the whole text is taken as the type.
    auto type = enumValue<PropTypes>(std::string_view(prop).substr(0, open));
    if (!type) return;
    propType = *type;
    // A known type without a parameter in parentheses keeps its propType but stays invalid.
    if (open == prop.npos) return;
    std::size_t close = prop.find(')', open);
    if (close == prop.npos) return;
    // The text between the first "(" and the next ")", in lower case so that "True" counts as
    // "true". Anything after the closing parenthesis is ignored.
    std::string parameter = inLowerCase(std::string_view(prop).substr(open + 1, close - open - 1));
    if (propType == PropTypes::parRelativeScore) {
        auto strokes = readNumber<int>(parameter);
        // "parRelativeScore(-2)" is valid with the parameter -2. If the number cannot be read, the
        // parameter is 0 and the reward invalid.
        isValid = strokes.has_value();
        propParam = float(strokes.value_or(0));
    } else if (propType == PropTypes::driveDistance || propType == PropTypes::puttDistance) {
        auto distance = readNumber<float>(parameter);
        isValid = distance.has_value();
        propParam = distance.value_or(0);
    } else {
        // The other types take a yes or no. "holeInOne()" is valid as well, with the parameter 0
        // like "false"; "true" gives 1.
        isValid = parameter.empty() || parameter == "true" || parameter == "false";
        propParam = parameter == "true";
    }
}

std::string PropPinReward::getRewardTitle() const {
    if (propType == PropTypes::holeInOne) return getHoleResultText(HoleResult::HoleInOne);
    // The parameter was read as a whole number, so the conversion back to int loses nothing at the
    // size of golf scores. A score without a name of its own gives an empty title.
    if (propType == PropTypes::parRelativeScore) return getHoleResultText(getHoleResultByParRelative(int(propParam)));
    // The key holds the type's name, as in "reward.puttDistance", so a new type needs a
    // translation under such a key.
    return translate("pins", "reward." + std::string(enumText(propType)),
                     {{"param", toCulturalInvariantString(propParam)}});
}

bool PropPinProgressionItem::appliesToGameMode(GameModeRequired mode) const {
    // An empty list allows no mode. Any is a wildcard only in the pin's list: asking for Any
    // itself succeeds only if the list has it.
    return std::ranges::any_of(gameModesAllowed,
                               [mode](auto allowed) { return allowed == GameModeRequired::Any || allowed == mode; });
}

// Relies on afterRead having run for each reward. The result holds copies in their original order,
// so changing them does not change the pin.
std::vector<PropPinReward> PropPinProgressionItem::getRewards() const {
    std::vector<PropPinReward> valid;
    std::ranges::copy_if(rewards, std::back_inserter(valid), &PropPinReward::isValid);
    return valid;
}

std::string spriteTagOf(RewardBoost::RewardTypes type) {
    // The picture of coins keeps its own colours; the others take the text's colour.
    static constexpr const char* tags[] = {"<sprite name=\"seasonPoints\" tint=1>",
                                           "<sprite name=\"ccPointsLarge\" tint=1>",
                                           "<sprite name=\"trophyIcon\" tint=1>", "<sprite name=\"coins\">"};
    // Picks the tag by the type's place in the enum, so the table must have the order of
    // RewardTypes and grow with it.
    return entryFor(type, tags);
}

std::string PropPinProgressionItem::getRewardDisplay(int amount) const {
    const std::string number = std::to_string(amount);
    // The amount comes from the caller, while the pin decides on the percent sign and the picture.
    // There is no plus or minus, unlike in the texts of stat pins.
    return (increaseType == IncreaseType::Percentage ? inPercent(number) : number) + " " + spriteTagOf(rewardType);
}

// getSpritePath puts the folder before this name and the number of the card type behind it.
std::string PropPinProgressionItem::getSpriteName() const { return "bonus_" + inLowerCase(enumText(pinMission)); }

void PinProgressionItem::describe(Fields<PinProgressionItem>& f) {
    using P = PinProgressionItem;
    f("pinId", &P::pinId), f("cardType", &P::cardType), f("pinGroup", &P::pinGroup), f("metadata", &P::metadata),
        f("refillType", &P::refillType), f("isInStore", &P::isInStore);
}
void StatPinProgressionItem::describe(Fields<StatPinProgressionItem>& f) {
    using P = StatPinProgressionItem;
    // Brings in the common pin fields, such as pinId and cardType, which are not repeated below.
    f.inherit<PinProgressionItem>();
    f("ballModifier", &P::ballModifier), f("clubModifier", &P::clubModifier),
        f("clubTypesAffected", &P::clubTypesAffected), f("ballsAffected", &P::ballsAffected),
        f("increaseBallType", &P::increaseBallType), f("increaseBallAmount", &P::increaseBallAmount),
        f("increaseClubType", &P::increaseClubType), f("increaseClubAmount", &P::increaseClubAmount);
}
void PropPinProgressionItem::describe(Fields<PropPinProgressionItem>& f) {
    using P = PropPinProgressionItem;
    f.inherit<PinProgressionItem>();
    // Of a reward's parsed values nothing is named here: the type, the parameter and the validity
    // come from its prop text in PropPinReward::afterRead.
    f("pinMission", &P::pinMission), f("rewards", &P::rewards), f("rewardType", &P::rewardType),
        f("increaseType", &P::increaseType), f("gameModesAllowed", &P::gameModesAllowed),
        f("toursAllowed", &P::toursAllowed);
}

}
