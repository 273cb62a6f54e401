/*
 * Holds the GLSL text of the two shader stages that draw the quads. The vertex stage scales and
 * shifts the position, multiplies both colours by their alpha and looks up the quad's clip; what
 * is equal over the whole quad goes on as flat values. The fragment stage then chooses by kind how
 * much of the colour a pixel gets, greys the result if asked, and cuts it to the clip. Kinds and
 * styles stand in the text as bare numbers, so they must keep the order of Quad::Kind and
 * Quad::Style, with 128 added to a style for grey.
 */
#pragma once

// The one shader of the interface; Quad says what its numbers mean. Colours leave it multiplied by their alpha.
namespace engine {

// Multiplying the colours by alpha here lets the fragment stage apply coverage, fading and
// clipping as one factor on all four channels. `info` must arrive as whole numbers, not scaled to
// 1; the added 0.5 rounds them before the cut to int. A clip takes three vec4, so the 72 entries
// hold 24 clips, and clip 2 reads entries 6, 7 and 8. 255 means no clip: rest.z then stays at -1,
// and the fragment stage skips the cutting, while a clip with corners of 0 still cuts. Indices
// from 24 to 254 must not occur, as they would read past the array.
inline constexpr std::string_view interfaceVertexShader = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 shape;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 secondColor;
layout(location = 5) in vec4 info;  // kind, style, clip
layout(location = 6) in vec2 extra;
uniform vec4 view;                  // scale, shift
uniform vec4 clips[72];             // for each: outer rectangle; middle and half size of the inner one; its corners, its fade
out vec2 place;
out vec2 at;
out vec4 form;
flat out vec4 first;
flat out vec4 second;
flat out vec4 outerClip;
flat out vec4 innerClip;
flat out vec4 rest;                 // extra, clip corners (below 0: no clip)
flat out vec3 ends;                 // where things fade out, below and above, and over which length
flat out ivec2 kind;
void main() {
    place = position;
    at = uv;
    form = shape;
    first = vec4(color.rgb * color.a, color.a);
    second = vec4(secondColor.rgb * secondColor.a, secondColor.a);
    kind = ivec2(info.xy + 0.5);
    int clip = int(info.z + 0.5);
    rest = vec4(extra, -1.0, 0.0);
    outerClip = innerClip = vec4(0.0);
    ends = vec3(0.0);
    if (clip < 255) {
        outerClip = clips[clip * 3];
        innerClip = clips[clip * 3 + 1];
        rest.z = clips[clip * 3 + 2].x;
        ends = clips[clip * 3 + 2].yzw;
    }
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
}
)";

// boxDistance is below 0 inside the box and above it outside; divided by the units a pixel covers,
// it gives an edge one pixel wide, half covered at distance 0. softEdge spreads that out: with a
// blur of 30 it yields 1 at 30 units inside, 0.5 on the edge and 0 at 30 outside. wayAround runs
// clockwise from the left end of the top edge: on a sharp box of 100 by 40 the middle of the right
// side lies at 120. A dash of 10 and a gap of 7 show 3.5 to 13.5 of each 17.
inline constexpr std::string_view interfaceFragmentShader = R"(
uniform sampler2D glyphs;
uniform sampler2D picture;
uniform float fade;
in vec2 place;
in vec2 at;
in vec4 form;
flat in vec4 first;
flat in vec4 second;
flat in vec4 outerClip;
flat in vec4 innerClip;
flat in vec4 rest;
flat in vec3 ends;
flat in ivec2 kind;
out vec4 result;

float boxDistance(vec2 p, vec2 half_, float corner) {
    vec2 q = abs(p) - half_ + corner;
    return length(max(q, 0.0)) + min(max(q.x, q.y), 0.0) - corner;
}
// What lies behind a blurred edge: the integral of the bell curve.
float softEdge(float d, float blur) {
    float x = clamp(d / blur, -1.0, 1.0);
    return 0.5 - 0.5 * x * (1.875 - x * x * (1.25 - 0.375 * x * x));
}
// Where around the box a point lies, in units, for dashes.
float wayAround(vec2 p, vec2 half_, float corner) {
    vec2 straight = half_ - corner;
    float quarter = 1.5707963 * corner, top = 2.0 * straight.x, side = 2.0 * straight.y;
    vec2 q = abs(p) - straight;
    if (q.x > 0.0 && q.y > 0.0) {
        float turn = atan(q.x, q.y) * corner;  // from the top edge towards the side
        if (p.x > 0.0 && p.y > 0.0) return top + turn;
        if (p.x > 0.0) return top + quarter + side + quarter - turn;
        if (p.y < 0.0) return 2.0 * top + 2.0 * quarter + side + turn;
        return 2.0 * (top + side) + 4.0 * quarter - turn;
    }
    if (q.y > q.x) return p.y > 0.0 ? p.x + straight.x : top + side + 2.0 * quarter + straight.x - p.x;
    return p.x > 0.0 ? top + quarter + straight.y - p.y : 2.0 * top + side + 3.0 * quarter + p.y + straight.y;
}

#ifdef SMOOTH
// Painted grounds fill large windows at several times their size: a curve leads from one of their points to the next, so
// that edges have no steps.
vec4 painted() {
    vec2 size = vec2(textureSize(picture, 0)), middle = at * size - 0.5, f = fract(middle);
    if (length(vec2(dFdx(middle.y), dFdy(middle.y))) > 0.6) return texture(picture, at);
    vec2 far = f * f * f / 6.0, near = (1.0 - f) * (1.0 - f) * (1.0 - f) / 6.0;
    vec2 after = 1.0 / 6.0 + f * (0.5 + f * (0.5 - f / 3.0)), before = 1.0 - after;
    vec2 low = (middle - f + 0.5 - near / before) / size, high = (middle - f + 1.5 + far / after) / size;
    return mix(mix(textureLod(picture, low, 0.0), textureLod(picture, vec2(high.x, low.y), 0.0), after.x),
               mix(textureLod(picture, vec2(low.x, high.y), 0.0), textureLod(picture, high, 0.0), after.x), after.y);
}
#else
vec4 painted() { return texture(picture, at); }
#endif

void main() {
    float point = length(vec2(dFdx(place.y), dFdy(place.y)));  // units a pixel
    if (kind.x == 0) {
        result = painted() * first * fade;
    } else if (kind.x == 1) {
        float texel = length(vec2(dFdx(at.y), dFdy(at.y))) * form.x;
        float value = texture(glyphs, at).r - 0.50196 + form.y;
        result = first * clamp(value / max(texel, form.z) + 0.5, 0.0, 1.0);
    } else if (kind.x == 5) {
        result = first * texture(picture, at).a;
    } else if (kind.x == 6) {
        float turn = atan(form.x, form.y) / 6.2831853 - form.w * 0.25;
        result = texture(picture, at) * first * (fract(turn) <= form.z ? 1.0 : 0.0);
    } else {
        float unit = length(vec2(dFdx(at.y), dFdy(at.y)));
        float d = boxDistance(at, form.xy, form.z);
        float seen = clamp(0.5 - d / unit, 0.0, 1.0);
        vec4 paint = first;
        int style = kind.y % 128;
        if (style == 1) {
            float x = (at.x + form.x + rest.y) / rest.x, edge = unit / rest.x;
            paint = mix(first, second, smoothstep(0.5 - edge, 0.5 + edge, abs(fract(x * 0.5 + 0.25) * 2.0 - 1.0)));
        } else if (style == 3) {
            float x = atan(at.x, at.y) / 6.2831853 * rest.x, edge = unit * rest.x / (6.2831853 * max(length(at), 1.0));
            paint = mix(first, second, smoothstep(0.5 - edge, 0.5 + edge, abs(fract(x) * 2.0 - 1.0)));
        } else if (style == 4) {
            paint = mix(first, second, smoothstep(0.0, 1.0, length(at / form.xy)));
        } else if (style == 2) {
            paint = mix(second, first, clamp((at.y / form.y) * 0.5 + 0.5, 0.0, 1.0));
        }
        if (kind.x == 3) {
            seen *= clamp(0.5 + (d + form.w) / unit, 0.0, 1.0);
            if (rest.x > 0.0) {
                float way = wayAround(at, form.xy - form.w * 0.5, max(form.z - form.w * 0.5, 0.0));
                float dash = abs(fract(way / (rest.x + rest.y)) - 0.5) * (rest.x + rest.y);
                seen *= clamp(0.5 + (rest.x * 0.5 - dash) / unit, 0.0, 1.0);
            }
        }
        if (kind.x == 4) seen = softEdge(boxDistance(at, form.xy, max(form.z, form.w * 0.6)), form.w);
        result = paint * seen;
    }
    if (kind.y >= 128) result.rgb = vec3(dot(result.rgb, vec3(0.299, 0.587, 0.114)));
    if (rest.z >= 0.0) {
        vec2 inside = min(place - outerClip.xy, outerClip.zw - place) / point + 0.5;
        float d = boxDistance(place - innerClip.xy, innerClip.zw, rest.z);
        result *= clamp(min(inside.x, inside.y), 0.0, 1.0) * clamp(0.5 - d / point, 0.0, 1.0);
        if (ends.z > 0.0) result *= smoothstep(0.0, ends.z, min(place.y - ends.x, ends.y - place.y));
    }
}
)";
}
