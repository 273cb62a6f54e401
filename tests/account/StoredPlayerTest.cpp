/*
 * Compares which record fields of a player are filled in two places: the server's stored copy,
 * read before and after a tap that saves settings, and the running game's own copy, where every
 * pointer field must hold an object.
 */
#include "../Phone.h"
#include "engine/describe/Json.h"
#include "models/FeatureRecords.h"

using namespace Game;

namespace {

std::set<std::string> recordsOf(const User& user) {
    const Json written = toJson(user);
    std::set<std::string> names;
    for (auto& [name, value] : *written.as<Json::Object>())
        if (value.as<Json::Object>()) names.insert(name);
    return names;
}

// Accounts are older than the records that a new feature brings.
TEST(StoredPlayer, HasAllRecordsInTheGameAndOnTheServerOnlyThoseThatHaveBegun) {
    Phone phone;
    // The closing comparison needs this set as it was before startAnew and the taps.
    const std::set<std::string> before = recordsOf(phone.onServer().get<User>());
    for (const char* each : {"gift", "challenge", "promoCodes"}) EXPECT_FALSE(before.contains(each)) << each;
    phone.startAnew();
    for (auto& field : static_cast<const RecordType&>(typeOf<User>()).get().fields)
        if (field.type().kind == Type::Kind::Pointer)
            EXPECT_TRUE(recordsOf(*phone.user()).contains(std::string(field.name))) << field.name;
    phone.tap("settings");
    phone.tap("shotArcs");  // stores the player's settings
    EXPECT_EQ(recordsOf(phone.onServer().get<User>()), before);
}

}
