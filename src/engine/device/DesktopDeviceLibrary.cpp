/*
 * Answers the device's questions from SDL, the system calls of Unix and the environment. Where one
 * of these can't tell, most methods fall back on the plain device or on a neutral value. Writing,
 * the clipboard, alerts and the screen saver need SDL's video part and ask for it first, while
 * sizes depend on the window whose GL context is current on the calling thread.
 */
#include <SDL2/SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

#include "engine/device/DesktopDevice.h"
#include "engine/log/Log.h"

namespace engine {

static bool hasDisplay() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

// Only absolute paths count, so a relative XDG_DATA_HOME is passed over like an unset one. With
// HOME=/home/player alone, the folder is /home/player/.local/share/ and the program's name. It is
// only named here, not made.
std::filesystem::path DesktopDevice::dataFolder(const std::string& program) {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    if (data && *data == '/') return std::filesystem::path(data) / program;
    return (home && *home == '/' ? std::filesystem::path(home) : std::filesystem::temp_directory_path()) /
           ".local/share" / program;
}

// A window 1280 points wide that is drawn with 2560 pixels gives 2. The result is above zero even
// without a window, which startWriting relies on when it divides by it.
float DesktopDevice::pixelsPerPoint() {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    if (!window) return 1;
    int points = 0, pixels = 0;
    SDL_GetWindowSize(window, &points, nullptr);
    SDL_GL_GetDrawableSize(window, &pixels, nullptr);
    return points > 0 && pixels > 0 ? float(pixels) / float(points) : 1;
}

std::string DesktopDevice::model() const {
    utsname computer{};
    return uname(&computer) == 0 ? computer.machine : Device::model();
}
std::string DesktopDevice::operatingSystem() const {
    utsname computer{};
    return uname(&computer) == 0 ? std::string(computer.sysname) + " " + computer.release : Device::operatingSystem();
}

// The first locale is the one the player prefers: "de" and "DE" become "de-DE", and without a
// country "de" remains. "C" names no language, so it counts as none.
std::string DesktopDevice::language() const {
    SDL_Locale* locales = SDL_GetPreferredLocales();
    std::string found;
    if (locales && locales->language) {
        found = locales->language;
        if (locales->country) found += std::string("-") + locales->country;
    }
    SDL_free(locales);
    return found.empty() || found == "C" ? Device::language() : found;
}

float DesktopDevice::batteryLevel() const {
    // Stays below zero where SDL can't tell the charge, and the caller then gets -1 instead of a
    // share from 0 to 1.
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    return percent < 0 ? -1.f : float(percent) / 100;
}

// One running interface with an internet address is enough, except loopback, which runs without
// any network too. A cable also counts as Wifi. This doesn't tell whether the internet can be
// reached.
Device::Network DesktopDevice::network() const {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return Network::Wifi;  // cannot be told: the requests will find out
    bool isConnected = false;
    for (ifaddrs* each = all; each; each = each->ifa_next)
        isConnected |= each->ifa_addr &&
                       (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6) &&
                       (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
    freeifaddrs(all);
    return isConnected ? Network::Wifi : Network::None;
}

Device::Screen DesktopDevice::screen() const {
    Screen screen = Device::screen();
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    if (!window) return screen;
    SDL_GL_GetDrawableSize(window, &screen.width, &screen.height);
    // The index is negative when SDL can't find the window's display; the first display is asked
    // then.
    SDL_GetDisplayDPI(std::max(SDL_GetWindowDisplayIndex(window), 0), &screen.dotsPerInch, nullptr, nullptr);
    return screen;
}

void DesktopDevice::startWriting(const WritingPlace& place) {
    if (!hasDisplay()) return;
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // otherwise long texts come in pieces
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");                // its list of words to choose from
    // The place comes in pixels but SDL measures in points: at 2 pixels per point, x = 300 becomes
    // 150. Fractions are cut off.
    const float point = 1 / pixelsPerPoint();
    auto inPoints = [point](int pixels) { return int(float(pixels) * point); };
    const SDL_Rect box{inPoints(place.x), inPoints(place.y), inPoints(place.width), inPoints(place.height)};
    SDL_SetTextInputRect(&box);
    SDL_StartTextInput();
}
void DesktopDevice::stopWriting() {
    if (hasDisplay()) SDL_StopTextInput();
}

void DesktopDevice::setAwake(bool isAwake) {
    if (!hasDisplay()) return;
    if (isAwake)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
}

std::string DesktopDevice::clipboard() const {
    if (!hasDisplay()) return Device::clipboard();
    char* text = SDL_GetClipboardText();
    std::string copied = text ? text : "";
    // SDL hands over a copy that the caller must free with SDL's own function, hence the string
    // made before.
    SDL_free(text);
    return copied;
}

void DesktopDevice::setClipboard(std::string text) {
    // SDL must get the text first, as the next line moves it away.
    if (hasDisplay()) SDL_SetClipboardText(text.c_str());
    Device::setClipboard(std::move(text));
}

// Blocks until the player answers, so the promise is already resolved when it is returned. Its
// number is the index in buttons. A box closed without a button gives -1, which becomes 0, as does
// a box that could not be shown.
Promise<int> DesktopDevice::alert(const std::string& title, const std::string& text, std::vector<std::string> buttons) {
    if (!hasDisplay()) return Device::alert(title, text, std::move(buttons));
    std::vector<SDL_MessageBoxButtonData> shown;
    // SDL gets only pointers to the labels, so buttons must stay unchanged until the box is
    // closed.
    for (int i = 0; i < int(buttons.size()); ++i) shown.push_back({0, i, buttons[std::size_t(i)].c_str()});
    SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION,
                           SDL_GL_GetCurrentWindow(),
                           title.c_str(),
                           text.c_str(),
                           int(shown.size()),
                           shown.data(),
                           nullptr};
    int pressed = 0;
    if (SDL_ShowMessageBox(&box, &pressed) != 0) logWarning(std::string("alert not shown: ") + SDL_GetError());
    return Promise<int>::resolved(std::max(pressed, 0));
}

}
