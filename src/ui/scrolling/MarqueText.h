#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// The base of texts that cross a window from right to left, again and again. It runs in real time, so that the texts go
// on while the game stands still. The player may drag them. With less motion the texts take turns and stand
// there, a long one part by part.
class MarqueeMotion : public Component, public DragHandler {
public:
    float scrollSpeed = 30;  // units a second
    float startDelaySeconds, refreshDelaySeconds = 2;

    void pause() { isPaused = true; }

    void dragBegan(PointerEvent&) override { dragging = true; }
    void dragged(PointerEvent&) override { dragging = true; }
    void dragEnded(PointerEvent&) override { dragging = false; }
    void enabled() override { previousTime = -1; }  // a text that was crossing goes on from where it was
    void disabled() override { dragging = false, cleanup(); }

protected:
    explicit MarqueeMotion(float startDelay) : startDelaySeconds(startDelay) {}
    void cleanup();  // cancels a start that is still waiting
    void goOn();     // after a pause: does not catch up on the time that has passed
    void resetAfter(float seconds);
    void startAfter(float seconds);
    static void prepare(ScrollView& view);  // lets the content leave the view on both sides
    void moveStep(ScrollView& view);
    void putAt(ScrollView& view, float x);
    void putAtStart(ScrollView& view);

    virtual void resetContent() = 0;  // back to where it starts to cross
    virtual void endOfScroll() = 0;   // called when the content has left the window

    bool hasStarted = false, moving = false;

private:
    void after(float seconds, std::function<void()> call);
    Routine verifyContent();
    void turnPage(ScrollView& view);
    double previousTime = -1;  // real time of the last frame seen
    double stood = 0;          // seconds that a text has been there, with less motion
    bool dragging = false, isPaused = false;
    std::vector<Tween> waiting;
};

struct MarqueTextData {
    MarqueTextData(std::string body) : body(std::move(body)) {}
    MarqueTextData(std::string header, std::string body) : header(std::move(header)), body(std::move(body)) {}
    std::string header, body;
};

// Short messages that cross a window one after the other. Stands on the window's scroll view, whose content is
// `at=left`.
class MarqueText : public MarqueeMotion {
public:
    MarqueText() : MarqueeMotion(6) {}

    Event<const MarqueTextData&> onMessageInView;  // when a message begins to cross
    Ref<ScrollView> messageScrollRect;
    Ref<Label> marqueHeaderField, marqueTextField;

    // A marquee that is running goes on to the new messages after the one on show. With none it stops.
    void setMessages(std::optional<std::vector<MarqueTextData>> newMessages);
    void play(bool restart = false);
    int getCurrentMessageIndex() const { return currentMessage; }
    const MarqueTextData* getCurrentMessageData() const;

    void created() override;
    void started() override;
    void update() override;
    static void describe(Fields<MarqueText>& f);

protected:
    void resetContent() override;
    void endOfScroll() override;

private:
    void start();
    std::vector<MarqueTextData> messages;
    int currentMessage = 0;
};

}
