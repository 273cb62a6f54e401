#pragma once
#include <map>

#include "core/events/EventBus.h"
#include "physics/course/Hole.h"

namespace Game {

// Owns the hole on screen and the objects that come with every hole: flag, cursors, lines, effects.
class CourseManager : public SceneBehaviourSingleton<CourseManager> {
public:
    struct HoleLoadedEvent : EventBase {};

    static constexpr float CUP_DEPTH = Cup::depth;
    static constexpr auto MINI_GAME_COURSE_NAME = "MG_Autumn";
    // Holes that are built in, as "course/number". A hole is built in when an entry contains its text.
    static inline std::vector<std::string> bundleExclusions{"whisper/03"};

    Ref<Hole> CurrentHole;
    Ref<Node> flag, targetAimingCursor, targetRedLine, FDCAimerRoot, fdcAimingCursor, shotPreviewLine, PuttPreviewLine,
        effectsController;
    Ref<LensFlare> holeLensFlare;
    bool bypassAssetBundles = false;
    bool isLoadingHole() const { return isLoading; }

    // What one of these objects does, such as &CourseManager::flag; none before the first hole.
    template <class T>
    static T* partOf(Ref<Node> CourseManager::*object) {
        const auto* courses = instance();
        return courses && courses->*object ? (courses->*object)->get<T>() : nullptr;
    }

    // Loads the hole that GolfGameSettings names, then tells `callback` whether there is a hole now. A second load
    // during a running one is refused at once. The routine is started on this manager.
    Routine loadHole(std::function<void(bool isLoaded)> callback);
    void cleanup();
    Routine unloadHole();
    void HoleLoadComplete(bool success, Hole* hole);
    Routine SetupCurrentHoleLightSky();

    static void compileShaderVariantsForHole(const Hole* hole);
    static bool bypassAssetBundlesForCourseHole(const std::string& courseAssetName, int holeNumber);
    bool playingMiniGameCourse() const;
    bool isFlyBySupported() const { return CurrentHole && CurrentHole->flyByAnimator; }
    Node* getCurrentHoleFlybyAnimationController();  // none when the hole has no film of its own
    static std::string constructCameraAnimatorPath(const std::string& course, int hole, int startingPin);
    static std::string constructLensFlarePath(const std::string& courseName);

private:
    void created() override;
    void destroyed() override;
    void publishCurrentHole();
    void createHoleObjects();

    bool isLoading = false;
    std::map<std::string, Ref<Node>> flyByAnimControllers;  // by course, hole and starting pin, joined by "_"
};
}
