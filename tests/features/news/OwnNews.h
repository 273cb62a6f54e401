/*
 * Gives tests a server that reads their own text as messages.json, and a ready text to hand to it.
 * That text has a series for each of five message types and a second tip. Each series starts in
 * 1970 and lasts 100000 days, about 273 years, so its messages are running at whatever present-day
 * date a test sets its clock to.
 */
#pragma once
#include "../../server/OwnEvents.h"

namespace Game {

// A server with the game's own content but other messages.
struct OwnNews : OwnEvents {
    // The text takes the place of messages.json as a whole, so it needs the full shape that
    // oneOfEach shows: series names, each with first, length and entries.
    explicit OwnNews(const std::string& messages) : OwnEvents("messages.json", messages) {}
};

// One of each kind, and one with a picture that nobody has.
inline constexpr const char* oneOfEach = R"({
    "tip": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "TipMessageItem", "channels": ["Main Menu"], "cooldownInMin": 2880, "link": "bag",
        "imageURL": "/images/news/wind.png", "header": {"en": "A tip", "de": "Ein Tipp"}, "body": {"en": "Aim well."}}]},
    "broken": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "TipMessageItem", "channels": ["Main Menu"], "cooldownInMin": 2880,
        "imageURL": "/images/news/nobody.png", "header": {"en": "A broken tip"}}]},
    "story": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "NewsMessageItem", "imageURL": "/images/news/nobody.png", "header": {"en": "A story"}, "description": {"en": "It is short"}, "body": {"en": "Once."}}]},
    "gift": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "RewardMessageItem", "iconURL": "/images/news/nobody.png", "header": {"en": "A gift"}, "body": {"en": "For you"}, "rewardId": "coins_small",
        "rewardType": "coins"}]},
    "alert": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "AlertMessageItem", "channels": ["Main Menu"], "link": "bag", "header": {"en": "Tonight"}, "description": {"en": "Rest"}}]},
    "event": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "EventMessageItem", "channels": ["Main Menu"], "toasterImage": "/images/news/rings.png", "header": {"en": "Windy week"}}]}})";

}
