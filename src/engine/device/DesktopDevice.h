#pragma once
#include <filesystem>

#include "engine/device/Device.h"

namespace engine {

// A computer with a window. What needs a display answers like the plain device while there is none.
class DesktopDevice : public Device {
public:
    // Where this player's data is kept, by the desktop's convention.
    static std::filesystem::path dataFolder(const std::string& program);

    // A fine screen has several pixels for each of the points in which its windows and their events are measured.
    static float pixelsPerPoint();

    std::string model() const override;            // its processor's kind: "x86_64"
    std::string operatingSystem() const override;  // "Linux 6.1.0"
    std::string language() const override;
    float batteryLevel() const override;
    Network network() const override;
    Screen screen() const override;
    // As the desktop is set, asked once: its portal tells, or GNOME's own settings. False where neither does.
    bool wantsLessMotion() const override;
    std::string clipboard() const override;
    void setClipboard(std::string text) override;
    void startWriting(const WritingPlace& place) override;
    void stopWriting() override;
    Promise<int> alert(const std::string& title, const std::string& text, std::vector<std::string> buttons) override;

protected:
    void open(const std::string& link) override;
    void setAwake(bool isAwake) override;
};

}
