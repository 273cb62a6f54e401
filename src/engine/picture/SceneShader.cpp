/*
 * Puts together the text of shaders. The shared text comes first, for materials followed by the
 * functions that read a material's values, and the caller's text comes last, since each piece uses
 * what stands before it. On the way appendWithColors() replaces colours written with # by vec3
 * constants in linear light, the space in which the shared functions reckon until shown() turns
 * the result into screen colours.
 */
#include "engine/picture/SceneShader.h"

#include <cctype>

#include "engine/math/Functions.h"
#include "engine/math/Palette.h"

namespace engine {

// The std140 layout fixes where each member of Frame lies, so whatever fills the block must keep
// the same order and sizes. Haze is raised to the power 1.5: half way in, it is 0.35 and not 0.5.
// In light(), level ground has a key of 1 at any height of the sun, because the dot product is
// divided by sun.y; that has to be above 0.
static constexpr std::string_view sharedText = R"(
layout(std140) uniform Frame {
    mat4 toClip;     // from the world
    vec4 eye;        // w: feet that a pixel covers at a distance of one foot
    vec4 sun;        // from the ground towards it; w: seconds
    vec4 eyeRight;   // w: feet that a pixel covers at any distance, in a flat view
    vec4 eyeUp;      // w: pixels in a unit of a canvas 1080 wide
    vec4 eyeAhead;   // w: 1 in a mirror
    vec4 canvas;     // pixels wide and high, and one divided by them
    vec4 air;        // haze begins at, 1 / its length, the most of it, the most ground mist
    vec4 water;      // its height; how much the view looks down, 0 to 1; share of all light that is left
    vec4 day;        // colour of all light; share of the sun that comes through
    vec4 farAir;     // its colour just above the horizon; how much a fog hides of what lies behind all of it
    vec4 farGlow;    // the same towards the sun, and how much of that there is
};
uniform sampler2D noise;

#ifdef USUAL_DAY  // nearly all are: without these sums, what fills the picture is drawn 2 % faster
const vec4 daylight = vec4(1.0), distant = vec4(#E9E6DF, 0.0), glowing = vec4(#FFD8A0, 1.0);
#else
#define daylight day
#define distant farAir
#define glowing farGlow
#endif
#define sunlight (vec3(0.84, 0.777, 0.6216) * daylight.w)
#define skylight (#7E9FBF * (0.62 + 0.9 * (1.0 - daylight.w)))

vec3 asColour(vec3 light) { return pow(max(light, 0.0), vec3(1.0 / 2.2)); }
vec3 shown(vec3 colour) { return asColour(colour * daylight.rgb * water.z); }
vec3 asLight(vec3 colour) { return pow(colour, vec3(2.2)); }
float cover(float w, float d) { return smoothstep(-w, w, -d); }
float bright(vec3 colour) { return dot(colour, vec3(0.3, 0.59, 0.11)); }

// The colour just above the horizon in a direction on the ground.
vec3 horizon(vec2 way) {
    float towards = 0.5 + 0.5 * dot(way, sun.xz) * inversesqrt(max(dot(way, way) * dot(sun.xz, sun.xz), 1e-8));
    return mix(distant.rgb, glowing.rgb, towards * towards * glowing.a);
}

// w: how much the air hides.
vec4 airBefore(vec3 place) {
    vec3 way = place - eye.xyz;
    float far = length(way);
    float haze = clamp((far - air.x) * air.y, 0.0, 1.0);
    haze *= sqrt(haze) * air.z;  // the middle keeps its colours until far behind it the distance pales
    float mist = air.w * exp(-max(place.y - water.x, 0.0) / 9.0) * clamp((far - 160.0) / 1500.0, 0.0, 1.0);
    return vec4(horizon(way.xz), haze + (1.0 - haze) * mist);
}
vec3 hazed(vec3 colour, vec3 place) {
    vec4 before = airBefore(place);
    return mix(colour, before.rgb, before.a);
}

// Light that falls on a slope; `visible` is the sun's share, `open` the sky's.
vec3 light(vec3 normal, float visible, float open, float strength) {
    float key = clamp(dot(normal, sun.xyz) / sun.y, 0.0, 1.5);
    return skylight * open + sunlight * (visible * max(1.0 + (key - 1.0) * 0.72 * strength, 0.0));
}
vec3 light(vec3 normal) { return light(normal, 1.0, 0.75 + 0.25 * normal.y, 1.0); }
)";

// This uses asLight(), hazed() and shown() and so must follow the shared text. Pictures hold
// screen colours, which painted() turns into linear light before it multiplies; alpha is not
// converted. A picture one point wide counts as none.
static constexpr std::string_view materialText = R"(
uniform vec4 color;
uniform vec4 _TintColor;
uniform float _Intensity;
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST;

bool hasPicture() { return textureSize(_MainTex, 0).x > 1; }
vec4 painted(vec2 uv) {
    vec4 texel = texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw);
    return color * _TintColor * vec4(asLight(texel.rgb), texel.a * _Intensity);
}
vec4 finished(vec4 colour, vec3 place) {
#ifndef NOAIR
    colour.rgb = hazed(colour.rgb, place);
#endif
    return vec4(shown(colour.rgb), colour.a);
}
)";

// One triangle, drawn from three vertices without a buffer: its corners lie at -1 and 3, so it
// covers the whole screen and `at` runs from 0 to 1 within it. With constinit the text is there
// before any static object of another file is made.
constinit const std::string_view pictureVertex = R"(
out vec2 at;
void main() {
    at = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
})";

static void appendWithColors(std::string& out, std::string_view text) {
    for (std::size_t at = 0; at < text.size();) {
        // Without a further mark this is the end of the text, and the rest is copied as it stands.
        const std::size_t mark = std::min(text.find('#', at), text.size());
        out += text.substr(at, mark - at);
        at = mark;
        if (mark == text.size()) break;
        // Letters and digits belong to the word, so #ifdef and #define are tried as colours as
        // well. They pass unchanged as long as readColor() does not know them.
        std::size_t end = mark + 1;
        while (end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
        const std::string_view written = text.substr(mark, end - mark);
        auto color = readColor(written);
        // The first try is for numbers such as #7E9FBF, this one for names such as #cream. A mark
        // standing alone gives an empty word here.
        if (!color) color = readColor(written.substr(1));
        // The same power of 2.2 as in asLight(), reckoned once here and not at each pixel: 7E is
        // 126 / 255 = 0.494 and becomes about 0.212. Alpha is dropped, so the shader adds its own,
        // as in vec4(#FFD8A0, 1.0).
        if (color)
            out += "vec3(" + std::to_string(power(color->r, 2.2f)) + ", " + std::to_string(power(color->g, 2.2f)) +
                   ", " + std::to_string(power(color->b, 2.2f)) + ")";
        else
            out += written;
        at = end;
    }
}

static std::string withColors(std::initializer_list<std::string_view> shared, std::string_view text) {
    std::string out;
    for (std::string_view part : shared) appendWithColors(out, part);
    // Messages of the shader compiler then count lines from the start of the caller's text. The
    // directive needs a line to itself, so each shared text has to end with a line break.
    out += "#line 1\n";
    appendWithColors(out, text);
    return out;
}

std::string sceneShader(std::string_view text) { return withColors({sharedText}, text); }
std::string materialShader(std::string_view text) { return withColors({sharedText, materialText}, text); }

}
