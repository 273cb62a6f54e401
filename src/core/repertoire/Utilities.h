#pragma once
#include <ctime>
#include <source_location>

#include "core/collections/Shuffle.h"
#include "engine/describe/Enumeration.h"
#include "engine/describe/Json.h"
#include "engine/files/Content.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace Tarnwick {

using namespace engine;

template <class T>
struct OperationResult {
    bool Success = false;
    T Result{};
};

namespace Collections {
// Every order is equally likely.
template <class T>
void Shuffle(T& collection) {
    Game::Shuffle(World::current().part<Random>(), collection);
}
template <class T>
void Shuffle(T& collection, Random& rng) {
    Game::Shuffle(rng, collection);
}
}

namespace Math {
inline constexpr float Epsilon = 1e-5f, SqrEpsilon = 1e-10f;
inline float Frac(float x) { return x - std::floor(x); }  // the part after the point; 0.75 for -0.25
// Returns the value, but limits how far it is above or below the previous one.
inline float RateLimit(float prevValue, float value, float posRateLimit, float negRateLimit) {
    return value - prevValue > posRateLimit    ? prevValue + posRateLimit
           : value - prevValue < -negRateLimit ? prevValue - negRateLimit
                                               : value;
}
}

namespace Asserts {
// Logs a message if the value is false, and goes on.
inline void Assert(bool value, std::string_view message = {},
                   std::source_location where = std::source_location::current()) {
    if (value) return;
    std::string text =
        "assertion failed @ " + std::string(where.file_name()) + " (" + std::to_string(where.line()) + ")";
    logError(message.empty() ? text : text + "\nmessage: " + std::string(message));
}
}

// Times as seconds since 1970, with their fraction.
namespace UnixTimeHelper {
inline double ToUnixTimestamp(Instant instant) { return toSeconds(instant.time_since_epoch()); }
inline Instant ToDateTime(double unixTimestamp) { return Instant(seconds(unixTimestamp)); }
inline double Now() { return ToUnixTimestamp(World::current().clock().utc()); }
}

namespace SystemTime {
inline std::int64_t UptimeSinceBoot() {  // milliseconds
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return std::int64_t(time.tv_sec) * 1000 + time.tv_nsec / 1'000'000;
}
}

// Settings that designers keep in a file named after the class, such as "settings/AdsSettings.json". It is read at
// first use.
template <class T>
class ResourceConfigAssetSingleton {
public:
    // None if there is no such file. Calls `OnLoaded` if the class has it. Throws JsonError.
    static T* Instance() {
        auto& asset = World::current().part<Cache>().asset;
        if (asset) return asset.get();
        auto text = World::current().part<Content>().read("settings/" + std::string(typeName<T>()) + ".json");
        if (!text) return nullptr;
        auto loaded = std::make_unique<T>();
        readJsonInto(*loaded, *text);
        if constexpr (requires { loaded->OnLoaded(); }) loaded->OnLoaded();
        return (asset = std::move(loaded)).get();
    }

private:
    struct Cache {
        std::unique_ptr<T> asset;
    };
};

}
