#include "engine/picture/ParticleSystem.h"

#include <charconv>

#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<ParticleSystem> particleSystem("ParticleSystem");

constexpr std::string_view particleVertex = R"(
layout(location = 0) in vec4 middle;  // w: half the size
layout(location = 1) in vec4 tint;    // linear
layout(location = 2) in vec4 way;     // feet that it is stretched; its turn
uniform mat4 place;
out vec3 at;
out vec4 shade;
out vec2 uv;
void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    at = (place * vec4(middle.xyz, 1.0)).xyz;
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
    at += right * corner.x * middle.w + up * corner.y * (middle.w + long_ * 0.5);
    shade = tint;
    uv = corner * vec2(0.5, -0.5) + 0.5;
    gl_Position = toClip * vec4(at, 1.0);
})";

constexpr std::string_view particleFragment = R"(
in vec3 at;
in vec4 shade;
in vec2 uv;
out vec4 color_;
uniform vec4 color;
uniform sampler2D picture;
void main() {
    vec4 result = color * shade;
#ifdef PICTURE
    vec4 texel = texture(picture, uv);
    result *= vec4(pow(texel.rgb, vec3(2.2)), texel.a);
#else
    result.a *= smoothstep(1.0, 0.75, length(uv * 2.0 - 1.0));
#endif
#ifndef NOAIR
    result.rgb = hazed(result.rgb, at);
#endif
    color_ = vec4(shown(result.rgb), result.a);
})";

const ShaderKind particleShader("particle", particleVertex, particleFragment);

struct ParticlePoint { Vec4 middle, color, way; };

}

std::string TextForm<ParticleSystem::Range>::write(const ParticleSystem::Range& range) {
    auto text = [](float value) {
        char buffer[32];
        return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
    };
    return range.from == range.to ? text(range.from) : text(range.from) + ".." + text(range.to);
}

std::optional<ParticleSystem::Range> TextForm<ParticleSystem::Range>::read(std::string_view text) {
    auto number = [](std::string_view part) -> std::optional<float> {
        float value = 0;
        auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value);
        if (error != std::errc() || end != part.data() + part.size()) return {};
        return value;
    };
    auto dots = text.find("..");
    auto from = number(text.substr(0, dots)), to = dots == text.npos ? from : number(text.substr(dots + 2));
    if (!from || !to) return {};
    return ParticleSystem::Range{*from, *to};
}

ParticleSystem::ParticleSystem() {
    auto material = std::make_shared<Material>();
    material->shader = "particle";
    material->queue = Queue::transparent;
    material->blend = Blend::Normal;
    material->cull = Cull::None;
    material->writesDepth = false;
    material->setColor("color", {1, 1, 1, 1});
    setMaterial(std::move(material));
}

template <class F>
void ParticleSystem::each(Reach reach, F&& call) {
    if (reach == Reach::one) return call(*this);
    for (ParticleSystem* system : node().findAllBelow<ParticleSystem>()) call(*system);
}

void ParticleSystem::play(Reach reach) {
    each(reach, [](ParticleSystem& system) {
        system.emits = system.wasPlaying = true;
        system.played = system.debt = 0;
    });
}

void ParticleSystem::stop(Reach reach) {
    each(reach, [](ParticleSystem& system) { system.emits = false; });
}

void ParticleSystem::clear(Reach reach) {
    each(reach, [](ParticleSystem& system) { system.particles.clear(); });
}

bool ParticleSystem::isPlaying() const {
    for (const ParticleSystem* system : node().findAllBelow<ParticleSystem>())
        if (system->emits || !system->particles.empty()) return true;
    return emits || !particles.empty();
}

void ParticleSystem::started() {
    if (playsAtStart && !emits) play(Reach::one);
}

void ParticleSystem::update() {
    const float seconds = world().time.delta;
    move(seconds);
    if (emits) {
        const float before = played;
        played += seconds;
        debt += rate * std::min(seconds, std::max(loops ? seconds : duration - before, 0.0f));
        int count = int(debt);
        debt -= float(count);
        for (const Burst& burst : bursts)
            if (burst.time < played && (burst.time > before || (burst.time == 0 && before == 0) || burst.time == before)) count += burst.count;
        emit(count);
        if (played >= duration) loops ? void(played -= duration) : stop(Reach::one);
    }
    if (wasPlaying && !isPlaying()) {
        wasPlaying = false;
        onStopped();
    }
}

void ParticleSystem::emit(int count) {
    Random& random = world().part<Random>();
    auto within = [&](const Range& range) { return range.from == range.to ? range.from : random.between(range.from, range.to); };
    const Mat4 place = isPlaced ? Mat4(1) : node().worldMatrix();
    const float open = cosine(glm::clamp(spread, 0.0f, 180.0f) * degrees);
    for (int i = 0; i < count && int(particles.size()) < most; ++i) {
        // Even over the cap of a ball that the spread cuts out.
        const float up = open < 1 ? random.between(open, 1.0f) : 1, turn = random.unit() * 2 * pi;
        const float side = std::sqrt(std::max(1 - up * up, 0.0f));
        const Vec3 way = normalized(Vec3(place * Vec4(side * cosine(turn), side * sine(turn), up, 0)));
        Vec3 begin(0);
        if (radius > 0) {
            const float around = random.unit() * 2 * pi, out = radius * std::sqrt(random.unit());
            begin = {cosine(around) * out, sine(around) * out, 0};
        }
        particles.push_back({Vec3(place * Vec4(begin, 1)), way * within(speed), 0, std::max(within(life), 0.001f), within(size),
                             random.unit() * 2 * pi, within(turning) * degrees});
    }
}

void ParticleSystem::move(float seconds) {
    const float kept = std::max(1 - drag * seconds, 0.0f);
    for (Particle& particle : particles) {
        particle.age += seconds;
        particle.speed = particle.speed * kept + pull * seconds;
        particle.place += particle.speed * seconds;
        particle.turn += particle.turning * seconds;
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
}

void ParticleSystem::draw(Scenery& scenery, const View& view, DrawList& list) {
    if (particles.empty() || view.purpose == View::Purpose::Depth) return;
    std::vector<ParticlePoint> points;
    for (const Particle& particle : particles) {
        const float along = particle.age / particle.life;
        const Color color = colors.at(along);
        auto part = [](float a, float b) { return std::pow(a * b, 2.2f); };
        const float half = particle.size * (sizes.isEmpty() ? 1 : sizes.at(along)) / 2;
        points.push_back({Vec4(particle.place, half),
                          Vec4(part(color.r, startColor.r), part(color.g, startColor.g), part(color.b, startColor.b), color.a * startColor.a),
                          Vec4(particle.speed * stretch, particle.turn)});
    }
    if (!buffer) {
        GraphicsDevice& device = scenery.device();
        buffer = device.buffer(GpuBuffer::Use::Vertices);
        geometry = device.geometry({{buffer, sizeof(ParticlePoint), {{0, 4, 0}, {1, 4, 16}, {2, 4, 32}}, true}});
    }
    buffer->write(points);
    static const Mat4 inWorld(1);
    DrawItem one = item(view, isPlaced ? node().position() : particles[0].place);
    if (!isPlaced) one.place = &inWorld;
    one.geometry = geometry.get();
    one.count = 4;
    one.instances = int(points.size());
    one.primitive = Primitive::TriangleStrip;
    list.add(one);
}

void ParticleSystem::describe(Fields<ParticleSystem>& f) {
    f.inherit<Renderer>();
    f.optional("duration", &ParticleSystem::duration);
    f.optional("loops", &ParticleSystem::loops);
    f.optional("playsAtStart", &ParticleSystem::playsAtStart);
    f.optional("rate", &ParticleSystem::rate);
    f.optional("bursts", &ParticleSystem::bursts);
    f.optional("most", &ParticleSystem::most);
    f.optional("life", &ParticleSystem::life);
    f.optional("speed", &ParticleSystem::speed);
    f.optional("size", &ParticleSystem::size);
    f.optional("turning", &ParticleSystem::turning);
    f.optional("spread", &ParticleSystem::spread);
    f.optional("radius", &ParticleSystem::radius);
    f.optional("pull", &ParticleSystem::pull);
    f.optional("drag", &ParticleSystem::drag);
    f.optional("sizes", &ParticleSystem::sizes);
    f.optional("colors", &ParticleSystem::colors);
    f.optional("startColor", &ParticleSystem::startColor);
    f.optional("isPlaced", &ParticleSystem::isPlaced);
    f.optional("stretch", &ParticleSystem::stretch);
    f.event("onStopped", &ParticleSystem::onStopped);
    f.method("play", static_cast<void (ParticleSystem::*)()>(&ParticleSystem::play));
    f.method("stop", static_cast<void (ParticleSystem::*)()>(&ParticleSystem::stop));
    f.method("clear", static_cast<void (ParticleSystem::*)()>(&ParticleSystem::clear));
}

}
