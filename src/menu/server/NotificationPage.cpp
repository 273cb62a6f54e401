/*
 * Handles the server's side of the reminders that devices show while the game is put aside.
 * Commands store a player's device tokens and the time of the last click. From the host's calendar
 * it plans for a player what starts within the next 14 days, rebuilding the stored list from
 * scratch each time. The plan goes out in the sideband when the player returns, chooses a language
 * or the reminders change; when the document is asked for, it is only stored. The player's page
 * gets lines from the same data.
 */
#include "account/server/AccountPage.h"
#include "analytics/server/PushedLines.h"
#include "menu/NotificationService.h"
#include "models/GlobalGameData.h"
#include "server/Calendar.h"
#include "server/GameDataPage.h"
#include "server/HtmlText.h"
#include "server/OneByOne.h"
#include "server/WrittenContent.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

constexpr std::size_t mostDevices = 10;    // of one player; a further one takes the oldest's place
constexpr std::size_t longestToken = 200;  // bytes
constexpr Duration plannedAhead = std::chrono::days(14);

// What the devices of players who have put the game aside tell them, as the host writes it in
// content/events/reminders.json. A series says from when on, and until when at the latest.
struct HostsReminder {
    Map<std::string, std::string> text;                              // by language
    std::vector<std::string> players;                                // ids; without any it is for all
    NotificationType type = NotificationType::BATTLE_STARTING_SOON;  // games leave it out while these are switched off
    static void describe(Fields<HostsReminder>& f) {
        f("text", &HostsReminder::text), f("players", &HostsReminder::players), f("type", &HostsReminder::type);
    }
};

class NotificationPage : public ServerPage {
public:
    explicit NotificationPage(GameServer& gameServer)
        : server(gameServer), reminders(server, "reminders.json", allSeries) {
        server.on<RegisterForNotificationsCommand>(
            [](ServerCall& call, const RegisterForNotificationsCommand::Params& params) {
                // A longer token is dropped without an error, and the device gets the same empty
                // answer; one of exactly 200 bytes is still stored.
                if (params.id.size() > longestToken) return Empty();
                auto& tokens = call.player.change<PushTokens>().tokens;
                // Removing the token first avoids duplicates and moves a device that registers
                // again to the end, so the front is the one registered longest ago. An eleventh
                // token pushes that one out.
                std::erase(tokens, params.id);
                tokens.push_back(params.id);
                if (tokens.size() > mostDevices) tokens.erase(tokens.begin());
                return Empty();
            });
        server.on<ClickedNotificationCommand>([](ServerCall& call, const ClickedNotificationCommand::Params&) {
            call.player.change<UserNotificationData>().lastNotificationClicked = call.server.now();
            return Empty();
        });

        reminders.tryAll([this](const auto& run) {
            if (run.entry->text.empty()) throw std::runtime_error("the reminder has no text");
            expectPlayers(server, run.entry->players);
        });
        const auto tellAll = [this] { eachConnected(server, [this](ServerPlayer& player) { tell(player); }); };
        reminders.whenChanged([tellAll](const auto&) { tellAll(); });
        reminders.follow(tellAll);
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) { tell(player); });
        server.hear<LanguageChosen>([this](ServerCall& call, const LanguageChosen&) { tell(call.player); });
        server.hear<DocumentAsked>([this](ServerCall& call, const DocumentAsked&) { plan(call.player); });
        server.hear<PlayerPageAsked>([](ServerCall& call, const PlayerPageAsked& asked) { show(call.player, asked); });
    }

private:
    const UserNotificationData& plan(ServerPlayer& player) {
        auto& data = player.change<UserNotificationData>();
        noteDisabled(player.get<User>(), data);
        data.maxNotificationsIn24Hours =
            numberSetting(gameDataOf(server), "maxNotificationsIn24Hours", std::int64_t(0));
        // Cleared first, so reminders the host has removed or changed do not linger.
        data.fullList.clear();
        for (auto& run : reminders.between(server.now(), server.now() + plannedAhead)) {
            const HostsReminder& its = *run.entry;
            const bool isForPlayer = its.players.empty() || std::ranges::count(its.players, player.id);
            // A run that has begun is skipped, even one starting at this very moment, so what is
            // planned lies ahead.
            if (!isForPlayer || run.start() <= server.now()) continue;
            auto& planned = data.fullList.emplace_back();
            planned.body = textFor(player, its.text), planned.type = its.type;
            planned.scheduledTime = planned.whenEarly = run.start(), planned.whenLate = run.end();
        }
        return data;
    }

    void noteDisabled(const User& user, UserNotificationData& data) const {
        std::vector<NotificationType> disabled;
        // Without client settings, or without a list in them, nothing counts as disabled; names
        // that are no NotificationType are passed over.
        if (user.clientSettings)
            for (auto& name : user.clientSettings->notificationsDisabled.value_or(std::vector<std::string>()))
                if (const auto type = enumValue<NotificationType>(name)) disabled.push_back(*type);
        // The exchange stores the new list and returns the old one, so the edit time moves only
        // when they differ. Order counts too: the same two types swapped are a change.
        if (std::exchange(data.userDisabledNotifications, disabled) != disabled) data.lastUserEdit = server.now();
    }

    void tell(ServerPlayer& player) {
        if (!player.has<UserNotificationData>()) return;  // signs in only now
        // A copy is sent, so a later plan, which clears the stored list, cannot alter it.
        server.callOf(player).sideband().notificationData = std::make_shared<UserNotificationData>(plan(player));
    }

    static void show(ServerPlayer& player, const PlayerPageAsked& asked) {
        const auto& data = player.get<UserNotificationData>();
        // A default Instant means no click on a reminder has been recorded yet.
        if (data.lastNotificationClicked != Instant())
            asked.lines += "<p>Came back by a reminder, lately at " + toText(data.lastNotificationClicked);
        if (data.userDisabledNotifications.empty()) return;
        asked.lines += "<p>Has switched reminders off, noticed at " + toText(data.lastUserEdit) + ":";
        for (NotificationType type : data.userDisabledNotifications) asked.lines += " " + std::string(enumText(type));
    }

    // Must stay declared before reminders, which is built from it: members are initialised in
    // order of declaration.
    GameServer& server;
    Calendar<HostsReminder> reminders;
};
const ServerPageClass<NotificationPage> notificationPage;

}

}
