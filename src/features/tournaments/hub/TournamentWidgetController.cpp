/*
 * Shows one line of text on the menu's button and changes it in turns. Schedules and challenges
 * are only stored as they arrive; showNext counts them afresh at each turn, picks the next kind
 * that has something to count and sets the timer for the turn after. The kind on show is
 * remembered between turns and tells the listeners whether they need to start a turn themselves.
 * Unloading stops the timer.
 */
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/hub/HubList.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIView.h"

namespace Game {

// The button that leads from the menu to the tournaments. It says in turn how many tournaments can be entered, are
// under way and are complete, and how many challenges there are.
class TournamentWidgetController final : public UIView {
public:
    void goToTournament() {
        if (!passesSchool(QSchoolUnlock::Tournaments)) return;
        AnalyticsUtils::post("enter-menu", {{"MENU", "TOURNAMENTS"}});
        openWindow(tournamentHubScreen);
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        hear<TournamentScheduleUpdatedEvent>(this, [this](const TournamentScheduleUpdatedEvent& event) {
            if (event.scheduledTournaments) activeTournaments = *event.scheduledTournaments;
            // With no kind on show, the button says that it is locked or that nothing is there, so
            // new data is tried at once. Otherwise the running cycle picks it up at its next turn.
            if (!displayingInfoType) showNext();
        });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) {
            if (!displayingInfoType) showNext();
        });
        // The answer does not change the text itself; the challenges are counted from the next
        // turn on.
        getService<ChallengeServiceApi>().getUnlockedChallenges().then(this,
                                                                       [this](const auto& all) { challenges = all; });
        showNext();
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    void beginUnload(const ViewPromise& unloadPromise) override {
        // Stops the pending turn, so that showNext does not start another while the view unloads.
        cycle.kill();
        UIView::beginUnload(unloadPromise);
    }

    static void describe(Fields<TournamentWidgetController>& f) {
        f.inherit<UIView>();
        f("status", &TournamentWidgetController::status);
        f("statusGroup", &TournamentWidgetController::statusGroup);
        f.method("goToTournament", &TournamentWidgetController::goToTournament);
    }

private:
    // The order sets the order of the turns, as these are the keys of a sorted map. It must also
    // match the order of keys in showNext.
    enum class Info { Available, InProgress, Submitted, Challenges };

    // Without those that are 0.
    std::map<Info, int> updateInfoCounts() const {
        const auto& service = getService<TournamentServiceApi>();
        std::map<Info, int> counts;
        for (const auto& tournament : activeTournaments) {
            const auto& config = *tournament->config;
            if (!userCanViewTournament(service.getUserTournamentEntry(tournament->id), *tournament)) continue;
            const bool isStageOn = !config.hasStageEnded(config.getActiveStageIndex());
            // An entered tournament counts as under way or submitted only while its active stage
            // runs. Between stages it counts as available, and after its end not at all. A kind
            // gets its place in the map only when something is counted, which keeps zeros out.
            if (tournament->hasEntered() && isStageOn)
                ++counts[tournament->isActive() ? Info::InProgress : Info::Submitted];
            else if (!config.hasEnded())
                ++counts[Info::Available];
        }
        if (challenges)
            for (const auto& [id, challenge] : *challenges)
                if (!challenge->isPastCloseTime()) ++counts[Info::Challenges];
        return counts;
    }

    // A text without others to take turns with does not fade; only its number changes.
    void showNext() {
        static constexpr Seconds staysFor{4}, fadeOutTime{0.5}, fadeInTime{1};
        static constexpr const char* keys[] = {"mode.label.available", "mode.label.in-progress", "mode.label.submitted",
                                               "mode.label.vip.available"};
        cycle.kill();  // a call from elsewhere starts it anew
        // Returns without setting the timer. No kind has been chosen if the button was locked from
        // the start, so the next schedule or school event calls this again.
        if (const auto locked = matchesUntilOpen(QSchoolUnlock::Tournaments); !locked.empty())
            return status->setText(locked);
        const auto counts = updateInfoCounts();
        // Finds the first kind after the present one, even if that one has dropped out of the
        // counts. With Available and Submitted counted, Available leads to Submitted; after that
        // comes the end, and the next line goes back to Available. If nothing is counted, next is
        // still the end and type stays empty.
        auto next = displayingInfoType ? counts.upper_bound(*displayingInfoType) : counts.begin();
        if (next == counts.end()) next = counts.begin();
        const std::optional<Info> type = next == counts.end() ? std::nullopt : std::optional(next->first);
        const std::string text =
            type ? translate("menu", entryFor(*type, keys), {{"value", std::to_string(next->second)}})
                 : translate("menu", "mode.label.coming-soon");
        // Set before the text is changed, so the cycle goes on by either way out below.
        cycle = callLater(this, staysFor, [this] { showNext(); });
        // The exchange stores the new kind and returns the old one. Two empty values are equal
        // too, so the first text for an empty list appears without a fade.
        if (std::exchange(displayingInfoType, type) == type) return status->setText(text);
        // The text is swapped while it cannot be seen. The timer runs from the start of the fade,
        // so of its 4 seconds 0.5 go to fading out and 1 to fading in, leaving 2.5 at full
        // strength.
        statusGroup->fadeTo(0, fadeOutTime).onComplete([this, text] {
            status->setText(text);
            statusGroup->fadeTo(1, fadeInTime);
        });
    }

    std::vector<TournamentInfoPointer> activeTournaments;
    std::shared_ptr<const ChallengeServiceApi::Challenges> challenges;  // none before they have come
    std::optional<Info> displayingInfoType;
    Tween cycle;
    Ref<Label> status;
    Ref<CanvasGroup> statusGroup;
};
static const ComponentClass<TournamentWidgetController> tournamentWidgetClass("TournamentWidgetController");

}
