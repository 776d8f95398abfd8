#include "Classes/Logic/scene/map/ShadowBase.h"

#include <array>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/act/NodeTable.h"
#include "Classes/Logic/scene/map/SideRings.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/Outline.h"

using namespace engine;

namespace {

// The shadow of each node, read once for all maps.
struct Shadows {
    struct Entry {
        int frame = 0;
        Point offset;
        float scale = 1;
    };
    struct Frame {
        Rect cut;
        bool isDiamond = false;  // its corners are transparent
    };
    struct Range {  // ids of nodes that all have the same shadow
        int first = 0, last = 0;
        int64_t key = 0;
    };

    Shadows() {
        auto file = Tinyxml_loader::LoadTiXmlCodumentFromData("xml/node/Shadow.xml");
        const Row root(file);
        byDefault = root.i32("defalut");
        ofFighters = {byDefault, root.i32("own"), root.i32("enemy")};
        ofHeroes = {byDefault, root.i32("ownHero"), root.i32("enemyHero")};
        picture = root.text("ShadowFileName");
        const Row pictures = root.child(), nodes = pictures.next();
        for (Row row : pictures)
            frames[row.i32("Id")] = {
                {float(row.i32("x")), float(row.i32("y")), float(row.i32("w")), float(row.i32("h"))},
                row.i32("diamond") != 0};
        for (Row node : nodes)
            for (Row level : node)
                entries[keyOf(node.i32("Id"), level.i32("Id"))] = {
                    level.i32("flag"), {float(level.i16("ox")), float(level.i16("oy"))}, level.f32("scale")};
        for (Row range : nodes.next())
            ranges.push_back(
                {range.i32("start"), range.i32("end"), keyOf(range.i32("nodeId"), range.i32("level"))});
    }
    static int64_t keyOf(int node, int level) { return (int64_t(level) - 1) * 10'000'000 + node; }

    const Entry* of(const NodeInfo& node) const {
        int64_t key = keyOf(node.id, node.level);
        for (const Range& range : ranges)
            if (node.id >= range.first && node.id <= range.last) {
                key = range.key;
                break;
            }
        auto found = entries.find(key);
        return found == entries.end() ? nullptr : &found->second;
    }

    int byDefault = 0;
    std::array<int, 3> ofFighters{}, ofHeroes{};  // by side
    std::string picture;
    std::map<int, Frame> frames;
    std::map<int64_t, Entry> entries;
    std::vector<Range> ranges;
};

const Shadows& shadows() {
    static const Shadows all;
    return all;
}

enum Side { None, Own, Enemy };
NodeTable<Side>& sides() {
    static NodeTable<Side> all;
    return all;
}

// Returns how much larger than a shadow the ring of a side is.
float roomForRing(const NodeInfo& node) { return node.isHero() ? 2 : 1.45f; }

bool isRole(const NodeInfo& node) { return node.Type == NodeType::Role || node.Type == NodeType::Effect2; }

}  // namespace

ShadowBase::ShadowBase() {
    constexpr int many = 20;
    init(shadows().picture, many);
}

void ShadowBase::AddShadow(INode* node) {
    if (node->GetShadow()) node->GetShadow()->remove();  // it may be in another layer
    node->SetShadow(nullptr);
    const NodeInfo* info = node->GetNodeInfo();
    if (!info) return;
    Shadows::Entry shadow;
    if (const Shadows::Entry* own = shadows().of(*info)) {
        shadow = *own;
    } else {
        constexpr float widthOfDefault = 150;
        if (shadows().byDefault < 1 || !isRole(*info) || info->shadowSize < 1) return;
        const Side* side = sides().find(node);
        const auto& kinds = info->isHero() ? shadows().ofHeroes : shadows().ofFighters;
        shadow = {.frame = kinds[side ? *side : None], .scale = info->shadowSize / widthOfDefault};
        if (side) shadow.scale *= roomForRing(*info);
    }
    auto frame = shadows().frames.find(shadow.frame);
    if (frame == shadows().frames.end()) return;
    Sprite* sprite = Sprite::create(getTexture(), frame->second.cut);
    sprite->setDiamond(frame->second.isDiamond);
    sprite->setScale(shadow.scale);
    sprite->setPosition(node->getPosition() + shadow.offset);
    sprite->setVisible(node->isVisible());
    addChild(sprite);
    node->SetShadow(sprite);
}

// The shadow may be in another layer than this one, if the node's layer has changed.
void ShadowBase::RemoveShadow(INode* node) {
    if (!node->GetShadow()) return;
    node->GetShadow()->remove();
    node->SetShadow(nullptr);
}

void ShadowBase::ReplaceShadow(INode* node, Point at) {
    if (node->GetShadow() && node->GetShadow()->getParent() == this)
        node->GetShadow()->setPosition(at + node->aside());
}

// Draws an outline around a hero in the colour of his side, since in a crowd the ring at his feet is hidden.
static constexpr int OutlineTag = 720;
static void outline(INode* node, Side side) {
    constexpr Color3 danger{229, 72, 61}, friendly{214, 240, 255}, blue{64, 140, 224};
    Sprite* picture = node->GetTextureBase();
    if (!picture || !node->GetNodeInfo() || !node->GetNodeInfo()->isHero()) return;
    if (Node* line = picture->findChild(OutlineTag)) line->remove();
    if (side != None)
        picture->addChild(
            autoreleased(side == Enemy ? new Outline(danger, danger) : new Outline(friendly, blue)), -1,
            OutlineTag);
}

void SideRings::give(INode* node, bool own) {
    const Side side = own ? Own : Enemy;
    if (std::exchange(sides()[node], side) == side) return;
    outline(node, side);
    if (!node->GetShadow()) return;
    if (auto* layer = dynamic_cast<ShadowBase*>(node->GetShadow()->getParent())) layer->AddShadow(node);
}

bool SideRings::isOwn(const INode* node) {
    const Side* side = sides().find(node);
    return side && *side == Own;
}

void SideRings::showOver(INode* hero, Outline::Pictures houses, LateLayer* layer) {
    const Sprite* picture = hero->GetTextureBase();
    if (Node* line = picture ? picture->findChild(OutlineTag) : nullptr)
        static_cast<Outline*>(line)->showOver(std::move(houses), layer);
}

void SideRings::clear() {
    for (const auto& node : sides().nodes()) outline(node, None);
    sides().clear();
}
