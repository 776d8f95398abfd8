// Shows tips above the buildings, people and signs of a map: marks with a word, bubbles to tap, and bars. A
// node has at most one tip of each kind.
#pragma once

#include <string>
#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Widgets/D_Control.h"

// The kinds of tips. The numbers are also their tags as children of the node.
enum class Tip : int {
    Health = 200,          // a bar: the recovery of a hero
    Progress = 10001,      // a bar: work on a building
    Gather = 10002,        // a bubble: something to collect, or news
    Mark = 10004,          // the usual mark of a building
    Upgrade = 10006,       // a mark: a hero can be promoted
    Adventures = 10007,    // a mark that is wider than the others
    SoulArms = 10008,      // a mark at the Heirloom Smithy
    Visitor = 10009,       // the bubble of a goblin
    Achievements = 10010,  // the bubble of the Great Lamp
    Count = 10011,         // the tip of `showCount`
    Scaffold = 10012,      // the tip of `showScaffold`
    Drill = 10013,         // the tip of `showDrill`
};

namespace NodeTips {

// Tag of the bar in a tip. Effects that fade a node and its children leave what is below the bar as it is.
constexpr int BarTag = 250;

engine::Node* find(const INode* node, Tip tip);
// Whether the bubbles and marks of a node cover a point of the screen.
bool cover(const INode* node, engine::Point screen);
void hide(const INode* node, Tip tip);
void remove(INode* node, Tip tip);
// Move a tip from a node that is removed to the one that replaces it. The tip keeps its size and continues to
// bounce.
engine::Ptr<engine::Node> take(INode* from, Tip tip);
void give(INode* to, engine::Node* tip);

// Shows a mark; `word` is the id of a text. Returns the mark for callers that place it themselves. A mark
// that is already there keeps its old `tapped`, also while it is hidden.
engine::Node* showMark(INode* node, Tip tip, uint32_t word, const EventHandler& tapped);

struct Icon {
    std::string picture;
    float width = 70;
    float above = 30;  // height of the picture over the bubble's lower end
};
// Shows a bubble that bounces. When it is tapped, `tapped` gets a control with the tag `tag`. If the bubble
// is already shown, it keeps its first `tapped`, as marks do.
void showBubble(INode* node, Tip tip, const Icon& icon, int tag, const EventHandler& tapped);

// A progress bar. If the node already has this bar, the bar keeps its `filling` and `width`.
struct Bar {
    int value = 0, whole = 0;  // `whole`: the value of a full bar; 0: only the sign is shown
    std::string text;
    const char* filling = "ui/res/pro3/pro_building.png";
    float width = 166;
    std::string sign = {};  // a picture beside the bar; empty: none
    float size = 1;         // 1: can be read with the whole town in view
};
void showBar(INode* node, Tip tip, const Bar& bar);
int wholeOf(const INode* node, Tip bar);  // the bar's `whole`; 0: no bar

// Shows a scaffold around a building that is under construction.
void showScaffold(INode* node);

// Shows that soldiers are trained there.
void showDrill(INode* node);

// Shows a number on a stone; 0 hides it.
void showCount(INode* node, Tip tip, int count);

// Texts and pictures that rise from the node and fade.
void floatText(INode* node, const std::string& text, engine::Color3 color);
void showFound(INode* node, int amount);  // shows what was found under a removed obstacle
struct Gain {
    std::string picture;
    int count;
};
void floatGains(INode* node, const std::vector<Gain>& gains);

}  // namespace NodeTips
