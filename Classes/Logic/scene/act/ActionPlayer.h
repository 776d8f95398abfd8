// Shows on a map what happens to those who are there: they walk, fight and fall. Battles tell it all of that
// as it is computed; here it takes the time that it takes to be seen.
#pragma once

#include "Classes/Logic/scene/act/UnitMoves.h"

class Hero;
class Soldier;

class ActionPlayer : public UnitMoves {
public:
    static ActionPlayer* GetInstance();

    // For the map that is shown now.
    void InitCurMapInfo(int cellWidth, int cellHeight);
    // Everything on the map takes place 1, 2 or 4 times as fast.
    void SetSpeedUp(int factor);
    int GetSpeedUp() const { return int(m_speed); }
    // Forgets all that is under way: the battle is over.
    void ClearActionList();
    // Each frame, before anybody moves.
    void OnSchedule(float dt);

    // --- Who is shown. Null for somebody whom the tables or the pictures don't know.
    // The number of a hero's figure, and which of its levels.
    static int GetRealHoroId(int hero, int& level);
    // With extras: the glow of his quality, at his feet and around him.
    INode* GetHeroNode(const Hero* hero, bool extras);
    INode* GetHeroNodeByHeroBaseId(int hero, bool extras);
    INode* GetSoldierNode(const Soldier* soldier, int level);
    INode* GetConsortiaBuilding(int building, int level);
    // For screens: the figure on its shadow, which lives without a map.
    engine::Node* GetNodeWithShadow(int node, int level);
    // He has become another hero, and goes on with what he did.
    void UpdateHeroId(INode* node, int hero);
    // 0 for anybody but a hero.
    static int GetProtectorLevel(const INode* node);

    // --- Reads descriptions ahead while the game loads: some more with each call. True when all are read.
    bool CheckAll(int& count);
    int GetCheckCount() const;
    void Reset() { m_checked = 0; }

private:
    ActionPlayer();

    int m_checked = 0;  // descriptions so far
};
