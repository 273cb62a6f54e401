#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentEvents.h"
#include "ui/views/UIView.h"

namespace Game {

// The button that leads from the menu to the tournaments. It says in turn how many tournaments can be entered, are
// under way and are complete, and how many challenges there are.
class TournamentWidgetController final : public UIView {
public:
    void goToTournament();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<TournamentWidgetController>& f);

private:
    enum class Info { Available, InProgress, Submitted, Challenges };
    std::map<Info, int> updateInfoCounts() const;  // without those that are 0
    void showNext();

    std::vector<TournamentInfoPointer> activeTournaments;
    std::shared_ptr<const ChallengeServiceApi::Challenges> challenges;  // none before they have come
    std::optional<Info> displayingInfoType;
    Tween cycle;
    Ref<Label> status;
    Ref<CanvasGroup> statusGroup;
};

}
