#pragma once
#include <optional>
#include <utility>

namespace engine {

// A value that gives way to another for a while, as a button's colour while it is pressed. What others set meanwhile
// stays.
template <class T>
class Replaced {
public:
    // Without a wanted value the own one comes back.
    template <class Set>
    void show(const T& current, const std::optional<T>& wanted, Set set) {
        if (own && !(current == shown)) own.reset();
        if (wanted) {
            if (!own) own = current;
            shown = *wanted;
            if (!(current == shown)) set(shown);
        } else if (own) {
            set(*std::exchange(own, {}));
        }
    }

private:
    std::optional<T> own;
    T shown{};
};

}
