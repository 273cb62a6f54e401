#pragma once
#include "features/h2h/TourSelection.h"
#include "features/h2h/search/TourSelectionItem.h"
#include "features/news/MessagingProcessor.h"
#include "ui/views/MenuScreen.h"

namespace Game {

// All tours, one below the other: a match begins on one of them.
class TourSelectionController final : public MenuScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    static void describe(Fields<TourSelectionController>& f);

private:
    void makeItems();
    void updateEntries();
    void showNext();
    void onTourSelected(const std::shared_ptr<const H2HConfigItem>& tour, const CurrencyPrice& fee);

    TourSelectionData loadData;
    Ref<Node> tours;              // the list of them
    Ref<TourSelectionItem> next;  // the one with the flag
    std::vector<std::pair<int, Ref<TourSelectionItem>>> viewItems;
    std::optional<MessagingProcessor> offers;
};

}
