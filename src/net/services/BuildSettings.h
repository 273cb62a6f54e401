#pragma once
#include <string>

namespace Game {

// This build of the client. The parts of its version are written in three ways: one for the server's connection, one
// for the configuration's address, one for the content.
struct BuildVersion {
    static constexpr int major = 4, minor = 7, patch = 5, buildNumber = 296787;
    static constexpr const char* platform = "android";
    static std::string connectionText();     // 4.7.5.296787
    static std::string configurationText();  // 4.07.05.296787
    static std::string contentText();        // 4.07.05
    static const char* gitHash();            // of the source when the build was set up; 40 noughts outside a repository
};

// Where the game begins to look for its server: `world.part<BuildSettings>()`, changed before start-up if at all.
struct BuildSettings {
    std::string packageId = "golf.client";
    std::string configBaseUrl = "http://127.0.0.1:8480/config";
    std::string fallbackGameServerUrl = "http://127.0.0.1:8480";  // when there is no configuration
    std::string contentUrl = "http://127.0.0.1:8480";             // of bundles and their manifests

    std::string storePage() const { return "market://details?id=" + packageId; }
    void useServer(const std::string& url);  // for all of them: "http://127.0.0.1:8480"
};

}
