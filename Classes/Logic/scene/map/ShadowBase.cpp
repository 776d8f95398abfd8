#include "Classes/Logic/scene/map/ShadowBase.h"

#include <array>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/map/SideRings.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

using namespace engine;

namespace {

// The shadow of each node, read once for all maps.
struct Shadows {
    struct Entry {
        int frame = 0;  // id of the shadow's `Frame`
        Point offset;   // offset of the shadow from the node's position
        float scale = 1;
    };
    struct Frame {
        Rect cut;                // part of the picture with all shadows
        bool isDiamond = false;  // its corners are transparent
    };
    struct Range {  // ids of nodes that all have the same shadow
        int first = 0, last = 0;
        int64_t key = 0;  // key of their shadow in `entries`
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
                .cut = {float(row.i32("x")), float(row.i32("y")), float(row.i32("w")), float(row.i32("h"))},
                .isDiamond = row.i32("diamond") != 0};
        for (Row node : nodes)
            for (Row level : node)
                entries[keyOf(node.i32("Id"), level.i32("Id"))] = {
                    .frame = level.i32("flag"),
                    .offset = {float(level.i16("ox")), float(level.i16("oy"))},
                    .scale = level.f32("scale")};
        for (Row range : nodes.next())
            ranges.push_back({.first = range.i32("start"),
                              .last = range.i32("end"),
                              .key = keyOf(range.i32("nodeId"), range.i32("level"))});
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

    // Frames for units without an entry. `ofFighters` and `ofHeroes` have one for each `SideRings::Side`.
    int byDefault = 0;
    std::array<int, 3> ofFighters{}, ofHeroes{};
    std::string picture;
    std::map<int, Frame> frames;
    std::map<int64_t, Entry> entries;  // by `keyOf`
    std::vector<Range> ranges;
};

const Shadows& shadows() {
    static const Shadows all;
    return all;
}

bool isUnit(const NodeInfo& node) { return node.Type == NodeType::Role || node.Type == NodeType::Effect2; }

// Returns the shadow of a unit without an entry. The shadow has the unit's size, and is a ring if the unit
// fights.
Shadows::Entry shadowOfUnit(const INode* node, const NodeInfo& info) {
    constexpr float widthOfDefault = 150;
    constexpr float ringOfHero = 2, ringOfOthers = 1.45f;  // how many times as large as a shadow a ring is
    const SideRings::Side side = SideRings::sideOf(node);
    const auto& frames = info.isHero() ? shadows().ofHeroes : shadows().ofFighters;
    Shadows::Entry shadow{.frame = frames[size_t(side)], .scale = info.shadowSize / widthOfDefault};
    if (side != SideRings::Side::None) shadow.scale *= info.isHero() ? ringOfHero : ringOfOthers;
    return shadow;
}

}  // namespace

ShadowBase::ShadowBase() {
    constexpr int capacity = 20;  // the batch can hold more pictures
    init(shadows().picture, capacity);
}

void ShadowBase::AddShadow(INode* node) {
    RemoveShadow(node);
    const NodeInfo* info = node->GetNodeInfo();
    if (!info) return;
    const Shadows::Entry* own = shadows().of(*info);
    if (!own && (shadows().byDefault < 1 || !isUnit(*info) || info->shadowSize < 1)) return;
    const Shadows::Entry shadow = own ? *own : shadowOfUnit(node, *info);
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
