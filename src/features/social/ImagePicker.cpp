/*
 * Lets the player choose a photo from the device and cut a square picture out of it. The path
 * leads from the gallery through reading and shrinking in the background to a window in which the
 * player moves and enlarges the photo. That window hands its result back through a promise which
 * it shares with the caller. Giving up yields a null picture, while failures are counted in the
 * preferences and explained in a popup.
 */
#include "features/social/ImagePicker.h"

#include <fstream>

#include "assets/WebImage.h"
#include "core/text/Translation.h"
#include "engine/async/Background.h"
#include "engine/device/PlayersFiles.h"
#include "engine/files/Preferences.h"
#include "engine/interface/Button.h"
#include "engine/interface/ScrollView.h"
#include "engine/picture/Photo.h"
#include "engine/text/PlainText.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/views/Window.h"

namespace Game {

namespace {

const ComponentClass<ImagePicker> imagePickerClass("ImagePicker");
// This text is the key in the preferences: with another one, counts already stored would no longer
// be found.
constexpr const char* failedPicks = "_NUM_TIMES_ANDROID_PERMISSION_DENIED";  // since the last picture; the name is old
constexpr std::uintmax_t largestPictureFile = 80 << 20;                      // bytes
constexpr int mostPoints = 110'000'000;  // phones have that many; for a moment they need 1 GB
constexpr float shownSide = 1024;        // points of the shorter side, so that a quarter of it still is sharp
constexpr float longestSide = 8192;      // points of a panorama: graphics cards take no wider pictures

// Shows a photo below a square window. The player moves and enlarges it until the window shows what they want.
class PictureSectionModal final : public UIScreen {
public:
    struct LoadData {
        Texture2D photo;
        int size = 0;               // of the result: points on each side
        // Copies of the record share this promise, which is how the window can answer the code
        // that opened it.
        Promise<Texture2D> result;  // none when the player gave up
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<LoadData>();
        // Refused before the base class starts to load, because `enlarge` and `take` use the photo
        // without checking it.
        if (!given || !given->photo) return loadPromise.reject(std::invalid_argument("there is no photo"));
        loadData = *given;
        addLoadDependency(photo->setTexture(loadData.photo));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void afterLoad() override {
        UIScreen::afterLoad();
        // Gives the content its first size, to match where the slider stands. It needs the photo
        // that beginLoad has stored.
        enlarge(slider->value());
    }
    void destroyed() override {
        // Closing the window without `take` answers with null, so the caller does not wait
        // forever. After `take` the promise is already settled and this changes nothing.
        loadData.result.resolveIfPending(nullptr);
        UIScreen::destroyed();
    }

    static void describe(Fields<PictureSectionModal>& f) {
        using C = PictureSectionModal;
        f.inherit<UIScreen>();
        f("view", &C::view), f("photo", &C::photo), f("slider", &C::slider);
        f.method("enlarge", &C::enlarge), f.method("take", &C::take);
    }

private:
    // The part in the window, in shares of the photo; 0,0 is its lower left corner.
    Rect section() const {
        // The scroll position runs from 0 to 1 over the hidden part only, hence the factor 1 -
        // share. With a photo of 300 by 400 at 1 times, the window shows all of the width and 0.75
        // of the height; position 0.5 then gives heights from 0.125 to 0.875. The clamp keeps the
        // section inside the photo when the view is scrolled past its edge.
        const Vec2 share = view->window().extent() / view->content->extent(), start = view->normalizedPosition();
        const Vec2 corner = glm::clamp(start, Vec2(0), Vec2(1)) * (Vec2(1) - share);
        return {corner, corner + share};
    }

    // What is in the middle stays there.
    void enlarge(float times) {
        // Must be read before the content gets its new size, or the old middle is lost.
        const Rect before = section();
        const Vec2 middle = (before.min + before.max) / 2.f, window = view->window().extent();
        const Vec2 points(loadData.photo->width, loadData.photo->height);
        view->stopMovement();
        // At 1 times the shorter side just fills the window, so no empty border shows. A photo of
        // 300 by 400 becomes 1 window wide and 1.33 high; at 2 times it is 2 by 2.67.
        view->content->setSizeDelta(points / std::min(points.x, points.y) * window * times);
        // The next line reads the content's extent, so the new size has to be laid out first.
        view->window().layOutNow();
        // Where nothing is hidden, 1 - share is 0; the tiny minimum avoids a division by zero.
        const Vec2 share = window / view->content->extent(), hidden = glm::max(Vec2(1) - share, Vec2(1e-6f));
        // Turns the middle back into a scroll position, the reverse of `section`. At 2 times, a
        // middle of 0.5 and a share of 0.5 give (0.5 - 0.25) / 0.5 = 0.5. Near an edge the clamp
        // wins, and the middle shifts.
        view->setNormalizedPosition(glm::clamp((middle - share / 2.f) / hidden, Vec2(0), Vec2(1)));
    }

    void take() {
        const Rect part = section();
        const Image& whole = *loadData.photo;
        // The width alone decides the side, as window and result are square. The clamps here and
        // below absorb rounding, so that the copy never reads beyond the photo and the side is at
        // least 1.
        const int side = std::clamp(int(std::lround((part.max.x - part.min.x) * float(whole.width))), 1,
                                    std::min(whole.width, whole.height));
        const int left = std::clamp(int(std::lround(part.min.x * float(whole.width))), 0, whole.width - side);
        // `section` measures from the bottom, the rows of the image count from the top. For a
        // height of 400 and an upper edge at 0.875, the first row is 0.125 * 400 = 50.
        const int top = std::clamp(int(std::lround((1 - part.max.y) * float(whole.height))), 0, whole.height - side);
        Image square(side, side);
        // Copies row by row, with four values for each point.
        for (int y = 0; y < side; ++y) std::copy_n(whole.at(left, top + y), std::size_t(side) * 4, square.at(0, y));
        // Has to come before `dismiss`: once the window is destroyed, a promise still pending is
        // resolved with null.
        loadData.result.resolveIfPending(createReadableTexture(square, loadData.size, loadData.size));
        dismiss();
    }

    Ref<ScrollView> view;
    Ref<WebImage> photo;
    Ref<Slider> slider;
    LoadData loadData;
};
const ComponentClass<PictureSectionModal> pictureSectionClass("PictureSectionModal");
constexpr Window<PictureSectionModal::LoadData> pictureSectionModal{"Blueprints/Modals/PictureSectionModal"};

const ViewExample pictureSectionExample(pictureSectionModal, [] {
    // Taller than wide, so that even at 1 times a part stays hidden and can be scrolled to. Nobody
    // waits for the result here.
    auto photo = std::make_shared<Image>(300, 400);
    std::ranges::fill(photo->pixels, std::uint8_t(160));
    return ViewData(PictureSectionModal::LoadData{photo, 256, {}});
});

// Upright, and small enough to be shown.
Texture2D readPhoto(const std::filesystem::path& path) {
    // Checked before the file is read, so that a huge one never gets into memory.
    if (std::filesystem::file_size(path) > largestPictureFile) throw std::runtime_error("too large a picture");
    std::ifstream file(path, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    Image photo = decodePhoto(bytes, mostPoints);
    // The braces matter: this form of minmax returns values, while the one with two arguments
    // would return references to temporaries that are gone by the next line.
    const auto [shorter, longer] = std::minmax({float(photo.width), float(photo.height)});
    // The shorter side goes down to 1024 unless the longer one would then exceed 8192. A photo of
    // 4000 by 3000 becomes about 1365 by 1024; a panorama of 20000 by 2000 is scaled by 0.41 to
    // about 8192 by 819. Smaller photos keep their size, and no side falls below 1.
    const float scale = std::min(shownSide / shorter, longestSide / longer);
    if (scale < 1)
        photo = *createReadableTexture(photo, std::max(int(float(photo.width) * scale), 1),
                                       std::max(int(float(photo.height) * scale), 1));
    // The orientation is read from the bytes of the file, not from the decoded points. Turning
    // comes after shrinking, so fewer points have to be moved.
    return std::make_shared<const Image>(turnedUpright(std::move(photo), photoOrientation(bytes)));
}

Promise<Texture2D> askForSection(const Texture2D& photo) {
    const PictureSectionModal::LoadData question{photo, ImagePicker::size, {}};
    // Waits first for the window to load and then for the player's answer, which is null when the
    // window closes without a choice.
    return loadWindow(pictureSectionModal, question).then(detached([section = question.result](const Ref<UIView>&) {
        return section;
    }));
}

}

// Resolves with null when the player gives up and also when something fails, so callers need only
// check the picture. `purpose` affects nothing but the wording of the failure popup.
Promise<Texture2D> ImagePicker::pick(For purpose) {
    return world()
        .part<PictureGallery>()
        .choose()
        .catchError(this,
                    [](const Failure&) {
                        // Handles only a failure to choose, since it stands before the later
                        // steps. The empty path it returns ends the chain with null, so this case
                        // has its own popup and is not counted by `tellFailure`.
                        UIManager::instance()->openGenericPopup(translate("common", "alert"),
                                                                translate("settings", "change-image.error-no-window"));
                        return std::filesystem::path();
                    })
        .then(this,
              [this](const std::filesystem::path& path) {
                  if (path.empty()) return Promise<Texture2D>::resolved(nullptr);
                  // The lock covers only the reading; it is not tied to the player's stay in the
                  // window that follows. The path is copied into the background work, which
                  // outlives this call.
                  return lockedWhile("READ_PHOTO_LOCK", inBackground(world(), [path] { return readPhoto(path); }),
                                     LockedBy::Device)
                      .then(this, askForSection);
              })
        .then(this,
              [this](const Texture2D& picture) {
                  // Only a finished picture clears the count. Giving up is neither success nor
                  // failure and leaves it as it was.
                  if (picture) {
                      auto& kept = world().part<Preferences>();
                      kept.set(failedPicks, 0), kept.save();
                  }
                  return picture;
              })
        .catchError(this, [this, purpose](const Failure&) {
            tellFailure(purpose);
            return Texture2D();
        });
}

Promise<Texture2D> ImagePicker::pickUserImage() { return pick(For::User); }

Promise<Texture2D> ImagePicker::pickClubImage() {
    auto notice = std::make_shared<GenericModalData>(translate("guilds", "change-image.title"),
                                                     translate("guilds", "change-image.default"), true);
    notice->addButton("continue", translate("common", "continue"));
    Promise<Texture2D> picked;
    UIManager::instance()
        ->openGenericPopup(notice)
        .then(this,
              [this, picked](const std::optional<std::string>& button) {
                  if (button != "continue") return;
                  pick(For::Club)
                      .then(this,
                            [picked](const Texture2D& picture) {
                                // Unlike pickUserImage, this one rejects when there is no picture,
                                // whether the player gave up or the reading failed.
                                picture ? picked.resolve(picture) : picked.reject(std::runtime_error("no picture"));
                            })
                      .ifPossible();
              })
        .ifPossible();
    return picked;
}

// A player for whom it fails again and again reads which kinds work.
void ImagePicker::tellFailure(For purpose) {
    constexpr int many = 2;
    auto& kept = world().part<Preferences>();
    // The count from before this failure decides the text: the first two failures find 0 and 1 and
    // get the usual advice, the third finds 2 and gets the one about kinds. User and club pictures
    // share the count.
    const int before = kept.number(failedPicks);
    kept.set(failedPicks, before + 1), kept.save();
    auto notice = std::make_shared<GenericModalData>(translate("common", "alert"),
                                                     before >= many ? translate("settings", "change-image.error-kind")
                                                     : purpose == For::User
                                                         ? translate("settings", "change-image.error-change-first")
                                                         : translate("guilds", "change-image.error-change-first"),
                                                     true);
    notice->addButton("ok", translate("common", "ok"));
    (void)UIManager::instance()->openGenericPopup(notice);
}

}
