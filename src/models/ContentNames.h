#pragma once
#include "engine/describe/Type.h"

// The names by which content speaks of other content. What a name leads to is part of its type, so the server can check
// all that designers and hosts write, wherever it stands: `referencesTo` (server/GameDataDocument.h) knows what there is.
namespace Game {

// In JSON a text like any other.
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

}
