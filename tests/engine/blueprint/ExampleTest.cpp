/*
 * Writes blueprint texts into a data folder, loads them by name, instantiates them, and checks the
 * nodes, components and events that result. Each component struct lists its fields, events and
 * methods in a static describe, under the names that a text may use; a ComponentClass constant
 * gives the struct the name that stands in the text. A reference is then filled from the element
 * that bears the field's name, or from a path written in the text. The components mostly just
 * store values or count calls, so a test raises an event itself and reads the count or log
 * afterwards. The fixture owns the folder and the world that these steps share.
 */
#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/States.h"
#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/math/Curve.h"
#include "engine/math/Palette.h"
#include "engine/physics/ColliderComponents.h"

// Whole files as artists write them: a modal, a list, a widget that needs no code, a piece of the course. The
// components beside them have the members that such files fill, and nothing else.
using namespace engine;

namespace {

// The two colors come from properties on the "+" line. No property sets the references: each takes
// the element whose name equals the field's name, and a Ref to a component type takes that
// component of the element.
struct ModalCard : Component {
    Color standardTitleColor, warningTitleColor;
    Ref<Label> titleText, messageText;
    Ref<Node> horizontalButtonGroup, verticalButtonGroup;
    Ref<Button> facebookButton, appleButton;
    static void describe(Fields<ModalCard>& f) {
        f("standardTitleColor", &ModalCard::standardTitleColor), f("warningTitleColor", &ModalCard::warningTitleColor);
        f("titleText", &ModalCard::titleText), f("messageText", &ModalCard::messageText);
        f("horizontalButtonGroup", &ModalCard::horizontalButtonGroup),
            f("verticalButtonGroup", &ModalCard::verticalButtonGroup);
        f("facebookButton", &ModalCard::facebookButton), f("appleButton", &ModalCard::appleButton);
    }
};
struct GrowCard : Component {
    Ref<Node> card;  // of the modal that the file extends
    static void describe(Fields<GrowCard>& f) { f("card", &GrowCard::card); }
};

struct ScrollItem {
    // Names another blueprint without building it. The text gives just the name, and the test
    // calls instantiate on it when it wants a row.
    BlueprintRef blueprint;
    static void describe(Fields<ScrollItem>& f) { f("blueprint", &ScrollItem::blueprint); }
};
// A plain struct inside a component: it has its own describe but no ComponentClass, as it is
// filled by an indented line that starts with the field's name and can't be added to an element by
// itself.
struct ScrollSettings {
    float duration = 0;
    static void describe(Fields<ScrollSettings>& f) { f("duration", &ScrollSettings::duration); }
};
// The enumerators are the very words of the text, as in orientation=vertical. The adapter starts
// as horizontal, so reading vertical later proves that the word was applied.
enum class Orientation { horizontal, vertical };
struct ScrollAdapter : Component {
    Orientation orientation = Orientation::horizontal;
    std::vector<ScrollItem> scrollItems;
    ScrollSettings scrollSettings;
    static void describe(Fields<ScrollAdapter>& f) {
        f("orientation", &ScrollAdapter::orientation), f("scrollItems", &ScrollAdapter::scrollItems);
        f("scrollSettings", &ScrollAdapter::scrollSettings);
    }
};
// Has nothing to fill, so it needs no describe, just a registered name that a "+" line can give.
struct ScrollSnap : Component {};
struct VipList : Component {
    Ref<ScrollAdapter> scrollAdapter;
    Ref<Node> noChallengesText;
    // A "state" line named after one of these events is entered when the event is raised, so the
    // list switches its looks without a method for it.
    Event<> onNoChallenges, onHasChallenges;
    int historyPresses = 0;
    void onHistoryPress() { ++historyPresses; }
    static void describe(Fields<VipList>& f) {
        f("scrollAdapter", &VipList::scrollAdapter), f("noChallengesText", &VipList::noChallengesText);
        f.event("onNoChallenges", &VipList::onNoChallenges), f.event("onHasChallenges", &VipList::onHasChallenges);
        f.method("onHistoryPress", &VipList::onHistoryPress);
    }
};
struct WebPicture : Component {};
struct StatLabels {
    Ref<Label> statNameLabel, statValueLabel;
    static void describe(Fields<StatLabels>& f) {
        f("statNameLabel", &StatLabels::statNameLabel), f("statValueLabel", &StatLabels::statValueLabel);
    }
};
struct VipItem : Component {
    Ref<Graphic> progressImage;
    Ref<Label> statusTagLabel, titleLabel, vipNames, timeLeftLabel, progressPercent;
    Ref<WebPicture> image, difficulty;
    Ref<Node> growl, timeLeftContainer;
    // Each child of the element "statRefs" becomes one entry, and the two labels of an entry are
    // looked up below that child. This is why both stat buttons can use the same label names.
    std::vector<StatLabels> statRefs;
    // tappedStat starts at -1 because 0 is a valid argument of onTapStat, so "not tapped" stays
    // distinct from "first stat tapped".
    int views = 0, tappedStat = -1;
    void onViewEventBtn() { ++views; }
    void onTapStat(int which) { tappedStat = which; }
    static void describe(Fields<VipItem>& f) {
        f("progressImage", &VipItem::progressImage), f("statusTagLabel", &VipItem::statusTagLabel),
            f("titleLabel", &VipItem::titleLabel);
        f("vipNames", &VipItem::vipNames), f("timeLeftLabel", &VipItem::timeLeftLabel),
            f("progressPercent", &VipItem::progressPercent);
        f("image", &VipItem::image), f("difficulty", &VipItem::difficulty), f("growl", &VipItem::growl);
        f("timeLeftContainer", &VipItem::timeLeftContainer), f("statRefs", &VipItem::statRefs);
        f.method("onViewEventBtn", &VipItem::onViewEventBtn), f.method("onTapStat", &VipItem::onTapStat);
    }
};
struct VipRow : Component {
    // Filled from the children of the element "rowItems", in order: one card in VipSingle, two in
    // VipPair.
    std::vector<Ref<VipItem>> rowItems;
    static void describe(Fields<VipRow>& f) { f("rowItems", &VipRow::rowItems); }
};

struct StateSounds : Component {
    std::string enterSound, exitSound;
    static void describe(Fields<StateSounds>& f) {
        f("enterSound", &StateSounds::enterSound), f("exitSound", &StateSounds::exitSound);
    }
};
struct ShowOptions {
    bool allowInputUntilInvisible = false;
    static void describe(Fields<ShowOptions>& f) {
        f("allowInputUntilInvisible", &ShowOptions::allowInputUntilInvisible);
    }
};
struct ShowEvents {
    Event<> onVisible;
    static void describe(Fields<ShowEvents>& f) { f.event("onVisible", &ShowEvents::onVisible); }
};
// Every "delayedEvents" line in the text appends one entry. The delay is only stored here; no code
// in the struct waits for it.
struct LateEvent {
    float delay = 0;
    Event<> callback;
    static void describe(Fields<LateEvent>& f) {
        f("delay", &LateEvent::delay), f.event("callback", &LateEvent::callback);
    }
};
enum class StartBehavior { OnState, PlayAutomatically };
struct ShowManager : Component {
    StartBehavior startBehavior = StartBehavior::OnState;
    ShowOptions options;
    ShowEvents visibilityEvents;
    std::vector<LateEvent> delayedEvents;
    // A log of the methods called, each name followed by a space, so one comparison checks which
    // ran, how often and in what order: On and then Off give "On Off ".
    std::string calls;
    void On() { calls += "On "; }
    void Off() { calls += "Off "; }
    void Show(bool isShown) { calls += isShown ? "Show " : "Hide "; }
    // Shares its name with Fade::SetOn on purpose. On an element with both components,
    // "card.SetOn" is refused as ambiguous, while "card.SampleFade.SetOn" picks one.
    void SetOn() { calls += "SetOn "; }
    static void describe(Fields<ShowManager>& f) {
        f("startBehavior", &ShowManager::startBehavior), f("options", &ShowManager::options);
        f("visibilityEvents", &ShowManager::visibilityEvents), f("delayedEvents", &ShowManager::delayedEvents);
        f.method("On", &ShowManager::On), f.method("Off", &ShowManager::Off), f.method("Show", &ShowManager::Show);
        f.method("SetOn", &ShowManager::SetOn);
    }
};
enum class Ease { linear, inCubic, custom };
// Can be filled in two ways: with dotted names on the component's own line, as in
// onParameters.duration=0.25, or on an indented line that starts with onParameters. Fields that
// the text leaves out keep the defaults below.
struct Motion {
    float duration = 1;
    Vec3 startScale{1}, endScale{1};
    Ease easeMethod = Ease::linear;
    // Written as position:value pairs. "0:0,0.6:1.12,1:1" rises past 1 to 1.12 at 0.6 and settles
    // at 1.
    Curve easeCurve;
    static void describe(Fields<Motion>& f) {
        f("duration", &Motion::duration), f("startScale", &Motion::startScale), f("endScale", &Motion::endScale);
        f("easeMethod", &Motion::easeMethod), f("easeCurve", &Motion::easeCurve);
    }
};
struct Fade : Component {
    Ref<CanvasGroup> canvasGroup;
    Motion onParameters, offParameters;
    int sets = 0;
    void SetOn() { ++sets; }
    static void describe(Fields<Fade>& f) {
        // Optional, because SampleFade also sits on elements that list no CanvasGroup, such as the
        // widget's hint. Where the same node has one, the reference finds it without being named
        // in the text.
        f.optional("canvasGroup", &Fade::canvasGroup), f("onParameters", &Fade::onParameters),
            f("offParameters", &Fade::offParameters);
        f.method("SetOn", &Fade::SetOn);
    }
};
struct Grow : Component {
    Motion onParameters, offParameters;
    static void describe(Fields<Grow>& f) {
        f("onParameters", &Grow::onParameters), f("offParameters", &Grow::offParameters);
    }
};
struct Burst : Component {
    int count = 0, plays = 0;
    Color color;
    void play() { ++plays; }
    static void describe(Fields<Burst>& f) {
        f("count", &Burst::count), f("color", &Burst::color), f.method("play", &Burst::play);
    }
};

struct Drawn : Component {
    std::string mesh, material;
    static void describe(Fields<Drawn>& f) { f("mesh", &Drawn::mesh), f("material", &Drawn::material); }
};
// This describe hides the one of Drawn, so it has to pull in the base's fields through inherit;
// otherwise mesh and material would not be known for a SampleCloth.
struct Cloth : Drawn {
    static void describe(Fields<Cloth>& f) { f.inherit<Drawn>(); }
};
// The field names are capitalized because they must equal the element names in the text. A name
// that occurs twice below the component is an error, not a choice of the first.
struct FlagPlaces : Component {
    Ref<Node> Top, FlagBottom, FlagShadowBottom, GroundLevel, Bottom;
    static void describe(Fields<FlagPlaces>& f) {
        f("Top", &FlagPlaces::Top), f("FlagBottom", &FlagPlaces::FlagBottom),
            f("FlagShadowBottom", &FlagPlaces::FlagShadowBottom);
        f("GroundLevel", &FlagPlaces::GroundLevel), f("Bottom", &FlagPlaces::Bottom);
    }
};
struct Shadow : Component {
    std::string material;
    bool orthographic = false;
    float orthographicSize = 0;
    static void describe(Fields<Shadow>& f) {
        f("material", &Shadow::material), f("orthographic", &Shadow::orthographic),
            f("orthographicSize", &Shadow::orthographicSize);
    }
};
struct FlagOnGreen : Component {
    float windDamping = 0;
    Ref<Node> animatedFlagRoot;
    // Takes the children of the like-named node in the order of the text, so entry 3 is the piece
    // with mesh flag/cloth-3.
    std::vector<Ref<Cloth>> animatedFlagRenderers;
    Ref<Drawn> flagPoleRenderer, ferruleRenderer;
    Ref<MeshCollider> flagPoleCollider;
    Ref<FlagPlaces> flagModelLocations;
    Ref<Shadow> shadowNegation;
    static void describe(Fields<FlagOnGreen>& f) {
        f("windDamping", &FlagOnGreen::windDamping), f("animatedFlagRoot", &FlagOnGreen::animatedFlagRoot);
        f("animatedFlagRenderers", &FlagOnGreen::animatedFlagRenderers),
            f("flagPoleRenderer", &FlagOnGreen::flagPoleRenderer);
        f("ferruleRenderer", &FlagOnGreen::ferruleRenderer), f("flagPoleCollider", &FlagOnGreen::flagPoleCollider);
        f("flagModelLocations", &FlagOnGreen::flagModelLocations), f("shadowNegation", &FlagOnGreen::shadowNegation);
    }
};

// Names that the game's own classes have; "Sample" keeps them apart from those.
const ComponentClass<ModalCard> modalCard("SampleModalController");
// The string is what a text writes after "+" or at the start of an element's line. The constants
// are not mentioned again, but the texts depend on them: without one, its name would be an unknown
// word.
const ComponentClass<GrowCard> growCard("SampleGrowModal");
const ComponentClass<ScrollAdapter> scrollAdapter("SampleScrollAdapter");
const ComponentClass<ScrollSnap> scrollSnap("SampleScrollSnap");
const ComponentClass<VipList> vipList("SampleVipList");
const ComponentClass<WebPicture> webPicture("SampleWebImage");
const ComponentClass<VipItem> vipItem("SampleVipItem");
const ComponentClass<VipRow> vipRow("SampleVipRow");
const ComponentClass<StateSounds> stateSounds("SampleStateSounds");
const ComponentClass<ShowManager> showManager("SampleTweenManager");
const ComponentClass<Fade> fade("SampleFade");
const ComponentClass<Grow> grow("SampleScale");
const ComponentClass<Burst> burst("SampleBurst");
const ComponentClass<Drawn> drawn("SampleRenderer");
const ComponentClass<Cloth> cloth("SampleCloth");
const ComponentClass<FlagPlaces> flagPlaces("SampleFlagPlaces");
const ComponentClass<Shadow> shadow("SampleShadow");
const ComponentClass<FlagOnGreen> flagOnGreen("SampleFlag");

// Indentation makes the tree, which is why these are raw strings. A "+" line adds a component to
// the element above it; other lines hold a kind, an optional name and then properties. The root's
// kind, Modal, is the one being extended, and the lines below add to it.
constexpr std::string_view modalText = R"(Modal
  + SampleModalController  standardTitleColor=ink warningTitleColor=hazard
  + SampleGrowModal
  Heading titleText  textAlign=center
  Body messageText  textAlign=center
  Node horizontalButtonGroup  size=fill,fit layout=row gap=24 align=center
  Node verticalButtonGroup  size=fill,fit layout=column
  SecondaryButton facebookButton  active=false icon=icons/friends
  SecondaryButton appleButton  active=false icon=icons/device
)";

// One text with several blueprints, parted by blank lines. The first is what loading by file name
// gives; the rest are reached by name, and may be used before they are defined, as ChallengeCard
// is. An onClick without a target goes to the component of the enclosing blueprint that has the
// method: onHistoryPress to the list, onTapStat(1) to the card around the stat button.
constexpr std::string_view listText = R"(SampleVipList  at=fill
  Scroll scrollAdapter  at=fill sample=VipPair*6
    + SampleScrollAdapter  orientation=vertical
      scrollItems  blueprint=VipSingle
      scrollItems  blueprint=VipPair
      scrollSettings  duration=0.2
    + SampleScrollSnap
  EmptyState noChallengesText  at=center active=false icon=icons/flag text=tournaments.vip.none
  QuietButton  at=topRight text=tournaments.vip.history onClick=onHistoryPress
  state onNoChallenges  noChallengesText.active=true scrollAdapter.active=false
  state onHasChallenges

Node VipSingle  size=fill,560
  + SampleVipRow
  Node rowItems  at=fill layout=row
    ChallengeCard

Node VipPair  size=fill,420
  + SampleVipRow
  Node rowItems  at=fill layout=row gap=24
    ChallengeCard
    ChallengeCard

Card ChallengeCard  size=fill,fill
  + SampleVipItem  progressImage=progress.barFill statusTagLabel=statusTagImage.label
  + Button  onClick=onViewEventBtn
  SampleWebImage image  at=fill
  SampleWebImage difficulty  at=topLeft size=72,72
  Badge growl  at=topRight margin=-8 text=common.new
  Badge statusTagImage  at=bottomLeft sample="FEATURED"
  Title titleLabel  sample="Links Master"
  Caption vipNames  sample="Robin"
  Node timeLeftContainer  size=fit,48
    TimerPill timeLeftLabel  sample="2D 4H"
  Node statRefs  size=fill,fit layout=row gap=16
    StatButton  onClick=onTapStat(0)
    StatButton  onClick=onTapStat(1)
  ProgressBar progress
  Caption progressPercent  sample="60%"

Node StatButton  size=fill,96 layout=column
  + Button
  Caption statNameLabel  sample="Players"
  Title statValueLabel  sample="1,204"
)";

// The handlers name a child and a method of one of its components, as in stars.play or
// hint.Show(true). Three elements have their own SampleTweenManager: the root, badge and hint.
// Each keeps a separate log, so a call that reached the wrong one would show.
constexpr std::string_view widgetText = R"(Card  at=center size=560,fit
  + CanvasGroup
  + SampleStateSounds  enterSound=popupEnter exitSound=popupExit
  + SampleTweenManager  startBehavior=PlayAutomatically options.allowInputUntilInvisible=true
    visibilityEvents  onVisible=stars.play
    delayedEvents  delay=0.4 callback=badge.On
    delayedEvents  delay=1.2 callback=hint.Show(true)
  + SampleFade  onParameters.duration=0.25 offParameters.duration=0.15
  + SampleScale
    onParameters  duration=0.5 startScale=0.6,0.6,1 easeMethod=custom easeCurve=0:0,0.6:1.12,1:1
    offParameters  duration=0.15 endScale=0.9,0.9,1 easeMethod=inCubic
  Node stars  at=center
    + SampleBurst  count=40 color=brass
  Heading  textAlign=center text=openMystery.new-card
  Badge badge  at=topRight text=common.new
    + SampleTweenManager
    + SampleScale
  Caption hint  text=openMystery.tap-to-close
    + SampleTweenManager
    + SampleFade
  PrimaryButton  text=common.ok onClick=Off
)";

// FlagCloth, defined last, sets what all four cloths share: inactive, with one material. Each use
// adds just its mesh. The shadow's node is turned by 90 degrees about x so that it looks straight
// down.
constexpr std::string_view courseText = R"(SampleFlag  windDamping=5
  Node animatedFlagRoot  position=0,6.2,0
    Node animatedFlagRenderers
      FlagCloth  mesh=flag/cloth-0
      FlagCloth  mesh=flag/cloth-1
      FlagCloth  mesh=flag/cloth-2
      FlagCloth  mesh=flag/cloth-3
  SampleRenderer flagPoleRenderer  layer=Flag mesh=flag/pole material=pole
  MeshCollider flagPoleCollider  layer=Flag mesh=flag/pole-hull material=FlagPin
  SampleRenderer ferruleRenderer  mesh=flag/ferrule material=metal
  Node flagModelLocations
    + SampleFlagPlaces
    Node Top  position=0,7,0
    Node FlagBottom  position=0,5.6,0
    Node FlagShadowBottom  position=0,5.4,0
    Node GroundLevel
    Node Bottom  position=0,-0.4,0
  Node shadowNegation  position=0,10,0 rotation=90,0,0
    + SampleShadow  material=shadow orthographic=true orthographicSize=4

SampleCloth FlagCloth  active=false material=flag-cloth
)";

// The order of the members matters, since C++ constructs them top down and destroys them bottom
// up. The folder comes from outer, world is configured with a path from that folder, and scope
// refers to world, so it must be made last and go first.
struct ExampleTest : testing::Test {
    World outer;
    Folder folder = outer.part<DataFolder>();
    World world{
        {.clock = std::make_shared<ManualClock>(), .contentFolders = {folder.at(""), "content", "build/content"}}};
    World::Scope scope{world};

    // Returns the whole message of the error, or an empty string if the text loads. The file is
    // named Wrong, hence the "Wrong.blueprint:2:" at the start of messages. Only BlueprintError is
    // caught; any other exception passes on and fails the test.
    std::string mistakesIn(std::string_view text) {
        try {
            make("Wrong", text);
            return "";
        } catch (const BlueprintError& error) {
            return error.what();
        }
    }
    // The name serves as file name and as key for loading, so the file must be written before the
    // load. Calling it again with the same name overwrites the earlier text.
    Node& make(const std::string& name, std::string_view text) {
        folder.write("blueprints/Blueprints/" + name + ".blueprint", text);
        return Blueprint::load(world, name)->instantiate();
    }
};

}

TEST_F(ExampleTest, AModalOwnsTheNamesOfWhatItExtends) {
    Node& root = make("ExampleModal", modalText);
    auto& modal = *root.get<ModalCard>();
    EXPECT_EQ(modal.warningTitleColor, Palette::hazard);
    EXPECT_TRUE(root.get<GrowCard>()->card);
    // An inactive element still fills its reference; only its active flag is off.
    EXPECT_FALSE(modal.facebookButton->node().isActive());
    // Elements added by the extending file don't become children of the root: they land in the
    // node "content" that the extended modal provides.
    EXPECT_EQ(modal.titleText->node().parent(), modal.verticalButtonGroup->parent());
    EXPECT_EQ(modal.titleText->node().parent()->name(), "content");
}

TEST_F(ExampleTest, AListHasTwoKindsOfRows) {
    Node& root = make("ExampleList", listText);
    auto& list = *root.get<VipList>();
    ASSERT_EQ(list.scrollAdapter->scrollItems.size(), 2u);
    EXPECT_EQ(list.scrollAdapter->scrollItems[0].blueprint->name(), "VipSingle");
    EXPECT_EQ(list.scrollAdapter->scrollSettings.duration, 0.2f);
    EXPECT_EQ(list.scrollAdapter->orientation, Orientation::vertical);
    // Enters the state of the same name, which shows the text and hides the scroll area.
    list.onNoChallenges();
    EXPECT_TRUE(list.noChallengesText->isActive());
    EXPECT_FALSE(list.scrollAdapter->node().isActive());
    // This state lists no settings, yet entering it leaves the other one, whose two changes are
    // undone. Both elements thus return to what their own lines say.
    list.onHasChallenges();
    EXPECT_FALSE(list.noChallengesText->isActive());
    EXPECT_TRUE(list.scrollAdapter->node().isActive());
    // The history button is the last child, because the state lines after it make no element.
    root.children().back()->findBelow<Button>(Inactive::Include)->onClick();
    EXPECT_EQ(list.historyPresses, 1);

    // Entry 1 is VipPair. The sample adapter has no code that builds rows, so the test
    // instantiates one under the root itself.
    auto& row = *list.scrollAdapter->scrollItems[1].blueprint.instantiate(&root).get<VipRow>();
    ASSERT_EQ(row.rowItems.size(), 2u);
    // Two cards from one blueprint, to show that references and calls stay within their own card.
    VipItem &first = *row.rowItems[0], &second = *row.rowItems[1];
    EXPECT_TRUE(first.progressImage && first.statusTagLabel && first.timeLeftLabel);
    EXPECT_EQ(first.titleLabel->text(), "");  // samples are for the preview
    ASSERT_EQ(second.statRefs.size(), 2u);
    EXPECT_TRUE(second.statRefs[1].statValueLabel);
    // The card's own Button counts as entry 0, so the stat buttons are entries 1 and 2. Entry 2
    // carries onTapStat(1), and tappedStat of this card alone becomes 1.
    second.node().findAllBelow<Button>()[2]->onClick();
    EXPECT_EQ(second.tappedStat, 1);
    EXPECT_EQ(first.tappedStat, -1);
    second.node().get<Button>()->onClick();
    EXPECT_EQ(second.views, 1);
}

TEST_F(ExampleTest, AWidgetNeedsNoCode) {
    Node& root = make("ExampleWidget", widgetText);
    auto& manager = *root.get<ShowManager>();
    EXPECT_EQ(manager.startBehavior, StartBehavior::PlayAutomatically);
    EXPECT_TRUE(manager.options.allowInputUntilInvisible);
    // Compares addresses: the reference has to be the very component on the root, not some other
    // canvas group.
    EXPECT_EQ(root.get<Fade>()->canvasGroup.get(), root.get<CanvasGroup>());
    EXPECT_EQ(root.get<Fade>()->offParameters.duration, 0.15f);
    EXPECT_EQ(root.get<Grow>()->onParameters.startScale, Vec3(0.6f, 0.6f, 1));
    EXPECT_NEAR(root.get<Grow>()->onParameters.easeCurve.at(0.6f), 1.12f, 1e-5f);
    // Raised by hand, since nothing in the sample manager would do it. The same holds for the two
    // callbacks below, which therefore run at once in spite of their delays of 0.4 and 1.2.
    manager.visibilityEvents.onVisible();
    EXPECT_EQ(root.child("stars")->get<Burst>()->plays, 1);
    ASSERT_EQ(manager.delayedEvents.size(), 2u);
    manager.delayedEvents[0].callback();
    manager.delayedEvents[1].callback();
    EXPECT_EQ(root.child("badge")->get<ShowManager>()->calls, "On ");
    // Show(false) would have logged "Hide ", so this also proves that the argument true arrived
    // from the text.
    EXPECT_EQ(root.child("hint")->get<ShowManager>()->calls, "Show ");
    // The last child is the button with onClick=Off. Without a target the call goes to the manager
    // on the root, not to that of badge or hint.
    root.children().back()->get<Button>()->onClick();
    EXPECT_EQ(manager.calls, "Off ");
}

TEST_F(ExampleTest, APieceOfTheCourseStandsInTheWorld) {
    auto& flag = *make("ExampleFlag", courseText).get<FlagOnGreen>();
    ASSERT_EQ(flag.animatedFlagRenderers.size(), 4u);
    EXPECT_EQ(flag.animatedFlagRenderers[3]->mesh, "flag/cloth-3");
    EXPECT_EQ(flag.animatedFlagRenderers[3]->material, "flag-cloth");  // of the piece
    EXPECT_FALSE(flag.animatedFlagRenderers[3]->node().isActive());
    EXPECT_EQ(flag.flagPoleRenderer->node().layerTitle(), "Flag");
    EXPECT_EQ(flag.flagPoleCollider->mesh, "flag/pole-hull");
    EXPECT_EQ(flag.flagModelLocations->Top->position(), Vec3(0, 7, 0));
    EXPECT_TRUE(flag.shadowNegation->orthographic);
    // A quarter turn about x points forward along negative y. The rotation is computed in floating
    // point, hence a tolerance instead of equality.
    EXPECT_NEAR(flag.shadowNegation->node().forward().y, -1, 1e-5f);
}

TEST_F(ExampleTest, EventsReachElementsComponentsAndStates) {
    // A comma parts two handlers that run on one click. The first names its component because both
    // components of card have SetOn; "card.On" needs no such name, as only the manager has On.
    // Dotted paths in a state reach elements further down. The hint's text shows that "//" within
    // quotes is text, while outside them it starts a comment.
    Node& root = make("ExampleEvents", R"(Node
  Button first  onClick=card.SampleFade.SetOn,card.state(selected)
  Button second  onClick=card.On
  Card card
    + SampleTweenManager
    + SampleFade
    state selected  heading.label.text="Chosen" heading.label.color=brass color=ink
    Node heading
      Label label
    Badge hint  text="a b // c"   // a comment
)");
    Node& card = *root.child("card");
    EXPECT_EQ(card.child("hint")->findBelow<Label>()->text(), "a b // c");
    root.child("first")->get<Button>()->onClick();
    EXPECT_EQ(card.get<Fade>()->sets, 1);
    // Still empty, so the click called SetOn of the fade and left the manager's method of the same
    // name alone.
    EXPECT_EQ(card.get<ShowManager>()->calls, "");
    EXPECT_EQ(card.get<States>()->current(), "selected");
    EXPECT_EQ(card.child("heading/label")->get<Label>()->color(), Palette::brass);
    root.child("second")->get<Button>()->onClick();
    EXPECT_EQ(card.get<ShowManager>()->calls, "On ");
}

// Also what no function sets: an edge is painted, a layout makes room.
TEST_F(ExampleTest, AStateIsSeenWhateverItSays) {
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 108, .height = 192});
    // The device must be in use before the first frame is drawn, because the pixels are read back
    // from it.
    world.part<Graphics>().use(device);
    Node& canvas = Node::create("canvas");
    canvas.add<Canvas>();
    // Written and loaded without make, because the root has to be instantiated under a canvas to
    // be laid out and drawn.
    folder.write("blueprints/Blueprints/Board.blueprint", R"(Node  at=fill
  Node board  at=fill
    + Face  color=ink
    state edged  outline=300 outlineColor=paper
  Node column  at=top size=100,fit layout=column
    Node row  size=fill,fit
      + LayoutElement  minHeight=50
      state open  minHeight=400
)");
    Node& made = Blueprint::load(world, "Board")->instantiate(&canvas);
    // Draws a fresh frame on each call, so it sees the state set just before. The pixel is 10 from
    // the left and halfway down the 192 rows, where the wide outline covers it; ink gives a low
    // first channel and paper a high one.
    auto edge = [&] {
        device->clear({0, 0, 0, 1});
        world.frame();
        return device->read().at(10, 96)[0];
    };
    EXPECT_LT(edge(), 100);
    setState(*made.child("board"), "edged");
    EXPECT_GT(edge(), 200);
    const Element& column = *Element::of(made.child("column"));
    // The column fits its content, so its height is the row's minimum of 50. The state raises that
    // to 400, which reaches the column only with the next frame.
    EXPECT_EQ(column.height(), 50);
    setState(*made.child("column/row"), "open");
    world.frame();
    EXPECT_EQ(column.height(), 400);
}

// One wrong word is one message, and hides none of the others.
TEST_F(ExampleTest, MistakesDoNotHideEachOther) {
    EXPECT_EQ(mistakesIn("SampleVipList\n"
                         "  Scrol scrollAdapter  sise=3\n"
                         "    Label odd  textSize=big\n"
                         "  EmptyState noChallengesText  icon=icons/nothing-like-it\n"
                         "  QuietButton  onClick=scrollAdapter.next\n"),
              "Wrong.blueprint:2: unknown kind \"Scrol\"; did you mean \"Scroll\"?\n"
              "Wrong.blueprint:3: odd.textSize: \"big\" does not fit; expected a number\n"
              "Wrong.blueprint:4: noChallengesText.icon: there is no picture \"icons/nothing-like-it\"");
    // Helpers for the cases below. Circle contains Wrong, the name under which mistakesIn saves
    // its text, so a Wrong that contains Circle closes the loop.
    folder.write("blueprints/Blueprints/Broken.blueprint", "Node\n  Label a  textSize=big\n");
    folder.write("blueprints/Blueprints/Circle.blueprint", "Node\n  Wrong\n");
    struct Case {
        std::string text, expected;
    };
    for (auto& [text, expected] :
         {Case{"Node\n  Broken\n  Label b  lines=x\n",
               "Broken.blueprint:2: a.textSize: \"big\" does not fit; expected a number\nWrong.blueprint:3: b.lines"},
          {"Node\n  Circle\n", "the blueprint contains itself"},
          {"Node\n  Button  onClick=card.SetOn\n  Card card\n    + SampleTweenManager\n    + SampleFade\n",
           ":2: Button.onClick: both SampleTweenManager and SampleFade of \"card\" have a method \"SetOn\""},
          {"Node\n  Badge\n    Label inside\n", ":3: \"Badge\" takes no elements inside"},
          {"Node\n  AudioSource  clip=no/such\n", "there is no sound \"no/such\""},
          {"Node\n  Button  onClick=card.state(selectd)\n  Card card\n    state selected  color=ink\n",
           "no state \"selectd\"; did you mean \"selected\"?"},
          {"SampleFlagPlaces\n  Node Top\n  Node FlagBottom\n  Node FlagShadowBottom\n  Node GroundLevel\n  Node one\n "
           "   Node Bottom\n  Node two\n    Node Bottom\n",
           ":1: SampleFlagPlaces finds \"Bottom\" twice, in line 9 too"}})
        EXPECT_NE(mistakesIn(text).find(expected), std::string::npos) << text << "\n" << mistakesIn(text);
}

TEST_F(ExampleTest, WideScreensHaveTheirOwnSettings) {
    struct Tablet : Device {
        Screen screen() const override { return {.width = 1536, .height = 2048}; }
    };
    // The "tablet" line overrides the grid's 3 columns with 5 on a screen that counts as a tablet
    // and is ignored on others.
    folder.write("blueprints/Blueprints/Shelf.blueprint",
                 "Node  at=fill\n  tablet  grid.columns=5\n  Node grid  layout=grid columns=3 cell=100,100\n");
    for (auto& [device, columns] : {std::pair(plainDevice(), 3), {std::make_shared<Tablet>(), 5}}) {
        // The device is a setting of the world, so each pass builds its own, which hides the
        // fixture's. Only the folder of written files is given, as this blueprint needs nothing
        // but Node.
        World world{{.contentFolders = {folder.at("")}, .device = device}};
        World::Scope scope{world};
        Node& canvas = Node::create("canvas");
        canvas.add<Canvas>();
        Node& shelf = Blueprint::load(world, "Shelf")->instantiate(&canvas);
        EXPECT_EQ(shelf.child("grid")->get<LayoutSettings>()->columns(), columns);
    }
}
