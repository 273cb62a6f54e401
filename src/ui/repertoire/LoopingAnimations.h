#pragma once
#include "engine/interface/Picture.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Takes a graphic through a list of colours, by itself or step by step.
class ColorCycle : public Component {
public:
    Ref<Graphic> cycleTarget;       // the graphic beside it when none is named
    float colorChangeInterval = 1;  // seconds from one to the next
    std::vector<Color> colors;      // at least one

    void startAutoCycle();
    void stopAutoCycle();  // back to the default colour
    void nextColor();
    void setDefaultColor(Color color);
    bool isCycling() const { return autoCycle; }

    void created() override;
    void destroyed() override { cleanup(); }
    static void describe(Fields<ColorCycle>& f);

private:
    void cleanup();
    void goTo(Color color);
    void goToNextInCycle(std::size_t index);
    Color defaultColor;
    Tween change;
    bool autoCycle = false;
    std::size_t currentColorIndex = 0;
};

// Plays a flip-book of pictures on the picture beside it, in game time. Without `loop` it stays at the last page.
class SpriteAnimator : public Component {
public:
    bool loop = false;
    float frameSeconds = 1;
    std::vector<PictureName> sprites;  // at least one

    int frame() const { return page; }
    void created() override { spr = node().get<Picture>(); }
    void update() override;
    static void describe(Fields<SpriteAnimator>& f);

private:
    Ref<Picture> spr;
    int page = 0;
    float deltaTime = 0;
};

// Turns its element clockwise, in game time.
class RectSpinner : public Component {
public:
    float rotationsPerMinute = 10;
    void update() override;
    static void describe(auto& f) { f.optional("rotationsPerMinute", &RectSpinner::rotationsPerMinute); }
};

// Keeps its element upright while the elements above it turn.
class ZeroRotation : public Component {
public:
    void update() override;
    static void describe(Fields<ZeroRotation>&) {}
};

// Shows the back of a card while the back is turned towards the player. Stands on the element that turns.
class CardBackDisplay : public Component {
public:
    Ref<Node> cardFront, cardBack;
    void update() override;
    static void describe(auto& f) {
        f("cardFront", &CardBackDisplay::cardFront);
        f("cardBack", &CardBackDisplay::cardBack);
    }
};

// Lets a text swell and sink again, every two seconds. Several such texts start at different moments.
class TextScaleAnimation : public Component {
public:
    Ref<Element> scaleText;  // its own element when none is named
    float textScaleMin = 1.2f, textScaleMax = 1;
    float scaleTimeMin = 0.5f, scaleTimeMax = 0.5f;  // seconds

    void started() override;
    void destroyed() override { readySequence.kill(); }
    static void describe(Fields<TextScaleAnimation>& f);

private:
    void show(float seconds);
    Tween readySequence;
};

}
