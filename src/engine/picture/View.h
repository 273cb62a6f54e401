#pragma once
#include "engine/math/Vector.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/world/Layer.h"

namespace engine {

struct Ray {
    Vec3 origin, direction;  // of length 1
    Vec3 at(float distance) const { return origin + direction * distance; }
};

// One look at the world: from where, how wide, how many pixels. Screen positions are pixels from the bottom left, as
// touches are; their z is the distance ahead of the eye.
struct View {
    enum class Purpose { Picture, Mirror, Depth };

    Purpose purpose = Purpose::Picture;
    LayerMask layers = allLayers;
    const class Material* replacement = nullptr;  // for everything that has a material
    const class Node* root = nullptr;             // only what stands at or below it
    int width = 1, height = 1;
    int left = 0, top = 0;  // where it begins in its target
    Vec3 eye{0}, ahead{0, 0, 1}, right{1, 0, 0}, up{0, 1, 0};
    Mat4 toEye{1}, projection{1}, toClip{1};
    // Feet that one pixel covers at a distance of one foot; seen flat, one pixel covers `pixelWidth`.
    float pixelAngle = 0;
    float pixelWidth = 0;
    std::array<Vec4, 6> borders{};

    // `field` is the upright angle of view in degrees.
    static View perspective(const Vec3& eye, const Quat& rotation, float field, int width, int height,
                            float near = 1.5f, float far = 9000);
    static View flat(const Vec3& eye, const Quat& rotation, float halfHeight, int width, int height, float near,
                     float far);
    // The same look into a mirror: what is before it stands turned over behind it, and what is behind it is cut away.
    View mirrored(const Vec3& normal, const Vec3& point, int width, int heightInPixels) const;
    View mirrored(float level, int width, int heightInPixels) const {
        return mirrored({0, 1, 0}, {0, level, 0}, width, heightInPixels);
    }

    void resize(int width, int height);  // the same look in more or fewer pixels

    // Feet that one pixel covers there.
    float pixelAt(const Vec3& point) const;
    bool sees(const Vec3& low, const Vec3& high) const;  // any part of the box, or what is near to it
    bool sees(const Vec3& centre, float radius) const;
    // The part of the target that can show the box; none when the box reaches behind the eye.
    std::optional<ScissorBox> around(const Vec3& low, const Vec3& high) const;

    Vec3 toScreen(const Vec3& point) const;
    Vec3 toWorld(const Vec3& screenPoint) const;
    Ray ray(const Vec2& screenPoint) const;

private:
    void cutAt(const Vec3& normal, const Vec3& point);
    void finish();
};

// Pixels in a unit of the interface's canvas, for what keeps its size on the screen: a picture is 1080 units wide, and
// one that is wider than 9:16 is 1920 high.
inline float pixelsInUnit(const View& view) { return std::min(float(view.width) / 1080, float(view.height) / 1920); }

}
