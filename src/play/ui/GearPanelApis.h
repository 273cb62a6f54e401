#pragma once
#include <string>

// The pages of the window before a shot on which another ball and other pins are chosen. Both are views; the equipment
// feature brings them. Replays play again what somebody did there.
namespace Game {

class BallChangeApi {
public:
    virtual ~BallChangeApi() = default;
    virtual void showController() = 0;  // its page opens
    virtual void setIsReplay(bool isReplay) = 0;

    virtual void handleScrollRectPos(float position) = 0;  // 0 is the first page, 1 the last
    virtual void handleBallSort(bool ascending, int sortFilterIndex) = 0;
    virtual void handlePreviewBallSelect(const std::string& ballId) = 0;
    virtual void handlePreviewBall(const std::string& ballId, bool opening) = 0;
};

class PinChangeApi {
public:
    virtual ~PinChangeApi() = default;
    virtual void showController() = 0;

    virtual void handleScrollRectPos(float position) = 0;
    virtual void handleSort(int sortFilterIndex, int tabSelected) = 0;
    virtual void handlePinPreview(const std::string& pinId, bool opening) = 0;
};

}
