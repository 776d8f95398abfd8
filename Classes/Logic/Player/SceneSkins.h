// The looks of the home hill that the player owns, some of them for a time only.
#pragma once

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/SceneSkinMessages.h"

class SceneSkins {
public:
    // The record as it came, with a count that its list holds.
    const MSG_RESP_SCENESKININFO& GetMsgSkinInfo() const { return m_record; }
    // Null for a skin that isn't owned.
    const SceneSkin* GetSceneSkinInfo(int32_t id) const;
    void update(float seconds);

    void Server_RespSceneSkinInfo(const MSG_RESP_SCENESKININFO& message);
    void Server_RespUpdateSceneSkin(const MSG_RESP_UPDATESCENESKIN& message);
    void Server_RespSwitchSceneSkin(const MSG_RESP_SWITCHSCENESKIN& message);
    void Server_RespExchangeSceneSkin(const MSG_RESP_EXCHANGESCENESKIN& message);

private:
    MSG_RESP_SCENESKININFO m_record{{}};
};

extern PerAccount<SceneSkins> sceneSkins;

// For its paint, or for a single thing.
void RequestExchangeSceneSkin(int32_t skin, bool forPaint);
void RequestSwitchSceneSkin(int32_t skin);
