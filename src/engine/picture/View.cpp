/*
 * Builds the matrices of a view and answers questions with them: what it sees, where a point falls
 * on the screen, and which ray a pixel stands for. Each maker sets the eye and its axes first,
 * then the projection, and ends with finish(), which derives toClip and the six borders from both.
 * The tests and around() rest on these, so any later change to toEye or projection needs finish()
 * again.
 */
#include "engine/picture/View.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/math/Functions.h"

namespace engine {

static void look(View& view, const Vec3& eye, const Quat& rotation) {
    view.eye = eye;
    view.ahead = rotation * forward;
    view.right = rotation * right;
    view.up = rotation * up;
    // Moves the eye to the origin first and turns after that. The conjugate undoes the rotation
    // only if it has length 1.
    view.toEye = glm::translate(glm::mat4_cast(glm::conjugate(rotation)), -eye);
}

View View::perspective(const Vec3& eye, const Quat& rotation, float field, int width, int height, float near,
                       float far) {
    View view;
    look(view, eye, rotation);
    view.width = width;
    view.height = height;
    float halfHeight = tangent(field * 0.5f * degrees);
    // A field of 90 degrees has half height 1, so with 1000 pixels each covers 0.002 feet at one
    // foot.
    view.pixelAngle = 2 * halfHeight / float(height);
    view.projection = Mat4(0);
    view.projection[0][0] = float(height) / float(width) / halfHeight;
    view.projection[1][1] = 1 / halfHeight;
    view.projection[2][2] = (far + near) / (far - near);
    // Makes w the distance ahead. With the two depth terms, near comes out at -1 and far at 1
    // after the division.
    view.projection[2][3] = 1;
    view.projection[3][2] = -2 * far * near / (far - near);
    view.finish();
    return view;
}

View View::flat(const Vec3& eye, const Quat& rotation, float halfHeight, int width, int height, float near, float far) {
    View view;
    look(view, eye, rotation);
    view.width = width;
    view.height = height;
    view.pixelWidth = 2 * halfHeight / float(height);
    float halfWidth = halfHeight * float(width) / float(height);
    view.projection = glm::ortho(-halfWidth, halfWidth, -halfHeight, halfHeight, near, far);
    view.finish();
    return view;
}

// The normal must have length 1. Points are turned over before the old look is applied: at level
// 2, a height of 5 becomes -5 + 2 * 2 = -1. This also swaps front and back of triangles.
View View::mirrored(const Vec3& normal, const Vec3& point, int newWidth, int newHeight) const {
    View view = *this;
    view.purpose = Purpose::Mirror;
    view.resize(newWidth, newHeight);
    Mat4 turned(1);
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) turned[column][row] -= 2 * normal[column] * normal[row];
    turned[3] = Vec4(2 * glm::dot(normal, point) * normal, 1);
    view.toEye = toEye * turned;
    auto turnedOver = [&](Vec3 v) { return v - 2 * glm::dot(normal, v) * normal; };
    view.eye = point + turnedOver(eye - point);
    view.ahead = turnedOver(ahead);
    view.right = turnedOver(right);
    view.up = turnedOver(up);
    // The normal is made to point to the side where the first eye stands, as that is the side
    // kept. It has to come before finish(), because it changes the projection.
    view.cutAt(glm::dot(eye - point, normal) < 0 ? -normal : normal, point);
    view.finish();
    return view;
}

// Lays the near border of the picture into the plane; everything on its front up to the old far border stays.
void View::cutAt(const Vec3& normal, const Vec3& point) {
    const Vec4 plane = glm::transpose(glm::inverse(toEye)) * Vec4(normal, -glm::dot(normal, point));
    // The far corner of the picture that lies furthest on the plane's front, in the eye's space.
    // Scaling the plane to give 2 there puts the depth at 2 - 1 = 1, while points on the plane
    // itself get -1.
    const Vec4 corner = glm::inverse(projection) * Vec4(plane.x < 0 ? -1 : 1, plane.y < 0 ? -1 : 1, 1, 1);
    const Vec4 near = plane * (2 / std::max(glm::dot(plane, corner), 0.001f));
    for (int column = 0; column < 4; ++column) projection[column][2] = near[column] - projection[column][3];
}

// The projection is left alone, so the new size should have the same proportions. Half the height
// doubles the feet that a pixel covers.
void View::resize(int newWidth, int newHeight) {
    pixelAngle *= float(height) / float(newHeight);
    pixelWidth *= float(height) / float(newHeight);
    width = newWidth;
    height = newHeight;
}

void View::finish() {
    toClip = projection * toEye;
    auto row = [&](int i) { return Vec4(toClip[0][i], toClip[1][i], toClip[2][i], toClip[3][i]); };
    for (int i = 0; i < 3; ++i) {
        // A point is inside when x, y and z lie between -w and w, so each pair of borders is w + x
        // and w - x, and so on. They point inwards.
        borders[std::size_t(i) * 2] = row(3) + row(i);
        borders[std::size_t(i) * 2 + 1] = row(3) - row(i);
    }
    // With length 1 the borders give distances in feet, which the test with a radius needs.
    for (Vec4& border : borders) border /= glm::length(Vec3(border));
}

float View::pixelAt(const Vec3& point) const { return pixelWidth + pixelAngle * glm::length(point - eye); }

bool View::sees(const Vec3& low, const Vec3& high) const {
    for (const Vec4& border : borders) {
        // If even the corner furthest inwards is outside one border, the whole box is.
        Vec3 furthest(border.x > 0 ? high.x : low.x, border.y > 0 ? high.y : low.y, border.z > 0 ? high.z : low.z);
        if (glm::dot(Vec3(border), furthest) + border.w < 0) return false;
    }
    return true;
}

bool View::sees(const Vec3& centre, float radius) const {
    for (const Vec4& border : borders)
        if (glm::dot(Vec3(border), centre) + border.w < -radius) return false;
    return true;
}

std::optional<ScissorBox> View::around(const Vec3& low, const Vec3& high) const {
    Vec2 from(1e9f), to(-1e9f);
    for (int corner = 0; corner < 8; ++corner) {
        Vec4 clip =
            toClip * Vec4(corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z, 1);
        // In perspective w is the distance ahead; near 0 or below it, the division would throw the
        // corner far off or to the wrong side.
        if (clip.w < 0.1f) return {};
        from = glm::min(from, Vec2(clip) / clip.w);
        to = glm::max(to, Vec2(clip) / clip.w);
    }
    from = glm::clamp(from * 0.5f + 0.5f, Vec2(0), Vec2(1));
    to = glm::clamp(to * 0.5f + 0.5f, Vec2(0), Vec2(1));
    // The box counts from the top, clip space from the bottom: a top edge at 0.75 of 1000 pixels
    // begins at 250. The start is rounded down and the end up, so no pixel is lost.
    const int x = int(from.x * float(width)), y = int((1 - to.y) * float(height));
    return ScissorBox{left + x, top + y, int(std::ceil(to.x * float(width))) - x,
                      int(std::ceil((1 - from.y) * float(height))) - y};
}

Vec3 View::toScreen(const Vec3& point) const {
    Vec4 clip = toClip * Vec4(point, 1);
    float ahead = (toEye * Vec4(point, 1)).z;
    float w = std::abs(clip.w) > 1e-6f ? clip.w : 1e-6f;
    // Behind the eye x and y come out turned over; a negative z tells such points apart.
    return {(clip.x / w * 0.5f + 0.5f) * float(width), (clip.y / w * 0.5f + 0.5f) * float(height), ahead};
}

Vec3 View::toWorld(const Vec3& screen) const {
    float x = screen.x / float(width) * 2 - 1, y = screen.y / float(height) * 2 - 1;
    // Both kinds of projection leave x and y alone but for a factor and, in perspective, the distance.
    float spread = projection[2][3] != 0 ? screen.z : 1;
    Vec3 seen(x * spread / projection[0][0], y * spread / projection[1][1], screen.z);
    return Vec3(glm::inverse(toEye) * Vec4(seen, 1));
}

Ray View::ray(const Vec2& screen) const {
    // In perspective the point at distance 0 is the eye itself; seen flat, it lies beside the eye,
    // and the rays run parallel.
    Vec3 from = toWorld({screen.x, screen.y, 0}), to = toWorld({screen.x, screen.y, 1});
    return {from, glm::normalize(to - from)};
}

}
