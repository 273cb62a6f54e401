/*
 * Gives testers switches for pictures and films of a hole: what is drawn, and where the cameras
 * stand. The actions flip or set values that live outside the menu, in the managers, the hole or
 * the player's client settings, so they still hold when the menu has closed. Each answers with a
 * text about the new state, and input that it can't use is thrown as an exception with a message
 * for the tester. addPictureButtons registers them under the heading and the condition that its
 * caller gives.
 */
#include "account/UserServiceApi.h"
#include "camera/GolfCameraManager.h"
#include "core/services/ServiceLocator.h"
#include "debug/DebugButtons.h"
#include "models/User.h"
#include "physics/course/CourseManager.h"
#include "play/ui/BaseGameStateUI.h"
#include "presentation/effects/Flag.h"
#include "presentation/rendering/GolfRenderQualityManager.h"

namespace Game {

namespace {

using Said = Promise<std::string>;

// Shots are then filmed without the panels around them.
Said hidePanels(const std::string&) {
    // A reference into the player's settings, so the flip below changes the setting itself.
    bool& hides = player().clientSettings->toggleGameplayUI;
    // Panels that are hidden right now would not come back by the setting alone, so they are shown
    // before it is switched off.
    if (hides) GameplayLayer::setVisible(true);
    hides = !hides;
    return Said::resolved(hides ? "Gone while a ball flies, in practice, tournaments and battles" : "They stay");
}

// For pictures of the whole hole. The back key still leads out.
Said hideExit(const std::string&) {
    bool& hides = player().clientSettings->toggleExitUI;
    hides = !hides;
    return Said::resolved(hides ? "Gone from the next hole for testers on" : "There on the next hole for testers");
}

Said followTuning(const std::string&) {
    bool& follows = GolfCameraManager::instance()->allowCameraTuning;
    follows = !follows;
    return Said::resolved(follows ? "It takes its place anew in each picture" : "It stands where the swing began");
}

// Where the cameras of swing, putt and aim stand, or how wide they look.
Said placeCamera(const std::string& text) {
    auto& tuning = GolfCameraManager::tuning();
    // Set before the text is read, because both the return to the usual places and a new place
    // need it.
    GolfCameraManager::instance()->triggerCameraUpdate = true;
    TesterWords words(text);
    const std::string which = words.word();
    if (which.empty()) {
        tuning = {};
        return Said::resolved("All stand as usual");
    }
    // Pointers into the shared tuning, so the code below can check and write whichever camera was
    // named without a case for each.
    const struct Camera {
        std::string_view name;
        int* degrees;
        Vec3* offset;  // none: it always stands in the same place
    } cameras[] = {{"swing", &tuning.SWING_CAMERA_FOV, &tuning.SWING_CAMERA_OFFSET_VEC},
                   {"putt", &tuning.PUTTING_CAMERA_FOV, &tuning.PUTTING_CAMERA_OFFSET_VEC},
                   {"aim", &tuning.AIMING_CAMERA_FOV, nullptr}};
    const auto* camera = std::ranges::find(cameras, std::string_view(which), &Camera::name);
    // The comparison is exact, and a name that isn't in the table ends here before any figure has
    // changed.
    if (camera == std::end(cameras))
        throw std::invalid_argument("There is no \"" + which + "\", only swing, putt, aim");
    Vec3 offset = camera->offset ? *camera->offset : Vec3(0);
    // The figures are read in the order height, distance back, degrees: "swing 4 20 44" gives y 4,
    // z 20 and 44 degrees. Aim has no offset, so its first figure is the degrees, as in "aim 60".
    // The present values are the fallbacks, and x stays as it is.
    if (camera->offset) offset.y = words.number(offset.y), offset.z = words.number(offset.z);
    const int degrees = words.number(*camera->degrees);
    constexpr int narrowest = 5, widest = 150;
    constexpr float farthest = 500;
    // All checks come before the first write, so "swing 4 20 200" is refused for its degrees and
    // leaves the offset alone too.
    if (degrees < narrowest || degrees > widest) throw std::invalid_argument("It sees from 5 to 150 degrees");
    if (std::max(std::abs(offset.y), std::abs(offset.z)) > farthest) throw std::invalid_argument("At most 500 feet");
    *camera->degrees = degrees;
    if (camera->offset) *camera->offset = offset;
    return Said::resolved("Seen as soon as it films");
}

// Puts one camera at a fixed offset from the ball, or takes it away when the text is empty.
Said filmFromBeside(const std::string& text) {
    auto& camera = GolfCameraManager::instance()->uaCamera;
    // Comes first, so a text that is refused below also ends the earlier placing.
    camera.reset();
    if (TesterWords(text).word().empty()) return Said::resolved("Shots are filmed as usual");
    TesterWords words(text);
    // Declared one after the other, because each call takes the next figure and x, y and z have to
    // be read in that order.
    const float x = words.number(0.0f), y = words.number(0.0f), z = words.number(0.0f);
    constexpr float nearest = 1, farthest = 500;
    // The limits are for the straight distance and not for each figure: "30 10 0" is about 31.6
    // feet away.
    const float distance = glm::length(Vec3(x, y, z));
    if (distance < nearest || distance > farthest) throw std::invalid_argument("From 1 to 500 feet away");
    camera = GolfCameraManager::UACamera{.offset = {x, y, z}};
    return Said::resolved("One camera films each shot, " + numberText(distance) + " feet from the ball");
}

// Shaders that know the keyword are made anew with it, or without.
Said switchKeyword(const std::string& text) {
    const std::string keyword = TesterWords(text).word();
    const auto isOfName = [](unsigned char letter) {
        return std::isupper(letter) || std::isdigit(letter) || letter == '_';
    };
    // The first letter must be a capital, so "2B" and "_B" are refused, as is an empty text. The
    // casts are needed because the functions for letters don't take negative values.
    if (keyword.empty() || !std::isupper(static_cast<unsigned char>(keyword[0])) ||
        !std::ranges::all_of(keyword, isOfName))
        throw std::invalid_argument("Write a keyword in capital letters above");
    auto& quality = *GolfRenderQualityManager::instance();
    // Gives the number after a family's name, or -1 if the keyword is of another family or no
    // number follows: for "B2" it is 2 with "B" and -1 with "STRESS".
    const auto number = [&](std::string_view family) {
        return keyword.starts_with(family) ? readNumber<int>(keyword.substr(family.size())).value_or(-1) : -1;
    };
    // The families are tried in turn, and a later one is asked only if those before it returned
    // nothing. The order matters, since each of these calls may switch something.
    std::optional<bool> isOn = quality.toggleShaderFeatureAB(number("B"));
    if (!isOn) isOn = quality.toggleShaderStressTest(number("STRESS"));
    if (!isOn) isOn = quality.toggleShaderLITE(keyword);
    const std::string meaning = *isOn ? PictureTrial::meaningOf(keyword) : "";
    return Said::resolved(keyword + (*isOn ? " is on" : " is off") + (meaning.empty() ? "" : ": " + meaning));
}

Said mapTones(const std::string&) {
    auto& quality = *GolfRenderQualityManager::instance();
    quality.setEnableToneMapping(!quality.EnableToneMapping());
    // Read back from the manager, so the answer tells what is now set there.
    return Said::resolved(quality.EnableToneMapping() ? "They do, within some seconds" : "All is as bright as it is");
}

Said drawBorders(const std::string&) {
    auto* courses = CourseManager::instance();
    // There may be no course, no hole or no borders. Each of these gives null and the same
    // message.
    BoundaryManager* borders =
        courses && courses->CurrentHole ? courses->CurrentHole->HoleBoundaryManager.get() : nullptr;
    if (!borders) throw std::runtime_error("There is no hole");
    borders->RenderBounds = !borders->RenderBounds;
    return Said::resolved(borders->RenderBounds ? "They lie on the ground" : "They are gone");
}

// For comparing pictures: what is left out by one letter comes back with it.
Said changePicture(const std::string& letters) {
    auto& quality = *GolfRenderQualityManager::instance();
    auto& shadows = *GolfShadowManager::instance();
    const struct {
        char letter;
        bool isOut;
        // Takes true for "left out" in every row. The shadows are stored the other way round, as
        // enabled, so their row negates both the reading and the writing.
        std::function<void(bool)> leaveOut;
    } parts[] = {{'t', quality.hideTrees(), [&](bool isOut) { quality.setHideTrees(isOut); }},
                 {'m', quality.hideMirror(), [&](bool isOut) { quality.setHideMirror(isOut); }},
                 {'s', !shadows.EnableRealtimeShadow(), [&](bool isOut) { shadows.setEnableRealtimeShadow(!isOut); }},
                 {'l', quality.enableLiteShaders(), [&](bool isOut) { quality.setEnableLiteShaders(isOut); }},
                 {'w', quality.enableTrailHardLimit(), [&](bool isOut) { quality.setEnableTrailHardLimit(isOut); }}};
    // One unknown letter refuses the whole text, before anything has changed.
    if (letters.empty() || letters.find_first_not_of("tmslwr") != letters.npos)
        throw std::invalid_argument("Write one or more of these letters above");
    const bool isReset = letters.find('r') != letters.npos;
    if (isReset) quality.turnOffDebugSettings();
    std::string changed;
    for (const auto& part : parts) {
        // A named part changes sides and the others stay. With the trees out, "tw" brings them
        // back and leaves out w, so the answer is "Changed: w". An r overrides the letters beside
        // it: "rt" resets all and leaves out nothing.
        const bool isOut = !isReset && part.isOut != (letters.find(part.letter) != letters.npos);
        // Also called for parts that don't change. After an r this is what brings the flag's shade
        // back, which belongs to another manager.
        part.leaveOut(isOut);
        if (isOut) changed += part.letter;
    }
    return Said::resolved(changed.empty() ? "All is as usual" : "Changed: " + changed);
}

}

// The caller's condition goes to each button, so they appear and vanish together.
void addPictureButtons(DebugButtons& testers, const std::string& heading, const std::function<bool()>& isWanted) {
    testers.add(heading, {"Panels while a ball flies, or none", hidePanels}, isWanted);
    testers.add(heading, {"Way out of a hole for testers, or none", hideExit}, isWanted);
    testers.add(heading, {"The swing's camera follows its figures, or not", followTuning}, isWanted);
    testers.add(heading,
                {"Camera of swing, putt or aim, such as swing 4 20 44 (feet up and back, degrees)", placeCamera},
                isWanted);
    testers.add(heading, {"Film shots from beside the ball, such as 30 10 0 (feet; without: as usual)", filmFromBeside},
                isWanted);
    testers.add(
        heading,
        {"Keywords of shaders, such as B2 (B0 to B4: as others see it; STRESS0 to STRESS4: more work)", switchKeyword},
        isWanted);
    testers.add(heading, {"Lines around what counts on the hole, or none", drawBorders}, isWanted);
    testers.add(heading, {"Eyes get used to the light, or not", mapTones}, isWanted);
    testers.add(heading,
                {"Picture without: t trees, m mirrors, s the flag's shade, l fine shaders, w widths of the ball's line "
                 "(r: as usual)",
                 changePicture},
                isWanted);
}

}
