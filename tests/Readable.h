#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/picture/Image.h"

// What a player would see at once and call careless on a screen, or could not tap. `BlueprintLayoutTest` checks each
// blueprint that way, with samples in it, and `EveryScreenTest` the game itself.
//     Readable screen(canvas, view.element());
//     for (auto& fault : screen.faults()) ADD_FAILURE() << fault;
class Readable {
public:
    // Looks at the element and what is inside, as it lies there now. What lies below it may be covered. Texts that are
    // just coming or going are left out.
    using IsFading = std::function<bool(const engine::Label&)>;
    Readable(engine::Canvas& canvas, engine::Element& shown, IsFading isFading = {});

    engine::Rect safe;  // what neither a notch nor a bar covers; the whole screen unless somebody says otherwise
    std::function<bool(const engine::Label&)> mayEnd;  // in dots, since it holds a name; none may without it

    std::vector<std::string> textFaults();   // cut, shrunk too far, out of its place or off the screen
    std::vector<std::string> coverFaults();  // texts that lie on each other, or below something
    std::vector<std::string> touchFaults();  // what a finger can't reach, or can't tell from its neighbour
    std::vector<std::string> faintTexts(const engine::Image& ground);  // on a picture of the screen without its texts

private:
    struct Text {
        engine::Label* label;
        engine::Rect place, seen;  // whole, and within its window
        bool isFixed;              // does not scroll
        std::size_t order;         // of all that is drawn
        float alpha;               // of all groups around it
        bool isClear;              // does not fade out at the end of a list
    };
    struct Cover {
        const engine::Element* element;
        engine::Rect place;
        std::size_t order;
    };
    struct Target {
        const engine::Element* element;
        engine::Rect place;
        bool isFixed, isWhole;  // the second: its window cuts nothing off
    };
    void collect(engine::Element& element, float alpha, engine::Rect window, engine::Rect clear, bool isFixed = true);
    void lookAt(const Target& target);
    bool isCovered(const engine::Rect& both, std::size_t lower, std::size_t upper) const;
    float contrast(const Text& text, const engine::Image& ground) const;
    void report(const Text& text, const std::string& what);

    engine::Canvas& canvas;
    const IsFading isFading;
    engine::Rect screen;
    std::vector<std::string> found;
    std::vector<Text> texts;
    std::vector<Cover> covers;
    std::vector<Target> targets;
    std::size_t drawn = 0;
};
