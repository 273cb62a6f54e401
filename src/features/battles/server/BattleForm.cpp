/*
 * Keeps a form for each player that follows the places they reach, and derives from it how well
 * the residents of a match play. `chooseField` needs the match's players to be there already, and
 * fills `residents` and `skills` side by side.
 */
#include "features/battles/server/BattleForm.h"

#include <cmath>

#include "features/h2h/server/ResidentOpponents.h"

namespace Game {

void BattleForm::describe(Fields<BattleForm>& f) { f("skill", &BattleForm::skill), f("stages", &BattleForm::stages); }

void BattleForm::learn(int rank, int players) {
    constexpr float usual = 0.37f;  // share of the others ahead at which the form stays
    constexpr float step = 0.12f, firstStep = 0.8f;
    constexpr float least = -1, most = 2;
    const float share = (float(rank) - 0.5f) / float(players);
    // First of ten is a share of 0.05, which adds 0.8 * 0.32 = 0.256 after the first stage. The
    // step shrinks with each stage and stays at 0.12 from the seventh on.
    skill = std::clamp(skill + std::max(step, firstStep / float(++stages)) * (usual - share), least, most);
}

static float formFor(GameServer& server, const std::string& userId) {
    constexpr float easierInMatches = 0.1f;
    ServerPlayer& player = server.player(userId);
    auto& form = player.change<BattleForm>();
    // Estimated anew at each call until a first stage has been learnt.
    if (form.stages == 0) form.skill = skillInMatches(player) - easierInMatches;
    return form.skill;
}

void chooseField(GameServer& server, BattleMatch& match, std::vector<const Resident*> residents,
                 const std::string& star) {
    constexpr float best = 0.1f, worst = 0.8f;  // furthest from the player's form
    std::ranges::sort(residents, {},
                      [&](auto* each) { return std::tuple(each->id == star, each->skill, each->number); });
    for (std::size_t i = 0; i < residents.size(); ++i) {
        match.residents.push_back(residents[i]->id);
        if (match.players.empty()) continue;
        const float form = formFor(server, match.players[i % match.players.size()].userId);
        const float fromMiddle = 2 * (float(i) + 0.5f) / float(residents.size()) - 1;  // -1 to 1
        const float fromHalf = std::max(2 * std::abs(fromMiddle) - 1, 0.0f);
        // Of ten residents the middle six play at the form itself, the first 0.64 below it and the
        // last, where the sorting puts the star, 0.08 above.
        match.skills.push_back(form + fromHalf * (fromMiddle > 0 ? best : -worst));
    }
    if (std::ranges::count(match.residents, star)) match.star = star;
}

}
