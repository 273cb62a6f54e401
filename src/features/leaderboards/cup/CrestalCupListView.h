#pragma once
#include "features/leaderboards/cup/CrestalCupAccordionItem.h"
#include "ui/views/UIScreen.h"

namespace Game {

struct CrestalCupListLoadData {
    std::string userId;
    std::vector<CrestalCupEntry> crestalCupEntries;  // the newest first
    std::string idStartPosition;                     // of the cup to open at; empty: the first one
};

// A player's cups, one row each, of which one is open. The lobby and the views of a part are built on this.
class CrestalCupListView : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void updateLoadData(CrestalCupListLoadData data);  // the open row stays open
    static void describe(Fields<CrestalCupListView>& f);

protected:
    void showRows();
    virtual void firstBuild(CrestalCupList::Data& rows) { (void)rows; }

    CrestalCupType part = CrestalCupType::OVERALL;
    CrestalCupListLoadData loadData;
    Ref<ScrollView> scrollRect;
    Ref<CrestalCupList> list;

private:
    void setCurrentExpandedItem(const std::string& id);
    void resetCurrentExpandedItem(const std::string& id);
    std::string currentExpandedItemId;  // empty: none is open
};

}
