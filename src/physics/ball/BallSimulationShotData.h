#pragma once
#include "physics/ball/Ball.h"
#include "physics/shots/ShotContext.h"

namespace Game {

// One candidate or played shot of a computer golfer.
struct BallSimulationShotData {
    std::shared_ptr<ShotContext> shotContext;
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    std::shared_ptr<BallSimulation> ballSimulation;
    std::shared_ptr<ShotRecorder> shotRecorder;
    std::shared_ptr<ShotResultsDataModel> shotResultsData;
    bool teeShot = false;

    // Takes over what the golfer's ball holds now; the set-up is copied.
    static BallSimulationShotData create(std::shared_ptr<ShotContext> shotContext, const Ball& ball, bool isTeeShot) {
        BallSimulationShotData data{std::move(shotContext), ball.shotSetupData,   ball.ballSimulation,
                                    ball.shotRecorder,      ball.shotResultsData, isTeeShot};
        return data.deepCopy();
    }
    BallSimulationShotData shallowCopy() const { return *this; }
    BallSimulationShotData deepCopy() const {
        BallSimulationShotData copy = *this;
        if (shotSetupData) copy.shotSetupData = std::make_shared<ShotSetupDataModel>(*shotSetupData);
        return copy;
    }
};

}
