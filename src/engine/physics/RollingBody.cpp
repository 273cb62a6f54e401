/*
 * Moves a ball through the colliders of its world's PhysicsScene and reports what it newly touches
 * or enters. A step turns gravity and the gathered force into speed, then repeats a sweep, a move
 * up to the hit and a bounce until the time is used up. Kinematic bodies skip all that. For both
 * kinds, a search for triggers along the way ends the step.
 */
#include "engine/physics/RollingBody.h"

#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<RollingBody> rollingBody("RollingBody");

constexpr float skin = 0.002f;            // feet that it keeps from what it touches
constexpr float softestBounce = 1;        // feet a second into the ground; below, it stays there
constexpr float longestMove = 3;          // feet in a step that a kinematic body is led along; a farther one is a jump
constexpr int mostContacts = 8;           // in one step
constexpr float rollingShare = 2 / 7.0f;  // of a sphere's sliding that friction must take until it rolls

bool contains(const std::vector<const Collider*>& list, const Collider* one) {
    return std::find(list.begin(), list.end(), one) != list.end();
}

}

void RollingBody::enabled() {
    // A kinematic body looks for triggers from here on its first step, not from wherever it stood
    // when last active.
    lastPosition = node().position();
    world().part<PhysicsScene>().bodies.push_back(this);
}

void RollingBody::disabled() { std::erase(world().part<PhysicsScene>().bodies, this); }

void RollingBody::fixedUpdate() {
    auto& scene = world().part<PhysicsScene>();
    if (!scene.stepsByItself) return;
    scene.refresh();
    step(scene, world().time.delta);
}

void RollingBody::step(PhysicsScene& scene, float time) {
    auto* sphere = node().get<SphereCollider>();
    float radius = sphere ? sphere->worldRadius() : 0.1f;
    Vec3 position = node().position();
    if (!isKinematic) {
        velocity += (scene.gravity + std::exchange(pendingForce, Vec3(0)) / mass) * time;
        velocity *= std::max(1 - drag * time, 0.0f);
        angularVelocity *= std::max(1 - angularDrag * time, 0.0f);
        std::swap(touched, touchedBefore);
        touched.clear();
        Collider* own = sphere ? sphere->collider() : nullptr;
        if (own) own->setEnabled(false);  // it does not meet itself
        Vec3 from = position;
        // A hit at distance 0 uses no time, so a ball wedged between surfaces could go on without
        // end. The count stops that and drops the time left.
        for (int contact = 0; contact < mostContacts && time > 0; ++contact) {
            float speed = glm::length(velocity), way = speed * time;
            if (!(speed > 1e-5f)) break;
            Vec3 direction = velocity / speed;
            ColliderHit hit;
            if (!scene.sphereCast(position, radius, direction, way + skin, layers, hit)) {
                position += direction * way;
                break;
            }
            // The sweep reaches a skin beyond the move, so a surface just past its end counts too.
            // With way 1, a hit at 0.5 moves the ball 0.498; one nearer than the skin moves it 0,
            // not backwards.
            float moved = std::clamp(hit.distance - skin, 0.0f, way);
            position += direction * moved;
            time -= moved / speed;
            bounce(hit, radius);
        }
        if (own) own->setEnabled(true);
        node().setPosition(position);
        if (sphere) sphere->refresh();
        lastPosition = from;
    }
    bool hasJumped = isKinematic && glm::distance(lastPosition, position) > longestMove;
    findTriggers(scene, hasJumped ? position : lastPosition, position, radius);
    lastPosition = position;
}

void RollingBody::bounce(const ColliderHit& hit, float radius) {
    static const PhysicMaterial& plain = PhysicMaterial::named("");
    auto* sphere = node().get<SphereCollider>();
    const PhysicMaterial& own =
        sphere && sphere->collider() && sphere->collider()->material ? *sphere->collider()->material : plain;
    const PhysicMaterial& other = hit.collider->material ? *hit.collider->material : plain;
    float into = -glm::dot(velocity, hit.normal);
    if (into <= 0) return;
    // With no bounce the push equals `into` and leaves no speed along the normal, so a resting
    // ball does not hop. At 4 feet a second and bounciness 0.5 the push is 6, and the ball leaves
    // at 2.
    float back = into > softestBounce ? std::max(own.bounciness, other.bounciness) : 0;
    float push = (1 + back) * into;  // change of speed away from the surface
    velocity += hit.normal * push;
    // Friction turns sliding into rolling, as far as the push allows.
    Vec3 slide =
        velocity - hit.normal * glm::dot(velocity, hit.normal) + radius * glm::cross(hit.normal, angularVelocity);
    float sliding = glm::length(slide);
    if (sliding > 1e-5f) {
        // Spin changes the speed at the rim by 2.5 times the grip, so sliding shrinks by 3.5 times
        // the grip. A ball sliding at 7 without spin needs a grip of 2: it goes on at 5, its rim
        // turns at 5, and nothing slides. More would reverse the slide.
        float grip = std::min((own.friction + other.friction) * 0.5f * push, sliding * rollingShare);
        Vec3 change = slide / sliding * -grip;
        velocity += change;
        angularVelocity += glm::cross(-hit.normal, change) * (2.5f / radius);
    }
    if (!contains(touched, hit.collider)) {
        touched.push_back(hit.collider);
        if (!contains(touchedBefore, hit.collider))
            collisionEntered({*hit.collider, hit.point, hit.normal, push * mass});
    }
}

// Looks along the way, so that a fast ball jumps over no trigger.
void RollingBody::findTriggers(PhysicsScene& scene, const Vec3& from, const Vec3& to, float radius) {
    std::vector<const Collider*> now;
    // Up to the limit, looks lie less than a radius apart: 0.35 feet at radius 0.1 gives 4, one at
    // each quarter. The start is left out, the end always included.
    int looks = 1 + std::min(int(glm::distance(from, to) / radius), 100);
    for (int look = 1; look <= looks; ++look) {
        now.clear();
        for (auto* collider : scene.overlapping(from + (to - from) * (float(look) / float(looks)), radius, allLayers)) {
            if (!collider->isTrigger()) continue;
            now.push_back(collider);
            if (!contains(inside, collider)) triggerEntered(*collider);
        }
        inside = now;
    }
}

}
