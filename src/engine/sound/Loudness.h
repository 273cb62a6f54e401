#pragma once

namespace engine {

// As loud as the ear finds the loudest 100 ms of one channel, in LUFS: weighted as ITU-R BS.1770 has it for 48 kHz. For
// tools that make sounds or judge a mix.
inline float loudnessOf(std::span<const float> samples) {
    struct Filter {
        double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        double operator()(double in) {
            const double out = b0 * in + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = std::exchange(x1, in), y2 = std::exchange(y1, out);
            return out;
        }
    };
    constexpr std::size_t part = 4800;
    Filter head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
    Filter ear{1, -2, 1, -1.99004745483398, 0.99007225036621};
    std::vector<double> heard;
    heard.reserve(samples.size());
    double most = 1e-12, sum = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double now = ear(head(samples[i]));
        heard.push_back(now * now);
        sum += heard[i];
        if (i >= part) sum -= heard[i - part];
        most = std::max(most, sum / part);
    }
    return float(10 * std::log10(most) - 0.691);
}

}
