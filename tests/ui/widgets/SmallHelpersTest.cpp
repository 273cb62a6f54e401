/*
 * Checks small interface components by building a node tree from a text blueprint, poking it,
 * letting the world's clock run, and reading back what came of it. Cases that fit the pattern of
 * one act and one number are rows in a table, and a single parameterised test takes each row
 * through build, frame, act, run and read, twice. Cases that need callbacks, several steps or a
 * look at every frame have tests of their own further down. The fixture supplies the world, the
 * root node, the content folder and the build and run steps that both kinds share.
 */
#include <fstream>
#include <set>

#include "engine/interface/Picture.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/MotionSetting.h"
#include "ui/repertoire/AnimatedValues.h"
#include "ui/repertoire/AnimatorStates.h"
#include "ui/repertoire/PlacementSetters.h"
#include "ui/repertoire/QorGeneralInstantiation.h"
#include "ui/repertoire/SetupComponents.h"
#include "ui/repertoire/SliderSetters.h"
#include "ui/repertoire/StateManagers.h"
#include "ui/repertoire/TextSetters.h"
#include "ui/repertoire/TweenOnEnable.h"
#include "ui/repertoire/UIEventHelpers.h"
#include "ui/widgets/EyeCatchers.h"
#include "ui/widgets/UIMaterialSwitcher.h"
#include "ui/widgets/VisibilityManager.h"
#include "ui/widgets/WidgetFixture.h"
#include "ui/widgets/tweens/QorDoTweens.h"

using namespace Game;

// What small components make of their surroundings: a blueprint, something done to it, and a number that comes of it.
namespace {

// One row of the table. The functions receive the root node of the blueprint, so whatever they
// touch is found from there by name or by type.
struct Helper {
    // Also becomes the name of the test, so it must be unique in the table and consist of letters,
    // digits and underscores, as GoogleTest demands.
    const char* name;
    const char* blueprint;
    std::function<void(Node&)> act;
    // The time that passes between act and read. It has to outlast the durations written in the
    // blueprint: a tween with a delay of 0.1 and a duration of 0.2 gets 0.4.
    double seconds;
    // Whatever is read has to become a double. A yes or no turns into 1 or 0, which is why many
    // rows expect just that.
    std::function<double(Node&)> read;
    // Follows from the numbers in the blueprint. A slider at 50 of 200 gives 0.25; a flag at
    // 30,0,40 is 50 away, so the arrow's x is 30/50 = 0.6; half of a 200 wide parent less 10 is
    // 90; a target 300 away with a padding of 50 leaves 250; an alpha of 80% under a tint of 50%
    // is 0.4.
    double expected;
};
// GoogleTest finds this through the argument's namespace when it describes a parameter. Without
// it, a failing row would be printed as raw bytes.
void PrintTo(const Helper& helper, std::ostream* out) { *out << helper.name; }

// The parameter comes in as a second base, so the rows run on the same fixture as the tests
// without one.
struct SmallHelpersTest : WidgetFixture, testing::WithParamInterface<Helper> {};
struct HelperEventsTest : WidgetFixture {};

// Fetches a component by type from a node, or from the named child if a path is given. Both the
// child and the component must exist, because the pointers are followed without a check; a
// misspelt blueprint therefore shows up as a crash here and not as a failed expectation.
template <class T>
T& part(Node& node, const char* path = "") {
    // An empty path stands for the node itself, so the first character is tested and not the
    // pointer.
    return *(*path ? node.child(path) : &node)->get<T>();
}
// For rows whose component does its work without being called: building the blueprint and letting
// time pass is the whole act.
auto nothing = [](Node&) {};

// Several rows fold more than one fact into their number, so that a half-right result cannot pass.
// TweenTransformOnEnable reads z plus 10 for an active follower: 5 + 10 = 15, and 5 alone would
// mean that the chained node is off. UIEventAnnouncer counts the shop as 1 and the bag as 2, so 3
// needs both. AlignToCamera takes the dot product of two directions, which is 1 when they agree.
const Helper helpers[] = {
    // --- sliders
    {"SliderValueToTypeset",
     "Node  at=fill\n  + SliderValueToTypeset  slider=s typesetLabel=t x100=true\n"
     "  Slider s\n  Label t",
     [](Node& n) { n.findBelow<Slider>()->setValue(0.256f); }, 0.1,
     [](Node& n) { return std::stod(part<Label>(n, "t").text()); }, 26},
    {"SliderThresholdImageSetter",
     "Node  at=fill\n  + SliderThresholdImageSetter  slider=s threshold=0.5 imagesToGetColors=i\n"
     "  Slider s\n  Image i",
     [](Node& n) { n.findBelow<Slider>()->setValue(0.7f); }, 0.1,
     [](Node& n) { return part<Picture>(n, "i").color().b; }, 1},
    {"SliderValueToAnimatorFloat",
     "Node  at=fill\n  + Animator\n  + SliderValueToAnimatorFloat  slider=s floatName=power normalize=true\n"
     "  Slider s  most=200",
     [](Node& n) { n.findBelow<Slider>()->setValueSilently(50); }, 0.1,
     [](Node& n) { return part<Animator>(n).getFloat(parameterId("power")); }, 0.25},
    // --- tweens that begin by themselves
    {"TweenTypesetNumericalValue",
     "Node  at=fill\n  + TweenTypesetNumericalValue  typesetLabel=t TargetValue=120 tweenDuration=0.2\n"
     "  Label t  text=\"20\"",
     [](Node& n) { part<TweenTypesetNumericalValue>(n).OnTweenValue(); }, 0.5,
     [](Node& n) { return std::stod(part<Label>(n, "t").text()); }, 120},
    {"TweenLayoutElement",
     "Node  at=fill layout=column\n  + TweenLayoutElement  layoutElement=e duration=0.1\n"
     "  Node e  size=fill,fit\n    + LayoutElement  minHeight=90",
     [](Node& n) { part<TweenLayoutElement>(n).TweenNow(true); }, 0.3,
     [](Node& n) { return part<Element>(n, "e").height(); }, 90},
    {"TransformProximityScale",
     "Node  at=fill\n  Node t  at=center size=10,10\n    + TransformProximityScaleTarget\n"
     "  Node s  at=center size=10,10 offset=100,0\n"
     "    + TransformProximityScale  scaleTarget=s scaleThresholdDistance=100 scaleAtThreshold=0.8",
     nothing, 0.1, [](Node& n) { return n.child("s")->localScale().x; }, 0.8},
    // --- in the world
    {"TweenCameraFOVOnEnable", "Node\n  + Camera\n  + TweenCameraFOVOnEnable  fov=20 startDelay=0.1 duration=0.2",
     nothing, 0.4, [](Node& n) { return part<Camera>(n).field; }, 20},
    {"TweenTransformOnEnable",
     "Node  at=fill\n  + TweenTransformOnEnable  tweenTarget=t chainTween=next position=3,4,5 positionDuration=0.1 "
     "tweenRotation=false\n  Node t\n  Node next",
     nothing, 0.3, [](Node& n) { return n.child("t")->position().z + 10 * n.child("next")->isActive(); }, 15},
    {"RectSizeToParticleSystem", "Node  at=center size=120,40\n  + ParticleSystem\n  + RectSizeToParticleSystem",
     nothing, 0.1, [](Node& n) { return part<ParticleSystem>(n).area.x; }, 120},
    {"LayerSetter", "Node\n  + LayerSetter  layerNumber=7\n  Node inside",
     [](Node& n) { part<LayerSetter>(n).OnSetLayerNow(); }, 0, [](Node& n) { return n.child("inside")->layer; }, 7},
    {"MeshRendererMaterialSwitcher",
     "Node\n  + MeshRenderer  material=tee-peg\n"
     "  + MeshRendererMaterialSwitcher  defaultMaterial=tee-peg alternateMaterial=tee-stone",
     [](Node& n) { part<MeshRendererMaterialSwitcher>(n).ToggleMaterialOn(); }, 0,
     [](Node& n) { return part<Renderer>(n).materialName().path == "tee-stone"; }, 1},
    {"AlignToCamera", "Node\n  Node eye  rotation=20,70,0\n  Node sign\n    + AlignToCamera  cameraTransform=eye",
     nothing, 0.1, [](Node& n) { return glm::dot(n.child("sign")->forward(), n.child("eye")->forward()); }, 1},
    {"AlignToTarget", "Node\n  Node flag  position=30,0,40\n  Node arrow\n    + AlignToTarget  targetTransform=flag",
     nothing, 0.1, [](Node& n) { return n.child("arrow")->forward().x; }, 0.6},
    {"QorDoRotateWorldSpace",
     "Node  at=fill\n  + QorDoRotateWorldSpace  targetTransform=t onParameters.duration=0.1 "
     "onParameters.endRotation=0,0,90\n  Node t  at=center size=10,10",
     [](Node& n) { part<QorDoRotateWorldSpace>(n).TweenOn(); }, 0.3, [](Node& n) { return n.child("t")->up().x; }, -1},
    {"QorDoPivot",
     "Node  at=center size=10,10\n  + QorDoPivot  ONTweenParameters.duration=0.1 ONTweenParameters.endPivot=0,1",
     [](Node& n) { part<QorDoPivot>(n).TweenOn(); }, 0.3,
     [](Node& n) { return part<Element>(n).pivot().y - part<Element>(n).pivot().x; }, 1},
    // --- texts, toggles and pictures
    {"AnimateTypesetValues", "Node  at=fill\n  + AnimateTypesetValues  text=t outlineThickness=3\n  Label t", nothing,
     0.1, [](Node& n) { return part<Label>(n, "t").outline; }, 3},
    {"TextValueRelay",
     "Node  at=fill\n  + TextValueRelay  sourceText=a targetTexts=b runConstantly=true\n  Label a\n  Label b",
     [](Node& n) { part<Label>(n, "a").setText("42"); }, 0.1,
     [](Node& n) { return std::stod(part<Label>(n, "b").text()); }, 42},
    {"ToggleRectSize", "Node  at=center size=100,50\n  + ToggleRectSize  toggledSize=300,60",
     [](Node& n) { part<ToggleRectSize>(n).Toggle(true); }, 0.1, [](Node& n) { return part<Element>(n).width(); }, 300},
    {"ToggleRectSizeBeforeItStarts", "Node  at=center size=100,50\n  + ToggleRectSize  toggledSize=300,60",
     [](Node& n) {
         // The root has already had its first frame when this runs, so a new node is made to catch
         // the component before it has had one.
         Node& copy = Node::create("late", &n);
         // 80 differs from the 100 of the root, so a reading taken from the wrong node would show.
         Element::on(copy).setSize({Extent::fixed(80), Extent::fixed(40)});
         // Turning off what was not on must leave the 80 by 40 given above, even though the
         // component has not yet lived through a frame.
         copy.add<ToggleRectSize>().Toggle(false);  // as events do while a screen is built
     },
     0.1, [](Node& n) { return part<Element>(n, "late").width(); }, 80},
    {"ImageFillToAnchor",
     "Node  at=topLeft size=200,20\n  + ImageFillToAnchor  filledImage=i rectTransform=e\n"
     "  Image i  at=fill fill=right\n  Node e  at=center size=10,10",
     [](Node& n) { part<Picture>(n, "i").setFillAmount(0.25f); }, 0.1,
     [](Node& n) { return part<Element>(n, "e").anchorMax().x; }, 0.25},
    {"PillImage",
     "Node  at=fill\n  + UINote  notes=\"for the shop\"\n"
     "  + BasePooledUIShaderAnimationController  optimizationHandling=forceOptimal\n"
     "  + MultiTransformCopyData\n    cachedTransformProperties  localPosition=1,2,3\n  Node pill  at=center "
     "size=200,40\n"
     "    Node  at=fill\n      + PillImage  isShadow=true heightRect=pill",
     nothing, 0.1, [](Node& n) { return Element::of(n.child("pill")->children()[0])->height(); }, 160},
    {"PillImageThatGrows",
     "Node  at=fill\n  Node pill  at=center size=200,40\n    Node  at=fill\n"
     "      + PillImage  isShadow=true heightRect=pill",
     [](Node& n) { part<Element>(n, "pill").setSizeAlong(Element::Y, 80); }, 0.1,
     [](Node& n) { return Element::of(n.child("pill")->children()[0])->height(); }, 320},
    {"GrayscaleEffect", "Node  at=fill\n  Image c  color=white/80%\n    + GrayscaleEffect  tint=white/50%",
     [](Node& n) { part<GrayscaleEffect>(n, "c").GrayscaleOn(); }, 0.1,
     [](Node& n) { return part<Picture>(n, "c").alpha(); }, 0.4},
    // --- states
    {"StateEnteredMessenger",
     "Node  at=fill\n  + StateEnteredReporter\n  Node m\n    + StateEnteredMessenger  activeStates=idle,hover\n"
     "      stateEnteredMessages  DelayTime=0.1 Messages=c.GrayscaleEffect.GrayscaleOn\n"
     "  Image c\n    + GrayscaleEffect",
     [](Node& n) { part<StateEnteredReporter>(n).StateChanged("hover"); }, 0.3,
     [](Node& n) { return part<GrayscaleEffect>(n, "c").EnableEffect; }, 1},
    {"OnStateEnteredIntRandomizer",
     "Node  at=fill\n  + Animator\n  + OnStateEnteredIntRandomizer  minValue=4 maxValue=4 intName=clip",
     [](Node& n) { part<OnStateEnteredIntRandomizer>(n).stateEntered(part<Animator>(n)); }, 0,
     [](Node& n) { return part<Animator>(n).getInteger(parameterId("clip")); }, 4},
    {"DisableAnimatorBehaviour", "Node  at=fill\n  + Animator\n  + DisableAnimatorBehaviour",
     [](Node& n) { part<DisableAnimatorBehaviour>(n).stateUpdated(part<Animator>(n)); }, 0,
     [](Node& n) { return part<Animator>(n).isEnabled(); }, 0},
    {"OffStateBehaviour",
     "Node  at=fill\n  Node m\n    + Animator\n    + UIComponentDisabler\n"
     "    + UIComponentDisablerMessenger  uiComponentDisabler=m\n    + OffStateBehaviour\n    Image i",
     [](Node& n) { part<OffStateBehaviour>(n, "m").stateEntered(part<Animator>(n, "m")); }, 0.1,
     [](Node& n) { return n.child("m")->findBelow<Picture>()->isEnabled(); }, 0},
    {"AnimatorParameterSetterChildBinder",
     "Node  at=fill\n  Node s\n    + AnimatorParameterSetter\n  Node b\n"
     "    + AnimatorParameterSetterChildBinder  animatorParameterSetter=s\n    Node\n      + Animator",
     nothing, 0,
     [](Node& n) {
         // Compares addresses, so that finding some other animator would not do. The one meant
         // sits on a nameless child of b, hence the search by type.
         return part<AnimatorParameterSetter>(n, "s").animator.get() == n.child("b")->findBelow<Animator>();
     },
     1},
    {"AnimatorLayerWeights",
     "Node  at=fill\n  + Animator\n    moves  element=t to=wide when=on\n    moves  element=u to=wide when=on\n"
     "  + AnimatorLayerWeightToggle  layerNames=t\n"
     "  + AnimatorLayerWeightSetter  setLayerNamed=u watchIntNamed=page setWeightWhenIntIs=2\n"
     "  Node t  at=center size=10,10\n    state wide  size=90,10\n"
     "  Node u  at=center size=10,10\n    state wide  size=90,10",
     [](Node& n) {
         // Both layers have the same move on the same condition, so only their weights can make t
         // and u end up different.
         auto& animator = part<Animator>(n);
         // Matches setWeightWhenIntIs, which gives layer u its weight.
         animator.setInteger(parameterId("page"), 2);
         animator.setBool(parameterId("on"), true);
         // Takes the weight from layer t. Then u widens to 90 while t stays at 10, and the
         // difference is 80; if both moved or neither did, it would be 0.
         part<AnimatorLayerWeightToggle>(n).setEnabled(false);
     },
     0.2, [](Node& n) { return part<Element>(n, "u").width() - part<Element>(n, "t").width(); }, 80},
    {"AnimatorDisablerBehaviour",
     "Node  at=fill\n  + Animator\n  + AnimatorParameterSetter  waitFrames=2\n  + AnimatorDisablerBehaviour",
     [](Node& n) { part<AnimatorDisablerBehaviour>(n).stateEntered(part<Animator>(n)); }, 0.1,
     [](Node& n) { return part<Animator>(n).isEnabled(); }, 0},
    {"VisibilityZeroBehaviour",
     "Node  at=fill\n  + Animator\n  + VisibilityManager  disableCamerasWhenOff=eye\n  + VisibilityZeroBehaviour\n  "
     "Node eye\n    + Camera",
     [](Node& n) { part<VisibilityZeroBehaviour>(n).stateEntered(part<Animator>(n)); }, 0.1,
     [](Node& n) { return part<Camera>(n, "eye").isEnabled(); }, 0},
    // --- what they look for
    {"FindParentToggleGroup", "Node  at=fill\n  + ToggleGroup\n  Node t\n    + Toggle\n    + FindParentToggleGroup",
     nothing, 0, [](Node& n) { return part<Toggle>(n, "t").group == &part<ToggleGroup>(n); }, 1},
    {"DestroyIfGameScene", "Node  at=fill\n  Node stays\n    + DestroyIfGameScene",
     [](Node&) { Node::create("goes", &Node::create("GameScene")).add<DestroyIfGameScene>(); }, 0.1,
     [](Node& n) { return double(n.world().findAll<DestroyIfGameScene>().size()); }, 1},
    {"QorGeneralReferences",
     "Node  at=fill\n  + QorGeneralReferences\n    references  key=sum transform=l\n  Label l  text=\"7\"", nothing, 0,
     [](Node& n) { return std::stod(part<QorGeneralReferences>(n).GetComponentWithKey<Label>("sum")->text()); }, 7},
    // --- places
    {"RectOverlapTarget",
     "Node  at=center size=100,100\n  + RectOverlapTarget\n  Image c\n    + GrayscaleEffect\n"
     "  Node e  at=center size=10,10\n    + RectOverlapEvent  onOverlapTrue=c.GrayscaleEffect.GrayscaleOn",
     nothing, 0.1, [](Node& n) { return part<GrayscaleEffect>(n, "c").EnableEffect; }, 1},
    {"SyncSize",
     "Node  at=fill\n  Node a  at=topLeft size=300,100\n  Node e  at=topLeft size=50,50\n"
     "    + SyncSize  leftPositionSync=a",
     nothing, 0.1,
     [](Node& n) { return part<Element>(n, "e").worldRect().max.x - part<Element>(n, "a").worldRect().max.x; }, 0},
    {"AnchorOnAwake", "Node  at=topLeft size=200,100\n  Node e\n    + AnchorOnAwake  max=0.5,1 right=-10", nothing, 0.1,
     [](Node& n) { return part<Element>(n, "e").width(); }, 90},
    {"AnimateLayoutElement",
     "Node  at=topLeft layout=column size=300,fit\n  Node e  size=fill,fit\n    + LayoutElement  minHeight=50\n"
     "    + AnimateLayoutElement  minHeight=50",
     [](Node& n) { part<AnimateLayoutElement>(n, "e").minHeightAnimation = 2; }, 0.1,
     [](Node& n) { return part<Element>(n, "e").height(); }, 100},
    {"LayoutElementAspectRatio",
     "Node  at=topLeft layout=column size=300,fit\n  Node e  size=fill,fit\n    + LayoutElement\n"
     "    + LayoutElementAspectRatio  aspectRatio=2",
     nothing, 0.2, [](Node& n) { return part<Element>(n, "e").height(); }, 150},
    {"MatchRectPosition",
     "Node  at=fill\n  + MatchRectPosition  leaderRect=leader followerRects=follower\n"
     "  Node leader  at=topLeft size=120,40 margin=70,30\n"
     "  Node  at=bottomRight size=500,500\n    Node follower  at=center size=10,10",
     nothing, 0.1,
     [](Node& n) {
         // The two hang under different parents with different anchors and sizes, so they can be
         // compared only by their rectangles in the world.
         const Rect leader = part<Element>(n, "leader").worldRect();
         // The parent has no name in the blueprint and is reached as the second child; adding a
         // node before it would shift the index.
         const Rect follower = Element::of(n.children()[1]->children()[0])->worldRect();
         // Distances are not negative and so cannot cancel out: a sum of 0 means that both corners
         // meet, which settles place and size together.
         return glm::distance(leader.min, follower.min) + glm::distance(leader.max, follower.max);
     },
     0},
    {"RectLookAtTarget",
     "Node  at=fill\n  Node t  at=center size=10,10 offset=300,0\n"
     "  Node p  at=center size=20,20\n    + RectLookAtTarget  targetRect=t stretch=true padding=50",
     nothing, 0.1, [](Node& n) { return n.child("p")->up().x * part<Element>(n, "p").height(); }, 250},
    {"RectOverlapEvent",
     "Node  at=fill\n  Node t  at=center size=100,100\n"
     "  Node o  at=center size=10,10 offset=52,0\n    + RectOverlapEvent  targetRect=t toggle=s\n  Toggle s  at=bottom",
     nothing, 0.1, [](Node& n) { return n.child("s")->get<Toggle>()->isOn(); }, 1},
    {"SwingCurlIndicator",
     "Node  at=fill\n  + SwingCurlIndicator  leftImage=l rightImage=r rotationTransform=t\n"
     "  Image l  fill=left\n  Image r  fill=right\n  Node t",
     [](Node& n) {
         // A turn to one side. The reading subtracts the right fill from the left, so filling the
         // wrong picture would give a negative number.
         n.child("t")->setLocalAngles({0, 0, -30});
     },
     0.1, [](Node& n) { return part<Picture>(n, "l").fillAmount() - part<Picture>(n, "r").fillAmount(); }, 0.5176},
    // --- events
    {"LoopTweenOnEnable",
     "Node  at=fill\n  + LoopTweenOnEnable  tweenTarget=t position=0,100,0 positionDuration=0.2 rotation=0,0,360\n"
     "  Node t  at=center size=10,10",
     [](Node& n) {
         auto& loop = part<LoopTweenOnEnable>(n);
         // One frame lets the loop move the node a little before it is restarted. A restart that
         // took this shifted place for the starting point would drift further with each round. The
         // comma operators keep the three steps in this order.
         n.world().frame(), loop.setEnabled(false), loop.setEnabled(true);  // it does not wander off
     },
     0.4,
     [](Node& n) {
         // The root fills its area and t is centred in it, so the root's centre is where t began,
         // whatever the size of the screen.
         const float home = part<Element>(n).worldRect().center().y;
         // The loop travels 100 units, so a limit of 30 leaves room for the exact moment of the
         // reading but not for a node that is still far out.
         return std::abs(part<Element>(n, "t").worldRect().center().y - home) < 30;
     },
     1},
    {"BlueprintInstantiator",
     "Node  at=fill\n  + BlueprintInstantiator  blueprint=Spark destroyAfterSeconds=1\n\nNode Spark  size=10,10",
     [](Node& n) {
         auto& maker = part<BlueprintInstantiator>(n);
         // Two calls in the same moment must leave a single Spark. The root has no children of its
         // own, so the child count is the number of Sparks, and it is read at 0.5, well before the
         // lifetime of 1 is over.
         maker.InstantiateBlueprint(), maker.InstantiateBlueprint();
     },
     0.5, [](Node& n) { return double(n.children().size()); }, 1},
    {"BlueprintInstantiatorEnds",
     "Node  at=fill\n  + BlueprintInstantiator  blueprint=Spark destroyAfterSeconds=0.2\n\nNode Spark  size=10,10",
     [](Node& n) {
         part<BlueprintInstantiator>(n).InstantiateBlueprint();
         // These frames must last longer than 0.08 seconds and less than 0.2. Then the first
         // Spark's 0.2 runs out during the 0.12 that follows, while the second has had no more
         // than 0.12 of its own.
         for (int i = 0; i < 8; ++i) n.world().frame();
         part<BlueprintInstantiator>(n).InstantiateBlueprint();
     },
     0.12,  // the first one's time takes the second away
     [](Node& n) { return double(n.children().size()); }, 0},
    {"UIEventAnnouncer",
     "Node  at=fill\n  Node shop  active=false\n    + UIEventListener  eventName=shop\n"
     "  Node bag\n    + UIEventListener  eventName=bag\n  Node door\n    + UIEventAnnouncer  eventName=shop",
     nothing, 0.1, [](Node& n) { return n.child("shop")->isActive() + 2 * n.child("bag")->isActive(); }, 3},
    {"InventoryItemBasic",
     "Node  at=fill\n  + InventoryItemBasic  state=InProgress lockedObject=a actionButton=b progressBar=c "
     "notificationIcon=d\n  Node a\n  Node b\n  Node c\n  Node d",
     nothing, 0.1,
     [](Node& n) {
         double shown = 0;
         // Writes the children as decimal digits in the order of the blueprint. With a and c
         // active the value goes 1, 10, 101, 1010, so one number tells which of the four are
         // shown.
         for (Node* child : n.children()) shown = shown * 10 + child->isActive();
         return shown;
     },
     1010},
};
}

// With reduced motion, too, it comes to the same.
TEST_P(SmallHelpersTest, DoesWhatItSays) {
    const Helper& helper = GetParam();
    // Each row is built afresh for both settings, so a tween that is cut short must still arrive
    // at the same end.
    for (bool isReduced : {false, true}) {
        // Comes before the build, so that components already find the setting when they start.
        world.part<MotionSetting>().setReduced(isReduced);
        Node& node = build(helper.blueprint);
        // Gives the components their first frame before anything is asked of them; act then meets
        // a tree that is up and running.
        world.frame();
        helper.act(node);
        run(helper.seconds);
        // The streamed flag tells which pass failed: 0 with full motion, 1 with reduced motion.
        EXPECT_NEAR(helper.read(node), helper.expected, 0.01) << isReduced;
        // The second pass must not meet the nodes of the first. The DestroyIfGameScene row, for
        // one, counts in the whole world and would find one too many.
        node.destroy();
        world.frame();
    }
}
// Names the tests after their rows and not after their index, so a row can be picked by name and
// keeps it when others are added above.
INSTANTIATE_TEST_SUITE_P(All, SmallHelpersTest, testing::ValuesIn(helpers),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(HelperEventsTest, EventsComeAtMostOnceInAWhile) {
    auto& messenger = root.add<RateLimitedEventMessenger>();
    int heard = 0;
    // The messenger is passed as the owner of its own subscription; the counter is captured by
    // reference and so shows each message at once.
    messenger.eventMessage.subscribe(&messenger, [&] { ++heard; });
    // No frame passes between the calls, so the second and third fall within the messenger's pause
    // and are dropped.
    for (int i = 0; i < 3; ++i) messenger.SendMessages();
    EXPECT_EQ(heard, 1);
    // Switching off and on has to lift the pause. If it went on, the next message would be lost,
    // as no time has passed here either.
    messenger.setEnabled(false), messenger.setEnabled(true);  // does not stay silent
    messenger.SendMessages();
    EXPECT_EQ(heard, 2);
    // The messenger keeps its default pause, which has to be shorter than this for the third
    // message to come through.
    run(0.15);
    messenger.SendMessages();
    EXPECT_EQ(heard, 3);
}

TEST_F(HelperEventsTest, AToggleIsToldOfOnlyWhenItHasChanged) {
    Node& node = build(
        "Node  at=fill\n  + ToggleGroup\n  Toggle a\n    + ToggleStateParameterSetter  toggle=a\n"
        "  Toggle b");
    // The callbacks add words to one string, so their order is checked along with their number.
    std::string heard;
    auto& setter = part<ToggleStateParameterSetter>(node, "a");
    setter.toggleOnMessages.subscribe(&setter, [&] { heard += "on "; });
    setter.toggleOffMessages.subscribe(&setter, [&] { heard += "off "; });
    // The subscriptions are already in place, so an announcement of the initial state would also
    // land in the string; the expected text has none.
    run(0.05);
    // Index 0 is a, which starts out on. Choosing 1 turns it off, 0 turns it on, the second 0
    // changes nothing, and 1 turns it off again: four choices, three messages. Nothing runs
    // afterwards, so the messages must come from within select.
    for (int selected : {1, 0, 0, 1}) part<ToggleGroup>(node).select(selected);
    EXPECT_EQ(heard, "off on off ");
}

// What it moves is its own; whatever else moves goes on.
TEST_F(HelperEventsTest, ANodeGoesWhereItBelongsAndStopsNothingElse) {
    auto& mover = Node::create("mover").add<TweenTransformOnUpdate>();
    mover.duration = 0.2f;
    float other = 0;
    // An unrelated tween as a witness. Its 0.5 seconds outlast the 0.05 + 0.1 + 0.3 that pass
    // before it is asked whether it is still active, and are over before the end of the test.
    const Tween still = tween(&root, 0.0f, 1.0f, 0.5s, [&](float now) { other = now; });
    run(0.05);
    mover.position = {10, 0, 0};
    run(0.1);
    // Only 0.1 of the 0.2 seconds have gone by, so the new goal arrives in the middle of a move.
    mover.position = {0, 0, 4};  // half-way to the first place
    run(0.3);
    // Compared exactly: x must be back at 0, with no remainder of the abandoned move, and z must
    // land on the goal itself.
    EXPECT_EQ(mover.node().position(), Vec3(0, 0, 4));
    EXPECT_TRUE(still.isActive());
    mover.position = {0, 7, 0};
    run(0.05);
    // The move still has about 0.15 seconds to go when its node disappears. The run that follows
    // would reach any tween that outlived its node.
    mover.node().destroy();
    run(0.2);
    // The witness has come to its end, so neither the change of goal nor the destroyed node took
    // it along.
    EXPECT_EQ(other, 1);
}

// There may be only one thing to draw from, and then it is that one.
TEST_F(HelperEventsTest, DrawsEndAndRepeatNothing) {
    Node& crowd = build("Node  at=fill\n  + Animator\n  + OnStateEnteredIntRandomizer  intName=clip");
    auto& randomizer = part<OnStateEnteredIntRandomizer>(crowd);
    std::set<int> drawn;
    // The value 0 lies outside what can be drawn, so the first comparison holds for any draw.
    // Sixty rounds are plenty: if the two other values are equally likely each time, missing one
    // of the three throughout is next to impossible.
    for (int i = 0, last = 0; i < 60; ++i) {
        randomizer.stateEntered(part<Animator>(crowd));
        const int now = part<Animator>(crowd).getInteger(parameterId("clip"));
        EXPECT_NE(now, last);
        // Remembers the value for the next comparison and collects it in the same step.
        drawn.insert(last = now);
    }
    // The extra parentheses are needed because the macro would otherwise split the braces at their
    // commas.
    EXPECT_EQ(drawn, (std::set{1, 2, 3}));

    Node& pages =
        build("Node  at=fill\n  + SceneNodeStateManager\n    states  enableObjects=only\n  Node only\n  Node not");
    auto& manager = part<SceneNodeStateManager>(pages);
    // With a single state, a draw that insisted on a different one would not return. All three
    // calls have to end in state 0.
    for (int i = 0; i < 3; ++i) manager.GoToRandomState();
    EXPECT_EQ(manager.getActiveState(), 0);
    EXPECT_FALSE(pages.child("not")->isActive());

    // The path is relative, so the test has to be started from the directory that contains build.
    // Binary mode keeps the bytes of the sound unchanged on every platform.
    std::ifstream file("build/content/sounds/interface/note-1.ogg", std::ios::binary);
    // Puts a real sound under the name the blueprint below uses, and does so before that blueprint
    // is built.
    folder.write("sounds/tap.ogg", std::string(std::istreambuf_iterator<char>(file), {}));
    // The list has two entries but one name, so avoiding the last clip by its name leaves nothing
    // to choose from.
    Node& radio = build("Node  at=fill\n  + AudioSource\n  + AudioSourcePlayer  audioClips=tap,tap");
    for (int i = 0; i < 3; ++i) part<AudioSourcePlayer>(radio).PlaySource();
    EXPECT_EQ(part<AudioSource>(radio).clipName().path, "tap");
}

TEST_F(HelperEventsTest, AStateThatThereIsNotChangesNothing) {
    Node& switches = build(R"(
Node  at=fill
  + BooleanEventStateManager
    states  BooleanEventMessengers=a
    states  BooleanEventMessengers=b
  Node a
    + BooleanEventMessenger
  Node b
    + BooleanEventMessenger
)");
    auto& manager = part<BooleanEventStateManager>(switches);
    // Counts a as 1 and b as 2, so 0 is neither, 3 is both, and 2 means that b is on and a is off.
    auto on = [&] {
        return part<BooleanEventMessenger>(switches, "a").isTrue +
               2 * part<BooleanEventMessenger>(switches, "b").isTrue;
    };
    manager.GoToState(1);
    EXPECT_EQ(on(), 2);
    // The states are 0 and 1, so 2 is just past the end.
    manager.GoToState(2);
    EXPECT_EQ(on(), 2);
    // Also shows that the refused 2 was not remembered: from 1 the next is 0, which reads 1,
    // whereas counting on from 2 would wrap to state 1 and read 2.
    manager.GoToNextState();  // from where it was: round to the first
    EXPECT_EQ(on(), 1);
}

namespace {
// A claimable whose answer the test sets by hand. Changing the flag tells nobody; onClaimUpdate
// has to be called as well, after the flag, so that both say the same.
struct Prize : Component, IClaimable {
    bool isReady = true;
    bool getIsClaimable() const override { return isReady; }
};
}

// Once there is nothing left to claim, it comes to the end of its pass and everything stands where it stood.
TEST_F(HelperEventsTest, AnInvitationEndsWithTheClaim) {
    Node& card =
        build("Node  at=fill\n  Node button  at=center size=300,100\n  Image a  at=center\n  Image b  at=center");
    auto& prize = card.add<Prize>();
    auto& invitation = card.add<ClaimReadyAnimation>();
    // Set in code after the component was added, but before the first frame, which comes with the
    // first watch.
    invitation.claimButton = Element::of(*card.child("button"));
    invitation.glints = {&part<Picture>(card, "a"), &part<Picture>(card, "b")};
    float largest = 1;
    // Runs the world for a while and returns the largest scale the button had. The measure starts
    // at 1, so a result of 1 means that it did not grow at any frame.
    auto watch = [&](double seconds) {
        for (double end = world.time.real + seconds; world.time.real < end; world.frame())
            largest = std::max(largest, card.child("button")->localScale().x);
        // Hands out the peak and sets it back to 1, so that each watch reports on its own stretch
        // of time.
        return std::exchange(largest, 1.0f);
    };
    EXPECT_NEAR(watch(6), 1.2f, 0.01f);
    prize.isReady = false;
    prize.onClaimUpdate(false);
    // Lets the pass that is under way finish. Its peak is of no interest, but the call also clears
    // it for the next measurement.
    watch(2.5);
    EXPECT_EQ(watch(4), 1);
    // The glints must be back in place too, not just the button.
    EXPECT_EQ(part<Element>(card, "a").anchoredPosition(), Vec2(0));
    prize.isReady = true;
    prize.onClaimUpdate(true);  // and it begins again
    EXPECT_NEAR(watch(3), 1.2f, 0.01f);
}

// As on a bag that can be opened: once, and the ring that has the animation stays around it.
TEST_F(HelperEventsTest, AnInvitationWithoutLightsOnlyLifts) {
    // The test works on the inner node, as the animation sits on the ring and lifts the bag around
    // it. No glints are given and the loop is off.
    Node& bag = *build(R"(
Node  at=fill
  Node bag  at=fill
    Face ring  at=fill
      + ClaimReadyAnimation  claimButton=bag doLoop=false
)")
                     .child("bag");
    const Graphic& ring = part<Graphic>(bag, "ring");
    float largest = 1;
    for (double end = world.time.real + 3; world.time.real < end; world.frame()) {
        largest = std::max(largest, bag.localScale().x);
        // Checked at each frame and not just at the end, since a shift or a fade that is undone
        // later would otherwise go unnoticed.
        EXPECT_EQ(ring.element().anchoredPosition(), Vec2(0));
        EXPECT_EQ(ring.alpha(), 1);
    }
    EXPECT_NEAR(largest, 1.2f, 0.01f);
    // After 3 seconds the lift is over and the scale is exactly 1 again, not merely close to it.
    EXPECT_EQ(bag.localScale().x, 1);
}

TEST_F(HelperEventsTest, ItemsEnterOneAfterTheOther) {
    auto& manager = Node::create("items", &root).add<LayoutItemEventManager>();
    std::string story;
    for (char letter : {'a', 'b', 'c'}) {
        // The items are made as children of the manager's node, in the order in which they are
        // expected to enter.
        auto& item = Node::create("item", &manager.node()).add<LayoutItemEvent>();
        // The letter is captured by value because the loop variable is gone after its round; the
        // story is shared by reference.
        item.OnEnter.subscribe(&manager, [&story, letter] { story += letter; });
        item.OnExit.subscribe(&manager, [&story] { story += '.'; });
    }
    manager.TriggerMessages(true);
    // With the manager's default timing the third item has to enter after 0.25 seconds but before
    // 0.35, so this catches the row with two of three in.
    run(0.25);
    EXPECT_EQ(story, "ab");
    run(0.1);
    manager.TriggerMessages(false);
    // Leaving is not spread out: all three exits come within 0.05 seconds. They add a dot and no
    // letter, so their order is left open.
    run(0.05);
    EXPECT_EQ(story, "abc...");
}
