#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "ui/lists/ScrollModels.h"

namespace Game {

using namespace engine;

// A line of a tournament's facts. One with several values shows them in turn.
class TournamentDetailItem : public Component {
public:
    enum class DetailType {
        FirstPrize,
        Tee,
        Course,
        PinLocation,
        PracticeAllowed,
        WindSpeed,
        Holes,
        MeterSpeed,
        ScoreType
    };
    struct ItemData {
        std::string value;  // a text with marks
        DetailType type{};
        std::string image;  // of an icon; may be empty
        static void describe(auto& f) {
            f("type", &ItemData::type);
            f.optional("image", &ItemData::image);
        }
        friend bool operator==(const ItemData&, const ItemData&) = default;
    };
    using Items = std::vector<ItemData>;

    // The same values again change nothing, unless `forceReset` shows the first one anew. No values: an empty line.
    void setupItem(std::optional<Items> newData, Seconds newCycleSpeed = Seconds(4), bool forceReset = false);

    static void describe(auto& f) {
        f("value", &TournamentDetailItem::value);
        f.optional("image", &TournamentDetailItem::image);
        f("canvasGroup", &TournamentDetailItem::canvasGroup);
    }

private:
    void showItem();
    void waitForNext();
    void turn();

    std::optional<Items> items;
    std::size_t cyclingDisplayIndex = 0;  // shown next
    Seconds cycleSpeed{4};
    Tween fadeSequence;
    Ref<Label> value;
    Ref<Picture> image;
    Ref<CanvasGroup> canvasGroup;
};

struct TournamentDetailsPageDataModel final : LazyGeneralItemModel {
    using LazyGeneralItemModel::LazyGeneralItemModel;
    std::vector<TournamentDetailItem::Items> detailItems;  // of each line
};

// One page of a tournament's facts; there may be several. Lines without a fact are hidden.
class TournamentDetailsPage final : public LazyItemOf<TournamentDetailsPageDataModel> {
public:
    static void describe(auto& f) { f("detailItems", &TournamentDetailsPage::detailItems); }

private:
    void show(TournamentDetailsPageDataModel& page) override;
    std::vector<Ref<TournamentDetailItem>> detailItems;
};

}
