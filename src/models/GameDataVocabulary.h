#pragma once
#include <functional>

#include "engine/math/Color.h"
#include "models/Model.h"

namespace Game {

enum class BagType { bronze, silver, gold, platinum, diamond, free, pin, special };
enum class CardType { beginner, common, rare, epic, pin };
enum class RefillType { unlimited, refillable, temporary };
enum class CurrencyType {
    RealMoney,
    Premium,
    Virtual,
    RewardSeasonPoints,
    SponsorshipTicketsH2H,
    SponsorshipTicketsBattle,
    SponsorshipTicketsTournament,
    LuckyShots,
    LuckyPutts,
    MasteryPins,
    SponsorshipTicketsChallenge,
};
enum class DivisionType { Amateur, Rookie, Veteran, Pro, TourPro, Crestal };  // from the lowest to the highest
enum class GameType { H2H, BATTLE, TOURNAMENT, LUCKYSHOT };
enum class GuildRole { MEMBER, VICE_CAPTAIN, CAPTAIN, PRESIDENT };
enum class CrestalCupBracket { TIN, BRONZE, SILVER, GOLD };
enum class CrestalCupType { OVERALL = 1, BATTLE, TOURNAMENT, NONE };
enum class BattleStageType { approach, driving, putting };
enum class ClubType { Driver, Wood, LongIron, ShortIron, RoughIron, SandWedge, Wedge, Putter };
enum class PinType { pin1, pin2, pin3, random };  // which of a hole's pin positions
enum class TeeType { Front, Middle, Back };
enum class DisplayTeeType { Front, Middle, Back, Mixed };  // of a set of holes
enum class SpecialPin { PRACTICE_PIN };
enum class CourseMasteryTier { BRONZE, SILVER, GOLD, MASTERED };

// An amount and what it is counted in.
struct CurrencyPrice {
    float price = 0;
    CurrencyType currency = CurrencyType::RealMoney;
    bool isTypeOfTicket() const;
    static void describe(Fields<CurrencyPrice>& f);
};

namespace BagTypeUtil {
std::string getBagTypeDisplayName(BagType bagType);
}

// Where the colours of divisions come from; the interface's themes put themselves here.
struct DivisionTheme {
    Color color, borderColor;
};
struct DivisionThemes {
    std::function<DivisionTheme(DivisionType)> theme;
};

// What a division of a battle and one of a tournament have in common.
class IDivisionConfig {
public:
    virtual ~IDivisionConfig() = default;
    virtual DivisionType getDivisionType() const = 0;
    std::string getName() const;
    Color getColor() const;
    Color getBorderColor() const;
};

}
