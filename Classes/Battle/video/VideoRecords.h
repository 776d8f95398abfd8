// The file format of battle videos. All versions of the game play them, so nothing here may change.
//
// A file has a head, records and a foot. A record is a byte for the kind, two for the length if the kind is
// odd, and a body with entries of one type. Records with an even kind are full: they have `Slots` entries.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Classes/Battle/kernel/Units.h"

namespace video {

struct Head {
    static constexpr uint16_t Magic = 0xFACD, Recorder = 200, Format = 10221, LastFormat = 10224;
    enum Kind : uint8_t { OfArena = 0, OfRaid = 1 };
    enum Form : uint8_t { Raw = 1, Packed = 2 };

    uint16_t magic = Magic;
    uint8_t kind = OfRaid, form = Raw;
    uint16_t recorder = Recorder, format = Format;
    uint32_t time = 0;  // seconds since 1970, when it was recorded

    bool known() const { return magic == Magic && format >= Format && format <= LastFormat; }
};
static_assert(sizeof(Head) == 12);

struct Foot {
    static constexpr uint8_t RecordKind = 240;
    static constexpr uint16_t Marker = 55555;

    uint16_t marker = Marker, records = 0, frames = 0;
    uint8_t map = 7, zero = 0;
};
static_assert(sizeof(Foot) == 8);

// Flags of sections, spells and commands. The `flags` of a `Command::Shell` are twice the number of shells
// instead, or 0 for one shell.
enum Flag : uint8_t {
    Stop = 0x1,
    ClearPath = 0x2,
    Resume = 0x4,
    Revived = 0x8,
    Dead = 0x10,           // commands
    TargetRevived = 0x20,  // sections
    SpentMP = 0x40,        // spells
};

// A unit enters.
struct Init {
    static constexpr uint8_t Kind = 16, Slots = 37;
    enum HeroFlag : uint8_t {
        SoulArms = 0x1,
        Fate1 = 0x2,     // the hero's fate has a level from 1 to 19
        Fate20 = 0x4,    // 20 to 39
        Fate40 = 0x8,    // 40 to 59
        Guarded = 0x10,  // his race has a guardian
        Fate60 = 0x20,   // from 60
    };

    // `typeAndCamp`: the unit's type times 10, plus its camp.
    static constexpr uint8_t unitOf(UnitType type, E_Game_Camp_State camp) {
        return uint8_t(int(type) * 10 + camp);
    }
    UnitType type() const { return UnitType(typeAndCamp / 10); }
    E_Game_Camp_State camp() const { return typeAndCamp % 10 == CampDefender ? CampDefender : CampAttacker; }
    // A spell that is only seen falling, without a unit.
    static constexpr uint8_t FallingSpell = 52;

    // `value` of a hero in the arena: his road, and which point of it he has reached.
    static constexpr uint32_t placeOf(uint8_t road, uint8_t point, bool summoned) {
        return road + (summoned ? 100u : 0u) + point * 256u;
    }
    static constexpr uint8_t roadOf(uint32_t place) { return uint8_t(place % 256 % 100); }
    static constexpr uint8_t pointOf(uint32_t place) { return uint8_t(place / 256); }

    // `id`: the unit's primary id. If heroes are bound to a building, `heroId` and `facing` repeat the low
    // and the high byte of `value`.
    uint16_t id = 0, heroId = 0;
    uint8_t facing = 0, level = 0;
    uint8_t typeAndCamp = 0;                        // see `unitOf`
    uint8_t skin = 0, heroFlags = 0, topLevel = 0;  // `topLevel`: the hero's peak level
    uint16_t staticId = 0;
    uint16_t x = 0, y = 0;  // in map units; of a building its first cell
    uint32_t maxHp = 0;
    uint32_t value = 0;  // what a building stores, or who is bound to it; in the arena see `placeOf`
};
static_assert(sizeof(Init) == 24);

// A blow, with its effects on both units.
struct Section {
    static constexpr uint8_t Kind = 32, Slots = 29;

    uint16_t index = 0;  // order in the frame, counted together with spells
    uint16_t unit = 0, mp = 0, target = 0;
    uint32_t rebound = 0, drained = 0;  // reflected damage, and the HP that the attacker gains
    uint8_t zero = 0, result = 0;       // `result`: an `E_GameAttack_State`
    uint16_t targetMp = 0;
    uint8_t flags = 0;
    // The cell of the hit. If the unit only turns to its target, `x` is -1 and `y` is 255.
    int8_t x = -1;
    uint8_t y = 255;
    uint8_t trap = 0;                 // 1: the blow of a trap
    uint32_t targetHp = 0;            // HP with which the target was revived by its second life
    uint32_t damage = 0, robbed = 0;  // `robbed`: loot from this damage
};
static_assert(sizeof(Section) == 36);

// An event of a skill or a buff, or a unit's revival.
struct Spell {
    static constexpr uint8_t Kind = 48, Slots = 25;
    static constexpr int16_t Launch = 0, End = int16_t(0x8000), None = -1;
    // `buff` is the kind of a buff that begins, `Removed` plus the kind of a buff that ends, or `AllRemoved`
    // if all buffs of the skill end.
    static constexpr uint8_t Removed = 100, AllRemoved = 255;
    static constexpr uint8_t NoResult = 255;  // no `E_GameAttack_State`: damage counts as a usual hit
    enum More : uint8_t { Pulse = 0x1, Removal = 0x2 };

    uint16_t index = 0, unit = 0, other = 0, skill = 0;
    int32_t damage = 0;
    int16_t effect = None;  // `Launch`, `End`, or the key of a buff
    uint8_t buff = 0, flags = 0;
    int16_t mp = 0, extra = 0;  // `extra`: what a buff for pace or shape changes: percent, or a hero's kind
    uint8_t result = NoResult, facing = 0, more = 0, zero = 0;
};
static_assert(sizeof(Spell) == 24);

// The player drags a spell.
struct MagicMove {
    static constexpr uint8_t Kind = 64, Slots = 30;
    uint16_t frame = 0, slot = 0, x = 0, y = 0;
};
static_assert(sizeof(MagicMove) == 8);

struct Command {
    static constexpr uint8_t Kind = 80, Slots = 101;
    static constexpr uint8_t None = 128;  // in place of a cell

    enum What : uint8_t {  // the comments say what `data` contains
        Walk = 0,          // the unit's cell, and the cell where it goes; None: it stays
        GoTo = 1,          // `place`
        AimAt = 2,         // `target`
        Hit = 3,           // `damage`
        Shell = 4,         // `target`, and the cell where it lands
        PlaceAt = 5,       // as for `Walk`
        Missed = 6,        // `damage`
        OtherHit = 7,      // `damage`: as `Hit`, in videos of other versions
        Critical = 8       // `damage`
    };

    uint16_t unit = 0;
    uint8_t flags = 0, what = Walk;
    uint8_t data[4] = {0, 0, None, None};

    void setTarget(uint16_t id) { data[0] = uint8_t(id), data[1] = uint8_t(id >> 8); }
    uint16_t target() const { return uint16_t(data[0] + 256 * data[1]); }

    void setPlace(int x, int y) {  // in map units
        data[0] = uint8_t(x % 100), data[1] = uint8_t(y % 100);
        data[2] = uint8_t(x / 100), data[3] = uint8_t(y / 100);
    }
    std::pair<int, int> place() const { return {data[0] + 100 * data[2], data[1] + 100 * data[3]}; }

    void setDamage(int64_t damage) {
        for (uint8_t& digit : data) digit = uint8_t(damage % 100), damage /= 100;
    }
    int64_t damage() const {
        return data[0] + 100 * data[1] + 10'000 * data[2] + 1'000'000 * int64_t(data[3]);
    }
};
static_assert(sizeof(Command) == 8);

// The entries of one record. `offsets` counts the frames from the record's first to each entry; moves have
// their own frame.
template <class Entry>
struct Body {
    uint16_t frame = 0;
    uint8_t count = 0;
    uint8_t offsets[Entry::Slots] = {};
    Entry entries[Entry::Slots];
};
template <>
struct Body<MagicMove> {
    uint16_t frame = 0;
    uint8_t mark = 64, count = 0;
    MagicMove entries[MagicMove::Slots];
};

// Everything that one frame shows.
struct T_GameVideo {
    std::vector<Init> inits;
    std::vector<Section> sections;
    std::vector<Spell> spells;
    std::vector<MagicMove> moves;
    std::vector<Command> commands;

    size_t size() const {
        return inits.size() + sections.size() + spells.size() + moves.size() + commands.size();
    }
};
using Frames = std::map<uint16_t, T_GameVideo>;

// Limits for the memory and time that a video takes while it is played: at least three times what the largest
// possible fight needs, which a test measures.
constexpr size_t MostInits = 10'000, MostEntries = 240'000;
constexpr size_t MostAtOnce = 3'000;     // entries of one frame
constexpr size_t LargestFile = 700'000;  // bytes; servers refuse larger packed files

// Writes frames as records, and adds their number to `records`.
std::string write(const Frames& frames, uint16_t& records);
std::string write(const Foot& foot);

struct Video {
    Head head;
    Frames frames;
    Foot foot;
};
// Empty for a file that is foreign, cut off, damaged, or above the limits.
std::optional<Video> read(std::string_view file);

}  // namespace video
