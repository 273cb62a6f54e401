#pragma once
#include <string>

// The pages for choosing another ball and other pins, in the window before a shot. Both are views that the equipment
// feature provides. Replays repeat what the player did there.
namespace Game {

class BallChangeApi {
public:
    virtual ~BallChangeApi() = default;
    virtual void showController() = 0;  // opens its page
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
