#pragma once
#include <optional>

#include "engine/interface/LayoutGroup.h"

// Fits an interface that was drawn for some shapes of screens to all others.
namespace Game {

using namespace engine;

// On the element that holds the whole interface. Acts once, when it starts: on a screen narrower than its least aspect
// the interface shrinks, on a wider one than its greatest it keeps to the middle.
class ScaleToFitAspect : public Component {
public:
    float minAspect = 0.5625f, maxAspect = 0.75f;  // width to height

    const Vec3& getScale() const { return scale; }
    float getSizeDiff() const { return sizeDiff; }  // what stays free, in the parent's units

    void started() override;
    static void describe(Fields<ScaleToFitAspect>& f);

private:
    Vec3 scale{1};
    float sizeDiff = 0;
};

enum class ScaleAxis { horizontal, vertical };

// Gives an element of a shrunken interface the size that it would have had, once it has one.
class OffsetAspectScale : public Component {
public:
    ScaleAxis axis = ScaleAxis::horizontal;
    bool reApplyScale = false;  // shrinks it once more instead

    void started() override;
    void update() override;
    static void describe(Fields<OffsetAspectScale>& f);

private:
    float scaleOffset = 1;
    std::optional<Vec2> originalSize;
};

// Reaches over half of what a shrunken interface leaves free.
class StretchAspectOffset : public Component {
public:
    void started() override;
    void update() override;
    static void describe(Fields<StretchAspectOffset>&) {}

private:
    float scaleOffset = 1;
    std::optional<Vec2> originalSize;
};

enum class ScaleAspectMode { none, widthControlsHeight, heightControlsWidth };

// Shrinks with the size that its layout gives it, instead of being squeezed.
class ScaleToMaintainAspect : public Component {
public:
    ScaleAspectMode aspectMode = ScaleAspectMode::none;
    bool clampScale = false;
    float minScale = 0, maxScale = 1;
    bool setPrefferedSize = true;  // asks its layout for the other side in proportion

    float clampIfNecessary(float value) const;

    void started() override;
    void update() override;
    static void describe(Fields<ScaleToMaintainAspect>& f);

private:
    Ref<LayoutElement> layoutElement;
    Vec2 originalPreferredSize{0};
};

}
