// The screen of a room where a team gathers. Chat and invitations ask whichever is shown.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class ITeamChat : public FormBase {
public:
    virtual bool IsJion(int64_t userId) const = 0;  // he is in the room
    virtual bool IsRoomMaster() const = 0;          // the player himself
    virtual bool InviteEnable() const = 0;          // friends can be called in now
    virtual void Invite(int64_t userId) = 0;
    // Whether the battle begins without asking him, and how many have agreed to that; -1: as before.
    virtual void SetBattleAuto(bool on, int persons) = 0;

    // The one that is shown; null without one.
    static ITeamChat* shown();

protected:
    using FormBase::FormBase;
};
