#include "Classes/Logic/scene/node/NodeReader.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/node/NodeDataReader.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"

namespace {

const char* nodeFolder = "xml/node/";

class Reader {
public:
    Reader(NodeInfo& info, float scale) : m_info(info), m_scale(scale) {}
    void read();

private:
    // Reads a length, converted to pixels of the pictures.
    template <class T>
    T scaled(const Row& row, const char* name) const {
        return T(row.f32(name) * m_scale);
    }

    Row open(const std::string& file) {
        m_document = Tinyxml_loader::LoadDescription(nodeFolder + file);
        return Row(m_document);
    }

    void statusList(const Row& root);
    void staticList(const Row& root);
    void flyerList(const Row& root, bool delayed);
    void effectStatuses(const Row& root);
    void composite(const Row& root);
    void entries(const Row& root);
    NodeEntry entry(const Row& row);
    ParticleSettings particles(const Row& row) const;

    void common(const Row& root);
    void moveType(const Row& row, const char* name) {
        if (row.has(name)) m_info.moveType = row.i32(name);
    }

    NodeInfo& m_info;
    float m_scale;
    Tinyxml_loader::Document m_document;
};

void Reader::common(const Row& root) {
    if (Row base = root.child("base")) {
        NodeBaseInfo& b = m_info.base;
        base.read({{"width", &b.baseWidth},
                   {"height", &b.baseHeight},
                   {"offsetX", &b.offsetX},
                   {"offsetY", &b.offsetY}});
        b.roadRows = b.roadColumns = base.u8("Road");
        b.fullWidth = uint8_t(b.baseWidth + 2 * b.roadColumns);
        b.fullHeight = uint8_t(b.baseHeight + 2 * b.roadRows);
    }
    for (Row point : root.child("attack"))
        m_info.attackPoints[point.i32("Id")] = {point.i16("x"), point.i16("y")};
    if (Row blend = root.child("blend")) {
        m_info.blendSource = blend.i32("src");
        m_info.blendDestination = blend.i32("dest");
    }
    moveType(root.child("MoveType"), "Id");
}

void Reader::statusList(const Row& root) {
    for (Row row : root.child()) {
        NodeStatus& s = m_info.statuses[row.u8("Id")];
        s.id = row.u8("Id");
        s.frameCount = row.u16("FrameCount");
        s.delay = row.f32("Delay") / 1000;
        s.pattern = GetFileName(row.text("FileName"));
    }
}

void Reader::staticList(const Row& root) {
    for (Row row : root.child()) {
        NodeStatus& s = m_info.statuses[row.u8("Id")];
        s.id = row.u8("Id");
        s.pattern = GetFileName(row.text("FileName"));
        if (!row.has("x")) continue;
        s.kind = 1;
        s.offsets = {{scaled<int16_t>(row, "x"), scaled<int16_t>(row, "y")}};
    }
}

void Reader::flyerList(const Row& root, bool delayed) {
    for (Row row : root.child()) {
        NodeStatus& s = m_info.statuses[row.u8("Id")];
        s.id = row.u8("Id");
        s.kind = NodeStatus::Flying;
        s.frameCount = row.i16("FrameCount");  // below 0: the id of a node that flies instead, negated
        s.delay = row.f32("Delay") / 1000;
        s.pattern = GetFileName(row.text("FileName"));
        row.read({{"Speed", &s.speed},
                  {"StartAngle", &s.startAngle},
                  {"DeltaAngle", &s.deltaAngle},
                  {"JumpHeight", &s.jumpHeight}});
        if (delayed) m_info.entries[s.id] = EffectEntry{row.i32("EffectId"), row.f32("Delay2")};
    }
}

void Reader::effectStatuses(const Row& root) {
    constexpr size_t mostParameters = 12;
    for (Row row : root.child()) {
        NodeStatus& s = m_info.statuses[row.u8("Id")];
        s.id = row.u8("Id");
        s.pattern = GetFileName(row.text("FileName"));
        if (row.has("NodeFile")) m_info.file = row.text("NodeFile");
        EffectStepsEntry entry;
        for (Row step : row) {
            std::vector<float> values = step.values(mostParameters + 1);
            if (values.empty()) continue;
            entry.steps.push_back({int32_t(values[0]), {values.begin() + 1, values.end()}});
        }
        m_info.entries[s.id] = std::move(entry);
    }
}

void Reader::composite(const Row& root) {
    for (Row row : root.child()) m_info.parts.push_back({row.i32("Id"), row.i16("x"), row.i16("y")});
}

ParticleSettings Reader::particles(const Row& row) const {
    ParticleSettings p;
    p.spreadX = scaled<int16_t>(row, "Random_r");
    if (row.has("Random_r_Y")) p.spreadY = scaled<int16_t>(row, "Random_r_Y");
    if (row.has("PosX")) row.read({{"PosX", &p.x}, {"PosY", &p.y}});
    row.read({{"Life", &p.Life},
              {"LifeVar", &p.LifeVar},
              {"Scale", &p.Scale},
              {"ScaleVar", &p.ScaleVar},
              {"RotationSpeed", &p.RotationSpeed},
              {"RotationSpeedVar", &p.RotationSpeedVar},
              {"ScaleSpeed", &p.ScaleSpeed},
              {"ScaleSpeedVar", &p.ScaleSpeedVar},
              {"StartAlpha", &p.StartAlpha},
              {"EndAlpha", &p.EndAlpha},
              {"OneTimeNodeNum", &p.OneTimeNodeNum},
              {"IntervalTime", &p.IntervalTime},
              {"HideTime", &p.HideTime},
              {"BounceD", &p.BounceD},
              {"BounceDuration", &p.BounceDuration},
              {"FrameInterval", &p.FrameInterval},
              {"CustomColor", &p.CustomColor},
              {"AutoColor", &p.AutoColor},
              {"ParticalType", &p.ParticalType},
              {"HasDir", &p.HasDir},
              {"FadeNum", &p.FadeNum},
              {"Loop", &p.Loop}});
    p.XSpeed = scaled<float>(row, "XSpeed");
    p.XSpeedVar = scaled<float>(row, "XSpeedVar");
    p.YSpeed = scaled<float>(row, "YSpeed");
    p.YSpeedVar = scaled<float>(row, "YSpeedVar");
    p.Gravity = scaled<float>(row, "Gravity");
    p.GravityVar = scaled<float>(row, "GravityVar");
    p.BounceHeight = scaled<float>(row, "BounceHeight");
    p.BounceX = scaled<float>(row, "BounceX");
    if (row.has("BlendSrc")) row.read({{"BlendSrc", &p.BlendSrc}, {"BlendDest", &p.BlendDest}});
    p.FileName = GetFileName(row.text("FileName"));
    for (Row frame : row)
        p.frames.emplace_back(scaled<float>(frame, "x"), scaled<float>(frame, "y"), scaled<float>(frame, "w"),
                              scaled<float>(frame, "h"));
    return p;
}

NodeEntry Reader::entry(const Row& row) {
    switch (m_info.Type) {
        case NodeType::Mask:
            return MaskEntry{row.i32("StencilNodeId"), row.i32("ChildNodeId"), row.u8("Inverted"),
                             row.u8("ContentSize")};
        case NodeType::Effect3:
        case NodeType::Effect4: return EffectEntry{row.i32("EffectId")};
        case NodeType::EffectAction: return EffectEntry{row.i32("ActionId")};
        case NodeType::Stretching2:
            return EffectEntry{row.i32("EffectId"), 0, row.f32("DefaultLen"), row.f32("Speed")};
        case NodeType::MixAction:
            return SwarmEntry{row.i32("NodeId"),         row.i32("NodeNum"),  scaled<int32_t>(row, "w"),
                              scaled<int32_t>(row, "h"), row.f32("Interval"), row.f32("IntervalVar")};
        case NodeType::Chimney: {
            ChimneyEntry c;
            row.read({{"SmokeNum", &c.SmokeNum},
                      {"WhiteSmokeDuration", &c.WhiteSmokeDuration},
                      {"BeginAlpha", &c.BeginAlpha},
                      {"EndAlpha", &c.EndAlpha},
                      {"BeginScale", &c.BeginScale},
                      {"EndScale", &c.EndScale},
                      {"PopInterval", &c.PopInterval}});
            c.Randomdx = scaled<int32_t>(row, "Randomdx");
            c.WhiteSmokeMoveLen = scaled<float>(row, "WhiteSmokeMoveLen");
            c.LeftX = scaled<float>(row, "LeftX");
            c.RightX = scaled<float>(row, "RightX");
            c.SmokeFileName = GetFileName(row.text("SmokeFileName"));
            return c;
        }
        case NodeType::Line:
            return LineEntry{row.i32("ActionId"), scaled<int32_t>(row, "Interval"), row.f32("Duration")};
        default: break;
    }
    // All other types show particles.
    ParticleEntry p;
    row.read({{"FlyNodeId", &p.node},
              {"FragCount", &p.count},
              {"FragNum", &p.count},
              {"DelayRemove", &p.removeDelay},
              {"MinValue", &p.least},
              {"MaxValue", &p.most},
              {"Interval", &p.Interval},
              {"NodeType", &p.NodeType},
              {"DelayTime", &p.DelayTime}});
    if (row.i32("Id") != 0) p.length = p.count;
    row.read({{"MoveLen", &p.length}});
    if (p.NodeType == 1) row.read({{"Dis", &p.Dis}, {"dx", &p.dx}, {"dy", &p.dy}});
    moveType(row, "MoveType");
    for (Row settings : row) p.settings.push_back(particles(settings));
    if (row.i32("FullScene") && !p.settings.empty()) {
        ParticleSettings& s = p.settings[0];
        engine::Size window = engine::Director::winSize();
        float speed = std::abs(s.YSpeed + s.YSpeedVar);
        s.spreadX = int16_t(window.width / 2);
        if (speed > 0) s.Life = window.height / speed;
    }
    return p;
}

void Reader::entries(const Row& root) {
    for (Row row : root.child()) m_info.entries[row.i32("Id")] = entry(row);
}

void Reader::read() {
    switch (m_info.Type) {
        case NodeType::Data: return readNodeData(m_info);
        case NodeType::Role: return readRoleData(m_info);
        case NodeType::Preform:
        case NodeType::StillPreform: return readPreformData(m_info);
        case NodeType::Particles: return;  // `ParticleNode` reads its own file
        case NodeType::SentParticles: {
            Row settings = open(engine::formatText("%d.xml", m_info.id)).child();
            m_info.moveType = settings.i32("MoveType");
            m_info.blendSource = settings ? settings.i32("BlendEnable") : 1;
            return;
        }
        default: break;
    }
    Row root = open(m_info.file);
    if (!root) return;
    switch (m_info.Type) {
        case NodeType::Frames:
        case NodeType::Stretching:
        case NodeType::Direction:
        case NodeType::Revolve:
        case NodeType::FlyingFrames:
        case NodeType::Movable:
        case NodeType::DirectionFromWeapon: statusList(root); break;
        case NodeType::Picture:
        case NodeType::Effect2:
        case NodeType::Effect5: staticList(root); break;
        case NodeType::Composite:
        case NodeType::FlyingComposite: composite(root); break;
        case NodeType::Flyer:
        case NodeType::DelayFlyer: flyerList(root, m_info.Type == NodeType::DelayFlyer); break;
        case NodeType::Effect:
        case NodeType::AnimatedEffect: effectStatuses(root); break;
        default: entries(root);
    }
    common(root);
    if (m_info.Type != NodeType::AnimatedEffect) return;

    // The pictures are listed in the file that the effect names.
    NodeBaseInfo effectBase = m_info.base;
    if (m_info.file.find(".data") != std::string::npos) {
        readNodeData(m_info);
    } else if (Row pictures = open(m_info.file)) {
        statusList(pictures);
        common(pictures);
    }
    m_info.base.offsetX = effectBase.offsetX;
    m_info.base.offsetY = effectBase.offsetY;
    m_info.Type = NodeType::AnimatedEffect;
}

}  // namespace

std::string GetFileName(const std::string& picture) {
    return picture.empty() ? picture : picture + ".pvr.ccz";
}

void readNodeDescription(NodeInfo& info, float inverseScale) {
    if (info.loaded) return;
    info.loaded = true;
    Reader(info, inverseScale).read();
}
