// What spells do on the map while they last. Each kind is a class in ActiveSpells.cpp.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "Classes/Logic/Object/INode.h"

class Magic;
class NormalMap;

// How a spell of one level looks: a row of MagicList.xml, and what the tables add to it.
struct SpellLook {
    int spell = 0, level = 0, skill = 0;  // ids of the spell and of its skill
    int kind = 0;  // a `Kind` of ActiveSpells.cpp, which decides what class of spell `make` returns
    int node = 0, nodeLevel = 0;
    int scale = 0;  // factor for the node's size; 0: the size isn't changed
    int layer = 0;  // a `NodeLayer`
    bool visible = false;
    float duration = 0;   // in seconds; 0: no limit
    int castList = 0;     // action list that is played while the spell falls; 0: none
    int sceneEffect = 0;  // effect of the whole map, which `EffectPlayer` plays; 0: none

    // `SoundOfDrops`: each drop plays the sound. `SoundLasts`: the sound is repeated until the spell ends.
    // With any other mode it is played once.
    enum SoundMode { SoundOfDrops = 2, SoundLasts = 3 };
    int sound = 0, soundMode = 0;  // `sound`: a row of the sound table; 0: none

    using Values = std::array<float, 20>;
    Values p{};  // further values, whose meaning depends on `kind`; ActiveSpells.cpp names them
};

// A spell on the map. This class is for those that only stay where they landed.
class ActiveSpell {
public:
    // Makes a spell of the kind that `look` names. `look` must outlive the spell and its drops.
    static std::shared_ptr<ActiveSpell> make(const SpellLook& look);
    explicit ActiveSpell(const SpellLook& spell) : look(spell) {}
    virtual ~ActiveSpell() = default;

    // Tag of the spell's node until its skill's buff has ended. Until then the spell doesn't end, even if its
    // `duration` is over.
    static constexpr int WaitsForItsBuff = 901;

    // Called once, when the spell's node is on the map.
    virtual void begin(NormalMap& map);
    // Called each frame.
    virtual void step(NormalMap& /*map*/, float /*dt*/) {}

    // Whether the player steers it by tilting the device. `tilt` is from -1 to 1 on both axes.
    virtual bool isTilted() const { return false; }
    virtual void tilt(engine::Point /*tilt*/) {}
    // Whether it follows a path that the player draws.
    virtual bool walks() const { return false; }
    // In a replay, sends it to a point. It arrives after `seconds` if it flies.
    virtual void sendTo(engine::Point /*to*/, float /*seconds*/) {}

    const SpellLook& look;
    std::vector<engine::Weak<INode>> companions;  // further nodes, removed together with it

    // `MagicPlayer` sets the following values, `node` and `object` before it calls `begin`.
    engine::Ptr<INode> node;
    Magic* object = nullptr;  // the node's data
    float elapsed = 0;        // seconds
    int soundLoop = -1;       // handle of a repeated sound; -1: none
    bool over = false;

protected:
    void addCompanion(NormalMap& map, int id, int level, engine::Point at, int layer);
    const SpellLook::Values& p = look.p;
};
