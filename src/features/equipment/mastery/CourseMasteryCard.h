#pragma once
#include "engine/interface/Button.h"
#include "features/equipment/CourseMasteryInfo.h"
#include "features/equipment/mastery/CourseMasteryMissionRow.h"
#include "features/equipment/mastery/CourseMasteryRows.h"
#include "ui/lists/QorGeneralScrollAdapter.h"

namespace Game {

// MASTERED has no challenges of its own: it means all three of these.
inline constexpr CourseMasteryTier challengeTiers[] = {CourseMasteryTier::BRONZE, CourseMasteryTier::SILVER,
                                                       CourseMasteryTier::GOLD};

// The card of one of the player's own courses: its challenges with what they pay, and the player's figures there.
class CourseMasteryCard : public Component {
public:
    void open(const CourseMasteryInfo& course, const CourseMasteryRowDataModel& row);
    void follow(const CourseMasteryRowDataModel& row);  // the player has come further
    void onCardTab(int tab);                            // challenges or figures
    static void describe(Fields<CourseMasteryCard>& f);

private:
    using Row = std::shared_ptr<CourseMasteryMissionRowDataModel>;

    const CourseMasteryProgress& progress() const;
    void updateCardHeader(const CourseMasteryRowDataModel& row, CourseMasteryCardHeaderController::Progress how);
    void setupCardMissionsList();
    void addNewRewards();
    void updateCardMissionsList();
    Row newRow(const char* templateName, CourseMasteryTier tier, std::string label);
    Row rowOf(const CourseMasteryInfo::Challenge& challenge, CourseMasteryTier tier);
    Row rewardRowOf(CourseMasteryTier tier);
    void countClaimed(CourseMasteryMissionRowDataModel& rewardRow) const;
    void markNextClaim();
    void setupCardStatsList();

    CourseMasteryInfo course;
    std::vector<Row> rows;  // of the challenges
    Map<CourseMasteryTier, Row> challengeTierClaimRows;

    Event<> onCardChallenges, onCardStats;
    Ref<CourseMasteryCardHeaderController> courseMasteryCardHeader;
    Ref<ToggleGroup> cardTabs;
    Ref<QorGeneralScrollAdapter> courseCardChallengeList, courseCardStatsList;
};

}
