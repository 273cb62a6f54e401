/*
 * Decides which messages each player sees and keeps the client's copy of them up to date. listOf()
 * filters the common list for one player; tell() compares the result with what the client was sent
 * and pushes the difference. Counting views and claiming gifts start from listOf() too, so they
 * accept only messages that this player can have. The MessageBook holds what was sent and which
 * gifts were taken. Letters from other code go another way, straight into the User's record.
 */
#include "account/server/AccountPage.h"
#include "core/text/Guid.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/news/server/GivenOnce.h"
#include "features/news/server/Letters.h"
#include "features/news/server/SitePages.h"
#include "features/news/service/MessagingCommands.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Rewards.h"
#include "server/ChangeRecord.h"
#include "server/ContentPage.h"
#include "server/GameDataPage.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

constexpr int firstOfferDay = 7;

// What the server notes about one player's messages.
struct MessageBook {
    // An entry is id, blank and version, such as "spring 503", so a changed message counts as not
    // yet sent.
    std::set<std::string> sent;  // those that the player's client has, with their versions
    GivenOnce gifts;
    std::set<std::string> claimed;  // gifts, as earlier versions of the server have noted them
    static void describe(Fields<MessageBook>& f) {
        f("sent", &MessageBook::sent), f("gifts", &MessageBook::gifts), f("claimed", &MessageBook::claimed);
    }
};

class NewsPage : public ServerPage {
public:
    explicit NewsPage(GameServer& gameServer) : server(gameServer), all(server) {
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            // Has to come before tell(), which would otherwise leave out the content of messages
            // sent to the last run.
            player.change<MessageBook>().sent.clear();  // a new run of the client knows none
            tell(server.callOf(player));
            if (daysSinceJoining(player.get<User>(), server.now()) == 0) tellTomorrow(player.id);
        });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) {  // the list may have changed meanwhile
            // Here the notes on what was sent are kept, so only what has changed goes out with its
            // content.
            if (player.has<MessageBook>()) tell(server.callOf(player));
        });
        all.calendar.whenChanged([this](const auto&) { tellAll(); });
        all.calendar.follow([this] { tellAll(); });
        // A match or a purchase can change coins, gems, tour or division, on which offers and
        // pictures depend.
        server.hear<MatchPlayed>([this](ServerCall& call, const MatchPlayed&) { tellIfOther(call); });
        server.hear<ThingBought>([this](ServerCall& call, const ThingBought&) { tellIfOther(call); });
        server.hear<ContentReleased>([](ServerCall& call, const ContentReleased&) {
            call.player.push<MessagingTopic>(DLCManifestUpdatedMessage());
        });
        server.on<UpdateMessagingStateCommand>(
            [this](ServerCall& call, const UpdateMessagingStateCommand::Params& params) {
                return count(call, params.messageIds);
            });
        server.on<ClaimRewardMessageItemCommand>(
            [this](ServerCall& call, const ClaimRewardMessageItemCommand::Params& params) {
                return claim(call, params.messageId);
            });
        server.on<ClearUserMessageItemCommand>([](ServerCall& call, const ClearUserMessageItemCommand::Params& params) {
            return ClearUserMessageItemCommand::Result{clear(call, params.messageId)};
        });
        servePages(server, all);
    }

private:
    MessageList::Messages listOf(ServerCall& call) {
        const int days = daysSinceJoining(call.player.get<User>(), server.now());
        const MessageBook& book = call.player.get<MessageBook>();
        auto messages = all.on(server.now(), divisionIdOf(call.player.get<User>().leagueUserData));
        std::erase_if(messages, [&](auto& message) {
            const auto* motd = dynamic_cast<const MOTDMessageItem*>(message.get());
            const bool isTip = dynamic_cast<const TipMessageItem*>(message.get());
            const bool isForOthers = !message->users.empty() && !std::ranges::count(message->users, call.player.id);
            // Messages of the day wait for the player's age in days: one with an offer until day
            // 7, a tip until day 1, others not at all. A gift noted as had is hidden only for the
            // time it was taken in; one in the older set is hidden by its id alone.
            return isForOthers || book.claimed.contains(message->id) ||
                   book.gifts.contains(message->id, message->startDate) ||
                   (motd && days < (motd->contextualOffer ? firstOfferDay : int(isTip)));
        });
        for (auto& message : messages) {
            message->users.clear();                                                  // nobody else's business
            std::vector<std::string*> paths{&message->iconURL, &message->imageURL};  // clients complete pages' paths
            if (auto* event = dynamic_cast<EventMessageItem*>(message.get())) paths.push_back(&event->toasterImage);
            // Only paths are completed; an address that does not begin with "/" is left alone.
            for (auto* path : paths)
                if (path->starts_with('/')) *path = pictureAddress(call, *path);
        }
        return messages;
    }

    void tellAll() {
        eachConnected(server, [this](ServerPlayer& player) {
            if (player.has<MessageBook>()) tell(server.callOf(player));
        });
    }

    // What the player has just done may lead to another offer, or to a picture for another division.
    void tellIfOther(ServerCall& call) {
        if (call.player.has<MessageBook>() && call.player.isConnected()) tell(call, Only::WhenOther);
    }

    enum class Only { Always, WhenOther };
    // The ids of all messages go out in order, but content only for versions not sent before. If
    // the client has "a 5" and the list holds "a 5" and "b 9", both ids are sent and only b's
    // content.
    void tell(ServerCall& call, Only only = Only::Always) {
        MessagesUpdatedMessage push;
        const auto& sent = call.player.get<MessageBook>().sent;
        std::set<std::string> now;
        for (auto& message : listOf(call)) {
            const auto* motd = dynamic_cast<const MOTDMessageItem*>(message.get());
            // Offers are held back here and not in listOf(), so count() keeps the state of an
            // offer, with its waiting time, while the player does not meet the rules.
            if (motd && motd->contextualOffer && !areMetBy(motd->contextualOffer->eligibilityRules, call)) continue;
            push.orderedIds.push_back(message->id);
            const std::string version = message->id + " " + std::to_string(message->updateVersion);
            if (!sent.contains(version)) push.updatedMessages[message->id] = message;
            now.insert(version);
        }
        if (only == Only::WhenOther && now == sent) return;
        // Replaces the notes instead of adding to them: a message that dropped out is sent with
        // its content again when it returns. The reference taken above must not be read after
        // this.
        call.player.change<MessageBook>().sent = std::move(now);
        call.player.push<MessagingTopic>(push);
    }

    // On the first day tips are still held back, so the list is sent again when the day changes.
    // At 22:30 the next midnight is 1.5 hours away. The player may have left by then, hence the
    // check in the callback.
    void tellTomorrow(const std::string& playerId) {
        using std::chrono::floor, std::chrono::days;
        const Instant midnight = floor<days>(server.now()) + days(1);
        const auto tellIfHere = [this](ServerPlayer& player) {
            if (player.isConnected()) tell(server.callOf(player));
        };
        laterFor(server, playerId, tellIfHere, midnight - server.now());
    }

    Empty count(ServerCall& call, const std::vector<std::string>& seen) {
        const auto messages = listOf(call);
        auto& states = call.player.change<User>().messagingUserStates;
        for (auto& message : messages) {
            // Ids that are not in the player's list are ignored and get no state.
            if (!std::ranges::count(seen, message->id)) continue;
            auto& state = states[message->id];
            if (!state) state = std::make_shared<MessagingUserState>();
            state->id = message->id;
            ++state->timesSeen;
            // With a cooldown of 90 minutes, a message seen at 10:00 is due again at 11:30. Other
            // kinds of messages get no such time.
            if (const auto* motd = dynamic_cast<const MOTDMessageItem*>(message.get()))
                state->nextDisplayTime = server.now() + std::chrono::minutes(motd->cooldownInMin);
        }
        // Collected first and erased afterwards, as erasing inside the loop would disturb the walk
        // through the map.
        std::vector<std::string> over;  // states of messages that do not come again
        for (auto& [id, state] : states)
            if (!std::ranges::count(messages, id, &MessageItem::id)) over.push_back(id);
        for (auto& id : over) states.erase(id);
        call.sideband().messagingUserState = states;
        return {};
    }

    ClaimRewardMessageItemCommand::Result claim(ServerCall& call, const std::string& id) {
        const auto messages = listOf(call);
        const auto found = std::ranges::find(messages, id, &MessageItem::id);
        const auto* gift = found == messages.end() ? nullptr : dynamic_cast<const RewardMessageItem*>(found->get());
        ClaimRewardMessageItemCommand::Result result;
        // A gift already taken is no longer in listOf(), so a second claim ends here with an empty
        // result.
        if (!gift) return result;
        result.grantRewardsResponse.rewardedItems = {giveReward(call, gameDataOf(server).rewards.at(gift->rewardId))};
        std::set<std::string> running;
        // Asks the full list, not listOf(), which hides gifts already taken. With those missing,
        // add() would forget an overlapping time of the same series, and its gift could be claimed
        // again.
        for (auto& message : all.on(server.now())) running.insert(message->id);
        call.player.change<MessageBook>().gifts.add(id, server.now(), running);
        // The gift has just left the player's list, and the client has to learn of it.
        tell(call);
        return result;
    }

    // Removes only letters from the player's own record, and returns false when none has this id.
    static bool clear(ServerCall& call, const std::string& id) {
        auto& letters = changeRecord(call, &User::userMessageData).messages;
        return std::erase_if(letters, [&](auto& letter) { return letter.id == id; }) > 0;
    }

    // Has to stay before the list, which is built with this reference.
    GameServer& server;
    MessageList all;
};
const ServerPageClass<NewsPage> newsPage;

}

// Overwrites any id and time that the caller has set.
void writeLetter(ServerCall& call, UserMessageItem letter) {
    letter.id = newGuid();
    letter.timestamp = call.server.now();
    changeRecord(call, &User::userMessageData).messages.push_back(std::move(letter));
}
// The texts are keys, so the letter is not marked as plain text.
void tellCalledOff(ServerCall& call, const std::string& picture) {
    writeLetter(
        call,
        {.iconURL = pictureAddress(call, picture), .header = "called-off.header", .description = "called-off.body"});
}

}
