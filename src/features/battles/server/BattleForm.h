#pragma once
#include "features/battles/server/BattleField.h"

// How well players do in battles, so that they meet their like in each league.
namespace Game {

// On the scale of residents' skill, and beyond its ends. Each stage moves it by where the player ends among the others.
struct BattleForm {
    float skill = 0.5f;
    int stages = 0;

    void learn(int rank, int players);
    static void describe(Fields<BattleForm>& f);
};

// Lets these play in a match whose players are in it already. The middle half of them, by their own skill, does about as
// well as one of the players, in turn; the others do better or worse, as they are better or worse than the rest of their
// league. Without players each does as well as anywhere. `star`: see BattleMatch; his is the best form.
void chooseField(GameServer& server, BattleMatch& match, std::vector<const Resident*> residents,
                 const std::string& star);

}
