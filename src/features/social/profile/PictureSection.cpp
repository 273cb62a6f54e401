/*
 * Lets the player cut a square out of a photo by scrolling and enlarging it behind a window. The
 * slider changes the content's size, section turns the scroll position into shares of the photo,
 * and take turns these into pixels. The result promise is settled once: with the picture, or with
 * null when the screen goes away first.
 */
#include "features/social/profile/PictureSection.h"

#include "ui/views/ViewExample.h"

namespace Game {

namespace {
const ComponentClass<PictureSectionModal> pictureSectionClass("PictureSectionModal");
const ViewExample pictureSectionExample(pictureSectionModal, [] {
    auto photo = std::make_shared<Image>(300, 400);
    std::ranges::fill(photo->pixels, std::uint8_t(160));
    return ViewData(PictureSectionModal::LoadData{photo, 256, {}});
});
}

void PictureSectionModal::describe(Fields<PictureSectionModal>& f) {
    using C = PictureSectionModal;
    f.inherit<UIScreen>();
    f("view", &C::view), f("photo", &C::photo), f("slider", &C::slider);
    f.method("enlarge", &C::enlarge), f.method("take", &C::take);
}

void PictureSectionModal::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                    const ViewData& restoreState) {
    const auto* given = data.as<LoadData>();
    if (!given || !given->photo) return loadPromise.reject(std::invalid_argument("there is no photo"));
    loadData = *given;
    addLoadDependency(photo->setTexture(loadData.photo));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}
void PictureSectionModal::afterLoad() {
    UIScreen::afterLoad();
    enlarge(slider->value());
}
void PictureSectionModal::destroyed() {
    // Whoever waits for the result gets an answer even if take was never called.
    loadData.result.resolveIfPending(nullptr);
    UIScreen::destroyed();
}

Rect PictureSectionModal::section() const {
    const Vec2 share = view->window().extent() / view->content->extent(), start = view->normalizedPosition();
    // With half the photo's width in the window, position 1 gives corner 0.5 and the part from 0.5
    // to 1. The clamp keeps a photo pulled past its edge within bounds.
    const Vec2 corner = glm::clamp(start, Vec2(0), Vec2(1)) * (Vec2(1) - share);
    return {corner, corner + share};
}

// What is in the middle stays there.
void PictureSectionModal::enlarge(float times) {
    // Must be read before the resize, which changes the shares.
    const Rect before = section();
    const Vec2 middle = (before.min + before.max) / 2.f, window = view->window().extent();
    const Vec2 points(loadData.photo->width, loadData.photo->height);
    view->stopMovement();
    // At 1 the shorter side just fills the window: 300 by 400 points in a window of 200 become 200
    // by about 267.
    view->content->setSizeDelta(points / std::min(points.x, points.y) * window * times);
    view->window().layOutNow();
    // Where nothing is hidden the divisor would be 0, hence the tiny minimum.
    const Vec2 share = window / view->content->extent(), hidden = glm::max(Vec2(1) - share, Vec2(1e-6f));
    view->setNormalizedPosition(glm::clamp((middle - share / 2.f) / hidden, Vec2(0), Vec2(1)));
}

void PictureSectionModal::take() {
    const Rect part = section();
    const Image& whole = *loadData.photo;
    // A 300 by 400 photo, centred at twice the size, shows half its width: side is 150, left 75
    // and top 125.
    const int side = std::clamp(int(std::lround((part.max.x - part.min.x) * float(whole.width))), 1,
                                std::min(whole.width, whole.height));
    const int left = std::clamp(int(std::lround(part.min.x * float(whole.width))), 0, whole.width - side);
    // Shares count from the bottom but rows from the top, so the upper edge is turned round.
    const int top = std::clamp(int(std::lround((1 - part.max.y) * float(whole.height))), 0, whole.height - side);
    Image square(side, side);
    for (int y = 0; y < side; ++y) std::copy_n(whole.at(left, top + y), std::size_t(side) * 4, square.at(0, y));
    loadData.result.resolveIfPending(createReadableTexture(square, loadData.size, loadData.size));
    dismiss();
}

}
