// The description of a node, as read from files: its pictures, their timing, and the cells that it covers.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/render/Sprite.h"

// The types of nodes, as their descriptions number them. Each has a row in NodeManager.cpp.
namespace NodeType {
enum : uint8_t {
    Frames = 0,
    Picture = 1,
    Composite = 2,
    Role = 3,
    Flyer = 4,
    Data = 5,
    Unknown = 6,  // no node is described with it
    Chimney = 7,
    Explosion = 8,
    Fountain = 9,
    Line = 10,
    Stretching = 11,
    Comet = 12,
    Direction = 13,
    Effect = 14,
    Particles = 15,
    Revolve = 16,
    SentParticles = 17,
    FlyingComposite = 18,
    AnimatedEffect = 19,
    FlyingFrames = 20,
    Movable = 21,
    SimpleParticles = 22,
    Trajectory = 23,
    Effect2 = 24,
    Mask = 25,
    Effect3 = 26,
    EffectAction = 27,
    MixAction = 28,
    Comet2 = 29,
    Effect4 = 30,
    DirectionFromWeapon = 31,
    Comet3 = 32,
    Stretching2 = 33,
    Trajectory2 = 34,
    Preform = 35,
    DelayFlyer = 36,
    StillPreform = 37,
    Effect5 = 38,
    Comet4 = 39,
    Count
};
}

struct Point16 {
    int16_t x = 0, y = 0;
};

// One animation, or one picture, of a node.
struct NodeStatus {
    static constexpr uint8_t Flying = 255;

    uint8_t id = 0;
    // The `NodeType` by which a DataNode shows this status, or `Flying` for missiles. `Picture` also means
    // that the first of `offsets` is the position of a still picture.
    uint8_t kind = 0;
    int frameCount = 0;   // 0: a single picture; below 0: the negated id of a node that flies as the missile
    std::string pattern;  // the pictures' file name; `%d` in it is the frame's number
    float delay = 0;      // seconds per frame
    int32_t speed = 0;    // map units a second
    // Of flights, in degrees and map units. In an arc, missiles begin with `startAngle` and turn by
    // `deltaAngle`; with 0 or less they spin. `GetFlyAction` shows how both depend on the direction.
    int16_t startAngle = 0, deltaAngle = 0, jumpHeight = 0;
    std::vector<Point16> offsets;  // of the frames. With `Composite`, the last one is the picture's position

    mutable bool expected = false;  // the pictures were preloaded
    // Filled when they are first shown, and used by all nodes with this description.
    mutable std::vector<engine::Ptr<engine::SpriteFrame>> frames;
    mutable engine::Ptr<engine::Texture> texture;  // the texture of a status with a single picture
    mutable engine::Size contentSize;
};

// How many cells a node covers, and where its picture is.
struct NodeBaseInfo {
    // Cells without the road around them; 0: the node consists only of road.
    uint8_t baseWidth = 0, baseHeight = 0;
    uint8_t roadRows = 0, roadColumns = 0;  // width of the road
    uint8_t fullWidth = 0, fullHeight = 0;  // cells with the road
    // Position of the picture in map units: for nodes on cells, from the top corner of their first cell,
    // without the road.
    int16_t offsetX = 0, offsetY = 0;
};

// Settings of particles: how small pictures fly from a point. A random part of a value's `Var` is
// added to it. Times are in seconds.
struct ParticleSettings {
    static constexpr int16_t AsX = -999;
    int16_t spreadX = 0, spreadY = AsX;  // where particles start, around (x, y)
    int16_t x = 0, y = 0;
    // For some kinds of motion, the two speeds are a length and an angle in radians.
    float Life = 0, LifeVar = 0, XSpeed = 0, XSpeedVar = 0, YSpeed = 0, YSpeedVar = 0, Gravity = 0,
          GravityVar = 0;
    float Scale = 0, ScaleVar = 0, RotationSpeed = 0, RotationSpeedVar = 0, ScaleSpeed = 0, ScaleSpeedVar = 0;
    int16_t StartAlpha = 0, EndAlpha = 0;  // opacity up to 255
    int32_t OneTimeNodeNum = 0;            // particles that are made at the same time
    // Time between two emissions. When its life is over, a particle bounces for `HideTime`, up to
    // `BounceHeight`; each bounce is by the factor `BounceD` lower and shorter than the last.
    float IntervalTime = 0, HideTime = 0, BounceHeight = 0, BounceD = 0, BounceDuration = 0, BounceX = 0;
    float FrameInterval = 0;  // seconds per picture; -1: all pictures once in its life
    std::string FileName;
    std::vector<engine::Rect> frames;
    int16_t BlendSrc = -1, BlendDest = -1;  // -1: the usual blending
    int32_t CustomColor = -1;               // 0xRRGGBB; -1: none
    // `AutoColor` 1: random colours. `ParticalType`: a `Motion` of ParticleTool.cpp. `HasDir` 1: turned in
    // the direction of flight. `FadeNum`: how often it fades from one opacity to the other, there and back in
    // turn; 0: once.
    uint8_t AutoColor = 0, ParticalType = 0, HasDir = 0, FadeNum = 0;
    int32_t Loop = 0;  // 1: begins again, for ever

    mutable engine::Ptr<engine::Texture> texture;  // loaded when first needed
};

// --- Entries of nodes that are more than an animation

struct MaskEntry {
    int32_t StencilNodeId = 0, ChildNodeId = 0;  // the node whose picture is the mask, and the masked node
    uint8_t Inverted = 0, ContentSize = 0;  // `Inverted` 1: shown outside the mask; `ContentSize` isn't used
};
// `id`: an effect script or a node. `delay`: only for delayed flights. `DefaultLen` and `Speed`: only for
// beams, the length of that node, and how fast the beam grows. A `Speed` below 0 is a time: the seconds for
// which the beam is shown, negated.
struct EffectEntry {
    int32_t id = 0;
    float delay = 0, DefaultLen = 0, Speed = 0;
};
struct EffectStepsEntry {  // steps with kind and parameters, for `EffectNode`
    static constexpr size_t MostParameters = 12;
    struct Step {
        int32_t kind = 0;
        std::vector<float> parameters;
    };
    std::vector<Step> steps;
};
struct SwarmEntry {  // several nodes around a point: one at once, the others after a delay
    int32_t NodeId = 0, NodeNum = 0, w = 0, h = 0;  // they appear up to `w` and `h` from the point
    float Interval = 0, IntervalVar = 0;            // seconds until the others appear, and how far it varies
};
// The smoke of a chimney: how far and how long each puff rises, and how it changes meanwhile.
struct ChimneyEntry {
    // `SmokeNum`: puffs at a time; `Randomdx`: how far from the chimney they can begin.
    int32_t SmokeNum = 0, Randomdx = 0;
    float WhiteSmokeMoveLen = 0, WhiteSmokeDuration = 0, BeginAlpha = 0, EndAlpha = 0, BeginScale = 0,
          EndScale = 0;
    float LeftX = 0, RightX = 0, PopInterval = 0;  // range of the drift to the side; seconds between puffs
    std::string SmokeFileName;
};
// A beam of pieces.
struct LineEntry {
    int32_t ActionId = 0, Interval = 0;  // the node of a piece, and the distance between two
    float Duration = 0;                  // seconds for which the beam is shown
};
struct ParticleEntry {                  // explosions, fountains, comets and simple particles
    int32_t node = 0, removeDelay = 0;  // the node that flies; milliseconds for which its trail stays
    // `count`: number of particles. `length`: how far a `CometNode4` flies. In entries after the first, a
    // `CometNode` reads the number from `length`.
    int32_t count = 0, length = 0;
    int16_t least = 0, most = 0, dx = 0, dy = 0;  // limits for fountains; the end of a line of bursts
    // Seconds between bursts, and before the first. `DelayTime` below 0: a random time up to that.
    float Interval = 0, DelayTime = 0;
    enum : uint8_t { OnOneSpot = 0, AlongLine = 1 };  // the line to (dx, dy), with a burst each `Dis`
    uint8_t NodeType = OnOneSpot, Dis = 0;
    std::vector<ParticleSettings> settings;
};
struct AtlasEntry {                    // the pieces of a preformed node's picture
    static constexpr int Status = -1;  // the pieces are for all statuses, and stored under this one

    std::string file;
    std::vector<engine::Rect> pieces;
};
struct PreformEntry {  // when and where each piece is shown; laid out as in the file
    struct Piece {
        enum Kind : int16_t { New = 1, Everything = 2 };

        float time;           // seconds from the beginning
        int16_t kind, piece;  // `piece`: index in the `AtlasEntry`
        int32_t effect;       // effect script that plays on it; 0 or less: none
        int16_t x, y;
        float scaleX, scaleY;
        int16_t rotationX, rotationY;
        int32_t order;  // drawing order
    };
    static_assert(sizeof(Piece) == 32);
    std::vector<Piece> pieces;
};
using NodeEntry = std::variant<MaskEntry, EffectEntry, EffectStepsEntry, SwarmEntry, ChimneyEntry, LineEntry,
                               ParticleEntry, AtlasEntry, PreformEntry>;

struct NodeInfo {
    int32_t id = 0;
    uint8_t ruins = 0;    // id of the node that is shown after its destruction; 0: none
    uint8_t level = 0;    // counts from 1
    uint8_t Type = 0;     // a `NodeType`
    bool loaded = false;  // whether its file was read
    std::string file;
    float scale = 1;  // factor for the node's size; 0 counts as 1

    NodeBaseInfo base;
    // The width of a unit's shadow, from which the three functions below find out its kind.
    int16_t shadowSize = 0;
    bool isBoss() const { return shadowSize >= 160; }
    bool isSoldier() const { return shadowSize < 80; }
    bool isHero() const { return !isSoldier() && !isBoss(); }
    std::map<int, NodeStatus> statuses;   // statuses by their id
    std::map<int, Point16> attackPoints;  // where shots begin, by direction

    // OpenGL's blend factors for the node's picture; a source of 0 or less: the usual blending.
    int32_t blendSource = -1, blendDestination = -1;
    bool hasBlend() const { return blendSource > 0; }
    void blend(engine::Sprite& picture) const {
        if (hasBlend()) picture.setBlend(blendSource, blendDestination);
    }

    // A frame that stays longer than others.
    struct Hold {
        int frame = 0;
        float seconds = 0;
        friend bool operator==(const Hold&, const Hold&) = default;
    };
    std::vector<Hold> holds;
    int16_t turnHold = 0;  // pause at both ends, in milliseconds, if it plays back and forth; else 0
    bool hideAfterPlay = false;

    int32_t moveType = 0;  // a `FlightMode`, for types whose row in NodeManager.cpp says `OfMoveType`
    std::map<int, NodeEntry> entries;  // by status
    struct Part {
        int32_t node = 0;  // id of the part's node
        int16_t x = 0, y = 0;
    };
    std::vector<Part> parts;  // of a composite

    // `status` returns null if the node doesn't have this status, `entry` if the status has no entry of this
    // type.
    const NodeStatus* status(int id) const {
        auto found = statuses.find(id);
        return found == statuses.end() ? nullptr : &found->second;
    }
    template <class Entry>
    const Entry* entry(int id) const {
        auto found = entries.find(id);
        return found == entries.end() ? nullptr : std::get_if<Entry>(&found->second);
    }
};
