#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/time/Time.h"

namespace Game {

// Closes the connection and keeps touches away while the player is in another application. When the player comes back,
// the session goes on where it was.
class ResumeManager : public SceneBehaviourSingleton<ResumeManager> {
public:
    static constexpr const char* RESUME_MANAGER_LOCK = "RESUME_MANAGER_LOCK";

    void created() override;
    Routine startupInitializer() { co_return; }
    void applicationPaused(bool isPaused) override;

private:
    void handlePause();
    void handleResume();
    void handleReturn();
    std::optional<Instant> pauseInstant;  // none while the player is here
};

}
