// Goblins, which players see as pedlars: some arrive each day with an offer. The player invites one to put up
// his tent, and takes what he has made when he is done.
#pragma once

#include <map>
#include <string>

#include "Classes/Data/Modes.h"
#include "Classes/Logic/Object/Goblin.h"
#include "Classes/Net/Message.h"
#include "Classes/Platform/base/Signal.h"
#include "engine/base/Ref.h"

class Building;
struct MSG_RESP_GOBLIN_EVENT_INFO;
struct MSG_RESP_GOBLIN_EVENT_TRIGGER;
struct MSG_RESP_GOBLIN_RECEIVE;

class Player_Npc {
public:
    static Player_Npc* Instance();
    static inline Signal<const Goblin*> offers;      // this goblin's offer is to be shown
    static inline Signal<const Goblin*> goblinDone;  // this goblin's products can be taken
    static inline Signal<> goblinsLeave;

    // --- Goblins in the town. Those without a tent are free
    using Goblins = std::map<uint8_t, Goblin*>;
    static constexpr int NoGoblin = -1;
    const Goblins& goblins() const { return m_goblins; }
    Goblin* GetGoblin(int id) const;
    Goblin* GetGoblinFromBuilding(int32_t building) const;
    Goblin* GetUsableGoblinWithEventForNode() const;  // the first free goblin
    int GetUsableGoblinWithEventNum() const;
    int GetGoblinBuildingQueueNum() const { return int(m_goblins.size()) - GetUsableGoblinWithEventNum(); }
    int GetGoblinBuildingQueueMax() const;  // tents that the town can have
    Goblin* GetBuildingCompleteGoblin() const;
    void RemoveGoblinFromBuilding(int32_t building);

    // --- Inviting one
    // `RoomFinished`: all tents are taken, but a goblin is done.
    enum Room { RoomFree = 0, RoomTaken = 1, RoomFinished = 2 };
    Room CheckCreateBuilding(bool showHint) const;
    void choose(const Goblin& goblin);  // begins to place his tent
    // Builds the tent at this position. `credits`: sparks free a builder for it.
    void RequestGoblinEventTrigger(uint16_t x, uint16_t y, bool credits);
    void forgetChosen() { m_chosen = NoGoblin; }
    bool HasChosen() const { return m_chosen != NoGoblin; }

    // --- Taking a goblin's products; for sparks, twice as much
    enum Multiplier : uint8_t { Once = 1, Twice = 2 };
    void ShowGoblinReceive();
    bool CheckGainResValid(int32_t building, int multiplier) const;  // shows a message if they don't fit
    void GainResBuilding(int32_t building, uint8_t multiplier);
    // The products that this player gets: his rank increases them.
    static T_GoblinEvent GetMyGoblinEventReceive(const T_GoblinEvent& event, int multiplier);
    static std::string GetGoblinRewardRes(uint16_t event);  // path of a picture
    static std::string GetGoblinRewardResIco(int type);

    // Whether a goblin has a tent: then the player needs no guide to them. `StepManager::IsGuideFinish` returns
    // whether the guide is finished.
    bool IsGoblinGuideFinish() const { return GetGoblinBuildingQueueNum() > 0; }
    void CheckGoblinGuide();

    void Clear();
    void Update(float seconds);
    void RefreshDailyData();
    void Server_RespGoblinEventInfo(const MSG_RESP_GOBLIN_EVENT_INFO& message);
    void Server_RespGoblinEventTrigger(const MSG_RESP_GOBLIN_EVENT_TRIGGER& message);
    void Server_RespGoblinReceive(const MSG_RESP_GOBLIN_RECEIVE& message);

private:
    void remove(uint8_t id);

    Goblins m_goblins;
    int m_chosen = NoGoblin;
    float m_refresh = 0;  // seconds until new goblins are requested; 0: not needed
};
