#pragma once
#include "presentation/course/LandmarkMeshes.h"

namespace Game {

// In linear light.
namespace landmarkColors {
extern const Vec3 cream, plaster, pine, slate, wood, dark, brass, glass, sail, grass, straw, stone;
}

// Puts a landmark together from plain parts. Feet.
class LandmarkBuilder {
public:
    LandmarkMesh mesh{{}, {}, {0}};
    float isRock = 0;  // of what is added from now on

    // Corners clockwise as seen from the front.
    void quad(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, const Vec3& color);
    void sheet(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, const Vec3& color);  // with a back, too

    // `bottom` is the middle of its lower side.
    void box(const Vec3& bottom, const Vec3& size, const Vec3& color);
    void window(const Vec3& bottom, float width, float height);

    // A roof whose ridge runs along x, or along z; its gables are walls.
    enum class Ridge { X, Z };
    void roof(const Vec3& bottom, Vec3 size, Ridge ridge, const Vec3& color, const Vec3& wall);

    // A round thing from its lowest ring up; with `uneven`, as rocks are. Its sides have these colours in turn.
    struct Ring {
        float radius, height;
    };
    void round(const Vec3& middle, const std::vector<Ring>& rings, int sides, const std::vector<Vec3>& colors,
               float uneven = 0);

    // Rock in level shelves, like everything here, with grass on its head.
    void rock(const Vec3& foot, float radius, float height);

private:
    void addQuad(const std::array<Vec3, 4>& corners, const std::array<Vec3, 4>& normals, const Vec3& color);
};

}
