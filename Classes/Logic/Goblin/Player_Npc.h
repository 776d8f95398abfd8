// Goblins, which players see as pedlars: some arrive each day with an offer. The player invites one to put up
// his tent, and takes what he has made when he is done.
#pragma once

#include <map>
#include <string>

#include "Classes/Logic/Object/Goblin.h"
#include "Classes/Net/Message.h"
#include "Classes/Platform/base/Signal.h"
#include "engine/base/Ref.h"

class Building;
struct T_GoblinEvent;
struct MSG_RESP_GOBLIN_EVENT_INFO;
struct MSG_RESP_GOBLIN_EVENT_TRIGGER;
struct MSG_RESP_GOBLIN_RECEIVE;

class Player_Npc {
public:
    static Player_Npc* Instance();
    // Sent to the goblins' window:
    static inline Signal<> offers;                   // shows the offers of all free goblins
    static inline Signal<const Goblin*> goblinDone;  // shows the products of this goblin
    static inline Signal<> goblinsLeave;             // closes the window, since the free goblins leave

    // --- Goblins in the town. Those without a tent are free
    using Goblins = std::map<uint8_t, Goblin*>;
    static constexpr int NoGoblin = -1;                   // in place of an id
    const Goblins& goblins() const { return m_goblins; }  // by id
    Goblin* GetGoblin(int id) const;                      // null: he isn't in the town
    Goblin* GetGoblinFromBuilding(int32_t tent) const;    // the goblin in this tent; null: none
    Goblin* GetUsableGoblinWithEventForNode() const;      // the first free goblin; null: none
    int GetUsableGoblinWithEventNum() const;              // how many are free
    // How many goblins have a tent.
    int GetGoblinBuildingQueueNum() const { return int(m_goblins.size()) - GetUsableGoblinWithEventNum(); }
    int GetGoblinBuildingQueueMax() const;      // how many tents the town can have
    Goblin* GetBuildingCompleteGoblin() const;  // the first goblin who is done; null: none
    void RemoveGoblinFromBuilding(int32_t tent);

    // --- Inviting one
    // `RoomFinished`: all tents are taken, but a goblin is done.
    enum Room { RoomFree = 0, RoomTaken = 1, RoomFinished = 2 };
    // Whether another tent can be built. `showHint`: if it can't, a message says why.
    Room CheckCreateBuilding(bool showHint) const;
    void choose(const Goblin& goblin);  // lets the player place this goblin's tent
    // Builds the tent of the chosen goblin at this cell. `credits`: the player pays sparks to free a builder.
    void RequestGoblinEventTrigger(uint16_t x, uint16_t y, bool credits);
    void forgetChosen() { m_chosen = NoGoblin; }
    bool HasChosen() const { return m_chosen != NoGoblin; }

    // --- Taking a goblin's products; for sparks, twice as much
    enum Multiplier : uint8_t { Once = 1, Twice = 2 };
    void ShowGoblinReceive();  // shows the products of the first goblin who is done
    // Whether the player has room for the products. If he hasn't, a message says so.
    bool CheckGainResValid(int32_t tent, int multiplier) const;
    void GainResBuilding(int32_t tent, uint8_t multiplier);  // requests the products
    // The products that this player gets: `multiplier` times, and increased by his rank. Without a rank they
    // stay as in the table, whatever the multiplier.
    static T_GoblinEvent GetMyGoblinEventReceive(const T_GoblinEvent& event, int multiplier);
    // Paths of pictures: of what a row of `T_GoblinEvent` pays, and of an `E_CostType` other than `CostItem`.
    static std::string GetGoblinRewardRes(uint16_t event);
    static std::string GetGoblinRewardResIco(int type);

    // Whether a goblin has a tent: then the player needs no guide to them. `StepManager::IsGuideFinish` returns
    // whether the guide is finished.
    bool IsGoblinGuideFinish() const { return GetGoblinBuildingQueueNum() > 0; }
    void CheckGoblinGuide();  // begins the guide, or finishes it if the player needs none

    void Clear();                // called at login, before the goblins arrive
    void Update(float seconds);  // called once a second
    void RefreshDailyData();     // called when a day begins
    void Server_RespGoblinEventInfo(const MSG_RESP_GOBLIN_EVENT_INFO& message);
    void Server_RespGoblinEventTrigger(const MSG_RESP_GOBLIN_EVENT_TRIGGER& message);
    void Server_RespGoblinReceive(const MSG_RESP_GOBLIN_RECEIVE& message);

private:
    void remove(uint8_t id);

    Goblins m_goblins;
    int m_chosen = NoGoblin;  // id of the goblin whose tent is placed
    float m_refresh = 0;      // seconds until new goblins are requested; 0: not needed
};
