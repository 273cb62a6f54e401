/*
 * Moves, emits and draws particles on the processor, one square for each. In each `lateUpdate` the
 * living particles move first, then new ones come from the rate and the bursts, and last it is
 * checked whether everything has landed. Particles are kept in world space, or in the node's space
 * when `isPlaced` is set, and emitting, followers and drawing all have to respect that. Followers
 * call straight into other systems, which may call back into this one, so `particles` can grow
 * during such a call.
 */
#include "engine/picture/ParticleSystem.h"

#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<ParticleSystem> particleSystem("ParticleSystem");

// Builds a square from four vertex numbers: 0 to 3 give the corners (-1,-1), (1,-1), (-1,1) and
// (1,1). A particle with a `way` points along it and is turned around it toward the eye; others
// face the eye and turn by `way.w`. `largest` caps the size on the screen. With `fadesNear` 10 a
// particle is invisible up to 4 feet from the eye and full from about 10. Cells count along rows:
// of 4 across and 2 down, cell 5 is the second in the second row.
constexpr std::string_view particleVertex = R"(
layout(location = 0) in vec4 middle;  // w: half the size
layout(location = 1) in vec4 way;     // feet that it is stretched; its turn
layout(location = 2) in vec4 tint;    // as painted
layout(location = 3) in float cell;   // of the picture
uniform mat4 place;
uniform vec2 cells;  // across and down
uniform float largest, fadesNear;
out vec3 at;
out vec4 shade;
out vec2 corner;
out vec2 uv;
void main() {
    corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    at = (place * vec4(middle.xyz, 1.0)).xyz;
    float far = length(eye.xyz - at), unit = (far * eye.w + eyeRight.w) * eyeUp.w;  // feet
    float half_ = largest > 0.0 ? min(middle.w, largest * 0.5 * unit) : middle.w;
    vec3 right = eyeRight.xyz, up = eyeUp.xyz;
    float long_ = length(way.xyz);
    if (long_ > 1e-4) {
        up = mat3(place) * way.xyz / long_;
        right = normalize(cross(up, eyeAhead.xyz) + eyeRight.xyz * 1e-4);
    } else {
        float s = sin(way.w), c = cos(way.w);
        right = eyeRight.xyz * c + eyeUp.xyz * s;
        up = eyeUp.xyz * c - eyeRight.xyz * s;
    }
    at += right * corner.x * half_ + up * corner.y * (half_ + long_ * 0.5);
    shade = vec4(asLight(tint.rgb), tint.a * smoothstep(0.4 * fadesNear, fadesNear + 1e-3, far));
    uv = (corner * vec2(0.5, -0.5) + 0.5 + vec2(mod(cell, cells.x), floor(cell / cells.x))) / cells;
    gl_Position = toClip * vec4(at, 1.0);
})";

// Without a picture the corners of the square fade out, which leaves a round dot with a soft rim.
constexpr std::string_view particleFragment = R"(
in vec3 at;
in vec4 shade;
in vec2 corner;
in vec2 uv;
out vec4 color_;
void main() {
    vec4 result = painted(uv) * shade;
    if (!hasPicture()) result.a *= 1.0 - smoothstep(0.75, 1.0, length(corner));
    color_ = finished(result, at);
})";

const ShaderKind particleShader("particle", particleVertex, particleFragment);

}

// Equal ends are written as one number, which `read` turns back into a range with both ends the
// same.
std::string TextForm<ParticleSystem::Range>::write(const ParticleSystem::Range& range) {
    return numberText(range.from) + (range.from == range.to ? "" : ".." + numberText(range.to));
}

// Both ends must be numbers; "4.." gives nothing rather than half a range.
std::optional<ParticleSystem::Range> TextForm<ParticleSystem::Range>::read(std::string_view text) {
    auto dots = text.find("..");
    auto from = readNumber<float>(text.substr(0, dots)),
         to = dots == text.npos ? from : readNumber<float>(text.substr(dots + 2));
    if (!from || !to) return {};
    return ParticleSystem::Range{*from, *to};
}

ParticleSystem::ParticleSystem() { setMaterial(seeThroughMaterial("particle")); }

template <class F>
void ParticleSystem::each(Reach reach, F&& call) {
    if (reach == Reach::one) return call(*this);
    for (ParticleSystem* system : node().findAllBelow<ParticleSystem>()) call(*system);
}

// Particles still flying from an earlier start stay. `played` begins below zero by the delay, and
// `lastPlace` is set so that the way the node went before does not count as part of the first
// frame.
void ParticleSystem::play(Reach reach) {
    each(reach, [](ParticleSystem& system) {
        system.emits = system.wasPlaying = true;
        system.played = -system.delay;
        system.debt = 0;
        system.lastPlace = system.node().position();
    });
}

void ParticleSystem::stop(Reach reach) {
    each(reach, [](ParticleSystem& system) { system.emits = false; });
}

void ParticleSystem::clear(Reach reach) {
    each(reach, [](ParticleSystem& system) { system.particles.clear(); });
}

// Looks at this node and then down through active children; a system that no longer emits still
// counts while it has particles.
static bool hasParticles(const Node& node) {
    if (auto* system = node.get<ParticleSystem>(); system && (system->isEmitting() || system->count())) return true;
    return std::ranges::any_of(node.children(), [](Node* child) { return child->isActive() && hasParticles(*child); });
}

bool ParticleSystem::isPlaying() const { return hasParticles(node()); }

void ParticleSystem::started() {
    // A system that was told to play before it started keeps its time and its debt.
    if (playsAtStart && !emits) play(Reach::one);
}

// After everything has moved: what comes out of a ball comes out where the ball is drawn.
void ParticleSystem::lateUpdate() {
    const float seconds = world().time.delta;
    // Before anything is emitted, because `emit` moves each newborn by its own share of the frame;
    // otherwise it would move twice.
    moveAll(seconds);
    if (emits) {
        const float before = played;
        played += seconds;
        // The part of this frame that lies between the end of the delay and the end of the
        // duration. With duration 1, a frame from 0.98 to 1.03 emits for 0.02 seconds.
        const float emitting = std::min(played, loops ? played : duration) - std::max(before, 0.0f);
        if (emitting > 0) {
            // Carries fractions over to later frames. At rate 10 and 0.016 seconds a frame adds
            // 0.16, so the seventh frame emits one particle and keeps 0.12.
            debt += rate * emitting;
            const int count = int(debt);
            debt -= float(count);
            emit(count, emitting);
        }
        // The start of the frame counts and its end does not, so a time on the border of two
        // frames falls into only one. At a delay, `before` is negative and a burst at 0 waits for
        // it to pass.
        for (const Burst& burst : bursts)
            if (burst.time >= before && burst.time < played) emit(burst.count, 0);
        // Taking away the duration instead of setting 0 keeps the rest: 1.03 goes on at 0.03, and
        // loops do not drift.
        if (played >= duration) loops ? void(played -= duration) : stop(Reach::one);
    }
    // Also while nothing is emitted, so that `emit` sees the way of one frame only.
    lastPlace = node().position();
    if (wasPlaying && !isPlaying()) {
        // Cleared before the event, since a listener may call `play`, which sets it again.
        wasPlaying = false;
        onStopped();
    }
}

// Spreads newborns over the way and time of the frame, so that a fast node leaves an even trail
// and not clumps. When `isPlaced` is set, the particles live in the node's space, so neither its
// matrix nor its way is applied.
void ParticleSystem::emit(int count, float seconds) {
    const Mat4 place = isPlaced ? Mat4(1) : node().worldMatrix();
    const Vec3 way = isPlaced ? Vec3(0) : node().position() - lastPlace;
    for (int i = 0; i < count; ++i) {
        // Each is born in the middle of its slice: two particles are 0.75 and 0.25 of the frame
        // old. In a burst they are all 0 old.
        const float ago = seconds > 0 ? 1 - (float(i) + 0.5f) / float(count) : 0;  // share of the frame
        Particle particle = make(place);
        particle.place -= way * ago;
        move(particle, seconds * ago);
        bear(particle);
    }
}

// `place` leads from the emitter's space, with z as the way out, into the space in which particles
// are kept.
ParticleSystem::Particle ParticleSystem::make(const Mat4& place) {
    Random& random = world().part<Random>();
    auto within = [&](const Range& range) {
        return range.from == range.to ? range.from : random.between(range.from, range.to);
    };
    // Even over the cap of a ball that the spread cuts out.
    const float open = cosine(glm::clamp(spread, 0.0f, 180.0f) * degrees);
    // An even height on a ball gives an even area: spread 25 draws `up` between about 0.906 and 1,
    // and 180 draws from -1 to 1. At spread 0 all go straight along z.
    const float up = open < 1 ? random.between(open, 1.0f) : 1, turn = random.unit() * 2 * pi;
    const float side = std::sqrt(std::max(1 - up * up, 0.0f));
    // Normalized after the matrix, so that a scaled node does not change the speed. The place of
    // birth below does scale with it.
    const Vec3 way = normalized(Vec3(place * Vec4(side * cosine(turn), side * sine(turn), up, 0)));
    Vec3 begin(0);
    if (radius > 0) {
        // The root makes it even over the disc: a quarter of the draws fall within half the
        // radius, which is a quarter of the area.
        const float around = random.unit() * 2 * pi, out = radius * std::sqrt(random.unit());
        begin = {cosine(around) * out, sine(around) * out, 0};
    }
    // Added to the disc, so with both set the rectangle gets round, widened edges.
    if (area != Vec2(0)) begin += Vec3(area.x * (random.unit() - 0.5f), area.y * (random.unit() - 0.5f), 0);
    // The smallest life keeps the division by `life` in `draw` away from zero.
    return {Vec3(place * Vec4(begin, 1)), way * within(speed),      0, std::max(within(life), 0.001f), within(size),
            random.unit() * 2 * pi,       within(turning) * degrees};
}

// The one way in for new particles. Beyond `most` they are dropped without a word to the
// followers, which also ends a circle of systems that bear each other's particles. The particle is
// taken by value, as such a circle may move the list.
void ParticleSystem::bear(Particle particle) {
    if (int(particles.size()) >= most) return;
    particles.push_back(particle);
    follow(Follower::When::born, particle, 1);
}

void ParticleSystem::move(Particle& particle, float seconds) const {
    particle.age += seconds;
    // The drag factor stops at 0, or a long frame with a strong drag would turn a particle back.
    // The place then uses the new speed. `pull` works in the space of the particles, so it turns
    // with the node when `isPlaced` is set.
    particle.speed = particle.speed * std::max(1 - drag * seconds, 0.0f) + pull * seconds;
    particle.place += particle.speed * seconds;
    particle.turn += particle.turning * seconds;
}

void ParticleSystem::moveAll(float seconds) {
    for (Particle& particle : particles) move(particle, seconds);
    // Followers may bring new particles here, too: nothing is held across the call.
    for (std::size_t i = 0; i < (followers.empty() ? 0 : particles.size()); ++i) {
        const Particle particle = particles[i];
        follow(Follower::When::flying, particle, seconds);
        if (particle.age >= particle.life) follow(Follower::When::gone, particle, 1);
    }
    // After the loop, which has to tell followers of the dead first.
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
}

// `share` is 1 for birth and end and the seconds of the frame for flight, which makes `count` a
// number per particle or per second.
void ParticleSystem::follow(Follower::When when, const Particle& particle, float share) {
    for (const Follower& follower : followers) {
        // A system that follows itself is left out.
        if (follower.when != when || !follower.system || follower.system.get() == this) continue;
        ParticleSystem& system = *follower.system;
        // What is less than one particle becomes one so many times.
        const float wanted = follower.count * share;
        // A wanted 2.3 becomes 3 in about 30 of 100 cases and 2 otherwise; a whole number stays as
        // it is.
        const int count = int(wanted + world().part<Random>().unit());
        const Vec3 place = isPlaced ? node().toWorld(particle.place) : particle.place;
        // The follower's own rotation at the place of this particle: its particles fly out as its
        // node is turned, not along the way of this one.
        Mat4 there = glm::mat4_cast(system.node().rotation());
        there[3] = Vec4(place, 1);
        // A follower whose particles move with its node keeps them in that node's space, so the
        // world place is brought there.
        if (system.isPlaced) there = glm::inverse(system.node().worldMatrix()) * there;
        for (int i = 0; i < count; ++i) system.bear(system.make(there));
        // Lets a system that was never played itself still tell `onStopped` once these have
        // landed.
        system.wasPlaying = true;
    }
}

// Rewrites the whole list of points for each view that shows it, then adds a single item that
// draws all particles as instances.
void ParticleSystem::draw(Scenery& scenery, const View& view, DrawList& list) {
    if (particles.empty() || view.purpose == View::Purpose::Depth) return;
    points.clear();
    // Spreads the cells over the life: with 4 by 2 cells `last` is 7, and half a life shows cell
    // 4. The limit below holds the last cell at the very end, where the product would give 8.
    const float last = cells.x * cells.y - 1;
    for (const Particle& particle : particles) {
        const float along = particle.age / particle.life;
        const Color color = colors.at(along);
        auto part = [](float a, float b) { return std::uint8_t(glm::clamp(a * b, 0.0f, 1.0f) * 255 + 0.5f); };
        const float half = particle.size * (sizes.isEmpty() ? 1 : sizes.at(along)) / 2;
        points.push_back({Vec4(particle.place, half),
                          Vec4(particle.speed * stretch, particle.turn),
                          {part(color.r, startColor.r), part(color.g, startColor.g), part(color.b, startColor.b),
                           part(color.a, startColor.a)},
                          std::min(std::floor(along * (last + 1)), last)});
    }
    // Made here because the device is only at hand while drawing. The offsets follow `Point`, the
    // input numbers the shader's locations.
    if (!buffer) {
        GraphicsDevice& device = scenery.device();
        buffer = device.buffer(GpuBuffer::Use::Vertices);
        geometry = device.geometry({{buffer,
                                     sizeof(Point),
                                     {{0, 4, 0}, {1, 4, 16}, {2, 4, 32, VertexInput::UnsignedByte}, {3, 1, 36}},
                                     true}});
    }
    buffer->write(points);
    values.set("cells", cells);
    values.set("largest", largest);
    values.set("fadesNear", fadesNear);
    // Particles in world space need no matrix of the node. It is static because the item holds
    // only its address.
    static const Mat4 inWorld(1);
    DrawItem one = item(view, isPlaced ? node().position() : particles[0].place);
    if (!isPlaced) one.place = &inWorld;
    one.geometry = geometry.get();
    // The four corners of a square as a strip; the shader tells them apart by their number.
    one.count = 4;
    one.instances = int(points.size());
    one.primitive = Primitive::TriangleStrip;
    list.add(one);
}

void ParticleSystem::describe(Fields<ParticleSystem>& f) {
    f.inherit<Renderer>();
    f.optional("delay", &ParticleSystem::delay);
    f.optional("duration", &ParticleSystem::duration);
    f.optional("loops", &ParticleSystem::loops);
    f.optional("playsAtStart", &ParticleSystem::playsAtStart);
    f.optional("rate", &ParticleSystem::rate);
    f.optional("bursts", &ParticleSystem::bursts);
    f.optional("followers", &ParticleSystem::followers);
    f.optional("most", &ParticleSystem::most);
    f.optional("life", &ParticleSystem::life);
    f.optional("speed", &ParticleSystem::speed);
    f.optional("size", &ParticleSystem::size);
    f.optional("turning", &ParticleSystem::turning);
    f.optional("spread", &ParticleSystem::spread);
    f.optional("radius", &ParticleSystem::radius);
    f.optional("area", &ParticleSystem::area);
    f.optional("pull", &ParticleSystem::pull);
    f.optional("drag", &ParticleSystem::drag);
    f.optional("sizes", &ParticleSystem::sizes);
    f.optional("colors", &ParticleSystem::colors);
    f.optional("startColor", &ParticleSystem::startColor);
    f.optional("cells", &ParticleSystem::cells);
    f.optional("isPlaced", &ParticleSystem::isPlaced);
    f.optional("stretch", &ParticleSystem::stretch);
    f.optional("largest", &ParticleSystem::largest);
    f.optional("fadesNear", &ParticleSystem::fadesNear);
    f.event("onStopped", &ParticleSystem::onStopped);
    // The casts choose the forms without an argument, which reach the systems below as well.
    f.method("play", static_cast<void (ParticleSystem::*)()>(&ParticleSystem::play));
    f.method("stop", static_cast<void (ParticleSystem::*)()>(&ParticleSystem::stop));
    f.method("clear", static_cast<void (ParticleSystem::*)()>(&ParticleSystem::clear));
    f.method("SetEmissionRate", &ParticleSystem::SetEmissionRate);
}

}
