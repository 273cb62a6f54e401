/*
 * Fills the places of a mission group with tasks that suit one player. First amountFor works out
 * how much of each task this player would have to do, and drops the impossible ones. Then
 * chooseMissions takes the task with the fewest flaws for each place, with luck deciding between
 * equals, and writes it out with its rewards and the price to skip it.
 */
#include "features/progression/server/MissionChoice.h"

#include "engine/describe/Fields.h"

namespace Game {

void MissionTask::describe(Fields<MissionTask>& f) {
    using T = MissionTask;
    f("action", &T::action), f("actionStrParam", &T::actionStrParam), f("actionType", &T::actionType);
    f("kind", &T::kind), f("leadsTo", &T::leadsTo), f("needs", &T::needs), f("perDay", &T::perDay);
    f("amounts", &T::amounts);
}
void MissionGroup::Place::describe(Fields<Place>& f) {
    f("kind", &Place::kind), f("fees", &Place::fees), f("reward", &Place::reward);
    f("passReward", &Place::passReward), f("skipGems", &Place::skipGems);
}
void MissionGroup::describe(Fields<MissionGroup>& f) {
    using G = MissionGroup;
    f("opensOneByOne", &G::opensOneByOne), f("leadsAround", &G::leadsAround), f("evenings", &G::evenings);
    f("tasks", &G::tasks);
}

namespace {

constexpr int coinsForGem = 50;  // that the store gives at least

// How much the player has to do; 0 if the task is impossible for the player.
int amountFor(const MissionTask& task, const MissionGroup& group, const MissionPlayer& player) {
    // Tours count from 1, and a tour beyond the list takes its last amount: with amounts 5 and 10,
    // tour 3 gives index min(2, 1), so 10.
    if ((task.needs && !player.isOpen(*task.needs)) || task.amounts.empty()) return 0;
    const int amount = task.amounts[std::min(std::size_t(player.tour - 1), task.amounts.size() - 1)];
    // Today is left out if it may be used up. This matters only to tasks with a limit per day; the
    // scaling below uses all days.
    const int days = player.days - player.isInTheMiddle;
    if (amount <= 0 || (task.perDay && days <= 0)) return 0;
    if (task.actionType != AchievementActionType::Cumulative) return amount;
    // With 2 days left of 5 evenings, 20 becomes 20 * 2 / 5 = 8. The lower bound keeps a small
    // amount from being rounded down to 0, which would mean impossible. evenings must be above 0,
    // as it divides.
    const int inTime = std::max(amount * std::min(player.days, group.evenings) / group.evenings, 1);
    return task.perDay ? std::min(inTime, task.perDay * days) : inTime;
}

}

std::vector<AchievementConfig::Item> chooseMissions(const MissionGroup& group, const std::vector<MissionTask>& tasks,
                                                    const MissionPlayer& player, Random& random) {
    struct Choice {
        const MissionTask* task;
        int amount;
        float luck;
    };
    std::vector<Choice> choices;
    for (const MissionTask& task : tasks)
        if (const int amount = amountFor(task, group, player)) choices.push_back({&task, amount, random.unit()});

    std::set<std::string> actions, places;
    // The lower the better. Good tasks were not chosen lately, are of the wanted kind, and lead to a place where
    // no other task leads.
    const auto flaws = [&](const Choice& choice, MissionTask::Kind kind) {
        // The weights rank the flaws: a task chosen lately (4) is worse than one of the wrong kind
        // that also shares its place (2 + 1 = 3).
        return float(4 * player.lately.contains(choice.task->action) + 2 * (choice.task->kind != kind) +
                     (group.leadsAround && places.contains(choice.task->leadsTo))) +
               choice.luck;
    };
    std::vector<AchievementConfig::Item> chosen(group.tasks.size());
    // Begins with the last place, because there are more small tasks than others.
    for (std::size_t i = group.tasks.size(); i-- > 0;) {
        const MissionGroup::Place& place = group.tasks[i];
        // Removes every task with a used action, even one with another parameter. So a group can
        // be filled exactly when there are at least as many different possible actions as places,
        // whatever the luck.
        std::erase_if(choices, [&](const Choice& each) { return actions.contains(each.task->action); });
        const auto best = std::ranges::min_element(choices, {}, [&](auto& each) { return flaws(each, place.kind); });
        if (best == choices.end()) throw std::runtime_error("there are too few tasks");
        const MissionTask& task = *best->task;
        actions.insert(task.action), places.insert(task.leadsTo);
        AchievementConfig::Item& item = chosen[i];
        item.action = task.action, item.actionStrParam = task.actionStrParam, item.actionType = task.actionType;
        item.amountRequired = best->amount;
        item.unlocksNext = group.opensOneByOne;
        // The place's own reward must stay first: the coins below go to index 0, and
        // MissionGroups::choose cuts the list to one to drop the pass reward.
        item.rewards = {place.reward};
        if (place.passReward) item.rewards.push_back(*place.passReward);
        // Fees of 1.5 at an entry fee of 100 give 150 coins. With skipGems at 5, the skip price is
        // then 5 + 150 / 50 = 8 gems; the division drops a remainder.
        const auto coins = std::int64_t(place.fees * float(player.entryFee));
        item.rewards[0].virtualCoins += coins;
        if (place.skipGems > 0)
            item.skipPrice = CurrencyPrice{float(place.skipGems + coins / coinsForGem), CurrencyType::Premium};
    }
    return chosen;
}

}
