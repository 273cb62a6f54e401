#pragma once

namespace engine {

// The text of a shader for things in the world: what all of them share stands before it, and a colour written as
// #74A846 or #cream becomes that colour in linear light. Shared are
//   Frame        the view, the sun, the air (see the text itself)
//   noise        four channels of soft noise around 0.5, one tile; calm where it gets small
//   cover(w, d)  how much of a pixel lies inside an outline at the signed distance d, soft by w
//   light(normal)        sunlight and sky light that fall on a slope, with a second form for what stands in shade
//   hazed(colour, place) what the air leaves of a colour seen from the eye
//   shown(colour)        from linear light to the screen: every fragment shader ends with it
//   asLight(colour), asColour(light)  from what was painted or read from a picture to linear light, and back
std::string sceneShader(std::string_view text);

// What a place may say of its air and its sky in Scenery::shared, besides "_DayLight". All colours in linear light.
//     _FogTint, _FogReach  fog in place of the haze. Its alpha is what it hides at most; feet from the eye to where it
//                          begins, and on to where it is complete. From above there is less
//     horizon, lowSky, middleSky, highSky, cloud  the sky's own colours, from the ground up
struct AirNames {
    static constexpr const char *fogTint = "_FogTint", *fogReach = "_FogReach";
    static constexpr const char* sky[] = {"horizon", "lowSky", "middleSky", "highSky", "cloud"};
};

// The same for what has a material, which brings what materials and renderers may say about any of them:
//   color, _TintColor    in linear light; both count
//   _Intensity           0: invisible, 1: as it is
//   _MainTex, _MainTex_ST  a picture, and how often it is repeated and how far it is moved, each along and down
//   hasPicture()         false: _MainTex is a single white point
//   painted(uv)          the colour at a place of the picture
//   finished(colour, place)  with the air before it (unless NOAIR is on) as the screen shows it
std::string materialShader(std::string_view text);

// The vertex shader of whole pictures, for effects: `at` runs from the bottom left to the top right.
extern const std::string_view pictureVertex;

}
