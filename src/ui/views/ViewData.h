#pragma once
#include <memory>
#include <string>
#include <typeinfo>

#include "engine/async/Promise.h"

namespace Game {

// The data that a view is opened with, or that it saves for when the player comes back. It may be empty. It is best to
// give each view a record type of its own: the receiver asks for that type, or for a base of it.
//     layer->addView(path, std::make_shared<StageData>(stage));
//     if (const auto* stage = data.as<StageData>()) ...
// Copies share what is inside.
class ViewData {
public:
    ViewData() = default;
    ViewData(std::nullptr_t) {}
    ViewData(const char* text) : ViewData(std::string(text)) {}
    template <class T>
    ViewData(std::shared_ptr<T> object) : object(std::move(object)), type(&typeid(T)), toss(&tossAs<T>) {}
    template <class T>
    requires(!std::is_same_v<T, ViewData> && !std::is_pointer_v<T>) ViewData(T value)
        : ViewData(std::make_shared<T>(std::move(value))) {}

    explicit operator bool() const { return object != nullptr; }
    friend bool operator==(const ViewData& a, const ViewData& b) { return a.object == b.object; }

    // None if it holds something else.
    template <class T>
    T* as() const {
        if (!object) return nullptr;
        if (*type == typeid(T)) return static_cast<T*>(object.get());
        if constexpr (std::is_class_v<T>) {
            try {
                toss(object.get());
            } catch (T* found) {  // only a throw can find the base classes of a type that is unknown here
                return found;
            } catch (...) {
            }
        }
        return nullptr;
    }
    template <class T>
    std::shared_ptr<T> shared() const {
        return std::shared_ptr<T>(object, as<T>());
    }

private:
    template <class T>
    [[noreturn]] static void tossAs(void* object) {
        throw static_cast<T*>(object);
    }
    std::shared_ptr<void> object;
    const std::type_info* type = nullptr;
    void (*toss)(void*) = nullptr;
};

// The data that an AwaitedScreen opens with. Each screen derives its own data from it.
struct AwaitedLoadData {
    std::optional<engine::Promise<>> hidePromise{};  // resolved when it has closed, or could not be opened
};

}
