// Shows the spells that are cast in a battle, such as treacle on the ground, peas that rain, and a kettle
// that rolls along a path drawn with a finger. What each of them does is in ActiveSpells.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "Classes/Logic/scene/act/ActiveSpells.h"

class PathRender;

class MagicPlayer : public engine::Ref {
public:
    static MagicPlayer* GetInstance();
    void preload(int spell, int level) const;  // preloads the pictures of the cast and of the spell's node

    // --- Casting a spell at a point of the map. Does nothing for unknown spells and levels
    void AddMagic(int spell, int level, engine::Point at);
    // In replays and co-op battles: shows how the spell is cast.
    void AddMagicForReplay(int spell, int level, engine::Point at);
    // In a replay, called after `AddMagicForReplay`: shows the spell itself, without effect on the battle.
    // Null if it can't be shown.
    INode* AddMagicNodeForReplay(int spell, int level, engine::Point at);

    // --- Steering
    // Adds a point to the path of a spell that walks. Spells that the player steers by tilting fly to the
    // point in `seconds`.
    void MoveMagicNode(INode* node, float seconds, engine::Point to);
    // Called when a finger touches a point of the map. If a spell that walks is there, the finger draws its
    // path from now on, and this returns true.
    bool OnTouchDown(int x, int y);
    // Steers spells by the tilt of the device, from -1 to 1 on both axes.
    void OnAccelerateEvent(float x, float y);

    // Whether a spell is active that lasts less than three minutes in all.
    bool IsPlaying() const;
    void Clear();

    // Called for the battle and its screen. `begins` isn't called in co-op battles, and neither `begins` nor
    // `allOver` in fights with a camp boss.
    struct Listeners {
        std::function<void(int spell, int level, engine::Point at)> falls;  // a spell is cast live
        std::function<void(int spell, int level)> begins;                   // a spell appears on the map
        std::function<void(INode*node, int skill)> lands, ends;  // its effect on the battle begins or ends
        std::function<void()> allOver;                           // a spell ends, and `IsPlaying` is false
    };
    static inline Listeners listeners;

private:
    using Spell = std::shared_ptr<ActiveSpell>;

    MagicPlayer();
    const SpellLook* find(int spell, int level) const;
    // Puts the spell on the map, and begins its effect on the battle.
    INode* _AddMagic(const SpellLook& look, engine::Point at);
    void end(ActiveSpell& spell);
    void OnFrame(float dt);

    void updateSteering();
    void OnRenderMove(engine::Point window);  // called when the finger has drawn a further piece of a path
    void OnRenderMoveEnd();

    std::map<std::pair<int, int>, SpellLook> m_looks;  // by spell and level
    std::vector<Spell> m_running;
    // Whether the last spell was added by a function `…ForReplay`. Then `lands` and `ends` aren't called for
    // spells, and no paths are drawn for them.
    bool m_isReplay = false;
    engine::Weak<INode> m_selected;    // the spell whose path was drawn last
    engine::Ptr<PathRender> m_render;  // draws the path under the finger; null while no spell needs a path
};
