// Shows buffs on units: a figure in front of or behind the unit, and an effect on its picture. If the same
// buff is added several times, its figure is shown once, until the buff was removed as often. The effect on
// the picture ends when it is first removed.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Classes/Logic/Object/INode.h"

class UnitBuffs : public engine::Ref {
public:
    UnitBuffs();

    // `id` is the `Id` of a row in BufferList.xml. `ActionPlayer` computes it from a skill's `Mark`. If a
    // skill has several buffs, `level` can choose the figure.
    void add(INode* unit, int id, int level);
    void remove(INode* unit, int id, int level);
    void removeAll(INode* unit);
    void clear();
    void OnFrame(float dt);  // called each frame

private:
    // `Once`: played once; all other types are repeated. The figure of a `Fits…` type gets the unit's size.
    // `Turns`: the figure turns with the unit.
    enum Type { Plain = 0, Once = 1, FitsBoth = 2, FitsWidth = 3, FitsHeight = 4, Turns = 5 };
    enum Position { BeforeFeet = 0, BeforeMiddle = 1, Behind = 2 };
    // How a buff looks: a row of xml/act/BufferList.xml, whose top explains the values.
    struct BufferData {
        int node = 0;  // 0: no figure
        uint8_t type = Plain, position = BeforeFeet;
        int roleEffect = 0;            // effect script that changes the unit's picture; 0: none
        float scaleX = 0, scaleY = 0;  // only used for the `Fits…` types
    };
    struct Shown {  // a figure on a unit
        engine::Weak<INode> unit, node;
        int id;         // `BufferData::node`
        bool isBehind;  // whether the figure is drawn behind the unit
        int type;
        int count = 1;  // how often the buff was added
    };
    struct RoleEffect {
        engine::Weak<INode> unit;
        int effect;
    };

    const BufferData* lookOf(int id, int level) const;            // null if the list doesn't have this buff
    Shown* findShown(const INode* unit, const BufferData& look);  // null if the unit hasn't this figure
    static engine::Node* holderOf(INode* unit, bool behind);
    void play(INode* unit, INode* node, const BufferData& look);
    void stopRoleEffect(INode* unit, int effect);
    static void takeOff(const Shown& shown);

    std::map<int, BufferData> m_looks;  // how buffs look, by `Id` and `bid`: see `OfLevel`
    std::vector<Shown> m_shown;
    std::vector<RoleEffect> m_roleEffects;
};
