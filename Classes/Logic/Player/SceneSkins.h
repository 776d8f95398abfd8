// The player's skins for the home map. Some of them end after a time.
#pragma once

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/SceneSkinMessages.h"

class SceneSkins {
public:
    // The server's record, with a count limited to the size of its list.
    const MSG_RESP_SCENESKININFO& GetMsgSkinInfo() const { return m_record; }
    // Null for a skin that isn't in the record. A skin that is there needn't be owned: see
    // `SceneSkin::owned`.
    const SceneSkin* GetSceneSkinInfo(int32_t id) const;
    void update(float seconds);  // called once a second: counts down the time of skins

    void Server_RespSceneSkinInfo(const MSG_RESP_SCENESKININFO& message);
    void Server_RespUpdateSceneSkin(const MSG_RESP_UPDATESCENESKIN& message);
    void Server_RespSwitchSceneSkin(const MSG_RESP_SWITCHSCENESKIN& message);
    void Server_RespExchangeSceneSkin(const MSG_RESP_EXCHANGESCENESKIN& message);

private:
    MSG_RESP_SCENESKININFO m_record{{}};
};

extern PerAccount<SceneSkins> sceneSkins;

// Buys a skin. `forGood` true: for ever; false: for some days, at another price.
void RequestExchangeSceneSkin(int32_t skin, bool forGood);
void RequestSwitchSceneSkin(int32_t skin);  // gives the town a skin that the player owns
