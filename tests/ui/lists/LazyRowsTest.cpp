/*
 * Checks how a view holder carries a model into a row's node, first for a row class of the test's
 * own, then for the expand and equip behaviours. In both tests the model supplies the factory, the
 * factory makes a holder, Init ties it to a node, and UpdateViews fills that node from a model.
 */
#include "engine/log/Log.h"
#include "ui/lists/ScrollModels.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct CupModel : LazyGeneralItemModel {
    explicit CupModel(std::string cup) : LazyGeneralItemModel("CupRow"), cup(std::move(cup)) {}
    std::string cup;
};
struct CupRow : LazyGeneralItem {
    std::string shown;
    void setData(LazyGeneralItemModel& model) override {
        auto& cup = dynamic_cast<CupModel&>(model).cup;
        // Plays a row that fails while it is filled. It throws before shown is changed, so the old
        // text can be checked afterwards.
        if (cup.empty()) throw std::runtime_error("no cup");
        shown = cup;
    }
};

}

TEST_F(WidgetFixture, LazyRowsGetTheirModels) {
    Node& node = Node::create("CupRow", &root);
    CupRow& row = node.add<CupRow>();
    CupModel first("Pine Cup"), broken("");
    // Compared by address: both models share a single factory.
    EXPECT_EQ(&first.GetNewModelViewHolder(), &broken.GetNewModelViewHolder());
    auto holder = first.GetNewModelViewHolder()();
    holder->Init(node, "CupRow");
    EXPECT_TRUE(holder->CanPresentModelType(first));
    // The template name is the same, so the refusal comes from the model's type.
    EXPECT_FALSE(holder->CanPresentModelType(BasicModel("CupRow")));
    holder->UpdateViews(first);
    EXPECT_EQ(row.shown, "Pine Cup");
    LogCapture log;
    // The exception must end inside UpdateViews, and the row keeps the last good cup.
    holder->UpdateViews(broken);
    EXPECT_EQ(row.shown, "Pine Cup");

    Node& plain = Node::create("Plain", &root);
    CanvasGroup& group = plain.add<CanvasGroup>();
    // This node has no CupRow, yet hide still takes effect, through the CanvasGroup's alpha.
    auto other = first.GetNewModelViewHolder()();
    other->Init(plain, "CupRow");
    first.hide = true;
    other->UpdateViews(first);
    EXPECT_EQ(group.alpha(), 0);
}

TEST_F(WidgetFixture, ARowsBehavioursFollowItsModel) {
    Node& row = build(R"(
Node  at=top size=600,100
  + QorGeneralExpandableItemAction
  + QorGeneralEquipItemAction
  Node expandContent  layout=column
)");
    auto& expandable = *row.get<QorGeneralExpandableItemAction>();
    std::string heard;
    auto& equip = row.get<QorGeneralEquipItemAction>()->qorGeneralEquipEvents;
    // name is copied into each handler, as the loop variable is gone by the time the events fire.
    for (auto [event, name] : {std::pair(&equip.OnEquip, "equip "),
                               {&equip.OnEquipped, "equipped "},
                               {&equip.OnUnequip, "unequip "},
                               {&equip.OnUnequipped, "unequipped "}})
        event->subscribe(&row, [&heard, name = name] { heard += name; });

    LazyGeneralExpandableItemModel model(200, "ClubRow");
    for (const char* text : {"one", "two"}) {
        folder.write(std::string("blueprints/Blueprints/") + text + ".blueprint", "Node  size=fill,80\n");
        model.contentItems.emplace_back(Blueprint::load(world, text));
    }
    auto holder = model.GetNewModelViewHolder()();
    holder->Init(row, "ClubRow");
    EXPECT_TRUE(holder->CanPresentModelType(model));
    EXPECT_FALSE(holder->CanPresentModelTemplate("clubrow"));
    auto shown = [&] { return world.frame(), expandable.expandContent->children().size(); };

    model.isEquipped = model.isNewlyEquippedOrUnEquipped = true;
    // The first update spends isNewlyEquippedOrUnEquipped, so the second raises nothing: four
    // updates give four words, not eight.
    holder->UpdateViews(model), holder->UpdateViews(model);
    model.isEquipped = false, model.isNewlyEquippedOrUnEquipped = true;
    holder->UpdateViews(model), holder->UpdateViews(model);
    EXPECT_EQ(heard, "equip equipped unequip unequipped ");

    EXPECT_EQ(shown(), 0u);
    expandable.qorGeneralExpandableEvents.onStartExpand();
    EXPECT_EQ(shown(), 2u);
    model.isExpanded = true;
    holder->UpdateViews(model);  // seen again: built anew
    EXPECT_EQ(shown(), 2u);
    // Content goes only once the collapse is complete; while it runs, both items still stand.
    expandable.qorGeneralExpandableEvents.onStartCollapse();
    EXPECT_EQ(shown(), 2u);
    expandable.qorGeneralExpandableEvents.onCompleteCollapse();
    EXPECT_EQ(shown(), 0u);
    // After this the holder no longer answers the row's events, so the start of an expansion
    // builds nothing.
    holder->OnBeforeDestroy();
    expandable.qorGeneralExpandableEvents.onStartExpand();
    EXPECT_EQ(shown(), 0u);
}
