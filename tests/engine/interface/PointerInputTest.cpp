/*
 * Sends touches and clicks to a canvas and checks which button or handler gets them. Input comes
 * in two ways: as SDL events through Input::take(), by finger() and mouse(), or as the engine's
 * own events through touch(). What was sent takes effect in world.frame(), after which the tests
 * read the names in clicks or the calls that a Follower wrote down. Later nodes lie above earlier
 * ones, so the order in which a test makes its buttons matters.
 */
#include "engine/interface/PointerInput.h"

#include <SDL2/SDL_events.h>

#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "engine/interface/InterfaceFixture.h"
#include "engine/interface/ScrollView.h"

using namespace engine;

namespace {

class PointerInputTest : public InterfaceFixture {
public:
    Button& button(Node& parent, Vec2 from, Vec2 size, std::string name) {
        Element& place = box(parent, from, size, name);
        Button& made = place.node().add<Button>();
        made.onClick.subscribe(&made, [this, name] { clicks.push_back(name); });
        return made;
    }
    // The size matches the canvas, so a pixel here is a unit there.
    void send(SDL_Event event) { world.part<Input>().take(event, {1080, 1920}); }
    void finger(unsigned type, long number, Vec2 pixels, SDL_TouchID device = 7) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.type = type, event.tfinger.touchId = device, event.tfinger.fingerId = number;
        // SDL tells the place of a finger as a share of the window, from 0 to 1, but that of the
        // mouse in pixels.
        event.tfinger.x = pixels.x / 1080, event.tfinger.y = pixels.y / 1920;
        send(event);
    }
    void mouse(unsigned type, Vec2 pixels, unsigned which = 0) {
        SDL_Event event{};
        event.type = type;
        event.button.type = type, event.button.which = which, event.button.button = SDL_BUTTON_LEFT;
        event.button.x = int(pixels.x), event.button.y = int(pixels.y);
        send(event);
    }
    std::vector<std::string> clicks;
};

// Writes down its calls in their order, so that one comparison shows what came, what did not and
// what came first.
struct Follower final : Component, PressHandler, DragHandler {
    void pointerDown(PointerEvent&) override { calls += "down "; }
    void pointerUp(PointerEvent& event) override { calls += event.isDragging ? "up-dragging " : "up "; }
    void dragBegan(PointerEvent&) override { calls += "begin "; }
    void dragged(PointerEvent& event) override { calls += "drag ", last = event.point; }
    void dragEnded(PointerEvent&) override { calls += "end "; }
    std::string calls;
    Vec2 last{0};
};

}

TEST_F(PointerInputTest, AClickOfTheWindowReachesTheTopmostButtonOnce) {
    button(root, {100, 100}, {200, 100}, "below");
    button(root, {200, 100}, {200, 100}, "above");
    mouse(SDL_MOUSEBUTTONDOWN, {250, 150});
    finger(SDL_FINGERDOWN, 1, {250, 150}, SDL_MOUSE_TOUCHID);  // the same click again, dressed as a finger
    mouse(SDL_MOUSEBUTTONUP, {250, 150});
    finger(SDL_FINGERUP, 1, {250, 150}, SDL_MOUSE_TOUCHID);
    world.frame();
    EXPECT_EQ(clicks, std::vector<std::string>{"above"});
}

TEST_F(PointerInputTest, TwoFingersOfOneFrameEachReachTheirButton) {
    button(root, {0, 0}, {200, 200}, "left");
    button(root, {400, 0}, {200, 200}, "right");
    finger(SDL_FINGERDOWN, 11, {100, 100});
    finger(SDL_FINGERDOWN, 12, {500, 100});
    world.frame();
    // Both are still held; fingers are told apart by their number.
    EXPECT_EQ(world.part<Input>().pointers().size(), 2u);
    finger(SDL_FINGERUP, 12, {500, 100});
    finger(SDL_FINGERUP, 11, {100, 100});
    world.frame();
    // Clicks come in the order of the releases, not of the presses.
    EXPECT_EQ(clicks, (std::vector<std::string>{"right", "left"}));
}

TEST_F(PointerInputTest, TheUpGoesToWhatTookTheDown) {
    Button& pressed = button(root, {0, 0}, {200, 200}, "pressed");
    button(root, {400, 0}, {200, 200}, "other");
    touch(InputKind::PointerDown, {100, 100});
    world.frame();
    EXPECT_EQ(pressed.state(), ButtonState::pressed);
    touch(InputKind::PointerMove, {500, 100});
    touch(InputKind::PointerUp, {500, 100});
    world.frame();
    // The release beside it still reaches the pressed button, which goes back to rest without a
    // click. The other one, under the finger by then, gets none either.
    EXPECT_EQ(pressed.state(), ButtonState::rest);
    EXPECT_TRUE(clicks.empty());
}

TEST_F(PointerInputTest, ADragIsNoClickOfWhatFollowsIt) {
    Node& node = box(root, {0, 0}, {400, 400}).node();
    node.add<Follower>();
    int clicks = 0;
    node.add<Button>().onClick.subscribe(&node, [&] { ++clicks; });
    // The first round ends where it began and is a click. The second moves by 100 and is a drag,
    // although it ends on the same node.
    for (Vec2 end : {Vec2(200, 200), Vec2(205, 300)}) {
        touch(InputKind::PointerDown, {200, 200});
        touch(InputKind::PointerMove, end);
        touch(InputKind::PointerUp, end);
        world.frame();
    }
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerInputTest, ADragBeginsBeyondTheThresholdAndTakesThePressAway) {
    Element& area = box(root, {0, 0}, {600, 600}, "area");
    auto& follower = area.node().add<Follower>();
    button(area.node(), {0, 0}, {200, 200}, "inside");
    world.part<PointerInput>().setDragThreshold(10);
    touch(InputKind::PointerDown, {100, 100});
    // 6 pixels are below the threshold of 10, and 30, further down, are beyond it.
    touch(InputKind::PointerMove, {106, 100});
    world.frame();
    EXPECT_EQ(follower.calls, "");
    touch(InputKind::PointerMove, {130, 100});
    touch(InputKind::PointerUp, {130, 100});
    world.frame();
    // No "down" and no "up": the button inside had taken the press, and lost it when the drag
    // began on the area around it.
    EXPECT_EQ(follower.calls, "begin drag end ");
    EXPECT_EQ(follower.last, canvas.fromPixels({130, 100}));
    EXPECT_TRUE(clicks.empty());

    follower.calls.clear();
    touch(InputKind::PointerDown, {400, 400});  // its own press goes on during its own drag
    touch(InputKind::PointerMove, {450, 400});
    touch(InputKind::PointerUp, {450, 400});
    world.frame();
    // Here the area took the press itself and keeps it while dragging. The release comes before
    // the end of the drag, and isDragging still holds in it.
    EXPECT_EQ(follower.calls, "down begin drag up-dragging end ");
}

TEST_F(PointerInputTest, GroupsAndMasksDecideWhoIsTouched) {
    button(root, {0, 0}, {200, 200}, "behind");
    Element& group = box(root, {0, 0}, {400, 400}, "group");
    auto& settings = group.node().add<CanvasGroup>();
    button(group.node(), {0, 0}, {200, 200}, "grouped");
    auto tap = [&](Vec2 at) {
        clicks.clear();
        touch(InputKind::PointerDown, at);
        touch(InputKind::PointerUp, at);
        world.frame();
        return clicks.empty() ? std::string() : clicks.front();
    };
    EXPECT_EQ(tap({50, 50}), "grouped");
    // Not interactable, the group still stands in the way: the tap reaches neither its own button
    // nor the one behind.
    settings.interactable = false;
    EXPECT_EQ(tap({50, 50}), "");
    // Now touches pass through the group to what lies behind.
    settings.blocksRaycasts = false;
    EXPECT_EQ(tap({50, 50}), "behind");
    settings.blocksRaycasts = settings.interactable = true;
    group.node().add<Mask>();
    // The button in the group is still 200 wide, but the mask cuts it off at 100. At 150 the tap
    // therefore falls through.
    group.setSize({Extent::fixed(100), Extent::fixed(100)});
    EXPECT_EQ(tap({150, 150}), "behind");
}

// A touch beside a small button means the nearest one, unless the finger hits something else that can be tapped, or a
// window or a list's border keeps it away.
TEST_F(PointerInputTest, AFingertipNeedNotHitASmallButtonExactly) {
    Element& card = box(root, {0, 0}, {1000, 1000}, "card");
    button(card.node(), {200, 200}, {40, 40}, "small");
    button(card.node(), {200, 260}, {200, 96}, "neighbour");
    // The caption can be seen but not tapped, so a finger on it still means the small button
    // beside it.
    box(card.node(), {250, 200}, {100, 40}, "caption").node().add<Face>();
    button(card.node(), {200, 640}, {40, 40}, "covered");
    // Made after the card and so above it: it hides "covered" and reaches to x = 400, 20 short of
    // "beside a window".
    Element& cover = box(root, {0, 600}, {400, 300}, "cover");
    cover.node().add<Face>();
    button(card.node(), {420, 700}, {40, 40}, "beside a window");
    button(cover.node(), {0, 0}, {100, 100}, "on a window");
    Element& list = box(card.node(), {600, 200}, {300, 200}, "list");
    list.node().add<Mask>();
    // In the canvas the row goes from y = 350 to 390, and the list ends at 400. A tap at 395 still
    // counts for the row, one at 405 is outside the list.
    button(list.node(), {20, 150}, {200, 40}, "row");
    Button& large = button(card.node(), {600, 500}, {300, 300}, "large");
    // At x 840 to 880 and y 520 to 560. A tap 10 to its left means it, although the large button
    // is hit exactly; 70 to its left the large one wins.
    button(large.node(), {240, 20}, {40, 40}, "inside");
    // Between "small", which ends at y = 240, and "neighbour", which begins at 260, the nearer
    // wins: 247 is 7 from the first and 13 from the second, 253 the other way round. At 140 the
    // tap is 60 above "small" and too far. At (250, 660) "covered" would be 10 away, but the cover
    // takes the touch.
    const struct {
        Vec2 at;
        std::string expected;
    } taps[] = {
        {{220, 180}, "small"},     {{180, 220}, "small"}, {{220, 247}, "small"},  {{220, 253}, "neighbour"},
        {{220, 265}, "neighbour"}, {{260, 220}, "small"},  // on its caption
        {{220, 140}, ""},          {{250, 660}, ""},      {{390, 720}, ""},       {{410, 720}, "beside a window"},
        {{700, 395}, "row"},       {{700, 405}, ""},      {{830, 560}, "inside"}, {{770, 600}, "large"}};
    for (auto& [at, expected] : taps) {
        clicks.clear();
        touch(InputKind::PointerDown, at), touch(InputKind::PointerUp, at);
        world.frame();
        EXPECT_EQ(clicks.empty() ? "" : clicks.front(), expected) << at.x << "," << at.y;
    }
    clicks.clear();
    // The same point as the first tap, where a finger did reach "small".
    mouse(SDL_MOUSEBUTTONDOWN, {220, 180}), mouse(SDL_MOUSEBUTTONUP, {220, 180});
    world.frame();
    EXPECT_TRUE(clicks.empty()) << "a mouse hits what it points at";
}

TEST_F(PointerInputTest, ARecordingPlaysBackTheSameClicks) {
    button(root, {0, 0}, {200, 200}, "button");
    Input& input = world.part<Input>();
    input.startRecording();
    touch(InputKind::PointerDown, {100, 100});
    // The second frame is part of the recording: the release belongs to the third.
    world.frame(), world.frame();
    touch(InputKind::PointerUp, {100, 100});
    world.frame();
    auto recording = input.stopRecording();
    EXPECT_EQ(clicks.size(), 1u);
    input.play(recording);
    world.frame(), world.frame();
    // The press and the empty frame have been played; the click comes with the release in the
    // third frame, after which the playing is over.
    EXPECT_EQ(clicks.size(), 1u);
    world.frame();
    EXPECT_EQ(clicks.size(), 2u);
    EXPECT_FALSE(input.isPlaying());
}
