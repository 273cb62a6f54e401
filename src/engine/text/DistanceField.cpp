#include "engine/math/Float4.h"
#include "engine/text/FontFile.h"

namespace engine {

namespace {

constexpr float farAway = 1e10f;

// For each point of a picture the square of the way to the nearest edge. Ways beyond `spread` points may come out
// longer than they are: nobody sees the difference. A margin of that width saves every look at the neighbours a test.
class Ways {
public:
    Ways(int width, int height, int spread, float everywhere)
        : width(width),
          height(height),
          spread(spread),
          stride((width + 3) / 4 * 4 + 2 * spread),
          squares(std::size_t(stride * (height + 2 * spread)), farAway) {
        for (int y = 0; y < height; ++y) std::fill_n(&at(0, y), width, everywhere);
    }
    float& at(int x, int y) { return squares[std::size_t((y + spread) * stride + x + spread)]; }

    // `columns`: one of the same size, to be written over.
    void find(Ways& columns) {
        look(stride, columns);
        columns.look(1, *this);
    }

private:
    static Float4 four(const float* from) {
        Float4 values;
        std::memcpy(&values, from, sizeof values);
        return values;
    }
    void look(std::ptrdiff_t step, Ways& result) {
        for (int y = 0; y < height; ++y) {
            const float* here = &at(0, y);
            float* to = &result.at(0, y);
            for (int x = 0; x < width; x += 4, here += 4, to += 4) {
                Float4 least = four(here);
                const int ways = bits(least > all(0.0f)) ? spread : 0;
                for (int way = 1; way <= ways; ++way) {
                    const Float4 nearer = smaller(four(here - way * step), four(here + way * step));
                    least = smaller(nearer + all(float(way * way)), least);
                }
                std::memcpy(to, &least, sizeof least);
            }
        }
    }

    int width, height, spread, stride;
    std::vector<float> squares;
};

}

// Grey points hold the edge: their coverage says how far it lies from their middle.
DistanceField distanceField(const std::uint8_t* grey, int width, int height, int stride, int spread) {
    DistanceField field{width + 2 * spread, height + 2 * spread, {}};
    Ways outside(field.width, field.height, spread, farAway), inside(field.width, field.height, spread, 0);
    Ways columns(field.width, field.height, spread, farAway);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const int covered = grey[y * stride + x];
            if (!covered) continue;
            const float away = 0.5f - float(covered) / 255, out = std::max(0.0f, away), in = std::max(0.0f, -away);
            outside.at(x + spread, y + spread) = covered == 255 ? 0 : out * out;
            inside.at(x + spread, y + spread) = covered == 255 ? farAway : in * in;
        }
    }
    outside.find(columns);
    inside.find(columns);
    field.values.resize(std::size_t(field.width * field.height));
    auto* value = field.values.data();
    const float perPoint = 127 / float(spread);
    for (int y = 0; y < field.height; ++y)
        for (int x = 0; x < field.width; ++x) {
            const float distance = std::sqrt(inside.at(x, y)) - std::sqrt(outside.at(x, y));
            *value++ = std::uint8_t(std::clamp(128.5f + distance * perPoint, 0.0f, 255.0f));
        }
    return field;
}

}
