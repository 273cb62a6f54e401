/*
 * Turns the attributes of clubs and balls into the texts that players see. An attribute leads to a
 * key, and the key with a prefix leads to a label or a definition in the translations. Figures are
 * formatted separately, and withLabel() joins both as the chosen format asks. Nothing is stored
 * between calls.
 */
#include "models/GearAttributes.h"

#include <cmath>
#include <string_view>

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"

namespace Game {

namespace {

std::string_view keyOf(ClubAttributes attribute) {  // in the text file "inventory"
    switch (attribute) {
        case ClubAttributes::Power: return "power";
        case ClubAttributes::Accuracy: return "accuracy";
        case ClubAttributes::TopSpin: return "top-spin";
        case ClubAttributes::BackSpin: return "back-spin";
        // Only the label has this key. The definition is found under "curl", so
        // getClubAttributeDefinition() replaces it.
        case ClubAttributes::Curl: return "draw";
        case ClubAttributes::ShotView: return "shot-view";
    }
    // Reached only by a value outside the enum.
    return {};
}
std::string_view keyOf(BallAttributes attribute) {
    switch (attribute) {
        case BallAttributes::Power: return "power";
        case BallAttributes::WindResistence: return "wind";
        case BallAttributes::BounceSideSpin: return "sidespin";
        case BallAttributes::NeedleSpeed: return "needle-speed";
        case BallAttributes::SwingSweetSpot: return "swing-sweet-spot";
        case BallAttributes::PuttSweetSpot: return "putt-sweet-spot";
        case BallAttributes::Overshoot: return "overshoot";
        case BallAttributes::SwingSpeed: return "swing-needle-speed";
        case BallAttributes::PuttSpeed: return "putt-needle-speed";
    }
    return {};
}

std::string inventoryText(std::string_view prefix, std::string_view key) {
    return translate("inventory", std::string(prefix) + std::string(key));
}

std::string signedPercent(char sign, float value) {
    // The sign comes from the caller and the number loses its own, so there are never two. Zero
    // gets a plus from both callers.
    return inPercent(sign + toCulturalInvariantString(std::abs(value)));
}
}

std::string getLabelForClubAttribute(ClubAttributes attribute) { return inventoryText("stat.", keyOf(attribute)); }
std::string getClubAttributeDefinition(ClubAttributes attribute) {
    return inventoryText("stat.def.", attribute == ClubAttributes::Curl ? "curl" : keyOf(attribute));
}
std::string getLabelForBallAttribute(BallAttributes attribute, bool isPin) {
    // Pins have their own wording for wind, in another text file.
    if (isPin && attribute == BallAttributes::WindResistence) return translate("pins", "stat.wind-resistance");
    return inventoryText("stat.", keyOf(attribute));
}
std::string getBallAttributeDefinition(BallAttributes attribute) {
    return inventoryText("stat.def.", keyOf(attribute));
}

std::string getBallAttributeFormat(BallAttributes attribute, float value) {
    switch (attribute) {
        case BallAttributes::Power:
        case BallAttributes::SwingSweetSpot:
        case BallAttributes::PuttSweetSpot: return signedPercent(value < 0 ? '-' : '+', value);
        // The sign is turned round: 10 is shown with a minus, -10 with a plus.
        case BallAttributes::WindResistence: return signedPercent(value > 0 ? '-' : '+', value);  // less wind is better
        // There is no figure for this one. The empty text makes withLabel() give the label alone,
        // or nothing in the short format.
        case BallAttributes::NeedleSpeed: break;
        case BallAttributes::BounceSideSpin:
        case BallAttributes::Overshoot:
        case BallAttributes::SwingSpeed:
        case BallAttributes::PuttSpeed: return inPercent(toCulturalInvariantString(value));
    }
    return {};
}

std::string getLabelFormatForBallAttribute(BallAttributes attribute, AttributeDescriptionFormat format, float value) {
    // Power is a factor: 1.05 becomes 5, shown as "+5%". From SwingSweetSpot on the values are
    // shares: 0.1 becomes 10. The three between them are taken as they are. This depends on the
    // order of the enum, so the place of a new attribute decides how it is scaled. Rounding
    // removes the small errors of float.
    if (attribute == BallAttributes::Power)
        value = std::nearbyint(value * 100 - 100);
    else if (attribute >= BallAttributes::SwingSweetSpot)
        value = std::nearbyint(value * 100);
    return withLabel(getBallAttributeFormat(attribute, value), getLabelForBallAttribute(attribute, false), format);
}

std::string withLabel(const std::string& figure, const std::string& label, AttributeDescriptionFormat format) {
    // Must come before the test for an empty figure, as the short format never shows a label.
    if (format == AttributeDescriptionFormat::SHORT) return figure;
    if (figure.empty()) return label;
    return figure + (format == AttributeDescriptionFormat::LONG_NEW_LINE ? "\n" : " ") + label;
}

std::string getNeedleSpeedText(int needleSpeed) {
    // Zero and negative values both give the text for the usual speed.
    return needleSpeed > 0 ? translate("common", "meter-speed-bold", {{"speed", std::to_string(needleSpeed)}})
                           : translate("common", "meter-speed-usual");
}

}
