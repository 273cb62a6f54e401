/*
 * Fades a graphic from colour to colour. The automatic cycle is a chain in which each finished
 * tween starts the next, and cleanup() breaks it before another command takes over.
 */
#include "ui/repertoire/ColorCycle.h"

namespace Game {

namespace {
const ComponentClass<ColorCycle> colorCycleClass("ColorCycle");
}

void ColorCycle::describe(Fields<ColorCycle>& f) {
    f.optional("cycleTarget", &ColorCycle::cycleTarget);
    f.optional("colorChangeInterval", &ColorCycle::colorChangeInterval);
    f.optional("defaultColor", &ColorCycle::defaultColor);
    f.optional("colors", &ColorCycle::colors);
    f.method("startAutoCycle", &ColorCycle::startAutoCycle);
    f.method("stopAutoCycle", &ColorCycle::stopAutoCycle);
    f.method("nextColor", &ColorCycle::nextColor);
}

void ColorCycle::created() {
    if (!cycleTarget) cycleTarget = node().get<Graphic>();
}

void ColorCycle::cleanup() {
    change.kill();
    autoCycle = false;
}

void ColorCycle::goTo(Color color) {
    if (!cycleTarget) return;
    change = tween(this, cycleTarget->color(), color, Seconds(colorChangeInterval), [this](const Color& now) {
                 if (cycleTarget) cycleTarget->setColor(now);
             }).onRealTime();
}

void ColorCycle::startAutoCycle() {
    if (autoCycle || colors.empty()) return;
    cleanup();
    autoCycle = true;
    // Begins with the colour before the current one, as if the cycle had run up to here.
    if (currentColorIndex > 0 && cycleTarget) cycleTarget->setColor(colors[currentColorIndex - 1]);
    goToNextInCycle(currentColorIndex);
}

// Carries its own index and leaves currentColorIndex alone, so nextColor() later goes on from its
// own place. With three colours, 2 is followed by 0.
void ColorCycle::goToNextInCycle(std::size_t index) {
    goTo(colors[index]);
    change.onComplete([this, index] { goToNextInCycle((index + 1) % colors.size()); });
}

void ColorCycle::stopAutoCycle() {
    cleanup();
    goTo(defaultColor);
}

void ColorCycle::nextColor() {
    cleanup();
    if (colors.empty()) return;
    goTo(colors[currentColorIndex]);
    // Holds the colour to go to next: after one call from 0 it is 1, and startAutoCycle() would
    // then begin at colour 0 and fade to 1.
    currentColorIndex = (currentColorIndex + 1) % colors.size();
}

void ColorCycle::setDefaultColor(Color color) {
    defaultColor = color;
    // During a cycle the colour is only stored, and appears when stopAutoCycle() fades to it.
    if (!autoCycle && cycleTarget) cycleTarget->setColor(color);
}

}
