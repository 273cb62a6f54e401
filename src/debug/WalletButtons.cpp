/*
 * Builds the testers' buttons that give or set currencies and items. A tap passes the field's text
 * to one of the two `change` functions, which read it with `TesterWords`, send the command through
 * `send` and answer with what the player holds afterwards. Text that does not fit ends in an
 * exception before anything is sent.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "debug/DebugButtons.h"
#include "debug/DebugServiceApi.h"
#include "features/store/FakeReward.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"

namespace Game {

namespace {

using Said = Promise<std::string>;

// Given when the field has no number.
int usualOf(CurrencyType type) {
    switch (type) {
        case CurrencyType::Virtual: return 100000;
        case CurrencyType::Premium: return 1000;
        case CurrencyType::RewardSeasonPoints: return 100;
        case CurrencyType::MasteryPins: return 10;
        default: return 5;
    }
}

// A club, ball, pin or bag.
struct Item {
    const char *type, *name, *sample;
};
constexpr Item items[] = {{FakeRewardTypes::bag, "Bag that waits in a slot", "gold 1"},
                          {FakeRewardTypes::club, "Cards of a club", "id 10"},
                          {FakeRewardTypes::ball, "Balls", "id 10"},
                          {FakeRewardTypes::pin, "Pins", "id 10"}};

// Of all clubs, balls or pins that the game knows.
std::vector<std::string> idsOf(const std::string& type) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    std::vector<std::string> ids;
    // Generic, because it has to serve three separate configurations; it needs just the key of
    // each entry. Bags, and any type while no game data is cached, leave the list empty.
    const auto list = [&ids](auto& known) {
        for (auto& [id, each] : known) ids.push_back(id);
    };
    if (gameData && type == FakeRewardTypes::club) list(gameData->clubProgressionConfig);
    if (gameData && type == FakeRewardTypes::ball) list(gameData->ballProgressionConfig);
    if (gameData && type == FakeRewardTypes::pin) list(gameData->pinProgressionConfig);
    return ids;
}

std::int64_t heldOf(const User& user, const std::string& type, const std::string& id) {
    if (type == FakeRewardTypes::bag) {
        // Bags have no quantity of their own, so the entries whose type has this name are counted:
        // two gold bags give 2 for "gold".
        return std::ranges::count(user.mysteryBoxUserData->entries, id,
                                  [](auto& bag) { return enumText(bag->bagType); });
    }
    if (type == FakeRewardTypes::club) {
        const auto* club = user.inventory->clubs.get(id);
        // A club with a level counts as one card plus its upgrade points, so 6 points give 7. A
        // club at level 0, or not in the inventory, counts as 0.
        return club && (*club)->level ? (*club)->upgradePoints + 1 : 0;
    }
    if (type == FakeRewardTypes::ball) {
        const auto* ball = user.inventory->balls.get(id);
        return ball ? (*ball)->quantity : 0;
    }
    const auto* pin = user.inventory->pins.get(id);
    return pin ? (*pin)->quantity : 0;
}

enum class How { Give, Set };

Promise<> send(How how, const std::string& type, const std::string& id, std::int64_t amount) {
    auto& commands = getService<DebugServiceApi>();
    if (how == How::Set) return commands.setUserValue(type, id, amount);
    // Giving takes an `int`, so an amount above 2147483647 is refused before the cast below could
    // change it. Setting passes on all 64 bits.
    if (amount > std::numeric_limits<int>::max()) throw std::invalid_argument("So much can only be set");
    return commands.fakeRewardCommand(type, id, int(amount));
}

Said change(How how, const Currency& currency, const std::string& text) {
    // `currency.type` must have a value here; `addWalletButtons` leaves out currencies without
    // one.
    const auto amount = TesterWords(text).number<std::int64_t>(usualOf(*currency.type));
    return send(how, std::string(enumText(*currency.type)), "", amount).then(detached([type = *currency.type] {
        const char* const held = type == CurrencyType::RewardSeasonPoints ? " now, since the last rank" : " now";
        return std::to_string(balanceOf(player(), type)) + held;
    }));
}

Said change(How how, const Item& item, const std::string& text) {
    TesterWords words(text);
    const std::string type = item.type;
    // The words are read in order, first the id and then the amount: "gold 3" means three gold
    // bags. An empty field means one gold bag, but for other items the empty id is refused with a
    // list of the known ones.
    const std::string id =
        type == FakeRewardTypes::bag ? std::string(enumText(words.oneOf(BagType::gold))) : words.word();
    if (const auto known = idsOf(type); type != FakeRewardTypes::bag && !std::ranges::count(known, id)) {
        std::string all;
        for (auto& each : known) addToList(all, each);
        throw std::invalid_argument("Write one of: " + all);
    }
    // The amount held is read in the continuation, after the command, so the answer includes the
    // change.
    return send(how, type, id, words.number<std::int64_t>(1)).then(detached([type, id] {
        return std::to_string(heldOf(player(), type, id)) + " of " + id + " now";
    }));
}

}

void addWalletButtons(DebugButtons& testers) {
    for (const How how : {How::Give, How::Set}) {
        const std::string heading(enumText(how));
        // The callbacks keep a reference to the item, which is valid because `items` lives as long
        // as the program.
        for (auto& item : items)
            testers.add(heading, {std::string(item.name) + ", such as " + item.sample,
                                  [how, &item](const std::string& text) { return change(how, item, text); }});
        for (auto& currency : currencies())
            if (currency.type)
                testers.add(heading,
                            {std::string(currency.testersName) + ", such as " + std::to_string(usualOf(*currency.type)),
                             [how, &currency](const std::string& text) { return change(how, currency, text); }});
    }
}

}
