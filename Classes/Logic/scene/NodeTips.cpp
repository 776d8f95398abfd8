#include "Classes/Logic/scene/NodeTips.h"

#include <algorithm>

#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/render/NineSlice.h"

using namespace engine;

namespace {

constexpr int InFront = 10;
constexpr int BounceAction = 99;
constexpr int BarTextTag = 251, PlateTag = 252;
constexpr Color3 White{255, 255, 255};

// Marks and bars are enlarged, so that they can be read with the whole town in view.
constexpr float LegibleMark = 1.8f, LegibleBar = 1.8f;

// The factor for controls on a node: it enlarges them as much as pictures are enlarged on maps.
float display() { return NodeManager::GetInstance()->scaleBase(); }

struct Look {
    float width, height;
    const char* background;
};
// The size and the background of marks and bubbles.
Look lookOf(Tip tip) {
    constexpr const char *mark = "ui/res/tip_full.png.pvr.ccz", *bubble = "ui/res/collect_bkg.png.pvr.ccz";
    constexpr Look usualBubble{97, 115, bubble};
    switch (tip) {
        case Tip::Mark:
        case Tip::Upgrade:
        case Tip::SoulArms: return {75, 55, mark};
        case Tip::Adventures: return {120, 55, mark};
        case Tip::Visitor: return {84, 100, bubble};
        case Tip::Gather:
        case Tip::Achievements: return usualBubble;
        // These have controls of their own.
        case Tip::Health:
        case Tip::Progress:
        case Tip::Count:
        case Tip::Scaffold:
        case Tip::Drill: break;
    }
    return usualBubble;
}

D_Image* picture(float width, float height, const std::string& file) {
    auto image = makeControl<D_Image>(width, height);
    image->SetSizeMode(SizeStretch);
    image->SetImage(file);
    image->setZ(InFront);
    return image;
}

D_Label* makeLabel(float width, float height, float fontSize, Color3 color = White) {
    auto label = makeControl<D_Label>(width, height);
    label->SetBmpFont("font_1.fnt");
    label->SetFontSize(fontSize);
    label->SetColor(color);
    return label;
}

// Adds a tip to the node, and gives it the tag with which `NodeTips::find` searches for it.
void hang(INode* node, D_Control* tip, Tip kind) {
    tip->setTag(int(kind));
    node->AddTip(tip);
}

// Keeps a tip about as large as in the first view: when the player zooms, he wants larger buildings, not
// larger tips.
void keepSize(Node* part, float size) {
    part->setAnchor({0.5f, 0});
    const auto follow = [part, size](float) {
        constexpr float smallest = 0.85f, largest = 1.3f;
        const IScene* scene = SceneManager::GetInstance()->GetCurScene();
        const float zoom = scene ? scene->relativeZoom() : 1;
        part->setScale(size * std::clamp(zoom, smallest, largest) / zoom);
    };
    follow(0);
    part->unscheduleAll();  // stops an earlier call with another size
    part->schedule(bind(part, follow));
}

// Makes an outer canvas, which bubbles let bounce, and an inner one, which shrinks while it is touched.
D_Canvas* makeTip(INode* node, Tip kind) {
    const Look look = lookOf(kind);
    const float width = look.width * display(), height = look.height * display();
    auto tip = makeControl<D_Canvas>(width, height), inner = makeControl<D_Canvas>(width, height);
    tip->Append(inner, "CanvasItem");
    inner->Append(picture(width, height, look.background), "ImgBkg");
    hang(node, tip, kind);
    keepSize(inner, 1);
    return tip;
}

// Whether a tap on a tip counts: not while a window or panel is open, nor while the player places a new
// building.
bool _onImgCheckClick(D_Control*) {
    return !Screens::isWindowOpen() && !Screens::isPanelOpen() &&
           !SceneManager::GetInstance()->GetSelfScene()->GetTestAddNode();
}

void makeTouchable(D_Canvas* tip, const EventHandler& tapped) {
    auto inner = tip->Find<D_Canvas>("CanvasItem");
    // The map's scroll view gets the touch first, so that a drag can begin on a tip.
    constexpr int justBeforeTheMap = 1;
    inner->SetEvtPriority(justBeforeTheMap);
    inner->SetTouchEnable(true);
    inner->SetEventCheck(bind(inner, _onImgCheckClick));
    inner->AppendEvent(EvtClick, tapped);
}

// Shows a dark plate behind a text, as wide as the text, so that it can be read over grass and paving in
// bright sun.
void showPlate(D_Label* label) {
    constexpr float beside = 8;       // how much wider the plate is on each side
    constexpr uint8_t opacity = 140;  // lets the houses behind many plates be seen
    Node* plate = label->findChild(PlateTag);
    if (!plate) {
        NineSlice* added = NineSlice::create("ui/base/pill.png");
        if (!added) return;
        added->setUnit(1);
        added->setOpacity(opacity);
        added->setTag(PlateTag);
        label->addChild(added, BackgroundZ);
        plate = added;
    }
    const Size place = label->getContentSize();
    plate->setContentSize({label->getFontContentSize().width + 2 * beside, place.height});
    plate->setPosition(place.width / 2, place.height / 2);
}

D_Canvas* canvasOf(const INode* node, Tip kind) { return static_cast<D_Canvas*>(NodeTips::find(node, kind)); }

// For how long and how far texts and pictures rise from a node.
constexpr float FloatSeconds = 1, FloatHeight = 10;

void riseAndRemove(D_Control* tip) {
    tip->run(Sequence::create(MoveBy::create(FloatSeconds, {0, FloatHeight * display()}),
                              Call::create(bind(tip, [tip] { tip->remove(); }))));
}

}  // namespace

Node* NodeTips::find(const INode* node, Tip tip) { return node ? node->findChild(int(tip)) : nullptr; }

bool NodeTips::cover(const INode* node, Point screen) {
    constexpr Tip kinds[] = {Tip::Gather,     Tip::Mark,     Tip::Upgrade,
                             Tip::Adventures, Tip::SoulArms, Tip::Achievements};
    return std::ranges::any_of(kinds, [&](Tip kind) {
        const Node* tip = find(node, kind);
        if (!tip || !tip->isVisible()) return false;
        const Size size = tip->getContentSize();
        const Point low = tip->toWorld({}), high = tip->toWorld({size.width, size.height});
        return Rect(low, {high.x - low.x, high.y - low.y}).contains(screen);
    });
}

void NodeTips::hide(const INode* node, Tip tip) {
    if (Node* there = find(node, tip)) there->setVisible(false);
}

void NodeTips::remove(INode* node, Tip tip) {
    if (Node* there = find(node, tip)) node->RemoveTip(there);
}

Ptr<Node> NodeTips::take(INode* from, Tip kind) {
    Ptr<Node> tip(find(from, kind));
    if (tip) from->RemoveTip(tip);
    return tip;
}

void NodeTips::give(INode* to, Node* tip) {
    const float size = tip->getScale();
    to->AddTip(tip);
    tip->setScale(size / to->getScale());
}

Node* NodeTips::showMark(INode* node, Tip kind, uint32_t word, const EventHandler& tapped) {
    D_Canvas* tip = canvasOf(node, kind);
    if (!tip) {
        tip = makeTip(node, kind);
        makeTouchable(tip, tapped);
        constexpr float above = 5;
        const float line = float(g_FontFixed + 16) * display();
        D_Label* label = makeLabel(tip->getContentSize().width, line, line);
        label->setPosition(0, above * display());
        label->setZ(InFront);
        tip->Find<D_Canvas>("CanvasItem")->Append(label, "LabelFull");
    }
    tip->Find<D_Label>("CanvasItem.LabelFull")->SetTextId(word);
    tip->setScale(LegibleMark / node->getScale());
    tip->setVisible(true);
    return tip;
}

void NodeTips::showBubble(INode* node, Tip kind, const Icon& icon, int tag, const EventHandler& tapped) {
    D_Canvas* tip = canvasOf(node, kind);
    const float size = icon.width * display();
    if (!tip) {
        tip = makeTip(node, kind);
        auto inner = tip->Find<D_Canvas>("CanvasItem");
        inner->Append(picture(size, size, icon.picture), "CollectImg");
        makeTouchable(tip, tapped);
    }
    auto inner = tip->Find<D_Canvas>("CanvasItem");
    auto image = tip->Find<D_Image>("CanvasItem.CollectImg");
    Picture wanted{ImgFile, icon.picture};
    wanted.resolve();
    if (image->GetImage() != wanted) {
        image->setContentSize({size, size});
        image->SetImage(icon.picture);
    }
    image->setPosition((tip->getContentSize().width - size) / 2, icon.above * display());
    inner->setTag(tag);
    image->setTag(tag);
    tip->setVisible(true);
    if (tip->findAction(BounceAction)) return;
    constexpr float beat = 0.3f, swell = 1.1f;
    auto* grow = ScaleBy::create(beat, swell);
    auto* bounce = RepeatForever::create(Sequence::create(grow, grow->reverse()));
    bounce->setTag(BounceAction);
    tip->run(bounce);
}

void NodeTips::showBar(INode* node, Tip kind, const Bar& bar) {
    enum Layer { Background, Filling };
    constexpr float height = 24, textHeight = 40;
    D_Canvas* tip = canvasOf(node, kind);
    if (!tip) {
        tip = makeControl<D_Canvas>(bar.width, height + textHeight);
        auto progress = makeControl<D_Progress>(bar.width, height);
        for (const char* layer : {"ui/res/pro3/pro_hero_bkg.png", bar.filling})
            progress->AppendContent(ImgFile, layer);
        for (const auto& layer : progress->layers())
            if (layer.node) layer.node->setUnit(1);
        progress->setTag(BarTag);
        tip->Append(progress, "Progress");
        D_Label* label = makeLabel(bar.width, textHeight, float(g_FontFixed) + textHeight);
        label->setPosition(0, height);
        label->setTag(BarTextTag);
        tip->Append(label, "Time");
        hang(node, tip, kind);
    }
    keepSize(tip, bar.size * LegibleBar / node->getScale());
    if (!bar.sign.empty()) {
        // The sign is at the left of the bar. If no bar is shown, the sign is below the middle.
        constexpr float side = 80, below = 1.5f * side;
        if (!tip->GetControl("Sign")) tip->Append(picture(side, side, bar.sign), "Sign");
        auto sign = tip->Find<D_Image>("Sign");
        sign->SetImage(bar.sign);
        sign->setPosition(bar.whole ? -side : (bar.width - side) / 2, bar.whole ? 0 : -below);
    }
    if (D_Control* sign = tip->GetControl("Sign")) sign->setVisible(!bar.sign.empty());
    tip->setVisible(true);
    for (const char* part : {"Progress", "Time"}) tip->Show(part, bar.whole > 0);
    auto progress = tip->Find<D_Progress>("Progress");
    progress->SetMaximum(bar.whole);
    progress->SetLayerValue(bar.whole, Background);
    progress->SetLayerValue(bar.value, Filling);
    auto* time = tip->Find<D_Label>("Time");
    time->SetText(bar.text);
    showPlate(time);
}

void NodeTips::showScaffold(INode* node) {
    if (find(node, Tip::Scaffold)) return;
    constexpr float shape = 0.78f;  // the picture's height, divided by its width
    // The scaffold's width and its height above the ground, as parts of the house's size.
    constexpr float ofHouse = 0.7f, above = 0.1f;
    const Size house = node->getContentSize();
    const float width = house.width * ofHouse;
    auto scaffold = picture(width, width * shape, "ui/res/main/scaffold.png");
    hang(node, scaffold, Tip::Scaffold);
    scaffold->setPosition(scaffold->getPositionX(), scaffold->getPositionY() - house.height * (1 - above));
    scaffold->setScale(1);
}

void NodeTips::showDrill(INode* node) {
    if (Node* there = find(node, Tip::Drill)) return there->setVisible(true);
    constexpr float side = 56, aside = 44;
    auto drill = picture(side * display(), side * display(), "ui/res/main/sword.png");
    hang(node, drill, Tip::Drill);
    drill->setPosition(drill->getPositionX() - aside * display(), drill->getPositionY());
}

void NodeTips::showCount(INode* node, Tip kind, int count) {
    constexpr float side = 80, below = 30;
    D_Canvas* tip = canvasOf(node, kind);
    if (!tip) {
        tip = makeControl<D_Canvas>(side, side);
        tip->Append(picture(side, side, "ui/res/RoundStone.png"), "Stone");
        D_Label* label = makeLabel(side, side, float(g_FontFixed) + 50);
        label->setZ(InFront + 1);
        tip->Append(label, "Number");
        hang(node, tip, kind);
        tip->setAnchor({0.5f, 0.5f});  // a higher position would cover the field behind
        tip->setPositionY(-below);
    }
    tip->Find<D_Label>("Number")->SetText(std::to_string(count));
    tip->setVisible(count > 0);
}

int NodeTips::wholeOf(const INode* node, Tip bar) {
    D_Canvas* tip = canvasOf(node, bar);
    return tip ? tip->Find<D_Progress>("Progress")->GetMaximum() : 0;
}

// Shows a row of pictures with their numbers, which rises and fades.
void NodeTips::floatGains(INode* node, const std::vector<Gain>& gains) {
    constexpr float size = 70, width = 170;  // `size`: of a picture; `width`: of a picture with its number
    auto row = makeControl<D_Canvas>(width * display() * float(gains.size()), size * display());
    for (size_t i = 0; i < gains.size(); ++i) {
        const float x = width * display() * float(i);
        auto image = picture(size * display(), size * display(), gains[i].picture);
        row->Append(image, formatText("ProduceImage%d", int(i)));
        image->setPosition(x, 0);
        D_Label* label =
            makeLabel((width - size) * display(), size * display(), (float(g_FontFixed) + 32) * display());
        label->SetText(formatText("+%d", gains[i].count));
        row->Append(label, formatText("NumLabel%d", int(i)));
        label->setPosition(x + size * display(), 0);
        label->FadeOut(FloatSeconds);
        image->run(FadeOut::create(FloatSeconds));
    }
    node->AddTip(row);
    riseAndRemove(row);
}

void NodeTips::showFound(INode* node, int amount) {
    ActionPlayer::GetInstance()->PlayCollectAction(node, amount);
    constexpr Color3 pink{255, 69, 231};
    floatText(node, formatText("+%d", amount), pink);
}

void NodeTips::floatText(INode* node, const std::string& text, Color3 color) {
    constexpr float width = 300, size = 40;
    D_Label* label =
        makeLabel(width * display(), size * display(), (float(g_FontFixed) + size) * display(), color);
    label->SetText(text);
    node->AddTip(label);
    label->FadeOut(FloatSeconds);
    riseAndRemove(label);
}
