#pragma once
#include <concepts>
#include <memory>
#include <string>

namespace Game {

// The levels of the interface, from back to front. The node of each level has the name of its value.
enum class LayerType {
    Background,
    Screen,
    Gameplay,
    HUD,
    Drawer,
    Ticker,
    Rewards,
    Lobby,
    Popups,
    FTUE,
    Notification,
    FatalMessage,
    Debug,
    InputLock
};

template <class Data>
struct OrNone {};

// A window: a screen, a modal, a notice or a mode. Each has a constant, which stands beside the record that it opens with:
//
//     struct StageLoadData { std::string stageId; };
//     inline constexpr Window<StageLoadData> stageModal{"Blueprints/Modals/Stage/StageModal"};
//
//     openWindow(stageModal, {.stageId = id});
//
// A Window<> opens without a record, a Window<OrNone<StageLoadData>> with one or without.
template <class Data = void>
struct Window {
    const char* path;  // of its blueprint
    LayerType layer = LayerType::Popups;

    constexpr Window on(LayerType other) const { return {path, other}; }  // where it opens in another level

    // Where views are compared or looked for, it stands for its path.
    constexpr operator const char*() const { return path; }
    constexpr operator std::string_view() const { return path; }
    operator std::string() const { return path; }
    friend bool operator==(const Window& window, std::string_view path) { return path == window.path; }
};

namespace detail {
template <class Data>
struct WindowRecord {
    using type = Data;
    static constexpr bool isNeeded = !std::is_void_v<Data>;
};
template <class Data>
struct WindowRecord<OrNone<Data>> {
    using type = Data;
    static constexpr bool isNeeded = false;
};
}
template <class Data>
using RecordOf = typename detail::WindowRecord<Data>::type;

// The record itself or one that derives from it, as a value or shared.
template <class Given, class Data>
concept OpensWindow = !std::is_void_v<Data> && (std::convertible_to<Given*, const RecordOf<Data>*> ||
                                                std::convertible_to<Given, std::shared_ptr<const RecordOf<Data>>>);
template <class Data>
concept OpensAlone = !detail::WindowRecord<Data>::isNeeded;

}
