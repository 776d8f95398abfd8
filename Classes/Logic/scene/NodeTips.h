// What hangs over the houses, people and signs of a map: marks with a word, bubbles to tap, and bars. A node
// has one of each kind, which is made when it is first shown.
#pragma once

#include <string>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Widgets/D_Control.h"

// Also the tag by which the node's child is found.
enum class Tip : int {
    Health = 200,
    Progress = 10001,
    Gather = 10002,
    Mark = 10004,
    Upgrade = 10006,
    Adventures = 10007,
    SoulArms = 10008,
    Visitor = 10009,
    Achievements = 10010,
    Count = 10011,
    Scaffold = 10012,
    Drill = 10013,
};

namespace NodeTips {

engine::Node* find(const INode* node, Tip tip);
void hide(const INode* node, Tip tip);
void remove(INode* node, Tip tip);
// Off a node that goes, and onto the one that comes in its place: there it bounces on, as large as it was.
engine::Ptr<engine::Node> take(INode* from, Tip tip);
void give(INode* to, engine::Node* tip);

// The word is a text's number. Answers the mark, for those who place it themselves.
engine::Node* showMark(INode* node, Tip tip, uint32_t word, const EventHandler& tapped);

struct Icon {
    std::string picture;
    float width = 70;
    float above = 30;  // the bubble's lower end
};
// Bounces until it is tapped. The handler gets a control with this tag.
void showBubble(INode* node, Tip tip, const Icon& icon, int tag, const EventHandler& tapped);

// Made with the first values; the picture is what fills it. A sign stands beside it, or alone when there is
// nothing to measure.
struct Bar {
    int value = 0, whole = 0;
    std::string text;
    const char* filling = "ui/res/pro3/pro_building.png";
    float width = 166;
    std::string sign = {};
    float size = 1;  // 1: read at arm's length, with the whole town in sight
};
void showBar(INode* node, Tip tip, const Bar& bar);
int wholeOf(const INode* node, Tip bar);  // 0 without one

// Around a house that is worked on.
void showScaffold(INode* node);

// Soldiers are trained there.
void showDrill(INode* node);

// How many there are, on a stone.
void showCount(INode* node, Tip tip, int count);

// These rise from the node and fade.
void floatText(INode* node, const std::string& text, engine::Color3 color);
void showFound(INode* node, int amount);  // under what was cleared away
struct Gain {
    std::string picture;
    int count;
};
void floatGains(INode* node, const std::vector<Gain>& gains);

}  // namespace NodeTips
