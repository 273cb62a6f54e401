#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "engine/picture/Camera.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

// Shows a flight over one of our holes, above everything else. Nothing below it gets touches or keys meanwhile.
class FilmPlayer : public Component {
public:
    struct Script {
        std::string course;  // "heron"
        int hole = 0;
        std::string title, line;
        bool hasReward = false;  // then it is only over when `showReward` is called
    };
    static constexpr float length = 12;  // seconds

    void play(const Script& script);
    void showReward();

    Event<> onOpened, onEnded, onClicked;
    Event<> onClosed;                    // comes last, and once; also when the game restarts meanwhile
    Event<const std::string&> onFailed;  // the hole cannot be shown: it never opened

    void close();  // asks first when the player would lose the reward
    void goOn();
    void leave();
    void openLink() { onClicked(); }

    void created() override;
    void update() override;
    void lateUpdate() override;
    void destroyed() override;
    static void describe(Fields<FilmPlayer>& f);

private:
    enum class State { Bringing, Playing, Waiting, Ended, Gone };  // Waiting: for the server's word about the reward
    struct Places {
        std::vector<Vec3> wayBack;
    };
    void open();
    void makeFlight(HolePicture& picture);
    void showTime();
    void end();
    void finish();

    Script script;
    State state = State::Bringing;
    float time = 0;      // of the film, seconds
    double begunAt = 0;  // when it began to load, real time
    bool isAsking = false;
    std::shared_ptr<Places> places;
    Ref<Node> flight;   // leads the camera
    Ref<Camera> below;  // the game's own, which rests

    Ref<HoleScenery> scenery;
    Ref<Camera> eye;
    Ref<Picture> ringFill;
    Ref<Label> secondsLeft, word, course, line;
    Ref<Node> tick, question, stage;
};

}
