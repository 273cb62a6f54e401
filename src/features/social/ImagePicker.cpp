#include "features/social/ImagePicker.h"

#include <fstream>

#include "core/text/Translation.h"
#include "engine/async/Background.h"
#include "engine/device/PlayersFiles.h"
#include "engine/files/Preferences.h"
#include "engine/picture/Image.h"
#include "engine/text/PlainText.h"
#include "features/social/profile/PictureSection.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ImagePicker> imagePickerClass("ImagePicker");
static const char* const failedPicks =
    "_NUM_TIMES_ANDROID_PERMISSION_DENIED";                     // since the last picture; the name is old
static constexpr std::uintmax_t largestPictureFile = 80 << 20;  // bytes
static constexpr int mostPoints = 110'000'000;                  // phones have that many; for a moment they need 1 GB
static constexpr float shownSide = 1024;    // points of the shorter side, so that a quarter of it still is sharp
static constexpr float longestSide = 8192;  // points of a panorama: graphics cards take no wider pictures

// Upright, and small enough to be shown.
static Texture2D readPhoto(const std::filesystem::path& path) {
    if (std::filesystem::file_size(path) > largestPictureFile) throw std::runtime_error("too large a picture");
    std::ifstream file(path, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    Image photo = decodeImage(bytes, mostPoints);
    const auto [shorter, longer] = std::minmax({float(photo.width), float(photo.height)});
    const float scale = std::min(shownSide / shorter, longestSide / longer);
    if (scale < 1)
        photo = *createReadableTexture(photo, std::max(int(float(photo.width) * scale), 1),
                                       std::max(int(float(photo.height) * scale), 1));
    return std::make_shared<const Image>(turnedUpright(std::move(photo), photoOrientation(bytes)));
}

static Promise<Texture2D> askForSection(const Texture2D& photo) {
    const PictureSectionModal::LoadData question{photo, ImagePicker::size, {}};
    return loadWindow(pictureSectionModal, question).then(detached([section = question.result](const Ref<UIView>&) {
        return section;
    }));
}

Promise<Texture2D> ImagePicker::pick(For purpose) {
    return world()
        .part<PictureGallery>()
        .choose()
        .then(this,
              [this](const std::filesystem::path& path) {
                  if (path.empty()) return Promise<Texture2D>::resolved(nullptr);
                  return inBackground(world(), [path] { return readPhoto(path); }).then(this, askForSection);
              })
        .then(this,
              [this](const Texture2D& picture) {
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
                                picture ? picked.resolve(picture) : picked.reject(std::runtime_error("no picture"));
                            })
                      .ifPossible();
              })
        .ifPossible();
    return picked;
}

// A player for whom it fails again and again reads a longer explanation.
void ImagePicker::tellFailure(For purpose) {
    constexpr int many = 2;
    auto& kept = world().part<Preferences>();
    const int before = kept.number(failedPicks);
    kept.set(failedPicks, before + 1), kept.save();
    auto notice = std::make_shared<GenericModalData>(translate("common", "alert"),
                                                     before >= many ? translate("settings", "change-image.error-change")
                                                     : purpose == For::User
                                                         ? translate("settings", "change-image.error-change-first")
                                                         : translate("guilds", "change-image.error-change-first"),
                                                     true);
    notice->addButton("ok", translate("common", "ok"));
    (void)UIManager::instance()->openGenericPopup(notice);
}

}
