/*
 * Brings the letters of a content file to the players named in them, with a gift where one is
 * given. Logging in, returning, a changed file and the calendar all lead to deliver(), which may
 * therefore run often for the same player. What keeps a letter from coming twice is the player's
 * LettersHad, which is asked before each letter and updated with it.
 */
#include "account/server/AccountPage.h"
#include "features/news/server/GivenOnce.h"
#include "features/news/server/Letters.h"
#include "features/store/server/Rewards.h"
#include "server/Calendar.h"
#include "server/GameDataPage.h"
#include "server/OneByOne.h"
#include "server/WrittenContent.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

// A letter to some players, as the host writes it in content/events/letters.json. Those who come while its series runs
// get it, each once. So a letter with a mistake in it waits.
struct HostsLetter {
    using ByLanguage = Map<std::string, std::string>;
    std::vector<std::string> players;  // ids
    ByLanguage header, description;
    std::string iconURL = "/images/news/morning.png";
    RewardName rewardId;  // empty: nothing comes with it
    static void describe(Fields<HostsLetter>& f) {
        f("players", &HostsLetter::players), f("header", &HostsLetter::header);
        f("description", &HostsLetter::description), f("iconURL", &HostsLetter::iconURL);
        f("rewardId", &HostsLetter::rewardId);
    }
};

// The ids count whatever the time: a run listed there is not delivered again, while the inherited
// notes are compared with the run's start.
struct LettersHad : GivenOnce {
    std::set<std::string> ids;  // from earlier versions of the server
    static void describe(Fields<LettersHad>& f) { f.inherit<GivenOnce>(), f("ids", &LettersHad::ids); }
};

class LetterPage : public ServerPage {
public:
    explicit LetterPage(GameServer& gameServer) : server(gameServer), letters(server, file, allSeries) {
        const auto deliverToAll = [this] { eachConnected(server, [this](ServerPlayer& player) { deliver(player); }); };
        // Reads each entry and looks up its players while the entries are tried, not first when a
        // letter is due.
        letters.tryAll([this](const auto& run) {
            expectPlayers(server,
                          readWithoutMistake<HostsLetter>(server, std::string("events/") + file, *run.entry).players);
        });
        // Reaches those who were not connected when a letter went out to all.
        for (PlayerMoment moment : {PlayerMoment::LoggedIn, PlayerMoment::Returned})
            server.when(moment, [this](ServerPlayer& player) { deliver(player); });
        letters.whenChanged([deliverToAll](const auto&) { deliverToAll(); });
        letters.follow(deliverToAll);
    }

private:
    static constexpr const char* file = "letters.json";

    void deliver(ServerPlayer& player) {
        // Nothing is noted for a player without a User, so a later call can still deliver.
        if (!player.has<User>()) return;
        const auto running = letters.on(server.now());
        // All running ids are gathered first, because add() forgets the times of a series that are
        // not among them. If two times of one series overlap, noting one must not drop the other,
        // or its letter would come again.
        std::set<std::string> ids;
        for (auto& run : running) ids.insert(run.id());
        for (auto& run : running) {
            const auto letter = fromJson<HostsLetter>(*run.entry);
            const LettersHad& had = player.get<LettersHad>();
            if (!std::ranges::count(letter.players, player.id) || had.ids.contains(run.id()) ||
                had.contains(run.id(), run.start()))
                continue;
            // The time noted is not before the run's start, so the next deliver() finds this run
            // as had.
            player.change<LettersHad>().add(run.id(), server.now(), ids);
            send(server.callOf(player), letter);
        }
    }

    void send(ServerCall& call, const HostsLetter& letter) {
        const std::string text = textFor(call.player, letter.description);
        // The texts are already picked for the player's language, so they are marked as plain text
        // and not looked up as keys.
        writeLetter(call, {.iconURL = pictureAddress(call, letter.iconURL),
                           .header = textFor(call.player, letter.header),
                           .description = text,
                           .isPlainText = true});
        if (letter.rewardId.empty()) return;
        auto gift = std::make_shared<AdminRewardGrant>();
        gift->reason = GrantReason::adminGrant;
        gift->messageBody = text;
        gift->rewardItem = gameDataOf(server).rewards.at(letter.rewardId);
        addGrant(call, gift, Reward(gift->rewardItem));
    }

    // Has to stay before the calendar: members are set up in this order, and the calendar is built
    // with this reference.
    GameServer& server;
    Calendar<Json> letters;
};
const ServerPageClass<LetterPage> letterPage;

}

}
