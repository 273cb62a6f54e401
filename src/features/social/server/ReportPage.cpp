/*
 * Takes the reports that players send about others, keeps them in the shared state and lists them
 * as HTML. A command goes through refusalOf first, which only reads, and then through keep, which
 * relies on those checks and stores the report together with a copy of the name and pictures of
 * that moment. The same list serves the page of all reports and the section on one player's page.
 * When a player is gone, the reports by them and about them go too.
 */
#include "features/social/server/ReportPage.h"

#include "analytics/server/Collected.h"
#include "core/text/PlayerText.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/social/server/SocialPage.h"
#include "server/HtmlText.h"

namespace Game {

namespace {

constexpr int longestNote = 500, longestContext = 2000;  // units
constexpr int mostADay = 20;                             // of one player

// The last number given to a report. It only rises, even when reports are removed, so a new report
// never overwrites an older one or takes its number.
struct ContentReports {
    int count = 0;
    static void describe(Fields<ContentReports>& f) { f("count", &ContentReports::count); }
};
struct OwnReports {
    std::vector<Instant> times;  // of the last day
    static void describe(Fields<OwnReports>& f) { f("times", &OwnReports::times); }
};

class ReportPage : public ServerPage {
public:
    explicit ReportPage(GameServer& gameServer) : server(gameServer) {
        server.on<AddFlaggedContentCommand>([this](ServerCall& call, const AddFlaggedContentCommand::Params& params) {
            // A refused report leaves no trace: it is not stored and does not count towards the
            // day's limit.
            if (const char* why = refusalOf(call, params.flaggedContentParams))
                return FlaggedContentResult{.exception = ServiceException{"", why, "report"}};
            keep(call, params.flaggedContentParams);
            return FlaggedContentResult{.success = true};
        });
        server.serve("/collect/reports",
                     [this](const HttpRequest&) { return htmlPage(pageBegins("Reports") + list()); });
        server.hear<PlayerPageAsked>([this](ServerCall& call, const PlayerPageAsked& asked) {
            if (const std::string its = list(call.player.id); its != nothing) asked.reports += "<h2>Reports</h2>" + its;
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) {
            // numbers() returns a list of its own, so removing reports does not disturb the loop.
            for (int number : numbers())
                if (isAbout(reportOf(number), player.id)) server.shared().remove<ContentReport>(std::to_string(number));
        });
    }

private:
    // list() returns exactly this text when it has found no report, and the player's page compares
    // with it to leave out the heading. Any other wording for an empty list would bring the
    // heading back.
    static constexpr const char* nothing = "<p>There are none.";

    // Returns null if the report may be kept, otherwise the code for the client.
    const char* refusalOf(ServerCall& call, const AddFlaggedContentCommand::Report& report) const {
        if (report.reasons.empty()) return "INVALID_DATA";
        if (!socialInfoOf(call, report.flaggedUserId)) return "UNKNOWN_USER";
        // A day is the last 24 hours, not a calendar day. With 20 times in that span the next
        // report is refused, until the oldest of them is more than 24 hours old.
        const auto isOfToday = [this](Instant when) { return server.now() - when <= std::chrono::days(1); };
        const auto today = std::ranges::count_if(call.player.get<OwnReports>().times, isOfToday);
        return today >= mostADay ? "TOO_MANY_REPORTS" : nullptr;
    }
    // Call this only after refusalOf has returned null, since it takes for granted that the
    // reported user exists. The report comes by value because it is shortened here and then moved
    // into the state.
    void keep(ServerCall& call, AddFlaggedContentCommand::Report report) {
        auto& times = call.player.change<OwnReports>().times;
        // Drops just the times that refusalOf no longer counts, so the list stays at 20 entries or
        // fewer.
        std::erase_if(times, [this](Instant when) { return server.now() - when > std::chrono::days(1); });
        times.push_back(server.now());
        if (report.notes) report.notes = firstUnits(*report.notes, longestNote);
        if (report.context) report.context = firstUnits(*report.context, longestContext);
        // Sorting must come first, because unique only finds equal reasons that stand next to each
        // other.
        std::ranges::sort(report.reasons);  // a client may have sent one of them over and over
        report.reasons.erase(std::ranges::unique(report.reasons).begin(), report.reasons.end());
        const SocialUserInfo about = *socialInfoOf(call, report.flaggedUserId);
        const Resident* resident = findResident(server, report.flaggedUserId);
        // Residents carry their picture themselves; only for others is the player's own data
        // asked.
        const std::string picture =
            resident ? resident->picture : server.player(report.flaggedUserId).get<User>().profilePicURL;
        const StoredClub* club = findClub(server, about.guildId);
        const int number = ++server.shared().change<ContentReports>().count;
        server.shared().change<ContentReport>(std::to_string(number)) = {
            .reporterId = call.player.id,
            .when = server.now(),
            .report = std::move(report),
            .player = {about.name, picture},
            .club = club ? ContentReport::Shown{club->name, club->logo} : ContentReport::Shown()};
    }

    static bool isAbout(const ContentReport& report, const std::string& playerId) {
        return report.reporterId == playerId || report.report.flaggedUserId == playerId;
    }
    const ContentReport& reportOf(int number) const {
        return server.shared().get<ContentReport>(std::to_string(number));
    }
    std::vector<int> numbers() const {  // the latest first
        std::vector<int> all;
        for (auto& name : server.shared().names<ContentReport>()) all.push_back(std::atoi(name.c_str()));
        // Sorted as numbers, since as text "9" would come before "10" in this order.
        std::ranges::sort(all, std::greater());
        return all;
    }

    // A resident has no page, and the host's files for players know no residents.
    std::string nameOf(const std::string& id) const {
        const Resident* resident = findResident(server, id);
        return resident ? asHtml(resident->name) + " (made up, can't be suspended)" : linkToPlayer(server, id);
    }
    // All, or those of one player and about them.
    std::string list(const std::string& playerId = {}) const {
        constexpr std::size_t most = 200;
        std::string html;
        std::size_t shown = 0;
        for (int number : numbers()) {
            const ContentReport& each = reportOf(number);
            if (!playerId.empty() && !isAbout(each, playerId)) continue;
            // Only reports that passed the filter count, so a player's page can show 200 of that
            // player's own, however many others lie between. The 201st ends the list.
            if (++shown > most) break;
            html += "<li>" + toText(each.when) + " " + linkToPlayer(server, each.reporterId) + " about " +
                    nameOf(each.report.flaggedUserId) + ":";
            for (auto& reason : each.report.reasons) html += " <b>" + std::string(enumText(reason)) + "</b>";
            // Without a club the name is empty, and nothing is shown for it.
            for (auto& shown : {each.player, each.club})
                if (!shown.name.empty())
                    html += "<br>" + asHtml(shown.name) + " <img src=\"" + shown.picture +
                            "\" alt=\"(the picture is gone)\" height=64>";
            for (auto& text : {each.report.notes, each.report.context})
                if (text && !text->empty()) html += "<br>" + asHtml(*text);
            html += "\n";
        }
        return html.empty() ? nothing : "<ul>" + html + "</ul>";
    }

    GameServer& server;
};
const ServerPageClass<ReportPage> reportPage;

}

}
