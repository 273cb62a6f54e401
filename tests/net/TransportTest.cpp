/*
 * Drives a TransportLayer over a LocalLink against a scripted server and checks the frames it
 * writes, the messages it hands on and the failures it reports. A test sets the peer's greeting or
 * farewell and the link's weather, lets time pass with run, and then looks at what the peer heard
 * and what the callbacks collected. Most expectations come in pairs, shortly before and shortly
 * after a deadline, so the run lengths add up and changing one shifts those behind it. The last
 * test needs no connection and checks only how a frame is written.
 */
#include "PassTime.h"
#include "net/transport/TransportLayer.h"

#include "core/CoreFixture.h"
#include "core/tasks/ZipUtils.h"
#include "engine/describe/Json.h"
#include "engine/log/Log.h"
#include "engine/net/LocalLink.h"
#include "engine/random/Random.h"
#include "net/transport/WebSocketDefereredActionHandler.h"

using namespace Game;

namespace {

// A server that says exactly what a test tells it to, and keeps what it hears.
struct ScriptedPeer : Peer {
    void step(Instant) override {}
    void request(const HttpRequest&, std::function<void(Reply)> answer) override { answer({}); }
    // client points at the socket opened last and becomes null when one closes, so a test may send
    // through it only while a connection stands. sockets counts connections and is never reset.
    void opened(Client& opened, const SocketRequest&) override { client = &opened, ++sockets; }
    void received(Client&, std::string text) override {
        heard.push_back(readJson<Json>(text));
        texts.push_back(text);
        // Both server times repeat the ping's own timestamp, as if the server's clock agreed with
        // the client's and it answered in no time.
        if (answersPings && heard.back()["type"].asText() == "PingMessage") {
            std::string now = heard.back()["timestamp"].asText();
            client->send(R"({"type":"PongMessage","pingId":)" + std::to_string(heard.back()["pingId"].asInt()) +
                         R"(,"timestamp":")" + now + R"(","pingReceivedTime":")" + now + "\"}");
        }
        // The greeting is read when a ClientInitMessage comes in, so a test that changes it
        // affects the next connection, not the present one.
        if (heard.back()["type"].asText() != "ClientInitMessage") return;
        if (!farewell.empty())
            client->close(farewell);
        else if (!greeting.empty())
            client->send(greeting);
    }
    void closed(Client&) override { client = nullptr; }

    std::vector<std::string> types() const {
        std::vector<std::string> all;
        for (auto& frame : heard) all.push_back(frame["type"].asText());
        return all;
    }
    Client* client = nullptr;
    int sockets = 0;
    bool answersPings = false;
    std::string farewell;  // instead of the greeting
    std::string greeting =
        R"({"type":"ServerInitMessage","timestamp":"2026-05-01T00:00:00Z","sessionId":"s1","sessionStatus":"CREATED","serverId":"a"})";
    std::vector<Json> heard;
    std::vector<std::string> texts;
};

struct Note : ApplicationMessage {
    std::string text;
    static void describe(Fields<Note>& f) { f.inherit<ApplicationMessage>(), f("text", &Note::text); }
};
std::shared_ptr<ApplicationMessage> note(std::string text) {
    registerByUse<ApplicationMessage, Note>();
    auto message = std::make_shared<Note>();
    message->text = std::move(text);
    return message;
}

struct TransportTest : CoreFixture {
    // The member initializers run before this body, so the transport is built before the link is
    // in use; tests must call start themselves.
    TransportTest() {
        manager<EventBusRef>(), manager<WebSocketDefereredActionHandler>();
        world.part<Network>().use(link);
    }
    // Needs an open socket, since it writes through peer.client. The payload goes in as raw JSON,
    // so the caller has to escape it.
    void push(int number, const std::string& payload) {
        peer.client->send(
            R"({"type":"EncapsulatedMessage","timestamp":"2026-05-01T00:00:00Z","format":"DEFAULT","sequenceNumber":)" +
            std::to_string(number) + R"(,"payload":)" + payload + "}");
    }

    ScriptedPeer peer;
    std::shared_ptr<LocalLink> link = std::make_shared<LocalLink>(world, peer);
    bool isSignedIn = true;
    std::vector<std::string> messages, failures;
    std::vector<bool> changes;
    // Declared last and therefore destroyed first, while the vectors that its callbacks write to
    // still exist. A failure is kept as its text plus the cause, if there is one, such as
    // "UNKNOWN_ERROR: thrown".
    std::unique_ptr<TransportLayer> transport = std::make_unique<TransportLayer>(
        TransportLayer::Callbacks{[] { return "ws://server/ws-api/"; },
                                  [this](HttpHeaders&) {
                                      if (!isSignedIn) throw std::runtime_error("No auth credentials provided");
                                  },
                                  [this](const ApplicationMessage& message) {
                                      messages.push_back(message.id);
                                      if (message.id == "thrower") throw std::runtime_error("thrown");
                                  },
                                  [this](RequestExceptionPointer exception) {
                                      failures.push_back(std::string(exception->what()) +
                                                         (exception->cause ? ": " + exception->cause.message() : ""));
                                  }});
};

TEST_F(TransportTest, ASessionBeginsInItsOrderAndGoesOnAfterACut) {
    // Sent before start, it waits and gets number 0. The note sent from within the event gets
    // number 1, behind it, and both follow the init, start and ping frames.
    transport->sendEncapsulatedMessage(note("early"));
    transport->sessionEstablishedChanged.subscribe(&manager<EventBusRef>(), [this](bool established) {
        changes.push_back(established);
        if (established) transport->sendEncapsulatedMessage(note("listener"));
    });
    transport->start();
    run(0.5);
    EXPECT_EQ(peer.types(), (std::vector<std::string>{"ClientInitMessage", "StartMessage", "PingMessage",
                                                      "EncapsulatedMessage", "EncapsulatedMessage"}));
    EXPECT_EQ(peer.heard[0].size(), 2u) << "nothing to resume";
    EXPECT_EQ(peer.heard[3]["payload"]["text"].asText(), "early");
    EXPECT_EQ(peer.heard[3]["sequenceNumber"].asInt(-1), 0);

    // A bare X causes no failure. The server's numbers may begin at 4, and a payload of unknown
    // type still arrives with its id.
    peer.client->send("X");
    push(4, R"({"type":"Note","id":"a"})");
    push(5, R"({"type":"SomethingNew","id":"b"})");
    peer.client->send(R"({"type":"AckMessage","timestamp":"2026-05-01T00:00:00Z","ackSequenceNumber":0})");
    run(0.5);
    EXPECT_EQ(messages, (std::vector<std::string>{"a", "b"}));

    peer.heard.clear();
    peer.greeting =
        R"({"type":"ServerInitMessage","timestamp":"2026-05-01T00:00:00Z","sessionId":"s1","sessionStatus":"RESUMED","serverId":"a"})";
    // After 1.9 seconds the session is still down, and 0.6 seconds later it is back. The new init
    // names session s1 and acknowledges 5, the last number pushed above.
    link->cutSockets();
    run(1.9);
    EXPECT_FALSE(transport->sessionEstablished());
    run(0.6);
    EXPECT_EQ(changes, (std::vector<bool>{true, false, true}));
    EXPECT_EQ(peer.heard[0]["sessionId"].asText(), "s1");
    EXPECT_EQ(peer.heard[0]["ackSequenceNumber"].asInt(), 5);
    ASSERT_EQ(peer.heard.size(), 5u);
    EXPECT_EQ(peer.heard[3]["sequenceNumber"].asInt(), 1) << "0 was acknowledged; 1 comes again under its old number";
    // Number 2 is the note that the listener sends when the session is established for the second
    // time.
    EXPECT_EQ(peer.heard[4]["sequenceNumber"].asInt(), 2);
    EXPECT_TRUE(failures.empty());
}

TEST_F(TransportTest, BadFramesAreReportedAndTheSessionGoesOn) {
    transport->start();
    run(0.5);
    // Each frame must give exactly one failure, and the session must survive them all. 99999999999
    // is valid JSON but does not fit into 32 bits.
    for (std::string frame :
         {"", "{", "null", "[]", R"({"timestamp":"2026-05-01T00:00:00Z"})", R"({"type":"UnheardOf"})",
          R"({"type":"EncapsulatedMessage","sequenceNumber":1})",
          R"({"type":"EncapsulatedMessage","sequenceNumber":99999999999,"payload":{}})",
          R"({"type":"EncapsulatedMessage","sequenceNumber":1,"format":"BASE64_GZIP","payload":"H4sIAAAA"})"}) {
        failures.clear();
        peer.client->send(frame);
        run(0.2);
        ASSERT_EQ(failures.size(), 1u) << frame;
        EXPECT_TRUE(failures[0].starts_with("UNKNOWN_ERROR: ")) << frame;
    }
    failures.clear();
    // Some bad frames carried number 1 too, yet this note with number 1 is still delivered, so
    // they did not use it up. A handler that throws does not hold up the next message, and its own
    // is acknowledged as well: the last frame confirms 2.
    push(1, R"({"type":"Note","id":"thrower"})");
    push(2, R"({"type":"Note","id":"next"})");
    run(0.2);
    EXPECT_EQ(failures, std::vector<std::string>{"UNKNOWN_ERROR: thrown"});
    EXPECT_EQ(messages, (std::vector<std::string>{"thrower", "next"}));
    EXPECT_EQ(peer.heard.back()["ackSequenceNumber"].asInt(), 2);
    EXPECT_TRUE(transport->sessionEstablished());
}

TEST_F(TransportTest, WhatCameBeforeACloseIsHandledAndNothingOutlivesTheLayer) {
    transport->start();
    run(0.5);
    // The long message is still being read when the short one and the close come in. Both must be
    // handed on, in their order, before the close takes effect; a second socket then follows.
    push(1, R"({"type":"Note","id":")" + std::string(50'000, 'l') + "\"}");  // long enough for another thread
    push(2, R"({"type":"Note","id":"last"})");
    peer.client->close();
    run(1);
    ASSERT_EQ(messages.size(), 2u);
    EXPECT_EQ(messages[1], "last");
    EXPECT_EQ(peer.sockets, 2);

    push(3, R"({"type":"Note","id":")" + std::string(50'000, 'l') + "\"}");
    transport->sendEncapsulatedMessage(note("on its way"));
    // One frame sets the reading and the sending going, then the layer is destroyed in the middle
    // of it. For 40 seconds afterwards nothing may reach the callbacks, so the count stays at 2.
    world.frame();
    transport.reset();
    run(40);
    EXPECT_EQ(messages.size(), 2u);
    EXPECT_TRUE(failures.empty());
}

TEST_F(TransportTest, ASilentServerIsNoticedAndOneThatComesBackResumed) {
    peer.answersPings = true;
    transport->start();
    run(2.7);  // it has just been heard
    // The silence goes unnoticed for 7.1 seconds and must be noticed by 7.9. No socket reaches the
    // peer while the line hangs, so the return makes it two, and a quiet minute adds none.
    link->weather().isHanging = true;
    run(7.1);
    EXPECT_TRUE(transport->sessionEstablished());
    run(0.8);
    EXPECT_FALSE(transport->sessionEstablished());
    run(5);
    link->weather().isHanging = false;
    run(8);
    EXPECT_TRUE(transport->sessionEstablished());
    EXPECT_TRUE(failures.empty());
    run(60);  // pings keep a quiet session alive
    EXPECT_TRUE(transport->sessionEstablished());
    EXPECT_EQ(peer.sockets, 2);
    peer.answersPings = false;  // alive, but its server no longer listens
    // The link still carries frames, but missing pongs alone must lead to a new connection.
    run(40);
    EXPECT_GT(peer.sockets, 2);
}

TEST_F(TransportTest, ALargeTextOnASlowLineArrivesAtTheFirstTry) {
    peer.answersPings = true;
    transport->start();
    run(1);
    link->weather().bytesPerSecond = 30'000;
    std::string noise;  // nothing to gain from zipping it
    // About 600,000 bytes at 30,000 a second take some 20 seconds, longer than the silence that
    // ends a session elsewhere in these tests.
    for (Random random; noise.size() < 600'000;) noise += char(random.between('0', 'z'));
    // The range from '0' to 'z' contains the backslash, which would begin an escape when the text
    // is pasted into JSON below. The quotation mark lies outside it.
    std::erase(noise, '\\');
    peer.heard.clear();
    transport->sendEncapsulatedMessage(note(noise));
    // Nothing is complete after 12 seconds, and after 30 the text must have come exactly once: the
    // slow transfer was neither taken for a dead line nor repeated.
    run(12);
    EXPECT_TRUE(peer.heard.empty());
    run(18);
    EXPECT_EQ(std::ranges::count(peer.types(), "EncapsulatedMessage"), 1);
    push(1, R"({"type":"Note","id":"large","text":")" + noise + "\"}");
    // The same holds the other way: not there after 18 seconds, there after 25, and still on the
    // first socket.
    run(18);
    EXPECT_TRUE(messages.empty());
    run(7);
    EXPECT_EQ(messages, std::vector<std::string>{"large"});
    EXPECT_EQ(peer.sockets, 1);

    push(2, R"({"type":"Note","id":"half","text":")" + noise + "\"}");
    run(5);
    link->weather().isHanging = true;  // the line dies within it
    // A frame that has begun does not excuse the silence for long; when its bytes stop coming, 8
    // seconds are enough to drop the session.
    run(8);
    EXPECT_FALSE(transport->sessionEstablished());
}

// A long frame is written on another thread, a short one at once.
TEST_F(TransportTest, ShortFramesLeaveAtOnceButDoNotOvertakeALongOne) {
    transport->start();
    run(0.5);
    peer.heard.clear();
    const std::string longText(50'000, 'l');
    for (auto& text : {std::string("a"), longText, std::string("b")}) transport->sendEncapsulatedMessage(note(text));
    // Only "a" has been written so far. "b" is short but has to wait for the long text, so the
    // three arrive as numbers 0, 1 and 2.
    link->deliver();
    EXPECT_EQ(peer.heard.size(), 1u);
    run(0.5);
    ASSERT_EQ(peer.heard.size(), 3u);
    EXPECT_EQ(peer.heard[1]["payload"]["text"].asText(), longText);
    EXPECT_EQ(peer.heard[2]["sequenceNumber"].asInt(), 2);
}

TEST_F(TransportTest, AServerThatSendsEverybodyAwayIsAskedNowAndThenAndQuoted) {
    peer.farewell = "come back tomorrow";
    transport->start();
    // Some seven attempts in 14.5 seconds are one about every two seconds. The failure falls in
    // the second after that and quotes the last farewell.
    run(14.5);
    EXPECT_NEAR(peer.sockets, 7, 1);
    run(1);
    EXPECT_EQ(failures, std::vector<std::string>{"BACKEND_UNAVAILABLE: come back tomorrow"});
}

TEST_F(TransportTest, GivesUpInTimeAndNotAfterwards) {
    link->weather().isDown = true;
    transport->start();
    // Giving up falls between 14.8 and 15.3 seconds and is reported once, even if another minute
    // passes.
    run(14.8);
    EXPECT_TRUE(failures.empty());
    run(0.5);
    EXPECT_EQ(failures, std::vector<std::string>{"BACKEND_UNAVAILABLE: nobody answers"});
    run(60);
    EXPECT_EQ(failures.size(), 1u);

    // Nothing is heard later if it stops, or is put aside, between two attempts.
    for (bool pauses : {false, true}) {
        failures.clear();
        transport->start();
        run(1);
        pauses ? transport->pause() : transport->stop();
        run(100);
        EXPECT_TRUE(failures.empty());
        // The short circuit keeps resume from being called on a stopped transport. After resume,
        // 10 seconds pass without a failure, so the time spent paused does not count.
        EXPECT_TRUE(!pauses || transport->resume().isPending());
        run(10);
        EXPECT_TRUE(failures.empty());
        transport->stop();
    }
}

TEST_F(TransportTest, SignedOutItWaitsForCredentials) {
    isSignedIn = false;
    transport->start();
    // The headers callback throws while signed out, which must open no socket and report no
    // failure; signing in is noticed without another start.
    run(5);
    EXPECT_EQ(peer.sockets, 0);
    isSignedIn = true;
    run(2.5);
    EXPECT_TRUE(transport->sessionEstablished());
    EXPECT_TRUE(failures.empty());
}

TEST_F(TransportTest, ASessionThatIsBeingRestoredMayTakeItsTime) {
    std::string
        notReady =
            R"({"type":"ServerInitMessage","timestamp":"2026-05-01T00:00:00Z","sessionStatus":"NOT_READY","serverId":"a"})",
        created = peer.greeting;
    transport->start();
    run(0.5);
    transport->pause();
    peer.greeting = notReady;
    auto resumed = transport->resume();
    // NOT_READY is no refusal: resume stays pending and each attempt opens a new socket, until a
    // CREATED greeting resolves it.
    run(10);
    EXPECT_TRUE(resumed.isPending());
    EXPECT_NEAR(peer.sockets, 11, 2) << "asks once a second";
    peer.greeting = created;
    run(2);
    EXPECT_TRUE(resumed.isResolved());

    transport->pause();
    peer.greeting = notReady;
    auto failed = transport->resume();
    // If NOT_READY goes on for 18 seconds, the promise is rejected and one failure is reported. A
    // fresh start then waits anew instead of failing at once.
    run(18);
    EXPECT_TRUE(failed.isRejected());
    EXPECT_EQ(failures, std::vector<std::string>{"SESSION_EXPIRED"});

    failures.clear();
    transport->start();  // a new wait of its own
    run(5);
    EXPECT_TRUE(failures.empty());
    peer.greeting =
        R"({"type":"ServerInitMessage","timestamp":"2026-05-01T00:00:00Z","sessionStatus":"NOT_FOUND","serverId":"a"})";
    // NOT_FOUND ends the wait within 2 seconds, where NOT_READY had just been borne for 5.
    run(2);
    EXPECT_EQ(failures, std::vector<std::string>{"SESSION_EXPIRED"});
}

TEST_F(TransportTest, TheServersClockIsEstimated) {
    std::vector<std::pair<Duration, Duration>> measured;
    eventBus().Subscribe<ServerTimeOffsetUpdatedEvent>(
        &manager<EventBusRef>(), [&](const ServerTimeOffsetUpdatedEvent& event) {
            measured.emplace_back(event.serverTimeOffset, event.roundTripLatency);
        });
    transport->start();
    run(0.5);
    // Frame 2 is the first ping, after init and start. The pong times below are given relative to
    // the moment it was sent.
    Instant sent = *readInstant(peer.heard[2]["timestamp"].asText());
    auto pong = [&](int id, Duration received, Duration answered) {
        peer.client->send(R"({"type":"PongMessage","pingId":)" + std::to_string(id) + R"(,"pingReceivedTime":")" +
                          toText(sent + received) + R"(","timestamp":")" + toText(sent + answered) + "\"}");
        run(0.1);
    };
    pong(7, {}, {});
    EXPECT_TRUE(measured.empty()) << "no such ping";
    passTimeUntil(*clock, sent + 10ms - 1s / 20);  // three frames until it is handled
    // If the pong is handled 10 ms after the ping left, the client's midpoint is 5 ms and the
    // server's is (40.6 + 41.2) / 2 = 40.9 ms, so its clock is about 35.9 ms ahead. The check
    // allows 20 ms either side of 35.
    pong(0, 40600us, 41200us);
    ASSERT_EQ(measured.size(), 1u);
    EXPECT_NEAR(toSeconds(measured[0].first), 0.035, 0.02);
    EXPECT_EQ(measured[0].first % 1ms, Duration()) << "whole milliseconds";
}

TEST(TransportFrames, ALongFrameTravelsZipped) {
    // Measures the frame around an empty text and fills up the rest, so the unzipped frame has
    // exactly the wanted length. This needs a length no smaller than the empty frame and a letter
    // that JSON does not escape.
    auto frameOf = [](std::size_t length) {
        auto frame = std::make_shared<EncapsulatedMessage>();
        frame->applicationMessage = note("");
        std::size_t empty = writeFrame(frame).size();
        frame->applicationMessage = note(std::string(length - empty, 'g'));
        return writeFrame(frame);
    };
    // 102,400 is the last length that goes out plain; one more byte and the same text shrinks
    // below 2,000.
    std::string longest = frameOf(102'400), longer = frameOf(102'401);
    EXPECT_EQ(longest.size(), 102'400u);
    EXPECT_LT(longer.size(), 2000u);
    Json zipped = readJson<Json>(longer);
    EXPECT_EQ(zipped["format"].asText(), "BASE64_GZIP");
    Json payload =
        readJson<Json>(ZipUtils::unzipBytesToString(ZipUtils::decodeStringToBytes(zipped["payload"].asText())));
    EXPECT_EQ(payload["type"].asText(), "Note");
    EXPECT_GT(payload["text"].asText().size(), 102'000u);

    auto frame = std::make_shared<EncapsulatedMessage>();
    std::string text;
    for (int i = 0; i < 90'000; ++i) text += "é";  // 180,000 bytes, but characters count
    frame->applicationMessage = note(text);
    // 90,000 characters and the frame around them stay below 102,400, so the text goes out
    // unzipped with all its bytes.
    EXPECT_GT(writeFrame(frame).size(), 180'000u);
}

}
