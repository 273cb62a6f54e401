#pragma once
#include <optional>

#include "engine/interface/LayoutGroup.h"

// Fits an interface that was drawn for some screen shapes to all others.
namespace Game {

using namespace engine;

// Stands on the element that holds the whole interface. It acts once, when it starts: on a screen that is too narrow
// the interface shrinks, on one that is too wide it stays in the middle.
class ScaleToFitAspect : public Component {
public:
    float minAspect = 0.5625f, maxAspect = 0.75f;  // width divided by height

    const Vec3& getScale() const { return scale; }
    float getSizeDiff() const { return sizeDiff; }  // the free space, in the parent's units

    void started() override;
    static void describe(auto& f) {
        f.optional("minAspect", &ScaleToFitAspect::minAspect);
        f.optional("maxAspect", &ScaleToFitAspect::maxAspect);
    }

private:
    Vec3 scale{1};
    float sizeDiff = 0;
};

enum class ScaleAxis { horizontal, vertical };

// Gives an element of a shrunken interface the size that it would have without shrinking, as soon as it has a size.
class OffsetAspectScale : public Component {
public:
    ScaleAxis axis = ScaleAxis::horizontal;
    bool reApplyScale = false;  // shrinks it a second time instead

    void started() override;
    void update() override;
    static void describe(auto& f) {
        f.optional("axis", &OffsetAspectScale::axis);
        f.optional("reApplyScale", &OffsetAspectScale::reApplyScale);
    }

private:
    float scaleOffset = 1;
    std::optional<Vec2> originalSize;
};

// Makes its element higher by half of the space that a shrunken interface leaves free.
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

// Scales its element to the size that its layout gives it, so that it shrinks instead of being squeezed.
class ScaleToMaintainAspect : public Component {
public:
    ScaleAspectMode aspectMode = ScaleAspectMode::none;
    bool clampScale = false;
    float minScale = 0, maxScale = 1;
    bool setPrefferedSize = true;  // asks the layout for the other side in proportion

    float clampIfNecessary(float value) const;

    void started() override;
    void update() override;
    static void describe(Fields<ScaleToMaintainAspect>& f);

private:
    Ref<LayoutElement> layoutElement;
    Vec2 originalPreferredSize{0};
};

}
