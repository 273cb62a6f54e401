#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/time/Time.h"

namespace Game {

// While the player is in another application, the connection is closed and touches are kept away. When he comes back,
// its session goes on where it was.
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
    std::optional<Instant> pauseInstant;  // none while he is here
};

}
