/*
 * A portrait is built up like a paper collage: shapes are small functions that tell whether a
 * point lies in them, and fill gives every point inside a shape one flat colour, over whatever was
 * there. So the order of calls in all decides what covers what, from the ground over back hair,
 * shoulders and head to the hat. The canvas is finer than the picture; at the end picture averages
 * its points into pixels, which makes the edges smooth. Coordinates are those of the finished
 * picture, with the face's middle line at x = 120.
 */
#pragma once
#include <algorithm>
#include <cmath>

#include "engine/math/Palette.h"
#include "engine/math/Vector.h"
#include "engine/picture/Image.h"

// A golfer's portrait: head and shoulders in a round picture, flat colours, no eyes and no mouth. What tells one from
// another at the size of a row is the outline of hair and hat, and few strong colours.
enum class Hair { None, Crop, Short, Quiff, Curls, Bob, Long, Waves, Bun, Ponytail, Braids };
enum class Hat { None, Cap, CapLeft, Visor, Beanie, Bucket, Flat, Straw, Headband, Scarf, Turban };
enum class Beard { None, Full, Short, Moustache };
enum class Glasses { None, Clear, Dark };

// With nothing set, hair, hat, beard and glasses are None, because {} gives the first name of each
// enum. None has to stay first.
struct Face {
    Hair hair{};
    Hat hat{};
    Beard beard{};
    Glasses glasses{};
    engine::Color skin, hairColour, hatColour, shirt, ground;
    bool hasCollar = false;
};

class FacePainter {
public:
    static constexpr int side = 240;  // pixels, and units of all that is drawn here; y goes down

    static engine::Image paint(const Face& face) {
        FacePainter painter(face);
        painter.all();
        return painter.picture();
    }

private:
    using Color = engine::Color;
    static constexpr int fine = 4;  // points beside each other in a pixel
    // 960 points a side, 921,600 in all, and each fill visits every one of them.
    static constexpr int points = side * fine;

    // The canvas starts clear, and since fill keeps to the round picture, its corners stay so.
    explicit FacePainter(const Face& face) : face(face), canvas(std::size_t(points) * points, Color{1, 1, 1, 0}) {}

    // --- shapes: whether a point lies in them
    static auto ellipse(float x, float y, float width, float height) {
        // width and height are measured from the middle, so the shape is twice as wide and high.
        // Like the other shapes it holds copies of its numbers and can be combined and passed on
        // freely.
        return [=](float px, float py) {
            const float dx = (px - x) / width, dy = (py - y) / height;
            return dx * dx + dy * dy < 1;
        };
    }
    static auto bar(float x, float y, float toX, float toY, float radius) {  // with round ends
        return [=](float px, float py) {
            const float dx = toX - x, dy = toY - y;
            // Finds the nearest point on the line between the ends; the clamp makes the ends
            // round. The two ends must differ, or this divides by zero.
            const float at = std::clamp(((px - x) * dx + (py - y) * dy) / (dx * dx + dy * dy), 0.0f, 1.0f);
            const float ox = px - x - at * dx, oy = py - y - at * dy;
            return ox * ox + oy * oy < radius * radius;
        };
    }
    static auto box(float left, float top, float right, float bottom) {
        return [=](float x, float y) { return x > left && x < right && y > top && y < bottom; };
    }
    static auto triangle(engine::Vec2 a, engine::Vec2 b, engine::Vec2 c) {  // clockwise, as it is seen
        return [=](float x, float y) {
            // A point is inside if it lies on the same side of all three edges. With the corners
            // in the other direction no point passes, and nothing is drawn.
            auto isInside = [&](engine::Vec2 from, engine::Vec2 to) {
                return (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x) > 0;
            };
            return isInside(a, b) && isInside(b, c) && isInside(c, a);
        };
    }
    static auto both(auto a, auto b) {
        return [=](float x, float y) { return a(x, y) && b(x, y); };
    }
    static auto without(auto a, auto b) {
        return [=](float x, float y) { return a(x, y) && !b(x, y); };
    }
    static auto above(float height, float sag = 0) {  // a line that hangs down in the middle
        // The line is at height + sag in the middle and back at height 45 to either side, as 2025
        // is 45 * 45. With a sag below 0 it arches instead: 108 and -18 give 90 at x = 120 and 108
        // at x = 75, as a hairline does.
        return [=](float x, float y) { return y < height + sag * (1 - (x - 120) * (x - 120) / 2025); };
    }
    static auto below(float height, float sag = 0) {
        // The exact opposite of above with the same numbers: a point on the line belongs here, so
        // two such halves meet without gap or overlap.
        return [=](float x, float y) { return y >= height + sag * (1 - (x - 120) * (x - 120) / 2025); };
    }
    static auto mirrored(auto a) {
        // Adds the same shape on the other side of x = 120, so one side is enough to describe a
        // pair.
        return [=](float x, float y) { return a(x, y) || a(240 - x, y); };
    }

    void fill(Color color, auto shape) {
        // Whatever the shape, nothing is painted outside the circle; shapes may therefore run over
        // the edge, as the shoulders do.
        const auto round = ellipse(120, 120, 120, 120);
        for (int y = 0; y < points; ++y)
            for (int x = 0; x < points; ++x)
                if (const float px = (float(x) + 0.5f) / fine, py = (float(y) + 0.5f) / fine;
                    round(px, py) && shape(px, py))
                    canvas[std::size_t(y) * points + std::size_t(x)] = color;
    }
    static Color darker(Color color, float by = 0.18f) { return lerp(color, engine::Palette::ink, by); }
    static Color lighter(Color color, float by = 0.25f) { return lerp(color, engine::Palette::paper, by); }

    void all() {
        fill(face.ground, box(0, 0, side, side));
        // A lighter patch in the upper left, its edge running in a slight bend from about (0, 80)
        // to (139, 0).
        fill(lighter(face.ground, 0.3f), [](float x, float y) { return 0.8f * x + 1.15f * y < 92 + 0.001f * x * x; });
        hairBehind();
        shoulders();
        const auto head = ellipse(120, 122, 45, 51);
        // These kinds of hair and hat lie over the sides of the head, where ears would show
        // through.
        const bool showsEars = face.hair != Hair::Long && face.hair != Hair::Waves && face.hair != Hair::Bob &&
                               face.hat != Hat::Scarf && face.hat != Hat::Turban;
        // Painted before the head, which then covers their inner halves: they reach from 68 to 82,
        // and the head begins at 75.
        if (showsEars) fill(darker(face.skin, 0.1f), mirrored(ellipse(75, 126, 7, 11)));
        fill(face.skin, head);
        beard(head);
        // Other hats cover the top of the head, so under them only the hair of hairBehind is seen.
        // Headband and visor leave the top open.
        if (face.hat == Hat::None || face.hat == Hat::Headband || face.hat == Hat::Visor) hairOnTop(head);
        glasses();
        hat(head);
    }

    void shoulders() {
        fill(face.shirt, ellipse(120, 266, 92, 84));
        // 38 wide, and rounded at its lower end, which reaches 198 in the middle.
        const auto neck = [](float x, float y) {
            return std::abs(x - 120) < 19 && y > 140 && (y < 188 || ellipse(120, 188, 19, 10)(x, y));
        };
        if (face.hasCollar) {
            fill(face.skin, neck);
            // The chin's shadow: the head's own ellipse, 12 lower. The head is painted later and
            // leaves just the strip below it.
            fill(darker(face.skin), both(neck, ellipse(120, 134, 45, 51)));
            // The collar comes after the neck and lies over it; its two halves overlap a little in
            // the middle.
            fill(lighter(face.shirt, 0.45f), mirrored(triangle({98, 176}, {121, 202}, {101, 216})));
        } else {
            // This neckline is wider than the neck and must come before it, so that a dark rim of
            // up to 6 stays on either side.
            fill(darker(face.shirt), ellipse(120, 186, 25, 17));
            fill(face.skin, neck);
            fill(darker(face.skin), both(neck, ellipse(120, 134, 45, 51)));
        }
    }

    void hairBehind() {
        // Shoulders and head are painted over this, and only what sticks out past them remains. It
        // is a little darker than the hair on top, to look farther away.
        const Color colour = darker(face.hairColour, 0.12f);
        const float top = 112;
        switch (face.hair) {
            case Hair::Bob: fill(colour, both(ellipse(120, 118, 62, 60), above(168))); break;
            case Hair::Long:
                fill(colour, both(ellipse(120, 128, 60, 74), below(70)));
                fill(colour,
                     [](float x, float y) { return std::abs(x - 120) < 56 + (y - 120) * 0.05f && y > 120 && y < 200; });
                break;
            case Hair::Waves:
                for (auto [x, y] : {std::pair{68.0f, 128.0f}, {62.0f, 152.0f}, {68.0f, 176.0f}, {78.0f, 104.0f}})
                    fill(colour, mirrored(ellipse(x, y, 20, 20)));
                fill(colour, box(72, top, 168, 190));
                break;
            case Hair::Ponytail: fill(colour, bar(158, 98, 176, 168, 14)); break;
            case Hair::Braids:
                // Five tufts on each side, at 136, 153, 170, 187 and 204, drifting outwards by
                // about 4 on the way down.
                for (float y = 136; y < 206; y += 17)
                    fill(colour, mirrored(ellipse(70 - (y - 136) * 0.06f, y, 11, 11)));
                break;
            case Hair::Curls:
                // Most hats hide the curls on top, so a few at the temples tell the hair all the
                // same.
                if (face.hat != Hat::None)
                    for (auto [x, y] : {std::pair{74.0f, 116.0f}, {70.0f, 134.0f}})
                        fill(colour, mirrored(ellipse(x, y, 15, 15)));
                break;
            default: break;
        }
        // A bun sits where a hat would be, so it is left out with any hat.
        if (face.hair == Hair::Bun && face.hat == Hat::None) fill(colour, ellipse(120, 54, 24, 22));
    }

    void hairOnTop(auto head) {
        const Color colour = face.hairColour;
        // Somewhat larger than the head, so hair stands out 5 at the sides and 9 at the top. The
        // cases below differ mainly in where they end it over the forehead.
        const auto cap = ellipse(120, 118, 50, 56);
        switch (face.hair) {
            case Hair::None: break;
            case Hair::Crop: fill(colour, both(ellipse(120, 120, 47, 53), above(100, -8))); break;
            case Hair::Short:
                fill(colour, both(cap, above(108, -18)));
                fill(colour, both(cap, mirrored(box(66, 80, 80, 122))));
                break;
            case Hair::Quiff:
                fill(colour, both(cap, above(104, -18)));
                fill(colour, both(cap, mirrored(box(66, 80, 79, 120))));
                fill(colour, bar(92, 78, 140, 70, 13));
                fill(colour, ellipse(142, 70, 20, 15));
                break;
            case Hair::Curls:
                for (int i = 0; i < 9; ++i) {
                    // Nine curls run from left to right over the head. The angle goes from 1.06 to
                    // -0.06 half turns, so the outer two sit a little below the arc's middle; the
                    // fifth is at the top, at (120, 64). The sine is subtracted because y goes
                    // down.
                    const float angle = 3.14159f * (1.06f - 1.12f * float(i) / 8);
                    fill(colour, ellipse(120 + 48 * std::cos(angle), 108 - 44 * std::sin(angle), 22, 22));
                }
                fill(colour, both(cap, above(92, -6)));
                break;
            case Hair::Bun: fill(colour, both(cap, above(96, -14))); break;
            case Hair::Bob: fill(colour, both(without(cap, ellipse(128, 140, 46, 46)), above(140))); break;
            // Long, Waves, Ponytail and Braids share this: hair all around, with an opening for
            // the face that begins at 92.
            default: fill(colour, without(both(cap, above(150)), ellipse(120, 148, 42, 56))); break;
        }
        (void)head;
    }

    void beard(auto head) {
        const Color colour = darker(face.hairColour, 0.05f);
        const auto mouth = ellipse(120, 147, 11, 4);
        switch (face.beard) {
            case Beard::None: break;
            case Beard::Full: {
                // Reaches 182, past the chin at 173, so a full beard changes the outline of the
                // face. The inner ellipse keeps the cheeks free.
                const auto jaw = without(both(ellipse(120, 128, 46, 54), below(118)), ellipse(120, 116, 37, 25));
                fill(colour, without(jaw, mouth));
                break;
            }
            case Beard::Short:
                // Mixed with the skin and kept within the head, so it looks like stubble and
                // leaves the outline alone.
                fill(lerp(face.skin, colour, 0.55f), without(both(head, below(120)), ellipse(120, 114, 40, 30)));
                break;
            case Beard::Moustache: fill(colour, mirrored(bar(118, 143, 102, 147, 6))); break;
        }
    }

    void glasses() {
        if (face.glasses == Glasses::None) return;
        const Color frame = engine::Palette::ink;
        fill(frame, box(78, 122, 162, 126));
        // The lenses are painted over these larger ellipses and leave a rim 4 wide.
        fill(frame, mirrored(ellipse(101, 126, 16, 14)));
        if (face.glasses == Glasses::Clear)
            fill(lighter(face.skin, 0.55f), mirrored(ellipse(101, 126, 12, 10)));
        else
            fill(engine::Palette::sky,
                 mirrored(both(ellipse(101, 126, 12, 10), [](float x, float y) { return x + y < 222; })));
    }

    void hat(auto head) {
        const Color colour = face.hatColour, dark = darker(colour, 0.3f), light = lighter(colour, 0.2f);
        switch (face.hat) {
            case Hat::None: break;
            case Hat::Cap:
            case Hat::CapLeft: {
                // The cap is described once, with its peak to the right. For the left one each
                // point is looked up on the other side, so the peak runs from 100 to 50 instead of
                // 140 to 190.
                auto turned = [&](auto shape) {
                    return [=, isLeft = face.hat == Hat::CapLeft](float x, float y) {
                        return shape(isLeft ? 240 - x : x, y);
                    };
                };
                fill(colour, turned(both(ellipse(120, 108, 51, 58), above(110))));
                fill(colour, turned(bar(140, 106, 190, 113, 7)));
                fill(colour, turned(box(69, 100, 150, 111)));
                fill(dark, turned([](float x, float y) {
                         // A curved seam where cap and peak meet: it starts at y = 107, rises to
                         // about 100 in the middle and ends near 112.
                         const float along = (x - 71) / 118, line = 107 + along * 5 - 9 * std::sin(along * 3.1f);
                         return along > 0 && along < 1 && std::abs(y - line) < 2.6f;
                     }));
                break;
            }
            case Hat::Visor:
                fill(colour, both(ellipse(120, 104, 52, 30), box(60, 88, 180, 108)));
                fill(dark, bar(70, 109, 178, 113, 6));
                break;
            case Hat::Beanie:
                fill(colour, both(ellipse(120, 104, 52, 58), above(106)));
                fill(light, ellipse(120, 46, 13, 12));
                fill(dark, bar(76, 101, 164, 101, 10));
                break;
            case Hat::Bucket:
                fill(colour,
                     [](float x, float y) { return y > 52 && y < 92 && std::abs(x - 120) < 38 + (y - 52) * 0.22f; });
                fill(dark, [](float x, float y) { return y > 84 && y < 93 && std::abs(x - 120) < 47; });
                // The brim begins as wide as the band, 47 to each side, and spreads to almost 68
                // at its lower edge.
                fill(colour,
                     [](float x, float y) { return y > 92 && y < 115 && std::abs(x - 120) < 47 + (y - 92) * 0.9f; });
                break;
            case Hat::Flat:
                fill(colour, both(ellipse(114, 100, 62, 38), above(104)));
                fill(dark, both(ellipse(126, 108, 56, 12), above(110)));
                break;
            case Hat::Straw:
                fill(colour, both(ellipse(120, 92, 44, 44), above(98)));
                // The ribbon takes the shirt's colour. The brim comes after it and covers its
                // lower edge.
                fill(face.shirt, box(76, 86, 164, 99));
                fill(colour, ellipse(120, 103, 86, 11));
                fill(light, both(ellipse(120, 101, 82, 8), above(101)));
                break;
            case Hat::Headband:
                // One unit larger than the hair's ellipse, so the band also covers the hair at the
                // sides.
                fill(colour, both(ellipse(120, 118, 51, 57), [](float, float y) { return y > 88 && y < 101; }));
                break;
            case Hat::Scarf:
                // A ring around the face. The dark one after it lies along its inner edge, 3 wide,
                // and the last piece covers the neck.
                fill(colour, without(ellipse(120, 124, 59, 72), ellipse(120, 128, 38, 44)));
                fill(dark, without(ellipse(120, 128, 41, 47), ellipse(120, 128, 38, 44)));
                fill(colour, both(ellipse(120, 196, 58, 32), below(168, 12)));
                break;
            case Hat::Turban:
                fill(colour, both(ellipse(120, 88, 60, 46), above(112, -18)));
                for (int i = 0; i < 3; ++i)
                    fill(dark,
                         bar(float(70 + i * 14), float(96 - i * 17), float(124 + i * 14), float(62 - i * 5), 1.8f));
                break;
        }
        (void)head;
    }

    engine::Image picture() const {
        engine::Image image(side, side);
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) {
                float sum[4] = {};
                for (int i = 0; i < fine * fine; ++i) {
                    const Color& point =
                        canvas[std::size_t(y * fine + i / fine) * points + std::size_t(x * fine + i % fine)];
                    // Colours are weighted by alpha, so clear points at the round edge do not tint
                    // it. With 4 of 16 points painted the pixel has their full colour and an alpha
                    // of 64. A pixel without any becomes clear white, which also avoids dividing
                    // by zero.
                    sum[0] += point.r * point.a, sum[1] += point.g * point.a, sum[2] += point.b * point.a,
                        sum[3] += point.a;
                }
                for (int part = 0; part < 4; ++part) {
                    const float value = part == 3 ? sum[3] / (fine * fine) : sum[3] > 0 ? sum[part] / sum[3] : 1;
                    image.at(x, y)[part] = std::uint8_t(value * 255 + 0.5f);
                }
            }
        return image;
    }

    // Only referred to, so the face must outlive the painter. paint keeps to that, as its painter
    // ends before it returns.
    const Face& face;
    std::vector<Color> canvas;
};
