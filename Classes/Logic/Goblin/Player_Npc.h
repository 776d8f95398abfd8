// Pedlars: each day some come by with an offer. The player invites one to put up his tent for a while, and
// takes what he has made when he is done.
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
    static inline Signal<const Goblin*> offers;      // would like to stay
    static inline Signal<const Goblin*> goblinDone;  // has made something
    static inline Signal<> goblinsLeave;

    // --- Who is there. Free ones walk about with their offers, the others sit in their tents.
    using Goblins = std::map<uint8_t, Goblin*>;
    const Goblins& goblins() const { return m_goblins; }
    Goblin* GetGoblin(int id) const;
    Goblin* GetGoblinFromBuilding(int32_t building) const;
    Goblin* GetUsableGoblinWithEventForNode() const;  // the first free one
    int GetUsableGoblinWithEventNum() const;
    int GetGoblinBuildingQueueNum() const { return int(m_goblins.size()) - GetUsableGoblinWithEventNum(); }
    int GetGoblinBuildingQueueMax() const;  // tents that the town can have
    Goblin* GetBuildingCompleteGoblin() const;
    void RemoveGoblinFromBuilding(int32_t building);

    // --- Inviting one
    enum Room { RoomFree = 0, RoomTaken = 1, RoomFinished = 2 };  // the last: one tent can be emptied
    Room CheckCreateBuilding(bool showHint) const;
    void choose(const Goblin& goblin);  // and begins to place his tent
    // The place has been found, and paid for.
    void RequestGoblinEventTrigger(uint16_t x, uint16_t y, bool credits);
    void forgetChosen() { m_chosen = NoGoblin; }
    bool HasChosen() const { return m_chosen != NoGoblin; }

    // --- Taking what he has made; twice as much for sparks
    void ShowGoblinReceive();
    bool CheckGainResValid(int32_t building, int multiplier) const;  // tells what is in the way
    void GainResBuilding(int32_t building, uint8_t multiplier);
    // As this player gets it: his rank adds to it.
    static T_GoblinEvent GetMyGoblinEventReceive(const T_GoblinEvent& event, int multiplier);
    static std::string GetGoblinRewardRes(uint16_t event);  // a picture
    static std::string GetGoblinRewardResIco(int type);

    // The tutorial about them is over once one has his tent.
    bool IsGoblinGuideFinish() const { return GetGoblinBuildingQueueNum() > 0; }
    void CheckGoblinGuide();

    void Clear();
    void Update(float seconds);
    void RefreshDailyData();
    void Server_RespGoblinEventInfo(const MSG_RESP_GOBLIN_EVENT_INFO& message);
    void Server_RespGoblinEventTrigger(const MSG_RESP_GOBLIN_EVENT_TRIGGER& message);
    void Server_RespGoblinReceive(const MSG_RESP_GOBLIN_RECEIVE& message);

private:
    static constexpr int NoGoblin = -1;
    void remove(uint8_t id);

    Goblins m_goblins;
    int m_chosen = NoGoblin;
    float m_refresh = 0;  // seconds until the next ones can be asked for; 0: they needn't
};
