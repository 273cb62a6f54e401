/*
 * Loads small blueprints through the UIManager and steps the world to see how fades, scroll sizes
 * and flying icons follow the view that holds them. The fixture writes the Rules blueprint before
 * a test asks for it by path. Expectations sit between timed runs, so the length of a run is part
 * of the test.
 */
#include "engine/world/World.h"
#include "ui/repertoire/ShowAndDismiss.h"
#include "ui/scrolling/ScrollSizes.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct ShownWithViewTest : WidgetFixture {
    // Members initialise in order of declaration, so the interface is instantiated before the
    // manager is looked up below.
    Node& interface = Blueprint::load(world, "Common/Interface")->instantiate();
    UIManager& manager = *UIManager::instance();
    ShownWithViewTest() {
        folder.write("blueprints/Blueprints/Rules.blueprint", R"(
UIScreen  at=fill animationLength=0.2
  + CanvasGroup
  Node hint  at=top size=400,100
    + FadeOnShow
  UIView panel  at=fill
    Node later  at=top size=400,100
      + FadeOnShow
  Node frame  at=center size=600,fit layout=column
    ScrollView scroll  viewport=window content=rules
      + SizeScrollFromContent  maxHeight=500
      Node window  at=fill
        Node rules  at=top size=fill,300
)");
        run(0.3);
    }
};

}

TEST_F(ShownWithViewTest, FadesInAndTakesTheSizeOfItsContent) {
    auto loaded = manager.loadViewIntoLayer("Blueprints/Rules", LayerType::Screen);
    // Still inside the screen's animationLength of 0.2, so the hint has to be invisible.
    run(0.1);
    auto* hint = interface.findBelow<FadeOnShow>();
    ASSERT_TRUE(hint);
    EXPECT_EQ(hint->node().get<CanvasGroup>()->alpha(), 0);
    run(1);
    for (auto* each : interface.findAllBelow<FadeOnShow>())
        EXPECT_EQ(each->node().get<CanvasGroup>()->alpha(), 1) << each->node().name();

    auto* sized = interface.findBelow<SizeScrollFromContent>();
    Element& scroll = *Element::of(sized->node());
    Element& rules = *sized->node().get<ScrollView>()->content;
    // The content's 300 is below maxHeight=500 and is taken as it is, with nothing to scroll; the
    // 900 further down is cut to 500 and scrolling comes on.
    EXPECT_EQ(scroll.height(), 300);
    EXPECT_FALSE(sized->node().get<ScrollView>()->isEnabled());
    rules.setSizeAlong(Element::Y, 900);
    run(0.1);
    EXPECT_EQ(scroll.height(), 300);  // nobody has said so
    sized->setDirty();
    run(0.1);
    EXPECT_EQ(scroll.height(), 500);
    EXPECT_TRUE(sized->node().get<ScrollView>()->isEnabled());
}

TEST_F(ShownWithViewTest, GoesAtOnceWithItsScreen) {
    UILayer& layer = *manager.getUILayer(LayerType::Screen);
    (void)manager.loadViewIntoLayer("Blueprints/Rules", LayerType::Screen);
    // Looks the hint up afresh on each call and counts a missing one as 0, since unloading may
    // destroy it.
    auto alpha = [&] {
        auto* hint = interface.findBelow<FadeOnShow>();
        auto* group = hint ? hint->node().get<CanvasGroup>() : nullptr;
        return group ? group->alpha() : 0;
    };
    // Stops on the first frame where the hint is visible, so that the unload cuts into a running
    // fade.
    for (int i = 0; i < 100 && alpha() == 0; ++i) world.frame();
    ASSERT_GT(alpha(), 0);
    layer.unloadAndHideCurrentView();
    for (int i = 0; i < 20; ++i) {
        world.frame();
        EXPECT_EQ(alpha(), 0) << i;
    }
}

TEST_F(ShownWithViewTest, IconsFlyAndAreGone) {
    folder.write("blueprints/Blueprints/Coin.blueprint", "Image  size=80,80 active=false\n");
    BlueprintRef coin(Blueprint::load(world, "Coin"));
    Node& bag = Node::create("bag", &root);
    auto sprite = std::make_shared<Sprite>();
    Promise<> nothing, landed;
    // Without a sprite the promise resolves almost at once.
    GolfUIUtil::playAnimationAndDismiss(nothing, nullptr, coin, Vec3(0), Vec3(300, 0, 0));
    GolfUIUtil::playAnimationAndDismiss(landed, sprite, coin, Vec3(0), Vec3(300, 0, 0), 8, 1, &bag);
    run(0.05);
    EXPECT_TRUE(nothing.isResolved());
    ASSERT_EQ(bag.children().size(), 8u);
    run(0.3);
    // Icons start one after another: at 0.35 the first is past 100 of its 300 while the eighth has
    // not left.
    EXPECT_GT(bag.children()[0]->position().x, 100);
    EXPECT_EQ(bag.children()[7]->position().x, 0);
    run(1.4);
    EXPECT_TRUE(landed.isPending());
    run(0.1);
    EXPECT_TRUE(landed.isResolved());
    EXPECT_TRUE(bag.children().empty());

    (void)manager.loadViewIntoLayer("Blueprints/Rules", LayerType::HUD);
    run(1);
    // With no parent given, the icons go under the view that the HUD shows.
    GolfUIUtil::playAnimationAndDismiss({}, sprite, coin, Vec3(0), Vec3(300, 0, 0), 3);
    EXPECT_EQ(std::ranges::count(manager.getUILayer(LayerType::HUD)->getCurrentView()->node().children(), "Coin",
                                 &Node::name),
              3);
}
