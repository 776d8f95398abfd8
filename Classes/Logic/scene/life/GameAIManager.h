// Moves people in a town between battles: townspeople visit houses, soldiers stroll around their barracks,
// heroes near their buildings, with their pets. It also starts and ends the battle on the town that is shown.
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

    // Sets the owner of the town whose people move; null: no town. Ends the battle on the last town, and
    // starts one here if the game state is a battle.
    void setCurrHome(PlayerBase* owner);
    void terminateAI();  // called when the player's home map was loaded: forgets the town and its people
    // Called about five times a second. People are moved at every third call.
    void AI(float seconds);

    // Start and end a battle on the town. `Classes/Battle` sets them. `state`: the battle's game state.
    struct Battles {
        std::function<void(int state)> start, end;
    };
    Battles battles;
    // Does nothing if a battle has already started.
    void startBattle();
    // Ends the battle, if there is one, and forgets the people of a town that isn't the player's own.
    void endBattle();

    // Adds the first townspeople.
    void initNPC();
    // The goblin who walks at the edge of the town while goblins have offers; null if there is none.
    INode* goblin() const { return m_goblin.get(); }
    static inline Signal<> goblinArrived;
    // Let the goblin wait while his guide talks to the player, and let him walk on afterwards.
    void StopNpcGoblinMove();
    void ContinueNpcGoblinMove();
    // Lets the soldiers of a barracks of the player cheer.
    void barrackTouched(const Building* barracks);
    // Id of the building that the player has just moved; the people around it follow with the next step.
    static constexpr int32_t None = -1;
    int32_t movedBuilding = None;

private:
    // Finds the owner's map. If he has none, the people don't move.
    void setCurrMap();
    // Soldiers
    void autoWalkAI();
    void followBarracks(INode* soldier, const Building& barracks, const Building& moved);
    void strollSoldier(INode* soldier, const INode& barracks);
    // Heroes and pets
    void autoHero_WalkAI();
    void hero_walk(Hero* hero);
    void updateDeadHeroPos(const Hero& hero);  // keeps a hero at his building until he is revived
    void PetWalk();
    // The goblin
    void npcGoblinWalk(float seconds);
    void nextGoblinPoint();

    PlayerBase* m_owner = nullptr;
    engine::Weak<BaseScene> m_scene;
    Paths m_paths;
    TownWalkers m_ownTown, m_otherTown;  // for the player's own town, and for any other
    TownWalkers* m_walkers = &m_ownTown;
    engine::Weak<INode> m_goblin;
    bool m_goblinGoesFar = false;  // whether the goblin walks to the far end of his path
    bool m_goblinRests = false;    // whether the goblin has arrived and waits
    float m_goblinRested = 0;      // seconds
    int m_calls = 0;               // calls of `AI` since people were last moved
    int m_battle = 0;              // the game state for which a battle was started; 0: none
};
