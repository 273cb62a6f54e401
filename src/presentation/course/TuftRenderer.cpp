/*
 * Scatters tufts of dry grass over the rough once and picks in each frame those worth drawing. The
 * constructor walks the ground in square cells and keeps the tufts of each cell side by side,
 * sorted by their random number. After upload, draw goes through the cells, takes from each the
 * first tufts up to the share that its distance allows, and sends feet and sizes to the graphics
 * device as instances of one small mesh. The random number of a tuft thus decides how far away it
 * is still seen. Clearings keep themselves in a list for each world, from which the caller gets
 * the circles that draw leaves free.
 */
#include "presentation/course/TuftRenderer.h"

#include "engine/math/Functions.h"
#include "engine/picture/SceneShader.h"
#include "engine/random/Random.h"
#include "presentation/course/PlantRenderer.h"

namespace Game {

namespace {

const ComponentClass<Clearing> clearingClass("Clearing");

// Owns nothing: a clearing enters itself when created and takes itself out when destroyed, so no
// pointer outlives its clearing.
struct AllClearings {
    std::vector<const Clearing*> list;
};

constexpr float reach = 330;     // feet from the eye
constexpr float spacing = 2.1f;  // of places where one may stand
// Places along each side of a cell, which is thus 42 feet wide. Cells are what draw tests against
// the view.
constexpr int cellPlaces = 20;
constexpr int corners = 12;  // of four blades, each one triangle

// What is left of a tuft that is in the way; 1 when it is not. Before the ball they are as low as the look at it: a low
// eye sees it in the grass, not on a lawn.
float leftOf(const Vec3& foot, const Vec3& eye, const std::optional<Vec3>& ball) {
    constexpr float around = 5, growing = 5;                                 // feet from the eye
    constexpr float before = 2.5f, behind = 0.7f, tallest = 2.1f, room = 1;  // feet
    // Nothing is left within 5 feet of the eye, all from 10 feet on; 8 feet give 0.6.
    float left = (glm::length(foot - eye) - around) / growing;
    if (left > 0 && ball) {
        const Vec3 way = *ball - eye;
        const Vec2 flat(way.x, way.z), to(foot.x - eye.x, foot.z - eye.z);
        // How far along the level way from eye to ball the tuft stands: 0 at the eye, 1 at the
        // ball. The lower limit avoids a division by zero when the eye is right above the ball.
        const float share = glm::dot(to, flat) / std::max(glm::dot(flat, flat), 1e-3f);
        const float beside = glm::length(to - flat * glm::clamp(share, 0.0f, 1.0f)) - (share > 1 ? behind : before);
        // A tuft may stay if it is far enough aside or low enough, hence the larger of the two.
        // One right on the line, where the look passes 1 foot above its foot, keeps 1 / 2.1, about
        // 0.48.
        left = std::min(left, std::max(beside / room, (eye.y + way.y * share - foot.y) / tallest));
    }
    return glm::clamp(left, 0.0f, 1.0f);
}

// Not too near to its borders, nor under far trees that nobody visits.
bool isStraw(const GroundPicture& picture, Vec2 place) {
    const Vec2 at = (place - Vec2(picture.cornerX, picture.cornerZ)) / picture.cell;
    const int x = int(at.x), z = int(at.y);
    // The margin also catches places outside the picture, before any layer is read there.
    if (x < 2 || z < 2 || x >= picture.size - 2 || z >= picture.size - 2) return false;
    using enum GroundPicture::Layer;
    const auto to = [&](GroundPicture::Layer layer) { return picture.at(layer, x, z); };
    const float rough = std::min({to(Fairway) - 34, to(Tee) - 14, to(Path) - 16}),
                play = std::min({to(Fairway), to(Green), to(Tee)});
    // The first test comes down to more than 36 from the fairway, 16 from a tee and 18 from a
    // path. `play` takes the nearest of fairway, green and tee, so one of them within 145 is
    // enough.
    return rough > 2 && play < 145 && to(Water) > 9 && to(Bunker) > 7 && to(Path) > 6;
}

// Only tips have a height and a sway, so the feet of the blades stay put. Half of the tufts are
// mirrored, which turns their triangles round; they must be drawn without culling. The edge is
// signed, and close to the eye it shrinks to 0.45 of its width. A tuft of size 0.3 gets an `up` of
// at most 0.3, which hardly reaches the bright tip colour. Light is worked out at the corners and
// spread over the blade.
constexpr std::string_view tuftVertex = R"(
layout(location = 0) in vec4 blade;  // its middle across, up, how much it sways, and from its middle to its edge
layout(location = 1) in vec4 foot;   // w: size
uniform sampler2D shade;
uniform vec4 square;
uniform vec4 _GlobalWindDir;  // see WindManager
uniform float _GlobalWindStrength, _GlobalWindFreqMult;
out vec3 colour;
void main() {
    float own = fract(foot.x * 0.737 + foot.z * 0.391);
    vec2 towards = normalize(eye.xz - foot.xz);
    vec3 right = vec3(-towards.y, 0.0, towards.x) * (own > 0.5 ? 1.0 : -1.0);
    float gust = 0.5 + 0.5 * sin(sun.w * (1.1 + 2.0 * _GlobalWindFreqMult) + dot(foot.xz, vec2(0.13, 0.07)));
    float sway = blade.z * (0.16 * (gust * 2.0 - 1.0) + 0.5 * (own - 0.5));
    vec3 bent = _GlobalWindDir.xyz * (blade.y * _GlobalWindStrength * (0.3 + 0.4 * gust));
    // Near the eye there are more blades, and they are thinner.
    float edge = blade.w * mix(0.45, 1.0, smoothstep(12.0, 60.0, length(eye.xyz - foot.xyz)));
    vec3 place = foot.xyz + (right * (blade.x + edge + sway) + bent + vec3(0.0, blade.y, 0.0)) * foot.w;
    vec2 light = textureLod(shade, (foot.xz - square.xy) * square.z, 0.0).rg;
    float up = blade.y * min(foot.w, 1.0);  // one that is growing has no bright tips: they would lie about like crumbs
    vec3 tip = fract(own * 7.3) > 0.93 && texture(noise, foot.xz / 300.0).r > 0.45 ? #C9A6DC : #EEDC98;
    vec3 grass = mix(mix(#7C8A48, #A3984F, fract(own * 3.7)), tip, smoothstep(0.25, 1.0, up));
    colour = hazed(grass * (skylight * light.g + sunlight * light.r * (0.62 + 0.42 * up)), place);
    gl_Position = toClip * vec4(place, 1.0);
})";
constexpr std::string_view tuftFragment =
    "in vec3 colour; out vec4 color; void main() { color = vec4(shown(colour), 1.0); }";

}

TuftRenderer::TuftRenderer(const HoleScene& scene, const GroundHeights& heights, const Properties& ground)
    : ground(ground) {
    const int places = int(scene.picture.cell * float(scene.picture.size) / spacing);
    // The last cells may reach beyond the picture; isStraw turns such places down.
    for (int row = 0; row < places; row += cellPlaces)
        for (int column = 0; column < places; column += cellPlaces) addCell(scene.picture, heights, column, row);
}

void TuftRenderer::addCell(const GroundPicture& layers, const GroundHeights& heights, int column, int row) {
    // The bounds start inside out, so that the first foot sets both. A cell without tufts is
    // dropped below and never keeps them so.
    Cell cell{Vec3(1e9f), Vec3(-1e9f), std::uint32_t(tufts.size()), 0};
    for (int z = row; z < row + cellPlaces; ++z)
        for (int x = column; x < column + cellPlaces; ++x) {
            // The random numbers hang on the place alone, so a hole grows the same meadow each
            // time. The third one is the tuft's rank, by which it is sorted and thinned.
            const Vec2 place = Vec2(layers.cornerX, layers.cornerZ) +
                               (Vec2(float(x), float(z)) + Vec2(randomAt(x, z, 1), randomAt(x, z, 2))) * spacing;
            if (!isStraw(layers, place)) continue;
            const Vec3 foot(place.x, heights.at(place) - 0.08f, place.y);
            tufts.push_back({foot, randomAt(x, z, 3)});
            cell.low = glm::min(cell.low, foot);
            cell.high = glm::max(cell.high, foot);
        }
    cell.count = std::uint32_t(tufts.size()) - cell.first;
    if (!cell.count) return;
    // Sorts only the tufts of this cell, which are the last ones so far. draw stops at the first
    // whose number is too high and would lose tufts without this order.
    std::sort(tufts.begin() + cell.first, tufts.end(),
              [](const Tuft& a, const Tuft& b) { return a.random < b.random; });
    cells.push_back(cell);
}

void TuftRenderer::upload(Scenery& scenery) {
    GraphicsDevice& device = scenery.device();
    program = device.program("tuft", sceneShader(tuftVertex), sceneShader(tuftFragment));
    std::vector<Vec4> blades;
    auto add = [&](float foot, float halfWidth, const Vec2& tip) {
        // Left foot, tip, right foot. The tip has no width, so each blade ends in a point. The
        // number of corners must agree with `corners`.
        blades.insert(blades.end(), {{foot, 0, 0, -halfWidth}, {tip, 1, 0}, {foot, 0, 0, halfWidth}});
    };
    add(-0.24f, 0.10f, {-0.62f, 0.66f}), add(-0.05f, 0.11f, {-0.15f, 1});
    add(0.10f, 0.10f, {0.26f, 0.84f}), add(0.24f, 0.10f, {0.66f, 0.55f});
    // Still empty here: draw fills it in each frame. upload must therefore come before the first
    // draw.
    instances = device.buffer(GpuBuffer::Use::Vertices);
    geometry = device.geometry({{device.buffer(GpuBuffer::Use::Vertices, blades), sizeof(Vec4), {{0, 4, 0}}},
                                {instances, sizeof(Vec4), {{1, 4, 0}}, true}});
}

// A ball in deep rough lies among blades, not between tufts: there are more of them around it, and they are smaller.
void TuftRenderer::addAround(const Tuft& tuft, float size, const Vec3& eye, const Vec3& ball) {
    constexpr float reach = 9, growing = 4, smaller = 0.62f;  // feet
    constexpr int more = 6;
    // 7 feet from the ball gives (9 - 7) / 4 = 0.5, so the extra tufts have half their size there.
    // From 9 feet on it is 0 and the loop adds none. This `reach` hides the one for the eye.
    const float much = glm::clamp((reach - glm::distance(tuft.foot, ball)) / growing, 0.0f, 1.0f);
    for (int i = 0; i < more && much > 0; ++i) {
        const float turn = (float(i) + tuft.random) * 360 / more,
                    away = 0.45f + 0.8f * glm::fract(tuft.random * 37 * float(i + 1));
        const Vec3 foot = tuft.foot + rotation(turn, up) * forward * away;
        if (const float left = leftOf(foot, eye, ball); left > 0)
            chosen.push_back(Vec4(foot, size * smaller * much * left));
    }
}

// How many of the tufts are drawn at a distance, given as a share of the reach.
float TuftRenderer::shareAt(float away) const {
    // Full up to a quarter of the reach. At three quarters thin is 0.5, which leaves 0.66 * 0.25 =
    // 0.165 of the tufts; at the end about 0.04. It must never rise with distance, as draw relies
    // on a cell's nearest point having the largest share.
    const float thin = glm::clamp(1.25f - away, 0.0f, 1.0f);
    return (isSparse ? 0.3f : 0.66f) * thin * thin;
}

// A tuft grows out of the ground as the eye comes nearer, and never pops up. Near to the eye two small ones stand beside it.
void TuftRenderer::add(const Tuft& tuft, float away, const Vec3& eye, const std::optional<Vec3>& ball) {
    constexpr float tall = 1.5f, beside = 0.3f, fineUntil = 60, fineGrowing = 25;  // feet
    const float left = leftOf(tuft.foot, eye, ball);
    if (left <= 0) return;
    // A tuft at the very limit of its share has size 0. Half way out the share is 0.37, so one
    // with the number 0.3 has grown to about 0.64. The second term shrinks all of them to nothing
    // at the end of the reach.
    const float grown = glm::min((shareAt(away) - tuft.random) * 9, glm::min((1 - away) * 8, 1.0f));
    const float size = tall * (0.65f + 0.7f * glm::fract(tuft.random * 91)) * (1 + 1.5f * away) * grown;
    chosen.push_back(Vec4(tuft.foot, size * left));
    if (ball) addAround(tuft, size, eye, *ball);
    // The two small ones begin at 60 feet and are full at 35; at 50 feet they have 0.4 of their
    // size.
    const float finer = glm::clamp((fineUntil - away * reach) / fineGrowing, 0.0f, 1.0f);
    if (finer <= 0) return;
    const Vec3 aside = rotation(tuft.random * 3600, up) * forward * beside;
    for (const Vec3& foot : {tuft.foot + aside, tuft.foot - aside})
        chosen.push_back(Vec4(foot, 0.85f * size * left * finer));
}

void TuftRenderer::draw(const View& view, const std::optional<Vec3>& ball,
                        const std::vector<Clearing::Circle>& clearings, DrawList& list) {
    if (view.purpose != View::Purpose::Picture || tufts.empty()) return;
    // A view whose pixels cover half the usual angle counts distances half, so tufts 400 feet away
    // are treated as if at 200. A coarser view changes nothing.
    const float nearer = glm::min(view.pixelAngle / usualPixelAngle, 1.0f);  // a small window shows the same meadow
    const auto isCleared = [&](const Tuft& tuft) {
        return std::ranges::any_of(clearings, [&](const Clearing::Circle& circle) {
            // Measured in space, not on the map: a clearing well above or below the ground clears
            // less than its radius, or nothing.
            return glm::distance(tuft.foot, circle.middle) < circle.radius;
        });
    };
    chosen.clear();
    for (const Cell& cell : cells) {
        // Distance to the nearest point of the cell's box, 0 when the eye is inside.
        const float far = glm::length(glm::clamp(view.eye, cell.low, cell.high) - view.eye) * nearer;
        // The box holds only feet, so it is raised by 4 feet, or blades would vanish at the lower
        // edge of the view while their tips still show.
        if (far > reach || !view.sees(cell.low, cell.high + Vec3(0, 4, 0))) continue;
        // The most that any tuft of this cell can be allowed. Each tuft is then tested again with
        // its own distance.
        const float most = shareAt(far / reach);
        for (std::uint32_t i = cell.first; i < cell.first + cell.count && tufts[i].random <= most; ++i) {
            const Tuft& tuft = tufts[i];
            const float away = glm::length(tuft.foot - view.eye) * nearer / reach;
            if (away <= 1 && tuft.random <= shareAt(away) && !isCleared(tuft)) add(tuft, away, view.eye, ball);
        }
    }
    if (chosen.empty()) return;
    instances->write(chosen);
    DrawItem item;
    item.queue = engine::Queue::solid + 50;
    item.geometry = geometry.get();
    item.program = program.get();
    item.state.cull = Cull::None;
    item.count = corners;
    item.instances = int(chosen.size());
    // Only the address is passed on, so `ground` must stay alive until the list has been drawn.
    item.values[0] = &ground;
    list.add(item);
}

void Clearing::created() { world().part<AllClearings>().list.push_back(this); }
void Clearing::destroyed() { std::erase(world().part<AllClearings>().list, this); }

std::vector<Clearing::Circle> Clearing::all(World& world) {
    std::vector<Circle> circles;
    // The length of the matrix's first column is the scale along x, so a node scaled by 2 clears
    // twice the radius. Uneven scales count only along x.
    for (const Clearing* each : world.part<AllClearings>().list)
        circles.push_back({each->node().position(), each->radius * glm::length(Vec3(each->node().worldMatrix()[0]))});
    return circles;
}

}
