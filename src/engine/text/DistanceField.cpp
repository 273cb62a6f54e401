#include "engine/text/FontFile.h"

namespace engine {

namespace {

constexpr float farAway = 1e10f;

// For each place of a row, the least of f(q) + (p - q)^2: the lower envelope of parabolas standing on the values.
class LineTransform {
public:
    explicit LineTransform(int longest) : values(longest), tops(longest), borders(longest + 1) {}

    void run(float* line, int step, int count) {
        for (int i = 0; i < count; ++i) values[i] = line[i * step];
        int last = 0;
        tops[0] = 0;
        borders[0] = -farAway;
        borders[1] = farAway;
        for (int q = 1; q < count; ++q) {
            if (values[q] >= farAway) continue;
            float crossing = 0;
            do {
                int top = tops[last];
                crossing = (values[q] - values[top] + float(q * q - top * top)) / float(2 * (q - top));
            } while (crossing <= borders[last] && --last >= 0);
            tops[++last] = q;
            borders[last] = crossing;
            borders[last + 1] = farAway;
        }
        for (int p = 0, k = 0; p < count; ++p) {
            while (borders[k + 1] < float(p)) ++k;
            float way = float(p - tops[k]);
            line[p * step] = values[tops[k]] + way * way;
        }
    }

private:
    std::vector<float> values;
    std::vector<int> tops;
    std::vector<float> borders;
};

}

// Grey points hold the edge: their coverage says how far it lies from their middle. Columns first, then rows.
DistanceField distanceField(const std::uint8_t* grey, int width, int height, int stride, int spread) {
    DistanceField field{width + 2 * spread, height + 2 * spread, {}};
    std::size_t count = std::size_t(field.width) * std::size_t(field.height);
    std::vector<float> outside(count, farAway), inside(count, 0.0f);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            int covered = grey[y * stride + x];
            if (!covered) continue;
            std::size_t at = std::size_t(y + spread) * std::size_t(field.width) + std::size_t(x + spread);
            float away = 0.5f - float(covered) / 255;
            outside[at] = covered == 255 ? 0 : std::max(0.0f, away) * std::max(0.0f, away);
            inside[at] = covered == 255 ? farAway : std::max(0.0f, -away) * std::max(0.0f, -away);
        }
    }
    LineTransform transform(std::max(field.width, field.height));
    for (auto* distances : {&outside, &inside}) {
        for (int x = 0; x < field.width; ++x) transform.run(distances->data() + x, field.width, field.height);
        for (int y = 0; y < field.height; ++y) transform.run(distances->data() + y * field.width, 1, field.width);
    }
    field.values.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
        float distance = std::sqrt(inside[i]) - std::sqrt(outside[i]);
        field.values[i] = std::uint8_t(std::clamp(128 + distance * 127 / float(spread) + 0.5f, 0.0f, 255.0f));
    }
    return field;
}

}
