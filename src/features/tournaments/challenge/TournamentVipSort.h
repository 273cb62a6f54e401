#pragma once
#include "features/tournaments/Challenge.h"
#include "models/User.h"
#include "ui/modals/SortAndFilterWidget.h"

namespace Game {

// Sorts and filters challenges as the player has chosen in its SortAndFilterWidget.
class TournamentVipSort final : public Component {
public:
    enum class VipFilters { COMPLETE, NOT_COMPLETE, FREE, LEAVING_SOON };
    enum class VipSorts { AGE, ALPHABETICAL, ENTRY_COST_VIRTUAL, ENTRY_COST_PREMIUM, ENTRY_COST_REAL };
    using Challenges = std::vector<ChallengePointer>;

    Event<> changed;  // the player has chosen something else
    Challenges chosenOf(const Challenges& challenges) const;
    bool isAnythingLeftOut() const;  // by a filter or a word

    // An unknown sort leaves them as they are.
    static Challenges getSortedChallengesList(Challenges challenges, std::string_view sort, bool isAscending);
    // The challenge has to pass all filters; unknown ones are ignored.
    static bool isChallengeInFilter(const Challenge& challenge, const std::vector<std::string>& filters,
                                    const User& user, const std::vector<std::string>& searchKeywords);

    void created() override;
    static void describe(auto& f) { f("sortAndFilterWidget", &TournamentVipSort::sortAndFilterWidget); }

private:
    Ref<SortAndFilterWidget> sortAndFilterWidget;
};

}
