#pragma once
#include <string>

namespace Game {

// The attributes of clubs and balls that players see. features/equipment/AttributeStats.h says which number is behind
// each.
enum class ClubAttributes { Power, Accuracy, TopSpin, BackSpin, Curl, ShotView };
enum class BallAttributes {
    Power,
    WindResistence,
    BounceSideSpin,
    NeedleSpeed,
    SwingSweetSpot,
    PuttSweetSpot,
    Overshoot,
    SwingSpeed,
    PuttSpeed
};
enum class AttributeDescriptionFormat { SHORT, LONG, LONG_NEW_LINE };

std::string getLabelForClubAttribute(ClubAttributes attribute);
std::string getClubAttributeDefinition(ClubAttributes attribute);
std::string getLabelForBallAttribute(BallAttributes attribute, bool isPin);
std::string getBallAttributeDefinition(BallAttributes attribute);
std::string getBallAttributeFormat(BallAttributes attribute, float value);  // "+5%"
std::string getLabelFormatForBallAttribute(BallAttributes attribute, AttributeDescriptionFormat format, float value);
std::string withLabel(const std::string& figure, const std::string& label, AttributeDescriptionFormat format);

// "Needle: 10% faster". That much less time it takes for there and back, with the same club and ball.
std::string getNeedleSpeedText(int needleSpeed);

}
