#pragma once
#include "features/battles/server/BattleField.h"

// How well players do in battles, so that in each league they meet others of their strength.
namespace Game {

// The player's strength, on the scale of residents' skill, but it may go beyond the ends of that. The first battle
// takes it from the player's matches. Each stage moves it by the player's place among the others.
struct BattleForm {
    float skill = 0;
    int stages = 0;

    void learn(int rank, int players);
    static void describe(Fields<BattleForm>& f);
};

// Adds `residents` to a match that has its players already. The middle half of them, by their own skill, do about as
// well as the players: each resident is given one player to equal, in turn. The others do better or worse, as they are
// better or worse than the rest of their league. Without players each resident does as well as anywhere else. `star`:
// see BattleMatch; the star plays best of all.
void chooseField(GameServer& server, BattleMatch& match, std::vector<const Resident*> residents,
                 const std::string& star);

}
