#pragma once
#include "engine/net/Http.h"

namespace Game {

// Builds a request of this device to a service on the game server's address, such as "push" or "installs/start".
engine::HttpRequest collectorRequest(const std::string& service, const std::string& key, std::string body);
std::string collectorAddress();

// The keys with which this build signs in to the analytics services: `world.part<CollectorKeys>()`. They may only
// change before start-up, and are never logged or saved to disk.
struct CollectorKeys {
    std::string product = "5d0c1f7e92ab4a63b8e4c7f019d2a6be";   // 32 hexadecimal digits
    std::string installs = "k7p2xw9mt4qd";                      // 12 small letters and digits
    std::string campaigns = "Hq8sVn3TzRk6WbY2mLd9Xc";           // 22 letters and digits
    std::string failures = "e83b5d9c20f7416ab1c4d6e5097a2f38";  // 32 hexadecimal digits
    std::string storeId = "com.qorvane.crestalgolf";
    struct Telemetry {
        std::string apiKey, hmacKey;  // 36 characters each
    };
    Telemetry production{"3f6a2b10-8c4d-4e17-9a55-d07be1c9f284", "b81d47e6-20fa-4c3b-8d9e-65a1f37c0b92"};
    Telemetry staging{"9c05e3d7-41ab-4f62-b7c8-1e2d9a60f513", "e4720cb9-f58d-4a16-93be-0d7c81a5f326"};
    // Has 36 characters.
    std::string push = "71c4e9a8-5b2f-4d03-86ea-c9f13d70b254";
    std::string pushSender = "604118273950";  // 12 digits
    std::string films = "a41f09c7";           // 8 hexadecimal digits
};

}
