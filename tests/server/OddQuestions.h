/*
 * Makes up commands for a server and sends them without a game behind them. OddQuestions walks the
 * type descriptions of the registered commands and fills each field with a random value of the
 * right kind, scaled so that the JSON comes near a wanted size. HostileClient speaks the message
 * protocol by hand: it opens a connection, logs in, and wraps each command in a numbered message.
 * A test takes a name from commands(), gets its parameters() and passes both to run().
 */
#pragma once
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "features/replay/record/ReplayGameData.h"
#include "net/commands/ClientCommand.h"
#include "server/GameServer.h"

// What a hostile client may ask: any command, of the right form, with whatever stands in it. Words are those that the
// server knows, such as ids, or nonsense.
class OddQuestions {
public:
    // The fixed seed makes a run repeatable, as long as the calls come in the same order.
    explicit OddQuestions(std::vector<std::string> words, std::uint64_t seed = 1)
        : words(std::move(words)), random(seed) {}

    static std::vector<std::string> commands() {
        std::vector<std::string> names;
        for (auto& each : family().subtypes) names.push_back(each.name);
        // Sorted, so that the order in which commands were registered does not change what a seed
        // leads to.
        std::ranges::sort(names);
        return names;
    }

    // The parameters of a command as JSON. Either its lists or its texts are as long as so many bytes allow.
    std::string parameters(const std::string& command, std::size_t bytes) {
        // The cast is unchecked and the lookup is dereferenced, so the name must be one from
        // commands().
        const auto& record = static_cast<const engine::RecordType&>(family().named(command)->type());
        const engine::Type& type = record.get().field("params")->type();
        const auto write = [&] { return engine::writeJson(valueOf(type, 0)); };
        constexpr int few = 16;  // to see how much they take
        // Changes with each call: the first has long words, the second does not, and so on.
        hasLongWords = !hasLongWords;
        longest = few;
        std::string text = write();
        // Scales up from the trial. If 16 gave 400 bytes and 10000 are wanted, longest becomes
        // 400. Values are drawn anew each time, so the result may be too long; at 12000 bytes the
        // next try is 400 * 0.9 * 10000 / 12000 = 300. Each retry shrinks by more than a tenth, so
        // the loop ends.
        for (longest = int(double(few) * double(bytes) / double(text.size())); longest > 0;
             longest = int(double(longest) * 0.9 * double(bytes) / double(text.size()))) {
            text = write();
            if (text.size() <= bytes) break;
        }
        return text;
    }

private:
    static const engine::Family& family() { return *engine::detail::familyOf<Game::SerializableClientCommand>(); }

    std::string word() {
        if (hasLongWords && random.unit() < 0.5f) return std::string(std::size_t(longest), 'W');
        // An empty list is caught first, because the line below would have no word to pick.
        if (words.empty() || random.unit() < 0.1f) return std::string(std::size_t(random.between(0, 40)), 'W');
        // Relies on between() leaving out its upper end for whole numbers.
        return words[std::size_t(random.between(0, int(words.size())))];
    }

    // Follows the type recursively. Records, lists, maps and pointers with a family add to the
    // depth and come back empty or null beyond the deepest level, so types that contain themselves
    // end as well.
    engine::Json valueOf(const engine::Type& type, int depth) {
        using namespace engine;
        using Kind = Type::Kind;
        constexpr int deepest = 4;
        // The parameters are at depth 0 and their fields at 1, so a list directly among them gets
        // the full length. Deeper ones stay short, or sizes would multiply.
        const int count = depth <= 1 ? longest : random.between(0, 4);
        switch (type.kind) {
            case Kind::Boolean: return random.unit() < 0.5f;
            // One in five is any number at all, far outside what an index or amount would be.
            case Kind::Integer: return random.unit() < 0.8f ? random.between(-1, 40) : int(random.next());
            case Kind::Real: return random.between(-1e6f, 1e6f);
            case Kind::Text: return word();
            case Kind::Enumeration: {
                const auto& names = static_cast<const EnumerationType&>(type).names();
                return names.empty() ? Json() : Json(names[std::size_t(random.between(0, int(names.size())))].name);
            }
            case Kind::Record: {
                Json object = Json::object();
                if (depth > deepest) return object;
                for (auto& field : static_cast<const RecordType&>(type).get().fields)
                    object[field.name] = valueOf(field.type(), depth + 1);
                return object;
            }
            case Kind::List: {
                Json::List list;
                if (depth > deepest) return list;
                for (int i = 0; i < count; ++i)
                    list.push_back(valueOf(static_cast<const ListType&>(type).element(), depth + 1));
                return list;
            }
            case Kind::Map: {
                Json::Object map;
                if (depth > deepest) return map;
                const auto& its = static_cast<const MapType&>(type);
                for (int i = 0; i < count; ++i) {
                    const Json key = valueOf(its.key(), depth + 1);
                    // Keys in JSON are text, so a number such as 7 becomes "7". Equal keys fall
                    // together, and the map may have fewer entries than count.
                    map[key.asText(std::to_string(key.asInt()))] = valueOf(its.value(), depth + 1);
                }
                return map;
            }
            case Kind::Optional:
                // Keeps the depth, as an optional adds no level to the JSON.
                return random.unit() < 0.3f ? Json() : valueOf(static_cast<const OptionalType&>(type).value(), depth);
            case Kind::Pointer: {
                const auto& pointer = static_cast<const PointerType&>(type);
                const Family* its = pointer.family();
                if (depth > deepest || (its && its->subtypes.empty())) return Json();
                if (!its) return valueOf(pointer.pointee(), depth);
                const auto& subtype = its->subtypes[std::size_t(random.between(0, int(its->subtypes.size())))];
                Json object = valueOf(subtype.type(), depth + 1);
                // Names the chosen subtype, without which a reader could not tell which one the
                // fields belong to.
                object["type"] = subtype.name;
                return object;
            }
            case Kind::Json: return Json::object({{"userId", word()}});
            case Kind::JsonText:  // a shot or a whole round, which a page reads later
                return valueOf(random.unit() < 0.5f ? typeOf<Game::ReplayShotData>() : typeOf<Game::ReplayGameData>(),
                               0);
            default: return Json();
        }
    }

    const std::vector<std::string> words;
    engine::Random random;
    int longest = 0;
    bool hasLongWords = false;
};

// A client without a game: sends what it likes, and reads nothing.
class HostileClient final : public engine::Peer::Client {
public:
    // The server keeps hold of this client from here on, so it has to outlive the client. The
    // login is the first numbered message.
    HostileClient(Game::GameServer& server, const std::string& token) : server(server) {
        server.opened(
            *this,
            {"/ws-api/", {{"network-id", "ANONYMOUS_DEVICE"}, {"authorization", token}, {"client-tester", "true"}}});
        server.received(*this, R"({"type":"ClientInitMessage"})");
        server.received(*this, R"({"type":"StartMessage"})");
        run("UserLoginCommand", "{}");
    }
    ~HostileClient() {
        if (isOpen) server.closed(*this);
    }
    // The id is put together before say() counts on, so it equals the sequence number of its
    // message: 0 for the login, then 1. The parameters go in as they are and must be JSON already.
    void run(const std::string& command, const std::string& parameters) {
        say(R"({"type":"ClientCommandRequest","id":")" + std::to_string(next) + R"(","command":{"type":")" + command +
            R"(","params":)" + parameters + "}}");
    }
    void say(const std::string& message) {
        server.received(*this, R"({"type":"EncapsulatedMessage","format":"DEFAULT","sequenceNumber":)" +
                                   std::to_string(next++) + R"(,"payload":)" + message + "}");
    }
    // Confirms everything heard so far. Since heard begins at -1, the first numbered message makes
    // it 0.
    void acknowledge() {
        server.received(*this, R"({"type":"AckMessage","ackSequenceNumber":)" + std::to_string(heard) + "}");
    }

    void send(std::string text) override {
        heard += text.find("EncapsulatedMessage") != text.npos;
        last = std::move(text);
    }
    void close(std::string) override { end(); }
    void cut() override { end(); }

    bool isOpen = true;
    int next = 0, heard = -1;
    std::string last;

private:
    void end() {
        // The flag falls before the server is told, so a second close, a cut or the destructor
        // does not report the end again.
        if (std::exchange(isOpen, false)) server.closed(*this);
    }
    Game::GameServer& server;
};
