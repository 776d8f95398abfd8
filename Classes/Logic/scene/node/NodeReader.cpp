#include "Classes/Logic/scene/node/NodeReader.h"

#include <functional>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/node/NodeDataReader.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"

namespace {

// Reads a length, converted from the map's scale to pixels of the pictures.
template <class T>
T scaled(const Row& row, const char* name) {
    return T(row.f32(name) * NodeManager::GetInstance()->inverseScale());
}

Tinyxml_loader::Document open(const std::string& file) {
    return Tinyxml_loader::LoadDescription("xml/node/" + file);
}

void readMoveType(NodeInfo& info, const Row& row, const char* name) {
    if (row.has(name)) info.moveType = row.i32(name);
}

// Reads what can follow the list of any type: footprint, attack points, blending and way of flight.
void readCommon(NodeInfo& info, const Row& root) {
    if (Row base = root.child("base")) {
        NodeBaseInfo& b = info.base;
        base.read({{"width", &b.baseWidth},
                   {"height", &b.baseHeight},
                   {"offsetX", &b.offsetX},
                   {"offsetY", &b.offsetY}});
        b.roadRows = b.roadColumns = base.u8("Road");
        b.fullWidth = uint8_t(b.baseWidth + 2 * b.roadColumns);
        b.fullHeight = uint8_t(b.baseHeight + 2 * b.roadRows);
    }
    for (Row point : root.child("attack"))
        info.attackPoints[point.i32("Id")] = {point.i16("x"), point.i16("y")};
    if (Row blend = root.child("blend")) {
        info.blendSource = blend.i32("src");
        info.blendDestination = blend.i32("dest");
    }
    readMoveType(info, root.child("MoveType"), "Id");
}

// Reads the node's file: calls `read` for each row of its list. False if the file is missing.
bool readList(NodeInfo& info, const std::function<void(const Row&)>& read) {
    const auto document = open(info.file);
    const Row root(document);
    if (!root) return false;
    for (Row row : root.child()) read(row);
    readCommon(info, root);
    return true;
}

void readEntries(NodeInfo& info, const std::function<NodeEntry(const Row&)>& read) {
    readList(info, [&](const Row& row) { info.entries[row.i32("Id")] = read(row); });
}

// Adds the status of a row, with its id and the file name of its pictures.
NodeStatus& addStatus(NodeInfo& info, const Row& row) {
    const uint8_t id = row.u8("Id");
    NodeStatus& status = info.statuses[id];
    status.id = id;
    status.pattern = GetFileName(row.text("FileName"));
    return status;
}

// Adds the status of a missile.
NodeStatus& addFlight(NodeInfo& info, const Row& row) {
    NodeStatus& s = addStatus(info, row);
    s.kind = NodeStatus::Flying;
    s.frameCount = row.i16("FrameCount");  // below 0: the id of a node that flies instead, negated
    s.delay = row.f32("Delay") / 1000;
    row.read({{"Speed", &s.speed},
              {"StartAngle", &s.startAngle},
              {"DeltaAngle", &s.deltaAngle},
              {"JumpHeight", &s.jumpHeight}});
    return s;
}

// Reads the statuses of an effect, and the steps of each. False if the file is missing.
bool readSteps(NodeInfo& info) {
    return readList(info, [&](const Row& row) {
        const NodeStatus& status = addStatus(info, row);
        // The second file of an animated effect, which `readAnimatedEffect` reads next.
        if (row.has("NodeFile")) info.file = row.text("NodeFile");
        EffectStepsEntry entry;
        for (Row step : row) {
            // The first attribute is the step's kind, the others are its parameters, whatever their names.
            const std::vector<float> values = step.values(1 + EffectStepsEntry::MostParameters);
            if (values.empty()) continue;
            entry.steps.push_back(
                {.kind = int32_t(values.front()), .parameters = {values.begin() + 1, values.end()}});
        }
        info.entries[status.id] = std::move(entry);
    });
}

ParticleSettings particlesOf(const Row& row) {
    ParticleSettings p;
    p.spreadX = scaled<int16_t>(row, "Random_r");
    if (row.has("Random_r_Y")) p.spreadY = scaled<int16_t>(row, "Random_r_Y");
    // In each of these pairs, the second attribute is only read if the first one exists.
    if (row.has("PosX")) row.read({{"PosX", &p.x}, {"PosY", &p.y}});
    if (row.has("BlendSrc")) row.read({{"BlendSrc", &p.BlendSrc}, {"BlendDest", &p.BlendDest}});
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
    p.FileName = GetFileName(row.text("FileName"));
    for (Row frame : row)
        p.frames.emplace_back(scaled<float>(frame, "x"), scaled<float>(frame, "y"), scaled<float>(frame, "w"),
                              scaled<float>(frame, "h"));
    return p;
}

// Spreads particles over the window's width, and lets them live until they have crossed its height.
void fillWindow(ParticleSettings& particles) {
    const engine::Size window = engine::Director::winSize();
    const float speed = std::abs(particles.YSpeed + particles.YSpeedVar);
    particles.spreadX = int16_t(window.width / 2);
    if (speed > 0) particles.Life = window.height / speed;
}

}  // namespace

std::string GetFileName(const std::string& picture) {
    return picture.empty() ? picture : picture + ".pvr.ccz";
}

void readFrames(NodeInfo& info) {
    readList(info, [&](const Row& row) {
        NodeStatus& status = addStatus(info, row);
        status.frameCount = row.u16("FrameCount");
        status.delay = row.f32("Delay") / 1000;
    });
}

void readPictures(NodeInfo& info) {
    readList(info, [&](const Row& row) {
        NodeStatus& status = addStatus(info, row);
        if (!row.has("x")) return;
        status.kind = NodeType::Picture;
        status.offsets = {{scaled<int16_t>(row, "x"), scaled<int16_t>(row, "y")}};
    });
}

void readParts(NodeInfo& info) {
    readList(info, [&](const Row& row) {
        info.parts.push_back({.node = row.i32("Id"), .x = row.i16("x"), .y = row.i16("y")});
    });
}

void readFlights(NodeInfo& info) {
    readList(info, [&](const Row& row) { addFlight(info, row); });
}

void readDelayedFlights(NodeInfo& info) {
    readList(info, [&](const Row& row) {
        const NodeStatus& flight = addFlight(info, row);
        info.entries[flight.id] = EffectEntry{.id = row.i32("EffectId"), .delay = row.f32("Delay2")};
    });
}

void readEffect(NodeInfo& info) { readSteps(info); }

void readAnimatedEffect(NodeInfo& info) {
    if (!readSteps(info)) return;
    const NodeBaseInfo effectBase = info.base;
    // `readSteps` has set `info.file` to the file that lists the pictures.
    if (info.file.find(".data") != std::string::npos)
        readNodeData(info);
    else
        readFrames(info);
    // Restores the effect's own position, which both functions change, and its type, which `readNodeData`
    // changes.
    info.base.offsetX = effectBase.offsetX;
    info.base.offsetY = effectBase.offsetY;
    info.Type = NodeType::AnimatedEffect;
}

void readMasks(NodeInfo& info) {
    readEntries(info, [](const Row& row) {
        return MaskEntry{.StencilNodeId = row.i32("StencilNodeId"),
                         .ChildNodeId = row.i32("ChildNodeId"),
                         .Inverted = row.u8("Inverted"),
                         .ContentSize = row.u8("ContentSize")};
    });
}

void readScripts(NodeInfo& info) {
    readEntries(info, [](const Row& row) { return EffectEntry{.id = row.i32("EffectId")}; });
}

void readActionLists(NodeInfo& info) {
    readEntries(info, [](const Row& row) { return EffectEntry{.id = row.i32("ActionId")}; });
}

void readBeams(NodeInfo& info) {
    readEntries(info, [](const Row& row) {
        return EffectEntry{
            .id = row.i32("EffectId"), .DefaultLen = row.f32("DefaultLen"), .Speed = row.f32("Speed")};
    });
}

void readSwarms(NodeInfo& info) {
    readEntries(info, [](const Row& row) {
        return SwarmEntry{.NodeId = row.i32("NodeId"),
                          .NodeNum = row.i32("NodeNum"),
                          .w = scaled<int32_t>(row, "w"),
                          .h = scaled<int32_t>(row, "h"),
                          .Interval = row.f32("Interval"),
                          .IntervalVar = row.f32("IntervalVar")};
    });
}

void readChimneys(NodeInfo& info) {
    readEntries(info, [](const Row& row) {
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
    });
}

void readLines(NodeInfo& info) {
    readEntries(info, [](const Row& row) {
        return LineEntry{.ActionId = row.i32("ActionId"),
                         .Interval = scaled<int32_t>(row, "Interval"),
                         .Duration = row.f32("Duration")};
    });
}

void readParticles(NodeInfo& info) {
    readEntries(info, [&](const Row& row) {
        ParticleEntry p;
        // Explosions have a `FragCount`, comets and simple particles a `FragNum`.
        row.read({{"FlyNodeId", &p.node},
                  {"FragCount", &p.count},
                  {"FragNum", &p.count},
                  {"DelayRemove", &p.removeDelay},
                  {"MinValue", &p.least},
                  {"MaxValue", &p.most},
                  {"Interval", &p.Interval},
                  {"NodeType", &p.NodeType},
                  {"DelayTime", &p.DelayTime}});
        // In entries after the first, a `CometNode` reads the number of particles from `length`.
        if (row.i32("Id") != 0) p.length = p.count;
        row.read({{"MoveLen", &p.length}});
        if (p.NodeType == ParticleEntry::AlongLine) row.read({{"Dis", &p.Dis}, {"dx", &p.dx}, {"dy", &p.dy}});
        readMoveType(info, row, "MoveType");
        for (Row settings : row) p.settings.push_back(particlesOf(settings));
        if (row.i32("FullScene") != 0 && !p.settings.empty()) fillWindow(p.settings.front());
        return p;
    });
}

void readSentParticles(NodeInfo& info) {
    const auto document = open(engine::formatText("%d.xml", info.id));
    const Row settings = Row(document).child();
    info.moveType = settings.i32("MoveType");
    // This value isn't used: particle systems take their blending from a file of their own.
    info.blendSource = settings ? settings.i32("BlendEnable") : 1;
}
