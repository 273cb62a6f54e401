/*
 * Turns the attributes that cards show into figures, texts and levels. The two valueOf functions
 * pick the raw figure from a club or a ball, textOf writes a club's figure for the player, and
 * levelOf counts how many thresholds a ball's figure reaches. Nothing is kept between calls.
 */
#include "features/equipment/AttributeStats.h"

#include <array>
#include <cmath>

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GearAttributes.h"

namespace Game {

float valueOf(const ClubProgressionItem& club, ClubAttributes attribute) {
    switch (attribute) {
        case ClubAttributes::Power: return float(club.carryDistance);
        case ClubAttributes::Accuracy: return float(club.accuracy);
        case ClubAttributes::TopSpin: return float(club.topSpin);
        case ClubAttributes::BackSpin: return float(club.backSpin);
        case ClubAttributes::Curl: return float(club.curl);
        case ClubAttributes::ShotView: return club.ballGuide;
    }
    return 0;
}

float valueOf(const BallProgressionItem& ball, BallAttributes attribute) {
    switch (attribute) {
        case BallAttributes::Power: return ball.powerMult;
        case BallAttributes::WindResistence: return float(ball.windResistence);
        case BallAttributes::BounceSideSpin: return float(ball.bounceSideSpin);
        case BallAttributes::NeedleSpeed: return ball.needleSpeed;
        case BallAttributes::SwingSweetSpot: return ball.swingSweetSpotAdditive;
        case BallAttributes::PuttSweetSpot: return ball.puttingSweetSpotAdditive;
        case BallAttributes::Overshoot: return ball.overShootNeedleSpeedAdditive;
        case BallAttributes::SwingSpeed: return ball.swingNeedleSpeedAdditive;
        case BallAttributes::PuttSpeed: return ball.puttNeedleSpeedAdditive;
    }
    return 0;
}

std::string textOf(ClubAttributes attribute, float value) {
    // Power is cut to whole yards, not rounded, so 250.9 gives 250.
    if (attribute == ClubAttributes::Power)
        return translate("inventory", "stat.yards", {{"value", toText(std::int64_t(value), NumberFormat::Plain)}});
    return toBigRoundedF(value, NumberFormat::Thousands);
}

// What a value has to reach for each level.
static std::vector<float> thresholdsOf(BallAttributes attribute) {
    switch (attribute) {
        case BallAttributes::Power: return {1.01f, 1.03f, 1.05f, 1.07f, 1.09f};
        case BallAttributes::WindResistence: return {5, 16, 26, 36, 50};
        case BallAttributes::BounceSideSpin: return {20, 40, 50, 60, 80};
        // A single threshold of 0 is reached by a size of 0 too, so this attribute has level 1
        // whatever the value.
        case BallAttributes::NeedleSpeed: return {0};
        case BallAttributes::SwingSweetSpot: return {0.016f, 0.032f, 0.048f, 0.064f, 0.08f};
        case BallAttributes::Overshoot: return {0.01f, 0.05f, 0.1f, 0.15f, 0.2f};
        case BallAttributes::SwingSpeed: return {0.001f, 0.014f, 0.028f, 0.042f, 0.058f};
        case BallAttributes::PuttSweetSpot:
        case BallAttributes::PuttSpeed: return {0.01f, 0.03f, 0.05f, 0.07f, 0.09f};
    }
    return {};
}

int levelOf(BallAttributes attribute, float value) {
    // Power is a factor around 1 while the other attributes are measured from 0, so a loss is
    // mirrored at 1: 0.96 becomes 1.04, which reaches 1.01 and 1.03 and gives level 2. For the
    // others the sign is dropped, so a wind resistance of -20 counts as 20, which is level 2 as
    // well.
    const bool isLoss = attribute == BallAttributes::Power && value < 1;  // 0.97 flies 3 % less far
    const float size = isLoss ? 2 - value : std::abs(value);
    const auto reached = std::ranges::count_if(thresholdsOf(attribute), [&](float least) { return least <= size; });
    // A value equal to a threshold has reached it. The cap keeps the level in range if a list
    // grows longer than MAX_LEVEL.
    return std::min(int(reached), InventoryServiceApi::MAX_LEVEL);
}

}
