#pragma once
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/list/ReplayRow.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/Window.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// The screen with the shots that the player has kept. They are sorted, named, marked and deleted here.
class ReplayScreenController final : public MenuScreen {
public:
    enum class SortType { DATE, GAMEMODE, SHOT_NAME, COURSE_NAME, FAVORITE };

    // --- bound by the blueprint
    void onChangeSortType();
    void onChangeSortOrder();
    void onSelectAll();  // or none, when all are
    void onDeleteSelected();
    void onMoreInfo();

    // --- for the rows
    void play(const ReplayItem& item);  // brings its hole to the device first
    void select(const std::string& replayId, bool isNowSelected);
    void rename(const std::shared_ptr<ReplayShotSummary>& shot);
    void setFavorite(const std::shared_ptr<ReplayShotSummary>& shot, bool isFavorite);

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ReplayScreenController>& f);

private:
    Promise<> updateList();  // with what the server has; of several at once the newest counts
    void show();             // what is there, in its order
    void forgetMissing();    // shots that were deleted, also from another device
    void noteSeen(const std::string& replayId);
    void watch(std::shared_ptr<const ReplayShotData> shot);
    Promise<> deleteNext();
    void tellDeletion(const ReplayShotSummary& shot) const;
    bool isSelected(const std::string& replayId) const { return std::ranges::count(selected, replayId) > 0; }

    std::shared_ptr<ReplayCatalog> catalog;
    std::vector<std::string> selected;  // ids, in the order in which they were chosen
    SortType currentSort = SortType::DATE;
    bool isAscending = false;
    int request = 0;

    Ref<ReplayList> replays;
    Ref<Label> replayQuantityLabel, sort, selectAll;
    Ref<Node> order;
    Ref<Button> deleteButton;
    Ref<DownloadBarController> downloadBar;
};
inline constexpr Window<> replayScreen{"Blueprints/Screens/Replays/ReplaysScreen", LayerType::Screen};

}
