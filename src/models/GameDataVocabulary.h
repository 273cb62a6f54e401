#pragma once
#include <functional>

#include "engine/math/Palette.h"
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
enum class PinType { pin1, pin2, pin3, random };  // one of the pin positions of a hole
enum class TeeType { Front, Middle, Back };
enum class DisplayTeeType { Front, Middle, Back, Mixed };  // the tees for a set of holes
enum class SpecialPin { PRACTICE_PIN };
enum class CourseMasteryTier { BRONZE, SILVER, GOLD, MASTERED };

// A price with its currency.
struct CurrencyPrice {
    float price = 0;
    CurrencyType currency = CurrencyType::RealMoney;
    bool isTypeOfTicket() const;
    static void describe(Fields<CurrencyPrice>& f);
};

namespace BagTypeUtil {
std::string getBagTypeDisplayName(BagType bagType);
}

// The source of the divisions' colours. The interface's themes put their function here.
struct DivisionTheme {
    Color color, borderColor;
};
struct DivisionThemes {
    std::function<DivisionTheme(DivisionType)> theme;
};

// The common base of a battle's and a tournament's divisions.
class IDivisionConfig {
public:
    virtual ~IDivisionConfig() = default;
    virtual DivisionType getDivisionType() const = 0;
    std::string getName() const;
    Color getColor() const;
    Color getBorderColor() const;
};

}
