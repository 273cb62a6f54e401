#pragma once
#include <cstddef>
#include <list>

namespace engine {

// What a port holds for those who have come in: their connections, and the bytes that they have begun to say or have
// asked for and not taken yet. Whoever reaches the port can ask for any amount of both. When it is too much, the one has
// to go who costs the others most.
class PortLoad {
public:
    // One connection, as long as it stands.
    class Client {
    public:
        explicit Client(std::shared_ptr<PortLoad> load);
        virtual ~Client() { leave(); }
        Client& operator=(Client&&) = delete;

        void drop() { leave(), breakOff(); }
        bool isDropped() const { return !load; }
        virtual void end() {}  // the port does

    protected:
        using Clock = std::chrono::steady_clock;
        enum class Turn { Theirs, Ours };

        virtual void breakOff() = 0;                 // ends the connection at once, without a word
        void holds(std::size_t bytes);               // all that is there for it now. It may be dropped within the call
        void hasMoved() { movedAt = Clock::now(); }  // it has said or taken something
        Turn turn = Turn::Theirs;  // who lets the port wait gives up the place when somebody else wants to come in
        // For who can move without asking for anything: since when that is so. Of all others, `movedAt` counts.
        std::optional<Clock::time_point> askedAt;
        Clock::time_point keepsPlaceUntil{};
        bool isKnown = false;  // to the peer; all others are strangers

    private:
        friend class PortLoad;
        void leave();

        std::shared_ptr<PortLoad> load;  // connections outlive their port
        std::list<Client*>::iterator place;
        std::size_t bytes = 0;
        Clock::time_point movedAt = Clock::now();
    };

    explicit PortLoad(std::size_t mostBytes) : mostBytes(mostBytes) {}
    std::size_t connections() const { return clients.size(); }
    // For one more. Who has asked for nothing for longest goes, unless nobody lets the port wait.
    void makePlace();
    void endAll();

private:
    Client* worst(double (*cost)(const Client& each, double secondsStill)) const;  // none if nobody costs anything

    const std::size_t mostBytes;
    std::size_t bytes = 0;
    std::list<Client*> clients;
};

}
