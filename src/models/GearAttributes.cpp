#include "models/GearAttributes.h"

#include <cmath>
#include <string_view>

#include "core/text/NumberExtensions.h"
#include "core/text/Percent.h"
#include "core/text/Translation.h"

namespace Game {

namespace {

// Keys in the text file "inventory", in the order of the enumerations.
constexpr std::string_view clubKeys[] = {"power", "accuracy", "top-spin", "back-spin", "draw", "shot-view"};
constexpr std::string_view ballKeys[] = {
    "power",           "wind",      "sidespin",           "needle-speed",     "swing-sweet-spot",
    "putt-sweet-spot", "overshoot", "swing-needle-speed", "putt-needle-speed"};

std::string inventoryText(std::string_view prefix, std::string_view key) {
    return translate("inventory", std::string(prefix) + std::string(key));
}

std::string signedPercent(char sign, float value) {
    return inPercent(sign + toCulturalInvariantString(std::abs(value)));
}
}

std::string getLabelForClubAttribute(ClubAttributes attribute) {
    return inventoryText("stat.", clubKeys[int(attribute)]);
}
std::string getClubAttributeDefinition(ClubAttributes attribute) {
    return inventoryText("stat.def.", attribute == ClubAttributes::Curl ? "curl" : clubKeys[int(attribute)]);
}
std::string getLabelForBallAttribute(BallAttributes attribute, bool isPin) {
    if (isPin && attribute == BallAttributes::WindResistence) return translate("pins", "stat.wind-resistance");
    return inventoryText("stat.", ballKeys[int(attribute)]);
}
std::string getBallAttributeDefinition(BallAttributes attribute) {
    return inventoryText("stat.def.", ballKeys[int(attribute)]);
}

std::string getBallAttributeFormat(BallAttributes attribute, float value) {
    switch (attribute) {
        case BallAttributes::Power:
        case BallAttributes::SwingSweetSpot:
        case BallAttributes::PuttSweetSpot: return signedPercent(value < 0 ? '-' : '+', value);
        case BallAttributes::WindResistence: return signedPercent(value > 0 ? '-' : '+', value);  // less wind is better
        case BallAttributes::NeedleSpeed: return {};
        default: return inPercent(toCulturalInvariantString(value));
    }
}

std::string getLabelFormatForBallAttribute(BallAttributes attribute, AttributeDescriptionFormat format, float value) {
    if (attribute == BallAttributes::Power)
        value = std::nearbyint(value * 100 - 100);
    else if (attribute >= BallAttributes::SwingSweetSpot)
        value = std::nearbyint(value * 100);
    const std::string text = getBallAttributeFormat(attribute, value);
    if (format == AttributeDescriptionFormat::SHORT) return text;
    const std::string label = getLabelForBallAttribute(attribute, false);
    if (text.empty()) return label;
    return text + (format == AttributeDescriptionFormat::LONG_NEW_LINE ? "\n" : " ") + label;
}

std::string getNeedleSpeedText(int needleSpeed) {
    return needleSpeed > 0 ? translate("common", "meter-speed-bold", {{"speed", std::to_string(needleSpeed)}})
                           : translate("common", "meter-speed-usual");
}

}
