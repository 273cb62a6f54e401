/*
 * Opens news of different lengths on screens of different shapes and measures whether the text
 * fits, scrolls and stays within the canvas. `message` writes the content as JSON, `OwnNews`
 * serves it, and a `Phone` reaches the windows by touches. `OpenText` then looks at the popup on
 * top, so it may only be made once a window is known to be open.
 */
#include "../../Phone.h"
#include "OwnNews.h"
#include "engine/device/Device.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/ScrollView.h"
#include "features/news/inbox/NewsScreenController.h"
#include "features/news/inbox/NewsWindows.h"
#include "features/news/motd/MOTDModalController.h"
#include "features/progression/GolfFTUEManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

// Whatever a host writes can be read to its end, and the way out stays on the screen.
using namespace Game;

namespace {

// A device with a screen of the given size, handed to the phone in place of its usual one.
struct Shaped final : Device {
    Shaped(int width, int height) { shape.width = width, shape.height = height; }
    Screen screen() const override { return shape; }
    Screen shape;
};

// One message as a JSON member, without the braces around the whole. The id is also the header, so
// a test can tap a message by its id. The line breaks are escaped twice because JSON allows no raw
// ones inside a string. With 100000 days from its start, the message is current whenever the test
// runs.
std::string message(const char* id, const char* type, int sentences) {
    std::string body;
    for (int i = 0; i < sentences; ++i) body += "The old clubs go on growing with each card.\\n\\n";
    return "\"" + std::string(id) + R"(": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": ")" +
           type + R"(", "channels": ["Main Menu"], "unlimitedViews": true, "link": "store",
        "imageURL": "/images/news/clubs.png", "header": {"en": ")" +
           id + R"("}, "body": {"en": ")" + body + "\"}}]}";
}

// The text that can be scrolled in the window over all else.
struct OpenText {
    // The text is the first scroll view named "Scroll", even an inactive one. It stays null if
    // there is none, and `fits` needs it.
    explicit OpenText(Phone& phone)
        : window(*UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView()), phone(phone) {
        for (ScrollView* each : window.node().findAllBelow<ScrollView>(Inactive::Include))
            if (each->name() == "Scroll" && !text) text = each;
    }
    // One unit of tolerance, so that rounding in the layout does not count as overflow.
    bool fits() const { return text->content->height() <= text->window().height() + 1; }
    // Looks at top and bottom only, not at the sides. The first element of that name decides, and
    // a missing one counts as not on the screen.
    bool isOnScreen(const std::string& part) const {
        const Canvas& canvas = *Element::on(window.node()).canvas();
        const Rect all = canvas.element().worldRect();
        for (Element* each : window.node().findAllBelow<Element>())
            if (each->node().name() == part)
                return each->worldRect().min.y > all.min.y && each->worldRect().max.y < all.max.y;
        return false;
    }
    // By a finger on the text.
    Vec2 scrolledBy(ScrollView& view, Vec2 way) {
        // The finger always goes down on "Scroll", whichever view is measured. This lets a test
        // ask how far another view moves under the same touch.
        const Vec2 before = view.content->anchoredPosition();
        phone.drag("Scroll", way);
        return view.content->anchoredPosition() - before;
    }
    UIView& window;
    Phone& phone;
    ScrollView* text = nullptr;
};

}

TEST(LongNews, GrowWithTheirTextAndThenScroll) {
    OwnNews content("{" + message("short", "NewsMessageItem", 1) + "," + message("usual", "NewsMessageItem", 3) + "," +
                    message("endless", "NewsMessageItem", 30) + "}");
    // Tall, taller and almost square screens, and one that lies on its side. Each gets a phone of
    // its own, while the server stays the same.
    for (auto [width, height] : {std::pair{1080, 1920}, {1080, 2400}, {1536, 2048}, {1920, 1080}}) {
        SCOPED_TRACE(std::to_string(width) + " x " + std::to_string(height));
        Phone phone{{.server = &*content, .device = std::make_shared<Shaped>(width, height)}};
        FlowManager::instance()->loadHyperlink("news");
        for (const char* id : {"short", "usual", "endless"}) {
            SCOPED_TRACE(id);
            phone.tap(id, 2);
            ASSERT_TRUE(phone.shows(newsModal)) << phone.whatIsThere();
            OpenText news(phone);
            // Three sentences still have to fit on each shape; only the thirty need scrolling. One
            // side is a std::string so that the characters are compared and not the pointers.
            EXPECT_EQ(news.fits(), id != std::string("endless"));
            EXPECT_TRUE(news.isOnScreen("card"));
            if (!news.fits()) EXPECT_GT(news.scrolledBy(*news.text, {0, -300}).y, 100);
            // Closes the window, so that the next id can be tapped in the list behind it.
            phone.press(Key::Back);
        }
    }
}

TEST(LongNews, OfTheDayKeepTheirButtonsOnTheScreen) {
    // Two messages, so that there is a second page to turn to.
    OwnNews content("{" + message("one", "MOTDMessageItem", 30) + "," + message("two", "MOTDMessageItem", 30) + "}");
    Phone phone{{.server = &*content}};
    GolfFTUEManager::instance()->debugMarkAllStepsComplete();
    FlowManager::instance()->loadHyperlink("news");
    phone.rest();
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows(motdModal)) << phone.whatIsThere();
    OpenText news(phone);
    EXPECT_TRUE(news.isOnScreen("card"));
    EXPECT_TRUE(phone.canTap("closeButton") && phone.canTap("button")) << phone.whatIsThere();
    EXPECT_GT(news.scrolledBy(*news.text, {0, -300}).y, 100);
    // Without a name to look for, this finds the outer view that holds the pages, not the text
    // inside one of them.
    ScrollView& pages = *news.window.node().findBelow<ScrollView>();
    EXPECT_LT(news.scrolledBy(pages, {-500, 0}).x, -500) << "the same finger turns to the next one";
}
