#pragma once
#include "features/tournaments/info/TournamentDetailItem.h"
#include "ui/lists/LazyGeneralItem.h"

namespace Game {

struct TournamentDetailsPageDataModel final : LazyGeneralItemModel {
    using LazyGeneralItemModel::LazyGeneralItemModel;
    std::vector<TournamentDetailItem::Items> detailItems;  // of each line
};

// A page of facts, where there may be several. Lines without one are not there.
class TournamentDetailsPage final : public LazyItemOf<TournamentDetailsPageDataModel> {
public:
    static void describe(Fields<TournamentDetailsPage>& f);

private:
    void show(TournamentDetailsPageDataModel& page) override;
    std::vector<Ref<TournamentDetailItem>> detailItems;
};

}
