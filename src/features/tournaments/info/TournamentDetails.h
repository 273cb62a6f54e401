#pragma once
#include "features/tournaments/info/TournamentDetailItem.h"
#include "ui/lists/ScrollModels.h"

namespace Game {

struct TournamentDetailsPageDataModel final : LazyGeneralItemModel {
    using LazyGeneralItemModel::LazyGeneralItemModel;
    std::vector<TournamentDetailItem::Items> detailItems;  // of each line
};

// One page of a tournament's facts; there may be several. Lines without a fact are hidden.
class TournamentDetailsPage final : public LazyItemOf<TournamentDetailsPageDataModel> {
public:
    static void describe(Fields<TournamentDetailsPage>& f);

private:
    void show(TournamentDetailsPageDataModel& page) override;
    std::vector<Ref<TournamentDetailItem>> detailItems;
};

}
