#include "engine/device/Device.h"
#include "engine/interface/ScrollBar.h"
#include "ui/widgets/WidgetFixture.h"

using namespace engine;

// The interface is at least as wide as 9:21 and at most as wide as 3:4; the ground of its screens has no such limits, nor
// has the black between two pictures.
TEST(ScreenCover, AGroundCoversEveryScreen) {
    struct Phone : Device {
        Screen form;
        Screen screen() const override { return form; }
    };
    for (auto [width, height] :
         {std::pair(1080, 1920), {1080, 2520}, {1000, 2600}, {1536, 2048}, {2208, 1840}, {3840, 2160}}) {
        auto phone = std::make_shared<Phone>();
        phone->form.width = width, phone->form.height = height;
        World world({.device = phone});
        World::Scope scope(world);
        Node& interface = Blueprint::load(world, "Common/Interface")->instantiate();
        const Canvas& canvas = *interface.get<Canvas>();
        const Element& ground =
            Element::on(Blueprint::load(world, "Kit/Turf")->instantiate(interface.child("levels/Screen")));
        for (int i = 0; i < 4; ++i) world.frame();
        for (const Element* each :
             std::initializer_list<const Element*>{&ground, Element::of(interface.child("fade"))}) {
            const Rect seen = each->worldRect();
            const Vec2 topLeft = canvas.toPixels({seen.min.x, seen.max.y}),
                       end = canvas.toPixels({seen.max.x, seen.min.y});
            EXPECT_LE(std::max(topLeft.x, topLeft.y), 0.5f) << each->node().name() << width << "x" << height;
            EXPECT_GE(std::min(end.x - float(width), end.y - float(height)), -0.5f)
                << each->node().name() << width << "x" << height;
        }
        const Node& result = Blueprint::load(world, "Kit/HoleResult")->instantiate(interface.child("levels/Screen"));
        for (int i = 0; i < 4; ++i) world.frame();
        const Rect green = Element::of(result.children()[0])->worldRect();
        constexpr float shape = 0.751f;  // of the picture: what is wider would lose the flag above
        EXPECT_LE(green.width() / green.height(), shape) << width << "x" << height;
    }
}

// A window may change its shape at any time.
TEST(ScreenCover, AfterAWideWindowTheGroundStandsWhereItStood) {
    struct Window : Device {
        Screen form;
        Screen screen() const override { return form; }
    };
    auto window = std::make_shared<Window>();
    World world({.device = window});
    World::Scope scope(world);
    Node& interface = Blueprint::load(world, "Common/Interface")->instantiate();
    const Node& result = Blueprint::load(world, "Kit/HoleResult")->instantiate(interface.child("levels/Screen"));
    const auto placeIn = [&](int width, int height) {
        window->form.width = width, window->form.height = height;
        for (int i = 0; i < 4; ++i) world.frame();
        return Element::of(result.children()[0])->worldRect();
    };
    const Rect first = placeIn(540, 960);
    placeIn(1920, 1080);
    const Rect again = placeIn(540, 960);
    EXPECT_NEAR(glm::distance(first.min, again.min) + glm::distance(first.max, again.max), 0, 0.1f);
}

// A row that goes on below the window fades out there; at the end of the list it is seen whole.
TEST_F(WidgetFixture, AListEndsSoftlyWhileThereIsMore) {
    GraphicsDevice& device = world.part<Graphics>().device();
    Node& list = build(R"(
Scroll  at=topLeft size=1000,1000
  Face  size=fill,3000 color=white
)");
    auto brightness = [&](float above) {  // units above the lower end of the window
        device.clear({0, 0, 0, 1});
        world.frame();
        const Vec2 at = canvas.toPixels(Vec2(Element::on(list).worldRect().min) + Vec2(500, above));
        return device.read().colorAt(int(at.x), int(at.y)).r;
    };
    world.frame();
    EXPECT_LT(brightness(8), 0.2f);
    EXPECT_GT(brightness(80), 0.95f);
    list.get<ScrollView>()->setNormalizedPosition({0, 0});
    world.frame();
    EXPECT_GT(brightness(8), 0.95f);
}
