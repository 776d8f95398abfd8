// Life on a base between its battles: townsfolk run errands, soldiers stroll around their barracks, heroes
// near their porches with their pets. It also begins and ends the battle of the base that is shown.
#pragma once

#include <functional>

#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/life/Paths.h"
#include "Classes/Logic/scene/life/TownWalkers.h"
#include "Classes/Platform/base/Signal.h"

class Building;
class Hero;
class PlayerBase;

class GameAIManager {
public:
    static GameAIManager* Instance();

    // Whose base is alive; null: nobody's.
    void setCurrHome(PlayerBase* owner);
    // His map has changed, or the state has.
    void setCurrMap();
    void terminateAI();
    // From the stage, about five times a second. Every third time something happens.
    void AI(float seconds);

    // What a battle of the base needs to run, by the game state. The battle's room installs it.
    struct Battles {
        std::function<void(int state)> start, end;
    };
    Battles battles;
    void startBattle();
    void endBattle();

    // The first townsfolk, on their way already.
    void initNPC();
    // The pedlar who walks along the edge while some have offers; null when there is none.
    INode* pedlar() const { return m_pedlar.get(); }
    static inline Signal<> pedlarCame;
    // His guide talks to the player meanwhile.
    void StopNpcGoblinMove();
    void ContinueNpcGoblinMove();
    // Its soldiers cheer.
    void barrackTouched(const Building* barracks);
    // Those around a building that the player has just moved follow it.
    static constexpr int32_t None = -1;
    int32_t movedBuilding = None;

private:
    void autoWalkAI();
    void strollSoldier(INode* soldier, const INode& barracks);
    void autoHero_WalkAI();
    void hero_walk(Hero* hero);
    void updateDeadHeroPos(const Hero& hero);
    void PetWalk();
    void npcGoblinWalk(float seconds);
    void nextGoblinPoint();

    PlayerBase* m_owner = nullptr;
    engine::Weak<BaseScene> m_scene;
    Paths m_paths;
    TownWalkers m_home, m_elsewhere;  // on the player's own base, and on any other
    TownWalkers* m_errands = &m_home;
    engine::Weak<INode> m_pedlar;
    bool m_pedlarRests = false, m_pedlarTurns = false;
    float m_pedlarRest = 0;  // seconds
    int m_calls = 0;
    int m_battle = 0;  // the state for which one was started
};
