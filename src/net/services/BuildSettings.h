#pragma once
#include <string>
#include <string_view>

namespace Game {

// The version of this build of the client. It is written in three ways: for the server's connection, for the
// configuration's address and for the content.
struct BuildVersion {
    static constexpr int major = 4, minor = 7, patch = 5, buildNumber = 296787;
    static constexpr const char* platform = "android";
    static std::string connectionText();     // 4.7.5.296787
    static std::string configurationText();  // 4.07.05.296787
    static std::string contentText();        // 4.07.05
    static const char* gitHash();            // of the source, when the build was set up; 40 zeros outside a repository
};

// The addresses at which the game first looks for its server: `world.part<BuildSettings>()`. They may only change
// before start-up.
struct BuildSettings {
    std::string packageId = "golf.client";
    std::string configBaseUrl = "http://127.0.0.1:8480/config";
    std::string fallbackGameServerUrl = "http://127.0.0.1:8480";  // used without a configuration
    std::string contentUrl = "http://127.0.0.1:8480";             // for bundles and their manifests

    std::string storePage() const { return "market://details?id=" + packageId; }
    void useServer(const std::string& url);  // sets all of them: "http://127.0.0.1:8480"
};

// The host publishes configuration and content for each package (BuildSettings::packageId). Testers' games ask under
// this name: they get the newest content, also while players are held on another release.
inline constexpr std::string_view testersPackage = "golf.client.testers";

}
