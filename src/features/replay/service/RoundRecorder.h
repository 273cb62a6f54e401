#pragma once
#include "core/events/EventBus.h"
#include "features/replay/SpectatorServiceApi.h"
#include "features/replay/record/ReplayGameData.h"
#include "features/replay/record/SpectatorPackets.h"
#include "features/replay/service/RecordingClock.h"

namespace Game {

// Writes down what a round shows between its shots, and sends that to those who watch, together with all that the
// recorder of the shots tells. It does so for every mode that asks for it, from the beginning of the round to its end.
class RoundRecorder final : public Object {
public:
    static constexpr int gameVersion = 1;  // of the format

    explicit RoundRecorder(SpectatorServiceApi& spectators) : spectators(spectators) {}

    void start(std::string userId, const RoundStart& start);
    void end();  // also when there is none
    bool isOn() const { return begin.has_value(); }

    // --- of the shots; they do nothing while it is off
    void shotBegins(const std::shared_ptr<ReplayShotData>& shot);
    void isSetUp(const ReplayShotData& shot) { tell<SpectatorPreShotSetupPacket>(shot); }
    void flies(const ReplayShotData& shot) { tell<SpectatorShotSimPacket>(shot); }
    void hasDone(const ReplayShotData& shot, const std::shared_ptr<ReplayUserAction>& action);

private:
    template <class Event, class Action>
    void follow(void (*fill)(const Event& event, Action& action) = [](const Event&, Action&) {});
    void followRounds();
    void followTournaments();
    void followBattles();
    void open(const std::string& matchId);
    void add(std::shared_ptr<ReplayGameAction> action);
    void send(std::shared_ptr<SpectatorStreamPacket> packet) {
        spectators.sendSpectatorStreamPacket(std::move(packet));
    }
    template <class Packet>
    void tell(const ReplayShotData& shot);

    SpectatorServiceApi& spectators;
    std::optional<RoundStart> begin;
    std::string userId;
    std::shared_ptr<ReplayGameData> round;  // from GameModeStartedEvent on
    RecordingClock clock;
    std::vector<SubscriptionToken> tokens;
};

}
