#pragma once
#include <functional>

#include "engine/describe/Type.h"
#include "engine/math/Palette.h"
#include "models/Model.h"

namespace Game {

// A name by which content speaks of other content; in JSON a text like any other. What it leads to is part of its type, so
// the server can check all that designers and hosts write, wherever it stands: `referencesTo` (server/GameDataDocument.h)
// knows what there is.
template <class What>
struct NameOf : std::string {
    using std::string::string;
    NameOf() = default;
    NameOf(std::string name) : std::string(std::move(name)) {}
};

using BagName = NameOf<struct ClubBagItem>;  // a golfer's own bag
using BallName = NameOf<struct BallProgressionItem>;
using ClubName = NameOf<struct ClubProgressionItem>;
using CourseName = NameOf<struct CourseConfigItem>;
using PinName = NameOf<struct PinProgressionItem>;
using PossibleBall = NameOf<struct MysteryBall>;  // a ball, or "mystery" for one that is drawn
using RewardName = NameOf<struct RewardItem>;
using EventName = NameOf<struct EventMessageItem>;  // a tournament, a battle or a challenge
using OfferName = NameOf<struct StoreItemDefn>;     // its storeItemId
using GameLink = NameOf<class FlowManager>;         // "store/coins": a place in the game, or a web page

// "store" and "coins" of a link into the game like "Store/coins": upper and lower case make no difference.
std::vector<std::string> partsOfLink(const std::string& link);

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
    static void describe(auto& f) { f("price", &CurrencyPrice::price), f("currency", &CurrencyPrice::currency); }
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

// What a shot onto the green or into the cup earns by itself. It decides where scores are equal.
struct TiebreakerPoints {
    int minPoints = 0, maxPoints = 0, holeOutGir = 0, holeInOne = 0;
    static void describe(auto& f) {
        f("minPoints", &TiebreakerPoints::minPoints), f("maxPoints", &TiebreakerPoints::maxPoints);
        f("holeOutGir", &TiebreakerPoints::holeOutGir), f("holeInOne", &TiebreakerPoints::holeInOne);
    }
};

}
