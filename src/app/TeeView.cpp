#include "app/TeeView.h"

#include "physics/course/Hole.h"
#include "presentation/course/CourseCamera.h"

namespace Game {

static const ComponentClass<TeeView> teeViewClass("TeeView");

void TeeView::describe(Fields<TeeView>& f) {
    f("view", &TeeView::view);
    f("tee", &TeeView::tee);
    f("ball", &TeeView::ball);
    f("flag", &TeeView::flag);
    f("cloth", &TeeView::cloth);
}

void TeeView::show(const Hole& hole, HolePicture& picture) {
    constexpr float behind = 58, above = 28, far = 400, overTarget = 12, ballRadius = 0.07f;  // feet
    const Vec3 start = hole.Tees.back()->position(), cup = hole.Pins.front()->position();
    auto isFar = [&](const Vec3& point) { return glm::length(point - start) > far; };
    auto found = std::ranges::find_if(hole.AimerLocatorPoints, isFar);
    const Vec3 target = found == hole.AimerLocatorPoints.end() ? cup : *found;
    const Vec2 way = teeDirection(picture, start, cup, target);
    const Vec3 ahead(way.x, 0, way.y);

    tee->setPosition(start);
    tee->setRotation(lookRotation({target.x - start.x, 0, target.z - start.z}));
    flag->setPosition(cup);
    Vec3 eye = start - ahead * behind;
    eye.y = picture.heights().at({eye.x, eye.z}) + above;
    view->node().setPosition(eye);
    const Vec3 seen(start.x + ahead.x * far, target.y + overTarget, start.z + ahead.z * far);
    view->node().setRotation(lookOver(ball->position(), eye, seen, view->field));
    cloth->setRotation(lookRotation({cup.x - eye.x, 0, cup.z - eye.z}));  // the wind blows across

    picture.marks.balls = {{ball->position(), ballRadius}};
    picture.marks.cup = picture.marks.flag = cup;
}

}
